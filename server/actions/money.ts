import type { DITOLocation, TripSurvey } from '../../src/records/distribution.ts'
import type { CollectedMoney } from '../../src/records/money.ts'
import { sum } from '../../src/services/values.ts'
import type { Trip } from '../data/distribution.ts'
import { atStop, lineStatus, refuse, stopStatus, type AtStop, type Outcome, type Rule, type Rules } from './rules.ts'

const notCollected = 1
const collected = 2
/** The driver has checked the goods that the warehouse gives him. */
const confirmedByDriver = 2
/** The warehouse has released a pick-up. */
const released = 3

type Money = AtStop<{
  OrderID?: number
  CODItem?: CollectedMoney
  /** How it was paid, where the driver was asked. */
  InputInt1?: number
  Note?: string
  ReasonNote?: string
  /** An order, and its lines with the delivered quantities. */
  ID?: number
  ListGroup?: { ID: number; QuantityBBGN: number }[]
  ListTripSurvey?: TripSurvey[]
}>

/** Allows an action from the arrival on, also after the departure: some drivers confirm their cash only in the evening. */
const afterArrival = (rule: (asked: Money) => Outcome): Rule =>
  atStop((asked: Money) =>
    asked.stop.DITOLocationStatusID > stopStatus.planned ? rule(asked) : refuse('Vui lòng thao tác đến điểm trước.'),
  )

/** Stores what the driver says about an order's money, and adds up the trip's sums again. */
function notePayment(
  record: Trip['record'],
  stop: DITOLocation,
  order: number,
  { StatusID, Price = 0, Note }: CollectedMoney = {},
  paymentType?: number,
) {
  const payments = stop.ListPaymentDirect ?? []
  const payment = payments.find(({ OrderID }) => OrderID === order)
  if (!payment) return
  Object.assign(payment, {
    StatusOfOrderDirectPaymentID: StatusID ?? null,
    DataCOD: StatusID ? { StatusID, Price, Note } : null,
    ...(paymentType && { TypeOfContractPaymentID: paymentType }),
  })
  for (const cod of record.ListCOD ?? []) if (cod.OrderCode === payment.OrderCode) cod.CODByDriver = Price
  record.CODPriceTotal = sum(record.ListCOD ?? [], 'CODByDriver')
  // Once the driver has said something about every order, he may leave.
  if (!isOwed(stop))
    Object.assign(stop, { IsMobileTruckConfirmCODDelivery: false, IsMobileTruckConstraintDirectPayment: false })
}

/** Whether the driver has still to say of an order if it was paid. */
export const isOwed = ({ ListPaymentDirect }: DITOLocation) =>
  !!ListPaymentDirect?.some(payment => !payment.StatusOfOrderDirectPaymentID)

const oneOrder = afterArrival(({ trip: { record }, stop, action: { OrderID, CODItem, InputInt1 } }) => {
  if (!CODItem || !stop.ListPaymentDirect?.some(payment => payment.OrderID === OrderID))
    return refuse('Đơn hàng không có tiền cần thu tại điểm này.')
  notePayment(record, stop, OrderID!, CODItem, InputInt1)
})

/** Whether the freight of an order was paid. One tenant's app names the order alone, so stop and amount are looked up. */
const freight =
  (StatusID: number): Rule =>
  asked => {
    const { OrderID, ReasonNote: Note } = asked.action as Money['action']
    const owing = asked.trip.record.ListLocation.flatMap(stop =>
      (stop.ListPaymentDirect ?? []).map(payment => ({ stop, ...payment })),
    )
    const order = owing.find(payment => payment.OrderID === OrderID)
    const CODItem = { StatusID, Price: StatusID === collected ? order?.RoutePrice : 0, Note }
    return oneOrder({
      ...asked,
      action: { OPSLocationID: order?.stop.ID, CODItem, ...asked.action } as Money['action'],
    })
  }

/** What a driver collects at a stop, and the goods that he confirms with it. */
export const money: Rules = {
  confirmpaymentorder: freight(collected),
  confirmnopaymentorder: freight(notCollected),
  confirmpaymentcod: oneOrder,
  /** What the driver has said about single orders stays. */
  confirmpaymentcodall: afterArrival(({ trip: { record }, stop, action: { Note, InputInt1 } }) => {
    for (const { OrderID, RoutePrice, DataCOD } of stop.ListPaymentDirect ?? [])
      if (!DataCOD?.StatusID)
        notePayment(record, stop, OrderID, { StatusID: collected, Price: RoutePrice, Note }, InputInt1)
  }),
  confirmCOD7pk: afterArrival(({ trip: { record }, stop, lines, action: { ListID = [], ListTripSurvey } }) => {
    const orders = lines.filter(({ OrderID }) => ListID.includes(OrderID))
    if (!orders.length) return refuse('Vui lòng chọn ít nhất 1 đơn hàng.')
    for (const line of orders) {
      line.DITOGroupProductStatusID = lineStatus.delivered
      notePayment(record, stop, line.OrderID, { StatusID: collected, Price: line.RoutePrice })
    }
    if (ListTripSurvey) record.ListTripSurvey = ListTripSurvey
  }),

  confirmPick: afterArrival(({ stop, lines }) => {
    for (const line of lines) line.ConfirmStatusID = confirmedByDriver
    stop.DriverConfirmPickStatusID = released
  }),
  confirmDeliveryAndCod: afterArrival(({ trip: { record }, stop, lines, action }) => {
    const { ID, ListGroup = [], CODItem, InputInt1 } = action
    const named = lines.filter(line => ListGroup.some(({ ID }) => ID === line.ID))
    if (!named.length) return refuse('Hàng không thuộc điểm này.')
    for (const line of named) {
      const { QuantityBBGN } = ListGroup.find(({ ID }) => ID === line.ID)!
      Object.assign(line, { QuantityBBGN, QuantityReturn: Math.max(0, (line.QuantityTranfer ?? 0) - QuantityBBGN) })
      line.DITOGroupProductStatusID = lineStatus.delivered
    }
    // A single order pays the amount in the form, several pay what each of them owes.
    if (ID) notePayment(record, stop, ID, CODItem ?? { StatusID: collected }, InputInt1)
    else
      for (const { OrderID, RoutePrice } of stop.ListPaymentDirect ?? [])
        notePayment(record, stop, OrderID, { StatusID: collected, Price: RoutePrice }, InputInt1)
  }),
  unConfirmDeliveryAndCod: afterArrival(({ trip: { record }, stop, lines }) => {
    for (const line of lines)
      Object.assign(line, {
        DITOGroupProductStatusID: lineStatus.picked,
        QuantityBBGN: line.QuantityTranfer,
        QuantityReturn: 0,
      })
    for (const { OrderID } of stop.ListPaymentDirect ?? []) notePayment(record, stop, OrderID)
    record.ListGroupProduct = record.ListGroupProduct.filter(line => !(line.IsGroupReturn && lines.includes(line)))
  }),
}
