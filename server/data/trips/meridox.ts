/*
 * Builds trips for one tenant in which each goods line is split into several orders, with and
 * without cash. `withOrders` does the splitting, and the other `adjust` functions call it first,
 * because it replaces the lines with new objects. Only then do they mark stops as arrived, ask for
 * an advance, or set the state of single orders.
 */
import { paidIn } from '../../../src/records/cod.ts'
import { stopKind } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { advanceStatus } from '../../../src/records/money.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** So many orders for each delivery, every other one without cash. */
const withOrders =
  (count: number): SampleTrip['adjust'] =>
  record => {
    // `flatMap` passes the line's index as `place`, which goes into the second phone number: place
    // 1, order 1 ends in 100011. The factor 1000 keeps the IDs of different lines apart for up to
    // 1000 orders each.
    const split = (line: DITOGroupProduct, place: number): DITOGroupProduct[] =>
      Array.from({ length: count }, (_, i) => {
        // Orders with an even index keep the line's price, the others owe nothing. A line without
        // a price has no cash in any order, and the unit price and the way to pay follow from this
        // value.
        const cash = i % 2 ? 0 : (line.RoutePrice ?? 0)
        return {
          ...line,
          ID: line.ID * 1000 + i,
          OrderID: line.OrderID * 1000 + i,
          OrderCode: `${line.OrderCode}-${i + 1}`,
          SOCode: `${line.SOCode}-${i + 1}`,
          RoutePrice: cash,
          CODPlan: cash,
          CODTransfer: cash,
          CODBBGN: cash,
          CODUnitPrice: cash && 12_000,
          TypeOfContractPaymentID: cash ? paidIn.cash : paidIn.nothing,
          StatusActionID: 0,
          StatusActionRequestID: 0,
          // Planned goods count as taken on board until the driver corrects them.
          QuantityTranfer: line.QuantityPlan,
          CellPhone1: line.LocationToPhone,
          CellPhone2: i % 2 ? `0907${String(100_000 + place * 10 + i)}` : '',
          OrderNote: i % 2 ? '' : 'Gọi trước khi giao 15 phút.',
        }
      })
    record.ListGroupProduct = record.ListGroupProduct.flatMap(split)
  }

/** The driver has to advance cash at the pick-up. */
const withAdvance =
  (count: number): SampleTrip['adjust'] =>
  record => {
    // The `!` is needed because `adjust` is optional in the type, though `withOrders` does return
    // a function.
    withOrders(count)!(record)
    record.ListLocation.find(({ LocationType }) => LocationType === stopKind.pickUp)!.CODAdvanceStatusID =
      advanceStatus.due
  }

/**
 * Spreading is shallow, so a trip with `fields` of its own has to spread `usual.fields` again to
 * keep these two switches.
 */
const usual = {
  site: 'meridox',
  state: 'running',
  pickUps: [warehouses[1]],
  deliveries: shops.slice(0, 2),
  atLines: { ConfirmStatusID: 1 },
  fields: { IsMobilePODLocationLeave: true, IsMobilePODLeaveLocationStock: true },
} satisfies Partial<SampleTrip>

/** Cash that is advanced, papers of every order, and what the dispatcher has decided about some. */
export const meridox: SampleTrip[] = [
  { ...usual, code: 'UNG-1', driver: 'advance', adjust: withAdvance(2) },
  {
    ...usual,
    code: 'GIAO-1',
    driver: 'byorder',
    done: 1,
    // Copies of one line stay together, so the second and third line found here are orders -2 and
    // -3 of the delivery's first line. The first order stays as it was, which leaves three
    // different states at one stop.
    adjust(record) {
      withOrders(3)!(record)
      const delivery = record.ListLocation[1]
      Object.assign(delivery, arrived())
      const [, waiting, settled] = record.ListGroupProduct.filter(
        ({ CATLocationToID }) => CATLocationToID === delivery.LocationID,
      )
      // Marks go to every line with the same order ID, so that an order with several products has
      // one state throughout.
      const mark = ({ OrderID }: DITOGroupProduct, marks: Partial<DITOGroupProduct>) =>
        record.ListGroupProduct.filter(line => line.OrderID === OrderID).forEach(line => Object.assign(line, marks))
      // The request itself stands in the list of requests.
      mark(waiting, { StatusActionRequestID: 1, TypeOfActionRequestID: 22 })
      // Overwrites the 0 that `withOrders` has set; the request fields of this order stay
      // untouched.
      mark(settled, { StatusActionID: 55 })
    },
  },
  {
    ...usual,
    code: 'DENGHI-1',
    driver: 'asksoffice',
    done: 1,
    // The same three orders at the first delivery, but none of them marked: both action fields are
    // still 0.
    adjust(record) {
      withOrders(3)!(record)
      Object.assign(record.ListLocation[1], arrived())
    },
  },
  {
    ...usual,
    code: 'NHAN-1',
    driver: 'receives',
    fields: { ...usual.fields, TypeOfVehicleID: 6 },
    // The split has to come first, as the suffix it adds decides which orders are returns: with
    // two orders for each line, every second one ends in -2.
    adjust(record) {
      withOrders(2)!(record)
      Object.assign(record.ListLocation[0], { ...arrived(), IsMobileTruckConstraintDriverCheckSO: true })
      for (const line of record.ListGroupProduct)
        Object.assign(line, { CustomOrderKg: 250.5, IsServiceOrderReturn: line.OrderCode?.endsWith('-2') })
    },
  },
  { ...usual, code: 'UNG-300', driver: 'advancemany', adjust: withAdvance(150) },
  {
    ...usual,
    code: 'BANG-1',
    driver: 'boardtools',
    adjust: withOrders(1),
    settings: { IsMobileTruckAllowScanBD10: true, IsMobileTruckCheckToCompleteTrip: true },
    fields: {
      ...usual.fields,
      IsMobileTruckAllowDropHub: true,
      IsMobileTruckUsingBarcode: true,
      IsMobileShowDrivingDirections: true,
      IsHasOrderDocument: true,
      IsCompletedMobile: true,
      TypeOfTripID: 1,
      SubDriverName1: 'Phan Văn Khải',
      Note: 'Gọi kho trước khi đến 30 phút.',
    },
  },
]
