/** What the sample firm works with: customers, goods, carriers, vehicles and people. Trips and lookup lists name the same ones. */

export const customers = [
  { id: 11, name: 'Minh Phát' },
  { id: 12, name: 'Bình An Mart' },
  { id: 13, name: 'Sữa Đồng Xanh' },
]
/** The one that the sample customer works for. */
export const [ownCustomer] = customers

export const products = [
  {
    code: 'SDX180',
    name: 'Sữa tươi Đồng Xanh 180 ml',
    group: 'SUA',
    groupName: 'Sữa',
    level: 'HÀNG MÁT',
    unit: 'Thùng',
    ton: 0.0092,
    cbm: 0.0118,
  },
  {
    code: 'NMH500',
    name: 'Nước mắm Hòn 500 ml',
    group: 'GIAVI',
    groupName: 'Gia vị',
    level: 'HÀNG KHÔ',
    unit: 'Thùng',
    ton: 0.0113,
    cbm: 0.0141,
  },
  {
    code: 'GST5',
    name: 'Gạo Sóc Trăng 5 kg',
    group: 'GAO',
    groupName: 'Gạo',
    level: 'HÀNG KHÔ',
    unit: 'Bao',
    ton: 0.005,
    cbm: 0.0072,
  },
  {
    code: 'BGN3',
    name: 'Bột giặt Nắng 3 kg',
    group: 'HOAPHAM',
    groupName: 'Hóa phẩm',
    level: 'HÀNG KHÔ',
    unit: 'Gói',
    ton: 0.003,
    cbm: 0.0046,
  },
]

export const carriers = [
  { id: 81, code: 'VT-HOANGLONG', name: 'Vận tải Hoàng Long' },
  { id: 82, code: 'VT-NAMTIEN', name: 'Vận tải Nam Tiến' },
  { id: 83, code: 'VT-SONGHAU', name: 'Vận tải Sông Hậu' },
]

/** Some trips the firm drives itself. */
export const ownFleet = { id: -1, code: 'XE-NHA', name: 'Xe công ty' }

export const carrierName = (id?: number) => [ownFleet, ...carriers].find(carrier => carrier.id === id)?.name

/** One of the carriers in turn. */
const carrierOf = (i: number) => carriers[i % carriers.length].id

export const vehicles = Array.from({ length: 80 }, (_, i) => {
  const plate = `51C-${678 + i}.9${i % 10}`
  return { id: 678 + i, plate, code: plate, carrier: carrierOf(i) }
})
/**
 * The truck of a delivery trip. `place` is the driver's among those of the site: the first drives twenty in turn, so that
 * lists show many; each of the others has one of his own.
 */
export const truckOf = (trip: number, place = 0) => vehicles[place ? 29 + place : trip % 20]
export const trailers = Array.from({ length: 16 }, (_, i) => ({
  id: 901 + i,
  plate: `51R-${114 + i * 7}.${20 + i * 3}`,
  carrier: carrierOf(i),
}))
/** Each driver of containers has a tractor of his own, and eight trailers. */
export const tractorOf = (place = 0) => vehicles[20 + place]
export const trailerOf = (trip: number, place = 0) => trailers[(trip % 8) + place * 8]

export const drivers = [
  ['Trần Văn', 'Tư'],
  ['Lê Hoàng', 'Phúc'],
  ['Nguyễn Thành', 'Được'],
  ['Phan Văn', 'Bé'],
  ['Võ Minh', 'Khang'],
  ['Đoàn Quốc', 'Việt'],
].map(([lastName, firstName], i) => ({
  id: 7001 + i,
  lastName,
  firstName,
  name: `${lastName} ${firstName}`,
  phone: `0907${String(311_207 + i * 48_119)}`,
  licence: `79${String(1_046_220 + i * 7_331)}`,
  carrier: carrierOf(i),
}))
