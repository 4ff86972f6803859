import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

const longName =
  'Công ty Trách nhiệm hữu hạn Một thành viên Vận tải và Phân phối Hàng tiêu dùng Đồng bằng sông Cửu Long'
const states = ['completed', 'accepted', 'new'] as const

/** Three hundred trips of a site, one of them on the road. Some are very long, some know next to nothing of themselves. */
export const busyDay = Array.from({ length: 300 }, (_, i): SampleTrip => ({
  code: `SH-${String(i + 1).padStart(3, '0')}`,
  driver: 'fleet',
  site: 'songhau',
  state: i === 211 ? 'running' : states[i % 3],
  startsIn: i === 211 ? -1 : (i % 3 ? 2 : -20) + (i % 17),
  pickUps: [warehouses[i % warehouses.length]],
  deliveries: Array.from({ length: 1 + (i % 4) }, (_, at) => shops[(i + at) % shops.length]),
  fields: {
    VehicleRegNo: `65C-${String(10_000 + i * 37).replace(/(\d\d)$/, '.$1')}`,
    ...(i % 50 === 1 && { DriverName1: longName, Note: `${longName}. `.repeat(3) }),
    ...(i % 50 === 2 && { DriverName1: null!, VehicleRegNo: null!, ListTrouble: null! }),
  },
  atLines: i % 50 === 1 ? { CustomerShortName: longName } : undefined,
  atStops: i % 50 === 1 ? { LocationName: longName } : undefined,
}))
