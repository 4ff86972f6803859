/*
 * Lets a customer see and confirm the quantities loaded or delivered at a stop. For site trips,
 * `goodsAt` finds the stop with its lines, `toConfirm` shapes them for the app and `confirm`
 * writes the answer back. Container trips take a shorter way through `containerStop`.
 * Confirmations change the lines and stops that were found, so no separate store has to be kept in
 * step.
 */
import type { DITOLocation } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { linesAt } from '../../actions/rules.ts'
import { ownCustomer } from '../../data/company.ts'
import { siteContainerTrips } from '../../data/container.ts'
import { siteTrips } from '../../data/distribution.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/**
 * The status is set on the line itself by `confirm`, which later reads it from all lines of the
 * stop.
 */
type Line = DITOGroupProduct & { QuantityConfirmStatusID?: number }
type Stop = DITOLocation & { IsCustomerConfirmed?: boolean; IsCustomerStockConfirmed?: boolean }

interface ConfirmedLine {
  ID: number
  VolumeBBGN: number
  VolumeTranfer: number
  VolumeReturn?: number
  ReasonDeliveryID?: number
  ReasonDeliveryNote?: string
}
type Update = Request<{ opsLocationID: number; products: ConfirmedLine[] }>

/** The goods that are loaded or delivered at a stop: all, and those of the customer. */
function goodsAt(tenant: Tenant, stopID: number) {
  // Only the stop's ID is known here, so the first trip with such a stop counts. An unknown stop
  // gives no `stop` and two empty lists.
  const isThere = ({ ID }: { ID: number }) => ID === stopID
  const trip = siteTrips(tenant).find(({ record }) => record.ListLocation.some(isThere))
  const stop: Stop | undefined = trip?.record.ListLocation.find(isThere)
  const all: Line[] = trip && stop ? linesAt(trip, stop) : []
  return { stop, all, lines: all.filter(line => line.CustomerID === ownCustomer.id) }
}

/**
 * Proposes a quantity where none is entered yet. `||` is needed because 0 stands for not entered:
 * plan 20, transferred 18 and `QuantityBBGN` 0 propose 18, and with nothing transferred either,
 * 20. `LO-` takes the last three digits of the ID without padding, so 1005 gives LO-5.
 */
const toConfirm = (line: Line) => ({
  ID: line.ID,
  OrderID: line.OrderID,
  OrderCode: line.OrderCode,
  GroupOfProductCode: line.GroupOfProductCode,
  ProductCode: line.ProductCode,
  UOM: line.Unit,
  OpsGroupNote1: `LO-${line.ID % 1000}`,
  Volume: line.QuantityPlan,
  VolumeTranfer: line.QuantityTranfer || line.QuantityPlan,
  VolumeBBGN: line.QuantityBBGN || line.QuantityTranfer || line.QuantityPlan,
  VolumeReturn: line.QuantityReturn ?? 0,
  IsOverTransfer: line.IsOverTransfer ?? true,
  IsCreateOrderReturn: line.IsCreateOrderReturn ?? false,
  TypeOfActionRequestID: line.TypeOfActionRequestID,
  QuantityConfirmStatusID: line.QuantityConfirmStatusID,
})

/** Stores what the customer confirms, order by order. Once all lines are confirmed, those of others too, the stop is. */
function confirm(
  { tenant, body: { opsLocationID, products } }: Update,
  mark: 'IsCustomerConfirmed' | 'IsCustomerStockConfirmed',
) {
  const { stop, all, lines } = goodsAt(tenant, opsLocationID)
  if (!stop) return { Error: 'Điểm không thuộc chuyến này.' }
  // Looks among the customer's own lines only, so the ID of another customer's line is refused
  // even if it is at this stop.
  for (const sent of products) {
    const line = lines.find(({ ID }) => ID === sent.ID)
    if (!line) return { Error: 'Hàng không thuộc điểm này.' }
    const { VolumeTranfer, VolumeBBGN, VolumeReturn, ReasonDeliveryID, ReasonDeliveryNote } = sent
    // `Object.assign` copies undefined too, so a confirmation without a reason clears an earlier
    // one.
    Object.assign(line, { ReasonDeliveryID, ReasonDeliveryNote, QuantityConfirmStatusID: 1 })
    // Loading settles what was transferred. Delivery settles what was received and what goes back,
    // and leaves the transferred quantity alone.
    if (mark === 'IsCustomerStockConfirmed') line.QuantityTranfer = VolumeTranfer
    else Object.assign(line, { QuantityBBGN: VolumeBBGN, QuantityReturn: VolumeReturn })
  }
  // Goes by `all`, not `lines`: if the customer's two lines are confirmed but a third belongs to
  // someone else and is not, the stop stays open. A stop without any lines counts as confirmed.
  const IsAllConfirmed = all.every(({ QuantityConfirmStatusID }) => QuantityConfirmStatusID)
  stop[mark] = IsAllConfirmed
  return { IsAllConfirmed }
}

