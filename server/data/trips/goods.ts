/*
 * Builds running trips with full quantity data, which differ mainly in the switches that choose a
 * layout. Each comes from `counted`, which sets the common plan and an `adjust` that marks every
 * stop as arrived, doubles the goods lines and fills in their details. A trip may pass overrides
 * for the plan, and an `adjust` of its own runs last, on lines that are already complete.
 */
import type { DITOMaster } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { arrived } from '../arrived.ts'
import { products } from '../company.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** A trip whose driver stands at all stops at once, with everything on board. */
function counted(
  code: string,
  driver: string,
  switches: Partial<DITOMaster>,
  overrides: Partial<SampleTrip> = {},
): SampleTrip {
  // Overrides replace whole properties: one with `fields` would drop the switches merged here.
  return {
    code,
    driver,
    site: 'mekong',
    state: 'running',
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 3),
    fields: { IsMobileTruckAllowChangeQuantity: true, ...switches },
    ...overrides,
    // Stands after the spread of `overrides`, so that an `adjust` from there does not replace this
    // one but is called at its end.
    adjust(record) {
      for (const stop of record.ListLocation) Object.assign(stop, arrived())
      // `map` finishes before `push` adds anything, so only the original lines are copied. The
      // copies plan 25 each, whatever the original had.
      record.ListGroupProduct.push(
        ...record.ListGroupProduct.map((line, i) => ({ ...line, ID: line.ID * 10 + i, QuantityPlan: 25 })),
      )
      // Runs after the doubling, so that copies get details too, and their quantities follow their
      // own plan of 25.
      record.ListGroupProduct.forEach((line, i) => Object.assign(line, detailsOf(line, i)))
      overrides.adjust?.(record)
    },
  }
}

/**
 * Every quantity starts out equal to the plan, as if nothing had been corrected yet. The product's
 * position in `products` gives its ID: the first is 301, the third 303, and a code that is not
 * found gives 300. `i` counts through originals and copies alike, so DN codes run on from DN-8100,
 * and every other line has `IsOverTransfer`.
 */
const detailsOf = (line: DITOGroupProduct, i: number): Partial<DITOGroupProduct> => ({
  ProductID: 301 + products.findIndex(({ code }) => code === line.ProductCode),
  GroupOfProductID: 31,
  PackingID: 1,
  DNCode: `DN-${8100 + i}`,
  ORDLocationToID: line.CATLocationToID,
  ORDLocationToName: line.LocationToName,
  QuantityProduct: line.QuantityPlan,
  Quantity: line.QuantityPlan,
  QuantityTranfer: line.QuantityPlan,
  QuantityBBGN: line.QuantityPlan,
  IsOverTransfer: i % 2 === 0,
})

/**
 * Two trips use these lists. Spreading copies only the outer object, so both hold the same arrays,
 * and a change made in place would show in both.
 */
const columns = {
  DitoGopInforFromSetting: [
    { STT: 1, Code: 'Product' },
    { STT: 2, Code: 'Quantity' },
    { STT: 3, Code: 'SOcode', Describe: 'SỐ SO' },
    { STT: 4, Code: 'Unit', Describe: 'ĐƠN VỊ' },
  ],
  DitoGopInforToSetting: [
    { STT: 1, Code: 'Product' },
    { STT: 2, Code: 'Quantity' },
    { STT: 3, Code: 'Weight', Describe: 'SỐ TẤN', Value: 'Ton' },
  ],
}

/** Quantities in every layout: each driver has one for what he takes on board and one for what he delivers. */
export const goods: SampleTrip[] = [
  counted('DEM-1', 'counts', {
    IsMobileTruckRecordReasonGet: true,
    IsMobileTruckAutoCreateOrderCantPickUp: true,
    IsMobileTruckRecordReasonDelivery: true,
    IsMobileTruckChangeQuantityReturn: true,
    IsMobileOTPConfirmDeliver_AllowCreateActionRquest: true,
  }),
  counted('DEM-2', 'countsreasons', {
    IsMobileOwner: true,
    IsMobileTruckRecordReasonGet: true,
    IsMobileTruckRecordReasonDelivery: true,
  }),
  counted('DEM-3', 'countsproducts', {
    IsMobileOwner: true,
    IsMobileTruckAllowChangeQuantityByOrder: true,
    IsMobileTruckAllowChangeQuantityReceivedByOrder: true,
  }),
  counted('DEM-4', 'countsplaces', { IsMobileTruckStockGetByProductDelivery: true }),
  counted('DEM-5', 'countscolumns', columns),
  counted('DEM-6', 'countsorders', {
    ...columns,
    IsMobileTruckRunningShowDetailByOrder_InLocationFrom: true,
    IsMobileTruckRunningShowDetailByOrder_InLocationTo: true,
  }),
  counted(
    'DEM-7',
    'countsfuel',
    {
      IsMobileOwner: true,
      IsMobileTruckStockGetByDelivery: true,
      IsMobileTruckAllowOCRConfirmReceivedLocationTo: true,
    },
    {
      site: 'taydo',
      atLines: { Unit: 'Lít', VCFTransfer: 0.9938 },
    },
  ),
  counted('DEM-8', 'countscards', {}, { site: 'vinhlong' }),
  // Hundreds of lines, each with all that fuel asks for.
  counted(
    'DEM-9',
    'countsmany',
    { IsMobileOwner: true, IsMobileTruckStockGetByDelivery: true },
    {
      site: 'taydo',
      atLines: { Unit: 'Lít', VCFTransfer: 0.9938 },
      // Replaces the doubled list with 300 copies of its first line. They keep its details, so all
      // share one DN code and differ only in ID, product code and name.
      adjust: record => {
        const [line] = record.ListGroupProduct
        record.ListGroupProduct = Array.from({ length: 300 }, (_, i) => ({
          ...line,
          ID: line.ID * 1000 + i,
          ProductCode: `HANG-${i + 1}`,
          ProductName: `${line.ProductName} loại ${i + 1}`,
        }))
      },
    },
  ),
]
