import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { atStop, refuse, type Asked, type AtStop, type Outcome, type Rules } from './rules.ts'

type Lines = { ListGroup?: DITOGroupProduct[] }
/** The lines of all orders of a stop, or of the one with `OrderID`. `NumberData` is its weight, if it was weighed as a whole. */
type Received = Lines & { OrderID?: number; NumberData?: number }

const received = [
  'QuantityTranfer',
  'VCFTransfer',
  'QuantityConfigTransfer',
  'InvoiceNote',
  'RON',
  'ReimbursementPrice',
  'ReasonGetID',
  'ReasonGetNote',
] as const
const delivered = ['QuantityBBGN', 'VCFBBGN', 'QuantityConfigBBGN', 'ReasonDeliveryID', 'ReasonDeliveryNote'] as const

/** Stores these fields of the posted lines. If one line is not of this trip or has a fault, none is stored. */
function store(
  { trip, action: { ListGroup = [] } }: Asked<Lines>,
  fields: readonly (keyof DITOGroupProduct)[],
  faultOf: (line: DITOGroupProduct) => string | undefined | false,
): Outcome {
  const known = new Map(trip.record.ListGroupProduct.map(line => [line.ID, line]))
  for (const line of ListGroup) {
    if (!known.has(line.ID)) return refuse('Hàng không thuộc chuyến này.')
    const fault = faultOf(line)
    if (fault) return refuse(`<b>${line.ProductName ?? line.ProductCode}</b>: ${fault}`)
  }
  for (const line of ListGroup)
    Object.assign(
      known.get(line.ID)!,
      Object.fromEntries(fields.filter(field => field in line).map(field => [field, line[field]])),
    )
}

const faultOfQuantity = (quantity?: number | null) => !((quantity ?? -1) >= 0) && 'sản lượng không hợp lệ.'

/** Quantities that the driver counts at his stops. */
export const goods: Rules = {
  editgroupstock: atStop((asked: AtStop<Received>) => {
    const { OrderID, NumberData } = asked.action
    const orderLines = asked.lines.filter(line => !OrderID || line.OrderID === OrderID)
    const faultOfOrder = ({ ID }: DITOGroupProduct) =>
      !orderLines.some(line => line.ID === ID) && 'hàng không thuộc đơn này.'
    const refused = store(asked, received, line => faultOfQuantity(line.QuantityTranfer) || faultOfOrder(line))
    if (refused) return refused
    asked.stop.IsQuantityChanged = true
    // All that was taken on board is to be delivered.
    for (const line of orderLines)
      Object.assign(
        line,
        { QuantityBBGN: line.QuantityTranfer, QuantityReturn: 0 },
        NumberData !== undefined && { CustomOrderKg: NumberData },
      )
  }),
  locationcantpickup: atStop(({ stop, lines }) => {
    stop.IsQuantityChanged = true
    for (const line of lines) Object.assign(line, { QuantityTranfer: 0, QuantityBBGN: 0, QuantityReturn: 0 })
  }),
  editgroupdelivery: (asked: Asked<Lines>) => {
    const { IsMobileTruckChangeQuantityReturn } = asked.trip.record
    const faultOfExcess = ({ QuantityBBGN = 0, QuantityTranfer = 0, IsOverTransfer }: DITOGroupProduct) =>
      !IsOverTransfer && QuantityBBGN > QuantityTranfer && 'sản lượng giao vượt sản lượng đã nhận.'
    const refused = store(asked, delivered, line => faultOfQuantity(line.QuantityBBGN) || faultOfExcess(line))
    if (refused) return refused
    for (const { ID, QuantityReturn } of asked.action.ListGroup ?? []) {
      const line = asked.trip.record.ListGroupProduct.find(other => other.ID === ID)!
      const missing = Math.max(0, (line.QuantityTranfer ?? 0) - (line.QuantityBBGN ?? 0))
      line.QuantityReturn = IsMobileTruckChangeQuantityReturn ? QuantityReturn : missing
    }
  },
}
