/*
 * Answers what is owed of returnable packaging and which transports moved it, along with the lists
 * to filter by. Nothing is stored: quantities are calculated from the day and the IDs or positions
 * in the lists, so the same question gets the same quantities again. Debts go through `debitLine`
 * for each warehouse and product, and transports through `tracked`, which walks over the days of
 * the period.
 */
import type {
  CUSLocation,
  CUSProduct,
  PackageDebitGroup,
  PackageTrackingRow,
  VendorRow,
} from '../../../src/records/packaging.ts'
import { carriers } from '../../data/company.ts'
import { shops, warehouses, type Place } from '../../data/places.ts'
import { isChosen } from '../../data/searched.ts'
import { Refusal, type Operations, type Request } from '../../tenant.ts'

const products: CUSProduct[] = [
  { ID: 61, ProductCode: 'KET24-XANH', ProductName: 'Két nhựa 24 chai xanh' },
  { ID: 62, ProductCode: 'KET20-DO', ProductName: 'Két nhựa 20 chai đỏ' },
  { ID: 63, ProductCode: 'CHAI330-NAU', ProductName: 'Chai thủy tinh 330 ml nâu' },
  { ID: 64, ProductCode: 'BINH19L', ProductName: 'Bình nước 19 lít' },
  { ID: 65, ProductCode: 'KEG30L', ProductName: 'Keg thép 30 lít' },
  { ID: 66, ProductCode: 'PALLET-GO', ProductName: 'Pallet gỗ 1 x 1,2 m' },
  { ID: 67, ProductCode: 'PALLET-NHUA', ProductName: 'Pallet nhựa 1 x 1,2 m' },
]

const vendors: VendorRow[] = carriers.map(({ id, code, name }) => ({ ID: id, CustomerCode: code, CustomerName: name }))

const locationRow = ({ id, code, name }: Place): CUSLocation => ({
  ID: id,
  LocationID: id,
  LocationCode: code,
  LocationName: name,
})

/**
 * In milliseconds. A time divided by this and rounded down is the number of its day since 1970, in
 * UTC. Both `GetPackageDebits` and `tracked` count in such days.
 */
const day = 86_400_000

/**
 * The empties that a distributor of a warehouse owes at the end of a day: another number for each day, but always the
 * same for one day.
 */
const balance = (seed: number, date: number) =>
  Math.round(180 * Math.sin(date / 5 + seed) + 90 * Math.cos(date / 11 + seed * 3) + (seed % 7) * 40)

/**
 * Makes the figures of a day agree: closing is opening plus outbound minus inbound. With opening
 * 100, closing 130 and 48 exchanged, 48 come in and 78 go out, and 100 + 78 - 48 = 130. As
 * `balance` depends on seed and day alone, the closing of one day is the opening of the next.
 */
function debitLine(product: CUSProduct, warehouse: Place, date: number) {
  const seed = product.ID * 7 + warehouse.id
  const [opening, closing] = [balance(seed, date - 1), balance(seed, date)]
  const exchanged = 24 * (1 + (seed % 9))
  // One seed in four has adjustments. Then 120 at the beginning and 12 on the day make 132 in
  // total, which is why the factors below are 10 and 11.
  const deposit = seed % 4 === 0 ? 12 : 0
  return {
    ProductCode: product.ProductCode,
    QuantityInDebit: opening,
    TotalInBound: exchanged + Math.max(opening - closing, 0),
    TotalOutBound: exchanged + Math.max(closing - opening, 0),
    AdjustmentQuantity: deposit,
    BeginningAdjust: deposit * 10,
    CumulativeAdjust: deposit * 11,
    CloseQuantityPC: closing,
  }
}

interface DebitRequest {
  filter: { CATLocationFromIDs: number[]; ProductIDs: number[]; DateFilter: string }
}

