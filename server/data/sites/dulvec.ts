import type { TenantRecord } from '../tenants.ts'

/** Its driver comes with the sample trips. */
export const dulvec: TenantRecord = { id: 'dulvec', name: 'Kho Dulvec', host: 'dulvec.example', accounts: {} }
