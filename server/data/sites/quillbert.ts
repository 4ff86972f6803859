import type { TenantRecord } from '../tenants.ts'

/** Its drivers scan the code of a trip to start it, search their lists, and see each trip on a map. */
export const quillbert: TenantRecord = {
  id: 'quillbert',
  name: 'Kho Quillbert',
  host: 'quillbert.example',
  settings: { MobileTruckShowSearchFilters_Config: { ListPositionApplyID: '1,2', ListFieldApplyID: [1, 2, 3] } },
}
