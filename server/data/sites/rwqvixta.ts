import type { TenantRecord } from '../tenants.ts'

/** Its driver comes with the sample trips. */
export const rwqvixta: TenantRecord = {
  id: 'rwqvixta',
  name: 'Kho RWQ Vixta',
  host: 'rwqvixta.example',
  accounts: { guardrwq: 'guard' },
}
