import { computed, reactive, ref, shallowReactive, watch } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { chooseRow } from '@/flows/ask'
import type { ServerReply } from '@/records/reply'
import type { BuiltTrip, OpenTrip, VendorData, VendorDriver, VendorVehicle } from '@/records/vendor'
import type { OrderLine } from '@/records/warehouse'
import { apiService, type Call } from '@/services/api/api.service'
import { read, type ReadOptions } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { reloadState } from '@/services/navigation'
import { useUnsent } from '@/services/unsent'
import { withMore } from '@/trips/building/put-chosen'
import { plannedStops } from '@/trips/cards/planned-stops'
import { act, joinTrip, newTrip, openTripsOf, type Booked, type FoundGoods } from './vendor-requests'
import type { Way } from './ways'

const ask = <Reply>({ url, data }: Call, how?: ReadOptions) => read<Reply>(url, data ?? {}, how)
const { DOD } = apiService.url
const warn = (message: string) => dialogService.deny(message, 'Lưu ý')

interface TripInMaking {
  start: BuiltTrip['ETD']
  end: BuiltTrip['ETA']
  RegisterCode: string
  lines: OrderLine[]
  /** The existing trip to which the goods are added. Undefined: a new trip is built. */
  joined?: OpenTrip
  /** The trips that the vehicle has still to drive; undefined until the server was asked. */
  open?: OpenTrip[]
}

/** From now until 23:00, or until 23:00 tomorrow if that is past. */
function plannedTimes() {
  const start = dates.getDateHM(new Date())
  const evening = dates.setHour(start, 23)
  return { start, end: evening > start ? evening : dates.addDay(evening, 1) }
}

/** A trip that a carrier puts together: a new one, or more goods for one that his vehicle has still to drive. */
export function useTripBuilding(way: Way) {
  const vehicles: SelectOptions<VendorVehicle> = reactive({
    ...selectOne<VendorVehicle>('Xe', 'RegNo', 'ID'),
    isRequire: true,
  })
  const drivers: SelectOptions<VendorDriver> = reactive(selectOne<VendorDriver>('Tài xế', 'Text', 'Value'))
  const vehicleID = computed(() => vehicles.lstSelected[0]?.ID)

  const trip: TripInMaking = shallowReactive({ ...plannedTimes(), RegisterCode: '', lines: [] })
  useUnsent(() => trip.lines.length || trip.RegisterCode)
  watch(vehicleID, () => Object.assign(trip, { joined: undefined, open: undefined }), { flush: 'sync' })

  /** Where the trips begin. Undefined until the carrier's data has been loaded. */
  const place = ref<string>()
  const isMissing = ref(false)
  async function loadDataVendor() {
    const carrier = await ask<VendorData>(act({ ActionType: 'getdata' }), {
      refusal: 'close',
      failed: error => dialogService.alertErr(error),
    })
    isMissing.value = !carrier
    if (!carrier) return
    // A server may name them in other fields. Then their numbers tell them apart.
    vehicles.data = (carrier.ListVehicle ?? []).map(row => ({ ...row, RegNo: row.RegNo || String(row.ID) }))
    drivers.data = (carrier.ListDriver ?? []).map(row => ({ ...row, Text: row.Text || String(row.Value) }))
    vehicles.lstSelected = vehicles.data.slice(0, 1)
    drivers.lstSelected = drivers.data.slice(0, 1)
    place.value = carrier.LocationFromName ?? ''
  }
  void loadDataVendor()

  function join(joined?: OpenTrip) {
    trip.joined = joined
    if (!joined) return
    const tripDrivers = drivers.data.filter(({ Value }) => String(Value) === String(joined.CATDriverID))
    if (tripDrivers.length) drivers.lstSelected = tripDrivers
    Object.assign(trip, { start: joined.ETD, end: joined.ETA })
  }

  async function askOpen() {
    const open = await ask<OpenTrip[]>(openTripsOf(vehicleID.value!))
    if (open === undefined) return undefined
    trip.open = open ?? []
    return trip.open
  }

  /** Asks which trip the goods are for, if the vehicle has open trips. */
  async function chooseTrip() {
    if (!vehicleID.value) return warn('Vui lòng chọn xe!!!')
    const open = await askOpen()
    if (!open) return
    if (open.length) {
      const chosen = await chooseRow({
        title: 'Tạo chuyến',
        rows: open,
        key: ({ DITOMasterID }) => DITOMasterID,
        lines: row => [
          row.MasterCode,
          ...plannedStops(row).map(({ name, lines }) => [name, ...lines.map(({ text }) => text)].join(' - ')),
        ],
        selected: trip.joined,
        skip: 'TẠO MỚI',
      })
      if (!chosen) return
      join(chosen === 'skip' ? undefined : chosen)
    }
    await gather()
  }

  const gather = () =>
    way.gather({
      title: trip.joined ? 'Bổ sung chi tiết chuyến' : way.title,
      async search(code) {
        const reply = await ask<FoundGoods>(act(way.asks(code)))
        return reply === undefined ? undefined : (reply?.ListOPSGroupProduct ?? [])
      },
      gathered: () => trip.lines,
      add: more => (trip.lines = withMore(trip.lines, more)),
    })

  async function save() {
    if (!trip.lines.length) return warn('Cần phải có hàng hóa để tạo chuyến!!!')
    if (!trip.RegisterCode.trim()) return warn('Cần phải nhập mã ĐKVC!!!')
    if (!vehicleID.value) return warn('Vui lòng chọn xe!!!')
    const { joined, start, end, RegisterCode, lines } = trip
    const message = joined ? 'Bạn muốn ghép chuyến này?' : 'Bạn muốn tạo chuyến này?'
    if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
    const item: BuiltTrip = {
      MasterID: joined?.DITOMasterID ?? -1,
      VehicleID: vehicleID.value,
      ETD: start,
      ETA: end,
      RegisterCode,
      CATDriverID: drivers.lstSelected[0]?.Value,
      ListDetails: lines,
    }
    const { fields, once } = joined ? joinTrip(item, joined, code => act(way.asks(code))) : newTrip(item)
    const reply = await write<ServerReply>(DOD.Vendor_Action, fields, {
      done: joined ? 'Ghép chuyến thành công !!!' : 'Tạo chuyến thành công !!!',
      once: { subject: 'trip of a carrier', ...once },
      accepted({ Data }, isAsSent) {
        if (isAsSent) trip.lines = []
        else keepRest(Data as Booked)
      },
    })
    if (reply && !trip.lines.length) reloadState()
  }

  /**
   * After a lost answer: removes the goods that the post has booked. Those added since can join the trip that it made.
   */
  function keepRest({ sent, trip: built }: Booked) {
    trip.lines = trip.lines.filter(line => !sent.ListDetails.some(({ ID }) => ID === line.ID))
    if (built && sent.VehicleID === vehicleID.value) join(built)
  }

  return reactive({ place, isMissing, vehicles, drivers, trip, loadDataVendor, chooseTrip, gather, save })
}
