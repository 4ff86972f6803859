import { shallowReactive } from 'vue'
import type { DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { act, hasPosition, heldPosition } from '@/trips/actions'
import { when } from '@/services/values'
import { askOdometer } from '../../trip/odometer'
import { chooseStand, type Stand } from '../../trip/stands'
import { hasVehicleCode, postStart } from '../../trip/start-trip'

/** The driver's choices for the start of a trip. */
interface Choices {
  endStand?: Stand
  stand?: Stand
  KMStart?: number
}

const standQuestion = { preselect: true, agree: 'Chọn bãi', none: 'Vui lòng chọn bãi xe trước' }

/**
 * The start of a trip whose stops the driver sorts. The questions come first, the start itself is posted once the stops
 * are in order. `trip` answers the newest record; `leave` runs if the driver doesn't want to start now.
 */
export function sortedStart(trip: () => DITOMaster, settings: SysSetting, leave: () => void) {
  const choices = shallowReactive<Choices>({})
  const endFields = () => choices.endStand && { StandEndID: choices.endStand.LocationID, TypeOfStandEndID: 2 }
  const startFields = () => choices.stand && { StandID: choices.stand.LocationID, TypeOfStandID: 1 }

  async function chooseEnd(): Promise<boolean> {
    const stand = await chooseStand(trip().VehicleID, {
      ...standQuestion,
      title: 'Chọn bãi kết thúc',
      single: 'take',
      skip: 'Quay lại',
    })
    if (stand === 'skip') leave()
    else choices.endStand = stand
    return !!choices.endStand
  }

  async function chooseStart(): Promise<boolean> {
    const stand = await chooseStand(trip().VehicleID, { ...standQuestion, skip: 'Không chọn' })
    if (stand) choices.stand = stand === 'skip' ? undefined : stand
    return !!stand
  }

  /**
   * Asks the server whether the trip can start. Only a missing odometer reading is dealt with now: other faults refuse
   * the start itself.
   */
  async function check(): Promise<boolean> {
    const reply = await act(trip(), 'startcheck', endFields(), { refusal: 'caller', reads: true })
    if (reply?.ErrorCode === 'KMStart') await confirmReading(reply.Error)
    return !!reply
  }

  async function confirmReading(why = '') {
    if (await dialogService.confirm({ title: 'Thông báo', message: markup(why) })) await askReading()
  }

  async function askReading() {
    const photo = { kind: 'kmStart', TripTypeID: 1, MasterID: trip().ID } as const
    choices.KMStart = await askOdometer({ title: 'Nhập số KM bắt đầu', value: choices.KMStart, photo })
    if (choices.KMStart) loading.show({ template: 'Thao tác thành công !!!' })
  }

  async function sendReading(): Promise<boolean> {
    const { KMStart } = choices
    if (!KMStart) return true
    if (!hasPosition(trip())) return false
    const reply = await act(trip(), 'inputkmstart', { KMStart, ...heldPosition() }, { refusal: 'caller' })
    if (reply?.Error) await confirmReading(reply.Error)
    if (!reply || reply.Error) return false
    choices.KMStart = undefined
    return true
  }

  const asksEnd =
    trip().IsMobileTruckEmptyVendor &&
    settings.IsMobileTruckEmptyVendorAlwaysReturnToStand &&
    settings.MobileTruckEmptyVendor_TimeToShowPopupSelectStandID === 3
  const asksStart = trip().IsMobileTruckLocationStart || settings.IsMobileTruckConstraintStationStart
  const open = [...when(asksEnd, chooseEnd), ...when(asksStart, chooseStart), check]

  /** Asks the open questions in turn. A question without an answer stays open, and is asked again before the start. */
  async function ask(): Promise<boolean> {
    while (open.length) {
      if (!(await open[0]())) return false
      open.shift()
    }
    return true
  }

  /** What to do about a refused start, by its code. Afterwards the driver checks his order again, and starts anew. */
  const remedies: Record<string, () => Promise<unknown>> = {
    KMStart: askReading,
    ConstraintStationStart() {
      open.push(chooseStart, check)
      return ask()
    },
  }

  /** Starts the trip. True if it runs, and the driver can be led on. `actionFor` completes the fields: see `postStart`. */
  async function start(
    actionFor: (now: DITOMaster | undefined, fields: object) => object | false,
    accepted: () => void,
  ): Promise<boolean> {
    if (!hasVehicleCode(trip()) || !(await ask()) || !(await sendReading())) return false
    const ActionNote = 'Bắt đầu chuyến sau khi đã sắp xếp thứ tự điểm giao'
    const fields = { ActionNote, ...startFields(), ...endFields() }
    return postStart(trip(), now => actionFor(now, fields), { accepted, remedy: code => remedies[code]() })
  }

  return { choices, ask, start }
}
