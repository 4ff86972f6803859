import type { TenantRecord } from '../tenants.ts'

/** Its driver comes with the sample trips. */
export const lorbacent: TenantRecord = {
  id: 'lorbacent',
  name: 'Kho Lorbacent',
  host: 'lorbacent.example',
  accounts: {},
}
