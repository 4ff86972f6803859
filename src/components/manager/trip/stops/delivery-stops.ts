import { stopStatus, stopType, tripStatus, type DITOMaster } from '@/records/distribution'
import type { ManagerDITOLocation, ManagerDITOMaster } from '@/records/managed-trips'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import type { CardStop } from '@/trips/cards/trip-card'
import { shownTime, stopSteps } from '@/trips/cards/times'
import { goesTo } from '@/trips/stop/stop-goods'
import { isOpen, stopWord } from '@/trips/stop/stop-status'
import type { BarAction } from '@/look/ActionBar.vue'
import { may } from '../sheet'
import type { TripPage } from '../use-managed-trip'
import { confirmPickUp } from './confirm-pick-up'
import { cancelStop, enterStop, leaveStop } from './stop-steps'

const hubKinds = ['TypeOfTBLC1TP', 'TypeOfTBLC1BB']

/** A stop with fields derived from the trip. Some requests send them back with the stop. */
function withMarks(stop: ManagerDITOLocation, trip: ManagerDITOMaster) {
  const { field, date } = shownTime([stop, ...stopSteps, 'DateComeEstimate'], [trip, 'ATA', 'ETD'])
  const lines = trip.ListGroupProduct.filter(goesTo(stop))
  return {
    ...stop,
    DateLocation: date ?? null,
    isCheckLeave: field === 'DateLeave',
    isCheckCome: field === 'LoadingEnd' || field === 'LoadingStart' || field === 'DateCome',
    IsStand: stop.TypeOfTOLocationID === stopType.returnStand,
    isHasUserDefine5: lines.some(({ UserDefine5 }) => hubKinds.includes(UserDefine5 ?? '')),
    isNotHub: !lines.length || lines.some(({ IsHub }) => !IsHub),
  }
}
type MarkedStop = ReturnType<typeof withMarks>

export function prepareDeliveryTrip(record: ManagerDITOMaster): ManagerDITOMaster {
  const trip = {
    ...record,
    ListLocation: record.ListLocation ?? [],
    ListGroupProduct: record.ListGroupProduct ?? [],
    ListGroupProductReturn: record.ListGroupProductReturn ?? [],
  }
  return { ...trip, ListLocation: trip.ListLocation.map(stop => withMarks(stop, trip)) }
}

/** Drivers read "Đã rời điểm" once they have loaded. For the office the truck is still there. */
const wordOf = (stop: ManagerDITOLocation, trip: ManagerDITOMaster) =>
  stop.DITOLocationStatusID === stopStatus.loaded
    ? 'Xong hàng, chưa rời điểm'
    : stopWord(stop, trip as DITOMaster, {}).text

export const deliveryStops = (trip: ManagerDITOMaster): CardStop[] =>
  (trip.ListLocation as MarkedStop[]).map(stop => ({
    key: stop.ID,
    kind: stop.IsStock ? 'stock' : 'delivery',
    icon: stop.IsStand ? 'flag-o' : undefined,
    name: stop.LocationName,
    address: stop.LocationAddress,
    lines: [
      {
        text: [wordOf(stop, trip), dates.toDMYAtHM(stop.DateLocation)].filter(Boolean).join(' · '),
        warning: stop.DITOLocationStatusID === stopStatus.loaded,
      },
      ...when(!stop.isNotHub, { text: 'Hàng qua hub' }),
      // The note itself opens with a tap on the stop.
      ...when(stop.Note3, { text: 'Có ghi chú' }),
    ],
  }))

export function showStopNote({ trip }: TripPage<ManagerDITOMaster>, id: number) {
  const stop = trip.ListLocation.find(({ ID }) => ID === id)!
  dialogService.popup({
    title: stop.IsStock ? 'Xem ghi chú lấy hàng' : 'Xem ghi chú giao hàng',
    body: stop.Note3 || 'Không có ghi chú',
    buttons: [{ text: 'Đóng' }],
  })
}

/** The steps at a stop that the manager can take in the driver's place, as long as its record offers them. */
export function stopActions(page: TripPage<ManagerDITOMaster>, id: number): BarAction[] {
  const stop = page.trip.ListLocation.find(({ ID }) => ID === id)
  if (!stop || page.status !== tripStatus.running || !may('ViewOPSTO_Edit')) return []
  const step = (caption: string, take: typeof enterStop, takesAway?: boolean): BarAction => ({
    caption,
    takesAway,
    run: () =>
      take(
        page.only(now => stopActions(now, id).some(action => action.caption === caption)),
        stop,
      ),
  })
  if (stop.DITOLocationStatusID === stopStatus.planned)
    return [step('Hủy điểm', cancelStop, true), step('Vào điểm', enterStop)]
  return when(
    isOpen(stop),
    ...when(stop.IsStock, step('Xác nhận nhận hàng', confirmPickUp)),
    step('Ra điểm', leaveStop),
  )
}
