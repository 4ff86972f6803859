import type { DITOGroupProduct } from '../../src/records/goods-lines.ts'
import { atStop, refuse, type Asked, type AtStop, type Outcome, type Rules } from './rules.ts'

type Lines = { ListGroup?: DITOGroupProduct[] }
/** Of all orders of the stop, or of one, which may have been weighed as a whole. */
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

/** Takes the fields of the posted lines over, if all of them belong to the trip and nothing speaks against any. */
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

const isMissing = (quantity?: number | null) => !((quantity ?? -1) >= 0) && 'sản lượng không hợp lệ.'

/** Quantities that the driver counts at his stops. */
export const goods: Rules = {
  editgroupstock: atStop((asked: AtStop<Received>) => {
    const { OrderID, NumberData } = asked.action
    const own = asked.lines.filter(line => !OrderID || line.OrderID === OrderID)
    const isForeign = ({ ID }: DITOGroupProduct) => !own.some(line => line.ID === ID) && 'hàng không thuộc đơn này.'
    const refused = store(asked, received, line => isMissing(line.QuantityTranfer) || isForeign(line))
    if (refused) return refused
    asked.stop.IsQuantityChanged = true
    // All that was taken on board is to be delivered.
    for (const line of own)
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
    const isTooMuch = ({ QuantityBBGN = 0, QuantityTranfer = 0, IsOverTransfer }: DITOGroupProduct) =>
      !IsOverTransfer && QuantityBBGN > QuantityTranfer && 'sản lượng giao vượt sản lượng đã nhận.'
    const refused = store(asked, delivered, line => isMissing(line.QuantityBBGN) || isTooMuch(line))
    if (refused) return refused
    for (const { ID, QuantityReturn } of asked.action.ListGroup ?? []) {
      const line = asked.trip.record.ListGroupProduct.find(other => other.ID === ID)!
      const missing = Math.max(0, (line.QuantityTranfer ?? 0) - (line.QuantityBBGN ?? 0))
      line.QuantityReturn = IsMobileTruckChangeQuantityReturn ? QuantityReturn : missing
    }
  },
}
