import { shallowReactive } from 'vue'
import type { DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { act, hasPosition, heldPosition } from '@/trips/actions'
import { askOdometer } from '@/trips/odometer'
import { when } from '@/services/values'
import { chooseStand, type Stand } from '@/trips/stands'
import { hasVehicleCode, postStart } from '@/trips/start-trip'

/** What the driver has chosen for the start. */
interface Choices {
  endStand?: Stand
  stand?: Stand
  KMStart?: number
}

const standQuestion = { preselect: true, agree: 'Chọn bãi', none: 'Vui lòng chọn bãi xe trước' }

/** A start that asks its questions first, and goes out when the stops are in order. `trip`: as it was read last. `leave`: the driver does not want to start now. */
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

  /** Only a missing odometer reading is asked for now. For any other fault the start itself will be refused. */
  async function check(): Promise<boolean> {
    const reply = await act(trip(), 'startcheck', endFields(), { refusal: 'caller' })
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

  /** Asks the open questions in turn. One without an answer stays open, and comes again before the start. */
  async function ask(): Promise<boolean> {
    while (open.length) {
      if (!(await open[0]())) return false
      open.shift()
    }
    return true
  }

  /** After these the driver looks at his order once more, and starts again. */
  const remedies: Record<string, () => Promise<unknown>> = {
    KMStart: askReading,
    ConstraintStationStart() {
      open.push(chooseStart, check)
      return ask()
    },
  }

  /** Answers whether the trip runs and the driver may be led on. `fields` are read once everything has been chosen. */
  async function start(fields: () => object, accepted: () => void): Promise<boolean> {
    if (!hasVehicleCode(trip()) || !(await ask()) || !(await sendReading())) return false
    const action = {
      ActionNote: 'Bắt đầu chuyến sau khi đã sắp xếp thứ tự điểm giao',
      ...fields(),
      ...startFields(),
      ...endFields(),
    }
    return postStart(trip(), action, { accepted, remedy: code => remedies[code]() })
  }

  return { choices, ask, start }
}
