import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'

/** The settings on which a row of a card may depend, beside its record. */
export interface Host {
  tenant: TenantSettings
  settings: SysSetting
}

export interface CardRow<Record> {
  label: string
  value: (record: Record) => string | number | null | undefined
  shown?: (record: Record, host: Host) => unknown
}

/** The rows that are shown for a record, as `<Facts>` takes them. */
export const factsOf = <Record>(rows: CardRow<Record>[], record: Record, host: Host) =>
  rows
    .filter(({ shown }) => !shown || shown(record, host))
    .map(({ label, value }): [string, string | number] => [label, value(record) ?? ''])