interface TrackingRequest {
  filter: {
    DateFrom: string
    DateTo: string
    ListVendorID: number[]
    ListCUSLocationFromID: number[]
    ListCUSLocationToID: number[]
    ListProductID: number[]
    ListTypeGroupProductID: number[]
  }
}

function tracked({ filter }: TrackingRequest): PackageTrackingRow[] {
  const [first, last] = [Date.parse(filter.DateFrom), Date.parse(filter.DateTo)]
  // Exactly 90 days still pass, which makes at most 91 days with three transports each. Dates that
  // cannot be parsed become NaN, pass both comparisons and end in an empty list, since the loop
  // never starts.
  if (last < first || last > first + 90 * day)
    throw new Refusal(400, { ErrorMessage: 'Khoảng thời gian không hợp lệ.' })
  const rows: PackageTrackingRow[] = []
  // From the latest day to the earliest, both included, so the rows need no sorting.
  for (let date = Math.floor(last / day); date >= Math.floor(first / day); date--) {
    for (let trip = 0; trip < 3; trip++) {
      // Chooses by day and transport, with another step for each list so that they do not move in
      // line. Day 20000 and transport 1 with step 2 give 40005 % 7 = 0, the first of the seven
      // products.
      const pick = <Row>(list: Row[], step: number) => list[(date * step + trip * 5) % list.length]
      const [carrier, product, from, to] = [pick(vendors, 1), pick(products, 2), pick(warehouses, 3), pick(shops, 5)]
      // The product group is not part of a row. It follows from the transport: 0 and 2 belong to
      // group 1, and 1 belongs to group 2.
      const wanted =
        isChosen(filter.ListVendorID, carrier.ID) &&
        isChosen(filter.ListProductID, product.ID) &&
        isChosen(filter.ListCUSLocationFromID, from.id) &&
        isChosen(filter.ListCUSLocationToID, to.id) &&
        isChosen(filter.ListTypeGroupProductID, 1 + (trip % 2))
      if (!wanted) continue
      // Day 20000 and transport 1 give 24 * (10 + 33) = 1032 pieces. The warning is the one value
      // that depends on the present time: only transport 0 gets it, once its day began more than
      // five days ago.
      rows.push({
        VendorCode: carrier.CustomerCode,
        ProductCode: product.ProductCode,
        Quantity: 24 * (10 + ((date * 7 + trip * 13) % 60)),
        IsWarningLate: Date.now() - date * day > 5 * day && trip === 0,
        LocationFromCode: from.code,
        LocationToCode: to.code,
      })
    }
  }
  return rows
}

/** What customers owe of crates, bottles and pallets. */
export const packaging: Operations = {
  GetPackageDebits: ({ body: { filter } }: Request<DebitRequest>): PackageDebitGroup[] => {
    const date = Math.floor(Date.parse(filter.DateFilter) / day)
    const lines = products.filter(({ ID }) => isChosen(filter.ProductIDs, ID))
    // Each chosen warehouse gets a group with a line for each chosen product, whatever the balance
    // is.
    return warehouses
      .filter(({ id }) => isChosen(filter.CATLocationFromIDs, id))
      .map(warehouse => ({
        StockCodeName: `${warehouse.code} - ${warehouse.name}`,
        ListDetail: lines.map(product => debitLine(product, warehouse, date)),
      }))
  },
  GetPackageTracking: ({ body }: Request<TrackingRequest>) => tracked(body),

  // The same warehouses and products serve several operations. Places have to go through
  // `locationRow` first, while `products` and `vendors` already have the shape of the answer.
  App_CUSLocation_List: () => warehouses.map(locationRow),
  App_CUSProduct_List: () => products,
  AppCommonFilter_CUSLocation_List: () => warehouses.map(locationRow),
  AppCommonFilter_CUSLocationTo_List: () => shops.map(locationRow),
  AppCommonFilter_CUSProduct_List: () => products,
  AppCommonFilter_Vendor_List: () => vendors,
}
