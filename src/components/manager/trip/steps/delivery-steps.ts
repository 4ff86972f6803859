import { tripStatus } from '@/records/distribution'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { settingService } from '@/services/session/setting.service'
import { may } from '../sheet'
import type { TripPage } from '../use-managed-trip'
import { completionTimes, startTimes } from './delivery-times'
import { takeStep } from './take-step'
import { tripSheet } from './trip-sheet'

type Page = TripPage<ManagerDITOMaster>
const { DOD } = apiService.url

/** Their trips begin where the truck stands, not with its departure from the warehouse. */
const startsSpecially = () => !!(settingService.data.IsMeridox || settingService.data.IsTolveg)

export const deliverySheet = (page: Page) =>
  tripSheet(page, {
    first: { text: 'Hủy chuyến', takesAway: true, disabled: !may('ActDel'), run: () => cancel(page) },
    startText: startsSpecially() ? undefined : 'Bắt đầu chuyến (xe rời kho)',
    start,
    complete,
    reopen,
  })

interface MasterStep {
  ActionType: 'masterCancel' | 'masterUncomplete' | 'masterStart' | 'masterComplete'
  question: string
  takesAway?: boolean
  /** Beside the trip. */
  fields?: object
  /** Further fields of the post, beside the trip's number. */
  says?: () => object
  shows?: (now: ManagerDITOMaster) => unknown
}

const take = (page: Page, { ActionType, fields, says, ...step }: MasterStep) =>
  takeStep(page, {
    ...step,
    name: ActionType,
    url: DOD.Manager_Distribution_MasterAction,
    data: () => ({ data: { ActionType, ...fields, ListChoose: [{ DITOMasterID: page.id, ...says?.() }] } }),
  })

function cancel(page: Page) {
  if (page.status >= tripStatus.running) return dialogService.tell('Không thể hủy chuyến đã bắt đầu')
  return take(page, {
    ActionType: 'masterCancel',
    question: 'Bạn muốn hủy chuyến này?',
    takesAway: true,
    shows: now => now.StatusCanceledID === 1,
  })
}

const reopen = (page: Page) =>
  take(page, {
    ActionType: 'masterUncomplete',
    question: 'Bạn muốn hủy hoàn thành chuyến này?',
    takesAway: true,
  })

/** The trip with its times, which are worked out when the manager has agreed. */
const drivenBy =
  ({ trip, times }: Page, timesOf: typeof startTimes) =>
  () => ({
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
    says: drivenBy(page, startTimes),
  })
}

const complete = (page: Page) =>
  take(page, {
    ActionType: 'masterComplete',
    question: 'Bạn muốn hoàn thành chuyến này?',
    says: drivenBy(page, completionTimes),
  })

/** The road back that a running trip offers on its page; the sheet has one of its own. */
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
