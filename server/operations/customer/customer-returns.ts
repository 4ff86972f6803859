/*
 * Lets a customer send goods back on a trip, in an order of their own or added to an earlier one,
 * and later change or delete the lines. One operation does all of this, chosen by `ActionType`,
 * and works on `ListGroupProductReturn` in the trip's record. New lines are built by `lineOf` and
 * handed to `fetchBack` together with the trip.
 */
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { ownCustomer } from '../../data/company.ts'
import { findTrip } from '../../data/distribution.ts'
import { fetchBack, hasNumber, nextLineID } from '../../data/office-lines.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/** Crates are counted, pallets measured, scrap weighed. */
const goods = [
  { ID: 61, ProductCode: 'KET24-XANH', ProductName: 'Két nhựa 24 chai xanh', TypeOfPackingID: 44 },
  { ID: 62, ProductCode: 'KET20-DO', ProductName: 'Két nhựa 20 chai đỏ', TypeOfPackingID: 44 },
  { ID: 64, ProductCode: 'BINH19L', ProductName: 'Bình nước 19 lít' },
  { ID: 67, ProductCode: 'PALLET-NHUA', ProductName: 'Pallet nhựa 1 x 1,2 m', PackingID: 43 },
  { ID: 68, ProductCode: 'GIAY-VUN', ProductName: 'Giấy vụn, bìa cứng', TypeOfPackingID: 42 },
]

interface Sent {
  CatLocationFromID: number
  CatLocationToID: number
  CusPartFromID: number
  ProductID: number
  Quantity: number
  VCFTransfer: number
  CBM: number
  Ton: number
}
/**
 * The `ActionType` decides which optional fields count: both kinds of creating read
 * `ListObjGroupProduct`, `createGroupReturn` also `OrderID`, `deleteGroupReturn` reads `ListID`,
 * and a change of quantity needs `ObjGroupProduct`.
 */
interface Action {
  ActionType: string
  MasterID: number
  OrderID?: number
  ListObjGroupProduct?: Sent[]
  ObjGroupProduct?: { OPSProductID: number; ProductionReturn: number }
  ListID?: number[]
}

/**
 * Builds a line for the order that the caller names, new or existing. The product has to be one of
 * `goods`, or the destructuring throws. Planned and returned quantity both start at what was sent,
 * while `QuantityTranfer` and `QuantityBBGN` start at 0.
 */
const lineOf = (tenant: Tenant, sent: Sent, order: { OrderID: number; OrderCode: string }): DITOGroupProduct => {
  const { ProductCode, ProductName } = goods.find(({ ID }) => ID === sent.ProductID)!
  const { Quantity, VCFTransfer, CBM, Ton, CatLocationFromID, CatLocationToID } = sent
  return {
    ...order,
    ...{ ProductCode, ProductName, VCFTransfer, CBM, Ton, Quantity },
    ID: nextLineID(tenant),
    CustomerID: ownCustomer.id,
    CustomerShortName: ownCustomer.name,
    Unit: 'Cái',
    CATLocationFromID: CatLocationFromID,
    CATLocationToID: CatLocationToID,
    QuantityPlan: Quantity,
    QuantityTranfer: 0,
    QuantityBBGN: 0,
    QuantityReturn: Quantity,
    DITOGroupProductStatusID: 217,
  }
}

/** Goods that a customer sends back on a trip. The driver finds them on his. */
export const customerReturns: Operations = {
  Customer_Distribution_ListProductByGroupID: () => goods.map(product => ({ ...product, GroupOfProductID: 7 })),

  Customer_Distribution_GroupReturn_Action({ body: { action }, tenant, account }: Request<{ action: Action }>) {
    const { ActionType, MasterID, OrderID, ListObjGroupProduct = [], ObjGroupProduct, ListID = [] } = action
    const trip = findTrip({ tenant, account }, MasterID)
    if (!trip) return { Error: 'Chuyến không còn tồn tại.' }
    // Puts a new list into the record when there is none, so that the `splice` below changes the
    // record itself and not a passing array.
    const lines = (trip.record.ListGroupProductReturn ??= [])
    const add = (order: { OrderID: number; OrderCode: string }) =>
      fetchBack(
        trip,
        ListObjGroupProduct.map(sent => lineOf(tenant, sent, order)),
      )

    if (ActionType === 'createOrderReturn') {
      // The order takes its number from `nextLineID`, as its lines do. Number 5001 would give the
      // code TH5001, which is all that the app gets back.
      const OrderID = nextLineID(tenant)
      const OrderCode = `TH${OrderID}`
      add({ OrderID, OrderCode })
      return { OutputString1: OrderCode }
    }
    if (ActionType === 'createGroupReturn') {
      // An order is known only through its lines: once the last of them is deleted, nothing more
      // can be added to it.
      const order = lines.find(line => line.OrderID === OrderID)
      if (!order) return { Error: 'Đơn trả về không còn tồn tại.' }
      add({ OrderID: order.OrderID, OrderCode: order.OrderCode! })
      return {}
    }
    // Whatever is neither a creation nor `deleteGroupReturn` ends here as a change of quantity,
    // and looks for its line by `OPSProductID` instead of `ID`.
    const line = lines.find(
      ActionType === 'deleteGroupReturn'
        ? ({ ID }) => ListID.includes(ID)
        : hasNumber('OPSProductID', [ObjGroupProduct!.OPSProductID]),
    )
    if (!line) return { Error: 'Chi tiết đơn không còn tồn tại.' }
    if (ActionType === 'deleteGroupReturn') lines.splice(lines.indexOf(line), 1)
    else line.QuantityReturn = ObjGroupProduct!.ProductionReturn
    return {}
  },
}
