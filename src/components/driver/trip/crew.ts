import { versions } from '@/app/build'
import { chooseRow } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { act } from '@/trips/actions'
import type { StopSession } from './stop/stop-session'

/** Changes the crew and the vehicle before a trip begins. The posts set values, so a second try does no harm. */

const { DOD } = apiService.url
const done = 'Thao tác thành công !!!'

interface Driver {
  ID: number
  Name: string
}

/** The loading driver is known by his name alone. */
const seats = {
  sub: { title: 'Phụ lái', field: 'DriverID2', by: 'ID', now: 'DriverID2' },
  loading: { title: 'Bốc xếp', field: 'DriverID3', by: 'Name', now: 'SubDriverName2' },
} as const

export type Seat = keyof typeof seats
type Crew = Partial<Record<(typeof seats)[Seat]['now'], string | number | null>>

/** Lets the user choose a driver for a seat. `save` posts the choice. True: it is another driver than before. */
export async function changeDriver(
  trip: Crew,
  seat: Seat,
  save: (fields: object, how: WriteOptions) => Promise<object | undefined>,
): Promise<boolean> {
  const { title, field, by, now } = seats[seat]
  const drivers = await read<Driver[]>(DOD.Mobile_Driver_List, {})
  if (drivers === undefined) return false
  const rows = drivers ?? []
  const named = trip[now] ? rows.filter(row => row[by] === trip[now]) : []
  // Of several loading drivers with the same name nobody knows which one it is: each of them can be chosen.
  const present = named.length > 1 ? undefined : named[0]
  const chosen = await chooseRow({
    title,
    rows,
    key: row => row[by],
    lines: ({ Name }) => [Name],
    selected: present,
    close: 'Hủy bỏ',
    search: 'Nhập tìm kiếm',
    save: async driver => driver === present || save({ [field]: driver.ID }, { done, refusal: 'close' }),
  })
  return !!chosen && chosen !== present
}

export async function onChangeDriver({ trip, stop, reload }: StopSession, seat: Seat) {
  if (await changeDriver(trip, seat, (fields, how) => act(trip, 'changeDriverEx', fields, { stop, ...how })))
    await reload()
}

interface Vehicle {
  ID: number
  Regno: string
}

export async function onChangeVehicle({ trip, reload }: StopSession) {
  const vehicles = await read<Vehicle[]>(DOD.Distribution_Vehicle_List, { masterID: trip.ID })
  if (vehicles === undefined) return
  const rows = vehicles ?? []
  const change = { ActionType: 'changeVehicle', DITOMasterID: trip.ID, ...versions }
  const chosen = await chooseRow({
    title: 'Số xe',
    rows,
    lines: ({ Regno }) => [Regno],
    selected: rows.find(({ ID }) => ID === trip.VehicleID),
    close: 'Hủy bỏ',
    agree: 'Áp dụng',
    search: 'Nhập số xe',
    save: ({ ID: VehicleID }) =>
      write(DOD.Distribution_Vehicle_Action, { action: { ...change, VehicleID } }, { done, refusal: 'close' }),
  })
  if (chosen) await reload()
}
