/*
 * Records goods that a driver brings back: products picked freely, empties of delivered goods, or
 * part of an order's own quantity. `gengroupreturn` only proposes lines for the app to fill in,
 * and `addgroupreturn` takes such lines back. Empties go through `addReturns` as well, whereas
 * returns within an order are checked line by line with `faultOf` and passed to
 * `returnWithinOrder`.
 */
import { lineStatus } from '../../src/records/goods-lines.ts'
import type { ReturnLine } from '../../src/records/return-line.ts'
import { products } from '../data/company.ts'
import { warehouses } from '../data/places.ts'
import { addReturns, returnWithinOrder, type ReturnedLine } from '../data/returns.ts'
import { goodsRows } from '../data/listed-rows.ts'
import { atStop, refuse, type Asked, type AtStop, type Rules } from './rules.ts'

type Taken = Asked<{ CATLocationID?: number; ListGroupReturn?: ReturnLine[] }>

/**
 * Read once when the module loads, so `warehouses` must have at least one entry by then. Proposed
 * lines and empties both go to this first one.
 */
const stock = { LocationToID: warehouses[0].id, LocationToName: warehouses[0].name }

/** Why one line of a return within the order can't be as the driver says. */
function faultOf(
  { ID, QuantityReturn = 0, ReasonDeliveryID }: ReturnedLine,
  { trip, lines }: AtStop,
): string | undefined {
  const line = lines.find(line => line.ID === ID)
  if (!line) return 'Hàng không thuộc điểm này.'
  const name = `<b>${line.ProductName ?? line.ProductCode}</b>`
  // Both ends are allowed: with 10 transferred, 0 and 10 pass, while -1 and 11 are refused. A line
  // without a transferred quantity can only return 0.
  if (QuantityReturn < 0 || QuantityReturn > (line.QuantityTranfer ?? 0))
    return `Sản lượng trả về của ${name} không hợp lệ.`
  // A quantity of 0 returns nothing, so it needs neither a reason nor the photo asked for below.
  if (QuantityReturn && !ReasonDeliveryID) return `${name} chưa có lý do trả về.`
  if (QuantityReturn && trip.record.IsMobilePODReturnLocationLeave && !line.HasUploadPODReturn)
    return 'Vui lòng chụp hình ảnh hàng trả về.'
}

/** Goods that come back with the driver. */
export const returns: Rules = {
  // Names are looked up in `products` by position, so its first two entries must match those of
  // `goodsRows`. Quantities start at 0 for the driver to fill in, and the trip isn't touched.
  gengroupreturn: () => ({
    ListReturn: goodsRows
      .slice(0, 2)
      .map(
        (
          { ProductID, ProductCode, ProductName, GroupOfProductID, PackingID, PackingName, ListPacking },
          i,
        ): ReturnLine => ({
          ...stock,
          GroupOfProductID,
          GroupOfProductName: products[i].groupName,
          ProductID,
          ProductCode,
          ProductName,
          PackingID,
          PackingName,
          ListPacking,
          Quantity: 0,
          ReturnID: null,
          ReturnLocationID: null,
          IsReturnLocation: false,
        }),
      ),
  }),
  addgroupreturn: ({ trip, action: { CATLocationID, ListGroupReturn = [] } }: Taken) => {
    if (!ListGroupReturn.length) return refuse('Vui lòng nhập sản lượng hàng lấy về.')
    // One incomplete line refuses the whole list, so no part of it is added.
    if (!ListGroupReturn.every(({ ProductID, LocationToID }) => ProductID && LocationToID))
      return refuse('Vui lòng chọn hàng hóa và điểm trả về.')
    addReturns(trip, CATLocationID, ListGroupReturn)
  },
  /** The empties of what has been delivered. */
  genCombineProductReturn: atStop(({ trip, stop, lines }) => {
    const delivered = lines.filter(line => line.DITOGroupProductStatusID === lineStatus.delivered)
    if (!delivered.length) return refuse('Không có hàng thành phẩm đã giao.')
    // One line of empties per delivered line, in the same quantity: 12 delivered of `A1` give 12
    // of `VO-A1`.
    const empties = delivered.map(({ ProductCode, ProductName, QuantityBBGN }) => ({
      ...stock,
      ProductCode: `VO-${ProductCode}`,
      ProductName: `Vỏ ${ProductName}`,
      PackingName: 'Vỏ',
      Quantity: QuantityBBGN,
    }))
    addReturns(trip, stop.LocationID, empties)
  }),
  updateQuantityReturn: atStop((asked: AtStop<{ ListGroup?: ReturnedLine[] }>) => {
    const { ListGroup = [] } = asked.action
    // Every line is checked before any return is recorded, and the driver sees the first fault in
    // the order of his list.
    const fault = ListGroup.map(line => faultOf(line, asked)).find(Boolean)
    if (fault) return refuse(fault)
    returnWithinOrder(asked.trip, ListGroup)
  }),
}
