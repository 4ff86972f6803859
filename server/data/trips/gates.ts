import { stopKind, type DITOLocation } from '../../../src/records/distribution.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const first =
  (LocationType: number, fields: Partial<DITOLocation>): SampleTrip['adjust'] =>
  ({ ListLocation }) =>
    Object.assign(
      ListLocation.find(stop => stop.LocationType === LocationType)!,
      fields,
    )

const usual = {
  state: 'running',
  done: 1,
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 2),
} satisfies Partial<SampleTrip>

/** A warehouse with docks: the vehicle goes in and out by their codes, and can be registered for a turn. */
const withDocks = {
  ...usual,
  done: 0,
  role: 'dockDriver',
  adjust: first(stopKind.pickUp, { ...arrived(), IsShowScanQRCode: true, IsStockHasSettingDock: true }),
  settings: {
    IsMobileAllowsDriverViewRegisterLocation: true,
    IsMobileAllowsDriverViewRegisterInfor: true,
    IsDockMobileTruckScanQRDock: true,
  },
} satisfies Partial<SampleTrip>

/** Four deliveries to one shop, one after the other. */
const samePlace: SampleTrip['adjust'] = ({ ListLocation, ListGroupProduct }) => {
  const stops = ListLocation.filter(({ LocationType }) => LocationType === stopKind.delivery)
  const orders = [...new Set(ListGroupProduct.map(({ OrderID }) => OrderID))]
  for (const line of ListGroupProduct) line.OPSLocationID = stops[orders.indexOf(line.OrderID)].ID
  stops[0].IsAllowToMergeSameDeliveryLocation = true
}

/** The driver shows that he is where he says: by the code of the place, of the dock, or of the receiver. */
export const gates: SampleTrip[] = [
  {
    ...usual,
    code: 'CONG-7PK',
    driver: 'scheduled',
    site: '7pk',
    done: 0,
    atLines: { ConfirmStatusID: 1 },
    adjust: first(stopKind.pickUp, { ScheduleRun: 1 }),
  },
  { ...withDocks, code: 'DOCK-1', driver: 'docks' },
  { ...withDocks, code: 'DOCK-KHO', driver: 'docksrwq', site: 'rwqvixta' },
  { ...usual, code: 'OTP-1', driver: 'onetimecode', adjust: first(stopKind.delivery, { ...arrived(), OTPRun: 1 }) },
  {
    ...usual,
    code: 'GOP-1',
    driver: 'merged',
    deliveries: [shops[0], shops[0], shops[0], shops[0], shops[1]],
    adjust: samePlace,
  },
]