/**
 * Finds a container stop by whatever the caller knows of it. Without `tripID` the comparison
 * becomes `ID === ID` and admits every trip. Lines are matched by `LocationToID`, so only goods to
 * be delivered at the stop are found, not those loaded there.
 */
function containerStop(tenant: Tenant, isStop: (stop: { ID: number; LocationID: number }) => boolean, tripID?: number) {
  const record = siteContainerTrips(tenant)
    .map(trip => trip.record)
    .find(({ ID, ListLocation }) => (tripID ?? ID) === ID && ListLocation.some(isStop))
  const stop = record?.ListLocation.find(isStop)
  return { stop, lines: record?.ListGroupProduct.filter(({ LocationToID }) => LocationToID === stop?.LocationID) ?? [] }
}

/** Confirmations of a customer at a stop. They go into the records that the driver has too. */
export const receipt: Operations = {
  Customer_Distribution_DeliveryProductList: ({ tenant, body }: Request<{ opsLocationID: number }>) =>
    goodsAt(tenant, body.opsLocationID).lines.map(toConfirm),
  Customer_Distribution_StockProductList({ tenant, body }: Request<{ masterID: string; locationID: number }>) {
    // The location alone would not tell which trip is meant, so the trip is found first and then
    // its stop, whose ID is what `goodsAt` needs. `masterID` comes as text, hence `Number`.
    const trip = siteTrips(tenant).find(({ record }) => record.ID === Number(body.masterID))
    const stop = trip?.record.ListLocation.find(({ LocationID }) => LocationID === body.locationID)
    return stop ? goodsAt(tenant, stop.ID).lines.map(toConfirm) : []
  },
  Customer_Distribution_DeliveryProduct_Update: (request: Update) => confirm(request, 'IsCustomerConfirmed'),
  Customer_Distribution_StockProduct_Update: (request: Update) => confirm(request, 'IsCustomerStockConfirmed'),

  Customer_Container_DeliveryProductList: ({ tenant, body }: Request<{ masterID: string; locationID: number }>) =>
    containerStop(tenant, ({ LocationID }) => LocationID === body.locationID, Number(body.masterID)).lines.map(
      line => ({
        ID: line.ID,
        OrderID: line.OrderID,
        OrderCode: line.OrderCode,
        ContainerNo: `CONT${line.OPSContainerID}`,
        GroupOfProductCode: line.GroupProductCode,
        ProductCode: line.ProductCode,
        UOM: line.Unit,
        Volume: line.QuantityPlan,
        VolumeBBGN: line.QuantityBBGN || line.QuantityPlan,
        IsOverTransfer: true,
      }),
    ),
  Customer_Container_DeliveryProduct_Update({ tenant, body: { opsLocationID, products } }: Update) {
    const { stop, lines } = containerStop(tenant, ({ ID }) => ID === opsLocationID)
    if (!stop) return { Error: 'Điểm không thuộc chuyến này.' }
    // A line that was not sent keeps its quantity, and a sent ID that is not at this stop has no
    // effect. A sent 0 is stored, since `??` replaces only null and undefined.
    for (const line of lines)
      line.QuantityBBGN = products.find(({ ID }) => ID === line.ID)?.VolumeBBGN ?? line.QuantityBBGN
    // Unlike `confirm`, this marks the stop at once, without a status on each line.
    Object.assign(stop, { IsCustomerConfirmed: true })
    return {}
  },
}
