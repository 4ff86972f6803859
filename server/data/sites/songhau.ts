import type { TenantRecord } from '../tenants.ts'

/** A busy day for managers: three hundred trips of one fleet. */
export const songhau: TenantRecord = {
  id: 'songhau',
  name: 'Kho Sông Hậu',
  host: 'songhau.example',
  accounts: { busy: 'dispatcher' },
}
