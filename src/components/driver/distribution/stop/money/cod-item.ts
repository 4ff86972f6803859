import { paidIn } from '@/records/cod'
import type { OrderPayment } from '@/records/money'
import { distinctByField } from '@/services/values'
import type { AtStop, PaymentType } from '../../../trip/stop/stop-session'
import { isPlain, said } from './payments'

/** The entries of the payment form. The whole record goes to the server. */
export interface CODItem {
  Price: number
  Note: string
  StatusID: number
  /** The ways to pay that the form offers, and the one chosen. */
  listPaymentType?: PaymentType[]
  isAllowChangePaymentMethod?: boolean
  paymentTypeID?: number
  /** The companies that may receive a transfer, and the one chosen. */
  isAllowChangeCustomerBanking?: boolean
  listCustomerBanking?: Company[]
  customerBankingID?: number
  /** The payment is for all orders of the stop. */
  isConfirmAll?: boolean
  /** Tenants with rules of their own. */
  isDulvec?: boolean
  isGwendora?: boolean
  isYut?: boolean
  isLorbacent?: boolean
  OrderID?: number
}

/** The entries while the form is open: an emptied amount is null. */
export type CODEntry = Omit<CODItem, 'Price'> & { Price: number | null }

interface Company {
  ID?: number
  Name?: string
}

/** The record for the server: without a payment there is no amount. */
export const asPaid = (item: CODEntry): CODItem => ({
  ...item,
  Price: item.paymentTypeID === paidIn.nothing ? 0 : (item.Price ?? 0),
})

/**
 * The ways to pay in one form. Each form gets a list of its own, since some add to it. "Nothing" also shows where the
 * order itself already has it.
 */
export function paymentTypes(
  { paymentTypes: types }: AtStop,
  own?: number | null,
  withNothing = own === paidIn.nothing,
): PaymentType[] {
  const isThere = types.some(({ ID }) => ID === paidIn.nothing)
  return withNothing && !isThere ? [...types, { ID: paidIn.nothing, Name: 'Không thu tiền' }] : types
}

interface Given {
  /** The orders that are paid. */
  orders: OrderPayment[]
  /** How the order is to be paid by its contract. */
  type?: number | null
  /** "Nothing" is one of the ways to pay. */
  withNothing?: boolean
  marks?: Partial<CODItem>
}

/** A new confirmation, as the form opens with it. The trip decides which choices there are. */
export function newCODItem(session: AtStop, Price: number, { orders, type, withNothing, marks }: Given): CODItem {
  if (isPlain(session)) return { Note: '', Price, StatusID: said.collected }
  const { trip, tenant } = session
  const listPaymentType = paymentTypes(session, type, withNothing)
  const item: CODItem = {
    Note: '',
    Price,
    StatusID: said.collected,
    listPaymentType,
    isConfirmAll: false,
    isDulvec: !!tenant.IsDulvec,
    isGwendora: !!tenant.IsGwendora,
    isAllowChangePaymentMethod: !!trip.IsMobileTruckConfirmCODDeliveryAllowChangePaymentMethod,
    isAllowChangeCustomerBanking: !!trip.IsMobileTruckConfirmCODDeliveryAllowChangeCustomerBanking,
    ...marks,
  }
  if (item.isAllowChangePaymentMethod) item.paymentTypeID = type || listPaymentType[0]?.ID
  if (!item.isAllowChangeCustomerBanking) return item
  const listCustomerBanking = companiesOf(session, orders)
  return { ...item, listCustomerBanking, customerBankingID: listCustomerBanking[0]?.ID }
}

/** The companies that may receive a transfer: the trip's own customer, then the owners of the orders. */
function companiesOf({ trip }: AtStop, orders: OrderPayment[]): Company[] {
  const lines = orders.flatMap(({ OrderID }) => trip.ListGroupProduct.find(line => line.OrderID === OrderID) ?? [])
  const owner = { ID: lines[0]?.CustomerID, Name: lines.map(({ CustomerShortName }) => CustomerShortName).join(', ') }
  return distinctByField([{ ID: trip.SYSCustomerID, Name: trip.SYSCustomerShortName }, owner], 'ID').filter(
    ({ ID }) => ID,
  )
}
