/*
 * Describes two running sample trips, both from one warehouse. The first goes to all the shops,
 * carries one long company name in its text fields and gets 300 more goods lines through `adjust`.
 * The second has a single delivery, and its known fields are set to null, those of stops and lines
 * through `nothing`.
 */
import type { DITOLocation } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const longName =
  'Công ty Trách nhiệm hữu hạn Một thành viên Thương mại Dịch vụ Vận tải và Phân phối Hàng tiêu dùng Đồng bằng sông Cửu Long'

/** Extremes for the screens: very many and very long entries, or next to none. */
export const extremes: SampleTrip[] = [
  {
    code: 'NHIEU-1',
    driver: 'much',
    state: 'running',
    done: 1,
    pickUps: [warehouses[0]],
    deliveries: shops,
    fields: { Note: `${longName}. `.repeat(6), DriverName1: longName, CATRoutingName: longName },
    atStops: { LocationName: longName, LocationAddress: longName, OpsNote: longName },
    atLines: { ProductName: longName, PartnerName: longName, CustomerShortName: longName },
    adjust: record => {
      const line = record.ListGroupProduct[0]
      record.ListGroupProduct.push(
        ...Array.from({ length: 300 }, (_, i) => ({ ...line, ID: line.ID * 1000 + i, ProductCode: `HANG-${i + 1}` })),
      )
    },
  },
  {
    code: 'IT-1',
    driver: 'little',
    state: 'running',
    done: 1,
    pickUps: [warehouses[0]],
    deliveries: [shops[0]],
    fields: { ListBD10: null!, ListCOD: null!, DriverName1: null!, ETA: null, Note: null! },
    atStops: nothing<DITOLocation>(
      'ListPhone',
      'ListCellPhone',
      'ListContact',
      'ActionConfigs',
      'LocationAddress',
      'Lat',
      'Lng',
      'OpsNote',
    ),
    atLines: nothing<DITOGroupProduct>(
      'ProductName',
      'GroupOfProductName',
      'Unit',
      'Contact',
      'QuantityTranfer',
      'QuantityBBGN',
    ),
  },
]

/** The server sends null for unknown fields. */
function nothing<Of>(...fields: (keyof Of)[]) {
  // Field names are checked against `Of`, but the cast hides the nulls from the type checker.
  return Object.fromEntries(fields.map(field => [field, null])) as Partial<Of>
}
