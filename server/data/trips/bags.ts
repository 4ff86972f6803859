import type { DITOMaster } from '../../../src/records/distribution.ts'
import type { PostalBag } from '../../../src/records/postal.ts'
import type { Place } from '../places.ts'
import type { SampleTrip } from './index.ts'

const office = (id: number, code: string, name: string, address: string, lat: number, lng: number): Place => ({
  id,
  code,
  name,
  address,
  lat,
  lng,
  phone: '02838221677',
})

/** A post office is known by six digits. */
export const offices = [
  office(701, '700100', 'Bưu cục KT Tân Bình', '270 Lý Thường Kiệt, Quận 10, TP. Hồ Chí Minh', 10.7709, 106.6573),
  office(702, '850000', 'Bưu cục KT Mỹ Tho', '59 đường 30 Tháng 4, Mỹ Tho, Tiền Giang', 10.3543, 106.3667),
  office(703, '900000', 'Bưu cục KT Cần Thơ', '2 đại lộ Hòa Bình, Ninh Kiều, Cần Thơ', 10.0339, 105.7852),
]
const [first, between, last] = offices

/** The vehicle also loads where it hands over. Two of the offices serve a smaller one nearby. */
function route(record: DITOMaster) {
  const stops = record.ListLocation
  const [load, loadBetween, handOver, end] = stops
  record.ListLocation = [load, handOver, loadBetween, end].map((stop, i) => {
    const { ID, SortOrder, DateComeEstimate, DateLeaveEstimate } = stops[i]
    return { ...stop, ID, SortOrder, DateComeEstimate, DateLeaveEstimate }
  })
  for (const line of record.ListGroupProduct)
    line.OPSLocationID = line.CATLocationToID === last.id ? end.ID : loadBetween.ID
  record.ListLocationHub = [
    { LocationParentID: first.id, IsReturn: false, LocationHubCode: '700910' },
    { LocationParentID: last.id, IsReturn: false, LocationHubCode: '901200' },
  ]
  record.ListBD10 = []
}

const code = (from: string, to: string, i: number) => `${from}${to}2609${String(i).padStart(5, '0')}`

/** 500 bags that were loaded at the first office, for the one between. */
const many = (record: DITOMaster): PostalBag[] =>
  Array.from({ length: 500 }, (_, i) => ({
    ID: 50_000 + i,
    Code: code(first.code, between.code, i),
    LocationFromCode: first.code,
    LocationToCode: between.code,
    LocationFromID: first.id,
    LocationToID: between.id,
    ReferOPSLocationFromID: record.ListLocation[0].ID,
    StatusID: 1,
    QuantityPackage: 4,
    Quantity: 120,
    KG: 31.5,
    KGExchange: 32,
  }))

const postal = {
  site: 'buuchinh',
  state: 'running',
  pickUps: [first, between],
  deliveries: [between, last],
  settings: { IsMobileTruckAllowScanBD10: true },
  fields: {
    IsMobileTruckAllowScanBD10: true,
    TypeOfTransportModeID: 2,
    CATRoutingName: 'Tân Bình - Mỹ Tho - Cần Thơ',
    QualityImage: 80,
  },
} satisfies Partial<SampleTrip>

/** Sealed postal bags on their way between three post offices. */
export const bags: SampleTrip[] = [
  { ...postal, code: 'THU-3BC', driver: 'bags', adjust: route },
  // The driver's next trip, which he has still to accept.
  { ...postal, code: 'THU-SAU', driver: 'bags', state: 'new', adjust: route },
  {
    ...postal,
    code: 'THU-500',
    driver: 'bagsmany',
    adjust(record) {
      route(record)
      record.ListBD10 = many(record)
    },
  },
]
