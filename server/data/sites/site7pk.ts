import type { TenantRecord } from '../tenants.ts'

/** Its driver comes with the sample trips. */
export const site7pk: TenantRecord = { id: '7pk', name: 'Kho 7PK', host: '7pk.example', accounts: {} }
