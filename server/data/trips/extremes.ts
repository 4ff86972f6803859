import type { DITOLocation } from '../../../src/records/distribution.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const longName =
  'Công ty Trách nhiệm hữu hạn Một thành viên Thương mại Dịch vụ Vận tải và Phân phối Hàng tiêu dùng Đồng bằng sông Cửu Long'

/** What screens have to bear: very much and very long, or next to nothing. */
export const extremes: SampleTrip[] = [
  {
    code: 'NHIEU-1',
    driver: 'much',
    state: 'running',
    done: 1,
    pickUps: [warehouses[0]],
    deliveries: shops,
    more: { Note: `${longName}. `.repeat(6), DriverName1: longName, CATRoutingName: longName },
    atStops: { LocationName: longName, LocationAddress: longName, OpsNote: longName },
    atLines: { ProductName: longName, PartnerName: longName, CustomerShortName: longName },
    also: record => {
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
    more: { ListBD10: null!, ListCOD: null!, DriverName1: null!, ETA: null, Note: null! },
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

/** The server sends null for what it does not know. */
function nothing<Of>(...fields: (keyof Of)[]) {
  return Object.fromEntries(fields.map(field => [field, null])) as Partial<Of>
}
