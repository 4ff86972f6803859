import type { DITOLocation } from '../../../src/records/distribution.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const awaitsSigning = (stop: DITOLocation) =>
  Object.assign(stop, { ...arrived(), EPODMessage: 'Có chứng từ điện tử chưa ký.' })

const usual = {
  state: 'running',
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 2),
  fields: { IsMobileTruckUseEPOD: true },
  settings: { IsMobileTruckUseEPOD: true },
} satisfies Partial<SampleTrip>

/** Electronic papers: at a delivery the names are drawn on the phone, at a pick-up the driver's face is checked. */
export const signing: SampleTrip[] = [
  {
    ...usual,
    code: 'KY-GIAO',
    driver: 'signs',
    done: 1,
    adjust: ({ ListLocation: [, delivery] }) => awaitsSigning(delivery),
  },
  { ...usual, code: 'KY-NHAN', driver: 'signsbyface', adjust: ({ ListLocation: [pickUp] }) => awaitsSigning(pickUp) },
]
