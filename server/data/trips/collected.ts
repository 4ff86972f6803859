import { paidIn } from '../../../src/records/cod.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** A driver who comes home with the cash of many orders. */
export const collected = Array.from({ length: 7 }, (_, i): SampleTrip => ({
  code: `THU-TIEN-${i + 1}`,
  driver: 'collects',
  state: 'completed',
  startsIn: i - 24,
  pickUps: [warehouses[i % warehouses.length]],
  deliveries: Array.from({ length: 4 }, (_, at) => shops[(i * 4 + at) % shops.length]),
  atLines: { TypeOfContractPaymentID: i === 6 ? paidIn.transfer : paidIn.cash },
}))
