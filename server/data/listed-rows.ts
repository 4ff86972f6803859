import type { Tenant } from '../tenant.ts'
import { products } from './company.ts'
import { shops, type Place } from './places.ts'

/** Rows of the lookup lists that a driver's actions name, too. */

export const named = (...names: string[]) => names.map((Name, i) => ({ ID: i + 1, Name }))

export const stations = named(
  'Trạm thu phí Trung Lương',
  'Trạm thu phí Cai Lậy',
  'Trạm thu phí Cần Thơ - Phụng Hiệp',
  'Trạm thu phí An Sương',
)

/** The ways to pay for an order. Their ids are 1 to 4. */
export const paymentTypes = ['Tiền mặt', 'Chuyển khoản', 'Quẹt thẻ', 'Ví điện tử']

export const goodsRows = products.map(({ code, name, unit }, i) => ({
  ID: 301 + i,
  ProductID: 301 + i,
  Code: code,
  ProductCode: code,
  ProductName: name,
  GroupOfProductID: 31 + i,
  PackingType: 3,
  QuantityConfig: 1,
  TypeOfPackingID: 3,
  PackingID: 1,
  PackingName: unit,
  ListPacking: [
    { PackingID: 1, PackingName: unit },
    { PackingID: 2, PackingName: 'Cái' },
  ],
}))

export const place = ({ id, code, name, address }: Place) => ({
  ID: id,
  LocationID: id,
  LocationCode: code,
  LocationName: name,
  Name: name,
  LocationAddress: address,
})

export type PartnerPlace = Pick<ReturnType<typeof place>, 'LocationID' | 'LocationName' | 'LocationAddress'>
/** Places that drivers have added. */
export const addedPlaces = (): PartnerPlace[] => []

/** Where goods of a partner can go. */
export const partnerPlaces = (tenant: Tenant) => [...shops.map(place), ...tenant.data(addedPlaces)]
