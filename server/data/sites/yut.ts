import type { TenantRecord } from '../tenants.ts'

/** Its driver comes with the sample trips. */
export const yut: TenantRecord = { id: 'yut', name: 'Kho Yut', host: 'yut.example', accounts: {} }
