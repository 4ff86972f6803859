import type { TenantRecord } from '../tenants.ts'

/** Its warehouse says of all goods when they were made and where they stand, and lets a part of them go. */
export const tivernald: TenantRecord = {
  id: 'tivernald',
  name: 'Kho Tivernald',
  host: 'tivernald.example',
  settings: { MobileTruckUseEPOD_AllowSplitOpsGroup: true },
  accounts: { tivernald: 'everyone' },
}
