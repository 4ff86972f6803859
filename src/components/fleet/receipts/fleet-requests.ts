import type { StateName } from '@/app/states'
import type { Asset, FleetRequestReceipt, FleetRequestRow } from '@/records/receipts'
import type { ServerDate, ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { dates, toDate } from '@/services/dates'

const { DOD } = apiService.url

/** The screens of the requests that a driver can make to the fleet, by the server's codes for their kinds. */
export const fleetScreens = {
  TypeOfReceiptRepairSmall: 'driverFleetRequestRepair',
  TypeOfReceiptRegistry: 'driverFleetRequestRegistry',
  TypeOfReceiptInsurance: 'driverFleetRequestInsurance',
  TypeOfReceiptTransferSuggest: 'driverFleetRequestDelivery',
  TypeOfReceiptRepairSmall_Custom: 'driverFleetRequestRepairIncurred',
} as const satisfies Record<string, StateName>
export type FleetKind = keyof typeof fleetScreens

export const isFleetKind = (code: string): code is FleetKind => Object.hasOwn(fleetScreens, code)

/** The answer to a new request, with its ID and its code. */
export type FleetReply = ServerReply & { ID?: number; Code?: string | null }

/** Loads a record of the fleet, or with -1 an empty one. If the record is gone, the server's answer may be empty. */
export const askForRecord = async <Receipt>(url: string, receiptID: number): Promise<Receipt & ServerReply> =>
  (await apiService.call<(Receipt & ServerReply) | undefined>({ url, data: { receiptID } })) ??
  ({ Error: 'Phiếu không còn tồn tại.' } as Receipt & ServerReply)

export const actOnFleetRequest = (ActionType: string, Item: object, how?: WriteOptions<FleetReply>) =>
  write<FleetReply>(DOD.Mobile_Driver_FleetRequest_Action, { action: { ActionType, Item } }, how)

/** A period that is sure to include a record that was posted just now. */
export function aroundToday() {
  const today = dates.setHour(new Date(), 12)
  return { DateFrom: dates.addDay(today, -1), DateTo: dates.addDay(today, 1) }
}

/** Finds the row that a post has made after its answer was lost: the newest one that is no older than the form. */
export function newestSince(
  rows: { ID: number; ReceiptCode?: string; DateReceipt?: ServerDate }[],
  form: { DateReceipt?: ServerDate },
  sentAt: number,
): FleetReply | null {
  // A minute of tolerance, because the server may store no seconds.
  const since = (toDate(form.DateReceipt)?.getTime() ?? sentAt) - 60_000
  const [made] = rows.filter(row => Number(toDate(row.DateReceipt)) > since).sort((one, other) => other.ID - one.ID)
  return made ? { ID: made.ID, Code: made.ReceiptCode } : null
}

/** Finds the request that a post has made after its answer was lost, by its kind and vehicle. */
export async function findMade(
  kind: FleetKind,
  lost: FleetRequestReceipt & { itemAsset?: Asset },
  sentAt: number,
): Promise<FleetReply | null | undefined> {
  const filter = { ...aroundToday(), ListStatusID: [], TypeOfDate: 1 }
  const rows = await read<FleetRequestRow[]>(DOD.Mobile_Driver_FleetRequest_List, { filter })
  if (rows === undefined) return undefined
  const alike = (rows ?? []).filter(
    row => row.TypeOfReceiptCode === kind && row.AssetCode === lost.itemAsset?.AssetCode,
  )
  return newestSince(alike, lost, sentAt)
}
