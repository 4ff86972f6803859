import type { TenantRecord } from '../tenants.ts'

/** Its driver comes with the sample trips. */
export const gwendora: TenantRecord = { id: 'gwendora', name: 'Kho Gwendora', host: 'gwendora.example', accounts: {} }
