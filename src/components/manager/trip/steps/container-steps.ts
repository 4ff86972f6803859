import { askReason, type Reason } from '@/flows/ask'
import { tripStatus } from '@/records/container'
import type { ManagerCOTOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { isLeft } from '@/trips/container/stop-words'
import { fromNow } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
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
  const now = new Date()
  const data = ({ id, times }: Page) => ({ MasterID: id, ATD: times.shown.ATD ?? now })
  const checks = await read<{ IsError?: boolean; Error?: string }[]>(DOD.Manager_Container_StartTripCheck, data(page))
  if (checks === undefined) return
  if (checks?.[0]?.IsError) {
    return dialogService.alert({ title: 'Lỗi', message: checks[0].Error || 'Không thể bắt đầu chuyến' })
  }
  await takeStep(page, {
    name: 'start',
    question: 'Bạn muốn bắt đầu chuyến này?',
    url: DOD.Manager_Container_StartTrip,
    data,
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
    save({ ReasonID, ReasonNote }) {
      const sent = { CompleteReasonID: ReasonID, CompleteReasonNote: ReasonNote }
      const { fields, once } = fromNow({
        load: page.current,
        sent,
        fields({ id, times }) {
          const { ATD = new Date(), ATA = new Date() } = times.shown
          return { COTOMasterID: id, ActionType: 'complete', ATD, ATA, ...sent }
        },
        find: ({ status: before }) =>
          changedIn({
            load: page.find,
            part: ({ status }) => status,
            before,
            isMade: status => status === tripStatus.completed,
          }),
      })
      return write(DOD.Manager_Container_Master_Action, fields, {
        done: 'Thao tác thành công !!!',
        once: { subject: `completion of CO ${page.id}`, ...once },
      })
    },
  })
  if (done) await page.reload()
}
