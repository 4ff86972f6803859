/*
 * Lets the driver pick the stock, goods group, product, packing and stand of a returned line from
 * lists that the server sends. A picker shows its list through `chooseRow` and writes the ID and
 * name of the chosen row into the very line it was given, so the caller's form changes in place.
 * The picks build on each other: the group decides which products are listed, and the product
 * brings its packings. A read that answers undefined ends the picker, whereas null is treated as
 * an empty list.
 */
import { chooseRow } from '@/flows/ask'
import { stopKind } from '@/records/distribution'
import type { Packing, ReturnLine } from '@/records/return-line'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { distinct } from '@/services/values'
import type { AtStop } from '../stop/stop-session'

const { DOD } = apiService.url

export interface Stock {
  LocationID: number
  Name: string
  Address?: string
}
interface GoodsGroup {
  GroupProductID: number
  GroupProductName: string
}
type Product = Pick<
  ReturnLine,
  'ProductID' | 'ProductName' | 'ProductCode' | 'PackingID' | 'PackingName' | 'ListPacking'
>

interface Choice<Row> {
  title: string
  id: keyof Row
  text: keyof Row
  /** The line's present value. */
  now: unknown
}

/**
 * `now` is compared strictly with the ID of each row to find the one shown as selected. If none
 * matches, nothing is selected. Undefined comes back when the driver chooses nothing, so callers
 * test the result before they write.
 */
function choose<Row extends object>(rows: Row[], { title, id, text, now }: Choice<Row>): Promise<Row | undefined> {
  const selected = rows.find(row => row[id] === now)
  return chooseRow({
    title,
    rows,
    key: row => row[id],
    // A row without a name shows an empty line instead of the word "undefined".
    lines: row => [String(row[text] ?? '')],
    selected,
    close: 'Đóng',
    search: 'Nhập tìm kiếm',
  })
}

/**
 * Takes the customers of the whole trip, not just of this stop. Goods of customers 7, 7 and 9 give
 * 7 and 9.
 */
const customersOf = ({ trip }: AtStop) => distinct(trip.ListGroupProduct.map(({ CustomerID }) => CustomerID))

/** The groups of goods that can be taken back. Undefined: there are none, and the driver has been told. */
export async function goodsGroups(session: AtStop, isGetDefault: boolean): Promise<GoodsGroup[] | undefined> {
  const groups = await read<GoodsGroup[]>(DOD.App_GroupProductReturn_List, {
    listCustomerID: customersOf(session),
    isGetDefault,
  })
  // Undefined passes on without the message below, while null and an empty list both lead to it.
  // The `?? undefined` only takes null out of the type.
  if (groups === undefined || groups?.length) return groups ?? undefined
  void dialogService.tell('Chưa thiết lập nhóm hàng lấy về.')
  return undefined
}

export const productsOf = ({ GroupOfProductID }: ReturnLine) =>
  read<Product[]>(DOD.App_ProductReturn_List, { groupID: GroupOfProductID })

/**
 * Without a product, the default `{}` sets all six fields to undefined, which clears the line's
 * earlier product and packing.
 */
const takeProduct = (
  line: ReturnLine,
  { ProductID, ProductName, ProductCode, PackingID, PackingName, ListPacking }: Product = {},
) => Object.assign(line, { ProductID, ProductName, ProductCode, PackingID, PackingName, ListPacking })

/** Lists to pick from for a returned line. The choice is written into the line. */
export function returnPickers(session: AtStop, ofOtherOrder: boolean, namesProducts: boolean) {
  const { trip, stop } = session

  async function stock(line: ReturnLine) {
    const stocks = await read<Stock[]>(DOD.App_Stock_List, {
      masterID: trip.ID,
      locationID: stop.LocationID,
      listCatLocationID: trip.ListLocation.filter(({ IsStock }) => IsStock).map(({ LocationID }) => LocationID),
      listCustomerID: customersOf(session),
      isHub: stop.LocationType === stopKind.hub,
    })
    if (stocks === undefined) return
    // The stop itself is not offered as a destination, even if the server lists it.
    const others = (stocks ?? []).filter(({ LocationID }) => LocationID !== stop.LocationID)
    const chosen = await choose(others, {
      title: 'Chọn địa điểm',
      id: 'LocationID',
      text: 'Name',
      now: line.LocationToID,
    })
    if (chosen) Object.assign(line, { LocationToID: chosen.LocationID, LocationToName: chosen.Name })
  }

  async function group(line: ReturnLine) {
    const groups = await goodsGroups(session, ofOtherOrder)
    const chosen =
      groups &&
      (await choose(groups, {
        title: 'Chọn nhóm hàng',
        id: 'GroupProductID',
        text: 'GroupProductName',
        now: line.GroupOfProductID,
      }))
    if (!chosen) return
    Object.assign(line, { GroupOfProductID: chosen.GroupProductID, GroupOfProductName: chosen.GroupProductName })
    // The earlier product belongs to another group.
    takeProduct(line)
    // A failed call counts as no products, so the chosen group stays and the product remains
    // empty. Otherwise the first product is filled in at once: from A and B the line gets A, and
    // `product` can change it later.
    const products = await apiService
      .call<Product[] | null>({ url: DOD.App_ProductReturn_List, data: { groupID: chosen.GroupProductID } })
      .catch(() => null)
    takeProduct(line, products?.[0])
  }

  async function product(line: ReturnLine) {
    const products = await productsOf(line)
    if (products === undefined) return
    const chosen = await choose(products ?? [], {
      title: 'Chọn hàng hóa',
      id: 'ProductID',
      text: namesProducts ? 'ProductName' : 'ProductCode',
      now: line.ProductID,
    })
    // This replaces the packing too, so a unit picked for the earlier product does not stay.
    if (chosen) takeProduct(line, chosen)
  }

  async function packing(line: ReturnLine) {
    // Packings that the line already has are used without a request. Otherwise they are looked up
    // by the line's product and kept in the line. If the product is not listed, the driver sees an
    // empty list.
    if (!line.ListPacking?.length) {
      const products = await productsOf(line)
      if (products === undefined) return
      line.ListPacking = products?.find(({ ProductID }) => ProductID === line.ProductID)?.ListPacking
    }
    const chosen: Packing | undefined = await choose(line.ListPacking ?? [], {
      title: 'Chọn đơn vị',
      id: 'PackingID',
      text: 'PackingName',
      now: line.PackingID,
    })
    if (chosen) Object.assign(line, { PackingID: chosen.PackingID, PackingName: chosen.PackingName })
  }

  return { stock, group, product, packing, stand: standPicker(trip) }
}

/** Asks for the stand that goods go to: one of the vehicle's. */
export const standPicker =
  ({ VehicleID }: { VehicleID?: number }) =>
  async (line: ReturnLine) => {
    const stands = await read<Stock[]>(DOD.App_Stand_List, { vehicleID: VehicleID })
    if (stands === undefined) return
    const rows = stands ?? []
    const selected = rows.find(({ LocationID }) => LocationID === line.ReturnLocationID)
    const lines = ({ Name, Address }: Stock) => [`Bãi xe: ${Name}`, `Địa chỉ: ${Address ?? ''}`]
    const chosen = await chooseRow({
      title: 'Danh sách các bãi xe',
      rows,
      key: ({ LocationID }) => LocationID,
      lines,
      selected,
    })
    // `refusalOf` takes a missing or negative `ReturnLocationID` for no stand, so this is what
    // lets a line marked for a stand through.
    if (chosen) Object.assign(line, { ReturnLocationID: chosen.LocationID, ReturnLocationName: chosen.Name })
  }
