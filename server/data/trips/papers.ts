import type { PaperType } from '../../../src/records/distribution.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const types: PaperType[] = [
  { TypeOfPODID: 1, TypeOfPODName: 'Phiếu giao hàng có chữ ký' },
  { TypeOfPODID: 2, TypeOfPODName: 'Biên bản giao nhận có mã chuyến', IsCodeConfirm: true },
]

/** A stop is only left with a photo of its papers. The first delivery wants them by order, the second also by type. */
export const papers: SampleTrip[] = [
  {
    code: 'CHUNG-TU-1',
    driver: 'papers',
    state: 'running',
    done: 1,
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 3),
    fields: {
      IsMobilePODLocationLeave: true,
      IsMobilePODByOrder: true,
      IsMobilePODByOrderWithTypeOfPOD: true,
      IsMobileTruckNotAllowToUploadPODLocationPlan: true,
      IsMobileTruckNotAllowToDeleteAllPODLocationCome: true,
      IsMobileTruckAllowInputQrCode: true,
      IsMobileShowLocationDefaultImage: true,
    },
    adjust({ ListLocation, ListGroupProduct }) {
      Object.assign(ListLocation[2], { HasDeliveryPODConfig: true, ListDeliveryPODConfig: types })
      // Each delivery is of two orders.
      for (const line of [...ListGroupProduct]) {
        const OrderID = line.OrderID + 500_000
        ListGroupProduct.push({ ...line, ID: line.ID + 5_000_000, OrderID, OrderCode: `SO${OrderID}` })
      }
    },
  },
]
