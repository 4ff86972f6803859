import type { TenantRecord } from '../tenants.ts'

/** Its drivers see each goods line in a box of its own. */
export const vinhlong: TenantRecord = { id: 'vinhlong', name: 'Kho Vĩnh Long', host: 'vinhlong.example', accounts: {} }
