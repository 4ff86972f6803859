/*
 * Defines one running sample trip, from a warehouse to three shops, that has barcode scanning
 * switched on for both loading and delivery. The settings and flags are fixed data, and `adjust`
 * then changes the stops and lines of the built record in place. The fields to show for a code are
 * listed out of order, with `STT` carrying their numbers.
 */
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** Goods with a code on each, which the driver scans where he takes them on and where he hands them over. */
export const barcodes: SampleTrip[] = [
  {
    code: 'KIEN-1',
    driver: 'parcels',
    state: 'running',
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 3),
    settings: {
      ValidationBarcodeLength: 3,
      ValidationBarcodeToDeliveryLength: 3,
      ListSettingShowInforBarcode: [
        { Code: 'LocationToName', Name: 'Điểm giao', STT: 2 },
        { Code: 'ProductName', Name: 'Hàng hóa', STT: 1 },
        { Code: 'QuantityPlan', Name: 'Số lượng', STT: 3 },
      ],
    },
    fields: {
      IsMobileTruckUsingBarcode: true,
      IsMobileTruckUsingBarcodeToDelivery: true,
      IsMobileTruckScanBarcodeBeforeLeaveLocationStock: true,
      IsMobileTruckScanBarcodeBeforeLeaveLocationDelivery: true,
      IsMobileTruckAllowCancelGroup: true,
      IsMobileTruckAllowCancelGroupLocationDelivery: true,
      MobileTruckBarcodeRule: 1,
      MobileTruckBarcodeField: '2',
    },
    atLines: { ConstraintBarCodeStatusID: 1, ConstraintBarCodeDeliveryStatusID: 1 },
    adjust({ ListLocation: [pickUp], ListGroupProduct }) {
      Object.assign(pickUp, arrived())
      // Numbers run on from the line's index, so the first line gets DN82001 and the second
      // DN82002, and no two lines of the trip share a code.
      ListGroupProduct.forEach((line, i) => (line.DNCode = `DN${82_001 + i}`))
    },
  },
]
