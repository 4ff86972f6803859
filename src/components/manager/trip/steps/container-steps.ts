import { askReason, type Reason } from '@/flows/ask'
import { tripStatus } from '@/records/container'
import type { ManagerCOTOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { isLeft } from '@/trips/container/stop-words'
import { may } from '../sheet'
import type { TripPage } from '../use-managed-trip'
import { takeStep } from './take-step'
import { tripSheet } from './trip-sheet'

type Page = TripPage<ManagerCOTOMaster>
const { DOD } = apiService.url

export const containerSheet = (page: Page) =>
  tripSheet(page, {
    first: {
      text: 'Thêm cont/chặng',
      disabled: !may('ActAdd'),
      run: () => goState('manager_container_detail_add_container', { id: page.id }),
    },
    isDriven: page.trip.ListLocation.every(isLeft),
    start,
    complete,
    reopen,
  })

function reopen(page: Page) {
  if (page.status < tripStatus.running) {
    return dialogService.tell('Không thể hủy hoàn thành chuyến chưa bắt đầu')
  }
  return takeStep(page, {
    name: 'uncomplete',
    question: 'Bạn muốn hủy hoàn thành chuyến này?',
    takesAway: true,
    url: DOD.Manager_Container_Master_Action,
    data: () => ({ COTOMasterID: page.id, ActionType: 'uncomplete' }),
  })
}

async function start(page: Page) {
  const data = { MasterID: page.id, ATD: page.times.shown.ATD ?? new Date() }
  const checks = await read<{ IsError?: boolean; Error?: string }[]>(DOD.Manager_Container_StartTripCheck, data)
  if (checks === undefined) return
  if (checks?.[0]?.IsError) {
    return dialogService.alert({ title: 'Lỗi', message: checks[0].Error || 'Không thể bắt đầu chuyến' })
  }
  await takeStep(page, {
    name: 'start',
    question: 'Bạn muốn bắt đầu chuyến này?',
    url: DOD.Manager_Container_StartTrip,
    data: () => data,
  })
}

async function complete(page: Page) {
  const reply = await read<Reason[] | { Data?: Reason[] | null }>(DOD.Manager_Container_ReasonCompleteMasterList)
  if (reply === undefined) return
  const done = await askReason({
    title: 'Xác nhận hoàn thành',
    heading: 'Lý do hoàn thành',
    reasons: (Array.isArray(reply) ? reply : reply?.Data) ?? [],
    missing: 'Vui lòng chọn lý do hoàn thành',
    note: 'Ghi chú',
    noteMissing: 'Vui lòng nhập ghi chú',
    agree: 'Hoàn thành',
    close: 'Hủy Bỏ',
    async save({ ReasonID, ReasonNote }) {
      const now = await page.current()
      if (!now) return undefined
      const { ATD = new Date(), ATA = new Date() } = now.times.shown
      const reason = { CompleteReasonID: ReasonID, CompleteReasonNote: ReasonNote }
      return write(
        DOD.Manager_Container_Master_Action,
        { COTOMasterID: page.id, ActionType: 'complete', ATD, ATA, ...reason },
        { done: 'Thao tác thành công !!!', once: { ...now.once('complete'), sent: reason } },
      )
    },
  })
  if (done) await page.reload()
}
