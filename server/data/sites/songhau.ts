import type { TenantRecord } from '../tenants.ts'

/** A busy day: three hundred trips of one fleet, for whoever manages them. */
export const songhau: TenantRecord = {
  id: 'songhau',
  name: 'Kho Sông Hậu',
  host: 'songhau.example',
  accounts: { busy: 'dispatcher' },
}
