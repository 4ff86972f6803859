import type { DITOLocation } from '../../../src/records/distribution.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** What each delivery allows, in their order. The driver stands at all of them at once. */
const ways: Partial<DITOLocation>[] = [
  { ActionConfigs: [], ConfirmCode: '2468' },
  { ActionConfigs: ['InputQuantityReturn'] },
  { ActionConfigs: ['ReturnSameOrder'] },
  { ActionConfigs: ['ReturnOtherOrder'] },
  {
    ActionConfigs: [
      'ReturnSameOrder',
      'ReturnSameOrder_RequireRequest',
      'ReturnOtherOrder',
      'ReturnOtherOrder_RequireRequest',
    ],
  },
]

const trip: Omit<SampleTrip, 'code' | 'driver'> = {
  state: 'running',
  done: 1,
  pickUps: [warehouses[1]],
  deliveries: shops.slice(0, ways.length),
  fields: {
    IsMobileTruckAllowChangeQuantity: true,
    MobileTruckOrderReturnType: 2,
    IsMobileTruckAllowDriverToGetCombineProduct: true,
    IsMobileShowReturnOrder: true,
  },
  adjust(record) {
    const deliveries = record.ListLocation.slice(1)
    deliveries.forEach((stop, i) => Object.assign(stop, ways[i], arrived()))
    record.ListGroupProductReturn = record.ListGroupProduct.filter(
      line => line.CATLocationToID === deliveries[0].LocationID,
    ).map(line => ({ ...line, CATLocationFromID: line.CATLocationToID, QuantityReturn: 12, VCFTransfer: 3 }))
  },
}

/** Goods that come back: within their order, of another one, or as empties; at once, or when the dispatcher allows it. */
export const returns: SampleTrip[] = [
  { ...trip, code: 'TRAHANG-1', driver: 'returns' },
  {
    ...trip,
    code: 'TRAHANG-2',
    driver: 'returnphotos',
    fields: { ...trip.fields, IsMobilePODReturnLocationLeave: true },
  },
]
