import type { TenantRecord } from '../tenants.ts'

/** Hands out equipment, and has the fees of a registration entered line by line. "approver" decides about it all. */
export const yelvo: TenantRecord = {
  id: 'yelvo',
  name: 'Kho Yelvo',
  host: 'yelvo.example',
  settings: {
    IsMobileNewReceiptRegistryAllowInputCost: true,
    IsMobileReceiptRegistryAllowInputCost: true,
    IsMobileShowVehicleOfficeInvoice_Registry: true,
  },
  accounts: { yelvo: 'driver', approver: 'dispatcher' },
}
