import { tripStatus } from '@/records/distribution'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { settingService } from '@/services/session/setting.service'
import { isFinished } from '@/trips/stop/stop-status'
import { may } from '../sheet'
import type { TripPage } from '../use-managed-trip'
import { completionTimes, startTimes } from './delivery-times'
import { takeStep } from './take-step'
import { tripSheet } from './trip-sheet'

type Page = TripPage<ManagerDITOMaster>
const { DOD } = apiService.url

/** Two tenants start a trip where the truck stands, not when it leaves the warehouse. */
const startsSpecially = () => !!(settingService.data.IsMeridox || settingService.data.IsTolveg)

export const deliverySheet = (page: Page) =>
  tripSheet(page, {
    first: { text: 'Hủy chuyến', takesAway: true, disabled: !may('ActDel'), run: () => cancel(page) },
    startText: startsSpecially() ? undefined : 'Bắt đầu chuyến (xe rời kho)',
    isDriven: page.trip.ListLocation.every(isFinished),
    start,
    complete,
    reopen,
  })

interface MasterStep {
  ActionType: 'masterCancel' | 'masterUncomplete' | 'masterStart' | 'masterComplete'
  question: string
  takesAway?: boolean
  /** Fields of the post itself. */
  fields?: object
  /** Fields of the trip in the post, beside its ID. */
  tripFields?: (page: Page) => object
}

const take = (page: Page, { ActionType, fields, tripFields, ...step }: MasterStep) =>
  takeStep(page, {
    ...step,
    name: ActionType,
    url: DOD.Manager_Distribution_MasterAction,
    data: now => ({ data: { ActionType, ...fields, ListChoose: [{ DITOMasterID: page.id, ...tripFields?.(now) }] } }),
  })

function cancel(page: Page) {
  if (page.status >= tripStatus.running) return dialogService.tell('Không thể hủy chuyến đã bắt đầu')
  return take(page, {
    ActionType: 'masterCancel',
    question: 'Bạn muốn hủy chuyến này?',
    takesAway: true,
  })
}

const reopen = (page: Page) =>
  take(page, {
    ActionType: 'masterUncomplete',
    question: 'Bạn muốn hủy hoàn thành chuyến này?',
    takesAway: true,
  })

/** The trip's code and its times, which are worked out only once the manager has agreed. */
const withTimes =
  (timesOf: typeof startTimes) =>
  ({ trip, times }: Page) => ({
    DITOMasterCode: trip.Code,
    LocationFromID: 0,
    LocationToID: 0,
    ...timesOf(times.shown, trip.ListGroupProduct, settingService.data),
  })

function start(page: Page) {
  const IsStartSpecial = startsSpecially()
  return take(page, {
    ActionType: 'masterStart',
    question: 'Bạn muốn bắt đầu chuyến này?',
    fields: { IsStockCome: !IsStartSpecial, IsStartSpecial, IsStartRGB: false },
    tripFields: withTimes(startTimes),
  })
}

const complete = (page: Page) =>
  take(page, {
    ActionType: 'masterComplete',
    question: 'Bạn muốn hoàn thành chuyến này?',
    tripFields: withTimes(completionTimes),
  })

/** Takes back the completion of a trip, by the button on the page. The sheet uses another operation for it. */
export const takeBack = (page: Page) =>
  takeStep(page, {
    name: 'uncompleteMaster',
    question: 'Xác nhận hủy hoàn thành chuyến',
    title: 'Thông báo',
    takesAway: true,
    url: DOD.Manager_Distribution_Action,
    data: () => ({ action: { ActionType: 'uncompleteMaster', DITOMasterID: page.id } }),
    done: 'Hủy hoàn thành chuyến thành công',
  })
