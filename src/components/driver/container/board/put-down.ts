import { shallowReactive } from 'vue'
import type { PickList } from '@/controls/pick-list'
import PickListPopup from '@/controls/pick-list.popup.vue'
import { chooseRow, type Reason } from '@/flows/ask'
import { stopStatus, type COTOContainer, type COTOLocation, type COTOMaster } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { isContainerTripComplete } from '@/trips/container/trip-record'
import { fromNow } from '@/trips/if-offered'
import { changedInContainerTrip } from '@/trips/made'
import { reasonsOf } from '@/trips/reasons'
import { isLeft } from '@/trips/container/stop-words'
import { actOnContainer, type ContainerAction } from '../actions'
import { containersByPlace } from '../stop/containers'
import { lacksKMEnd } from '../stop/guards'
import { inputKMEnd } from '../stop/odometer'
import { runningContainerNow } from '../running-trip'
import { mayPutDown } from './container-stop-row'
import { changesRun, type RunningBoard } from './running-board'

/** Leaves the trailer, or containers alone, behind in the middle of the trip. */

const kinds = {
  breakmooc: {
    title: 'Cắt mooc',
    choices: [
      ['Cắt mooc chạy tiếp', 'breakmoocnext'],
      ['Cắt mooc gửi điều phối', 'breakmoocops'],
    ],
  },
  hewdown: { title: 'Hạ Container', choices: [['Đồng ý', 'hewdowncontainer']] },
} satisfies Record<string, { title: string; choices: [string, ContainerAction][] }>
type Kind = keyof typeof kinds

/** The containers that can still be put down at the stop. Empty unless they are put down one by one. */
const remaining = ({ trip, settings }: RunningBoard, stop: COTOLocation) =>
  settings.IsContainerAllowHewContByCont
    ? containersByPlace(trip, stop).filter(({ IsBreakMoocOrHewDown }) => !IsBreakMoocOrHewDown)
    : []

export async function breakmoocHewdown_Click(board: RunningBoard, stop: COTOLocation, kind: Kind) {
  if (lacksKMEnd(board)) {
    await dialogService.tell('Vui lòng nhập số KM kết thúc trước khi thực hiện thao tác')
    // Once the reading is stored, the driver taps again.
    return inputKMEnd(board, () => {})
  }
  const containers = kind === 'hewdown' ? remaining(board, stop) : []
  const putDown = (chosen: COTOContainer[]) => confirmBreakmoocHewdown(board, stop, kind, chosen)
  const done = await (containers.length > 1 ? chooseContainers(containers, putDown) : putDown(containers))
  if (done) goState('container_new')
}

/** Lets the driver choose one container, or all. The list stays open while he is asked for the reason. */
async function chooseContainers(
  containers: COTOContainer[],
  putDown: (chosen: COTOContainer[]) => Promise<boolean>,
): Promise<boolean> {
  const answer = await chooseRow({
    title: kinds.hewdown.title,
    rows: containers,
    lines: container => [
      [`Cont ${containers.indexOf(container) + 1}`, container.ContainerNo].filter(Boolean).join(' - '),
    ],
    close: 'Đóng',
    skip: 'Chọn tất cả cont',
    save: container => putDown([container]),
  })
  return answer === 'skip' ? putDown(containers) : !!answer
}

/** Asks for the reason, and posts. True: the server has accepted. */
async function confirmBreakmoocHewdown(
  board: RunningBoard,
  { ID }: COTOLocation,
  kind: Kind,
  containers: COTOContainer[],
): Promise<boolean> {
  const reasons = await reasonsOf('App_GroupReason_List', {}, { dt: new Date() })
  if (!reasons) return false
  const list: PickList<Reason> = shallowReactive({
    rows: reasons,
    heading: 'Lí do',
    lines: ({ Name }) => [Name],
    key: reason => reason.ID,
    chosen: [],
    pick: 'one',
    search: reasons.length > 12 ? 'Nhập tìm kiếm' : undefined,
  })
  const ids = containers.map(container => container.ID)
  /** Without `ids` all containers are put down. Some of them may have been down before. */
  const standing = ({ ListContainer }: COTOMaster) =>
    ListContainer.filter(container => !container.IsBreakMoocOrHewDown && (!ids.length || ids.includes(container.ID)))
  const mayStill = (now: COTOMaster) =>
    now.ListLocation.some(stop => stop.ID === ID && !refusalAt(stop) && mayPutDown(stop, now))
  async function post(ActionType: ContainerAction) {
    const [reason] = list.chosen
    const refusal =
      refusalAt(board.trip.ListLocation.find(stop => stop.ID === ID)) ??
      (reason ? undefined : 'Vui lòng nhập lý do trước.')
    if (refusal) return dialogService.deny(refusal)
    const own = { ReasonID: reason.ID, ...(ids.length && { OpsContBreakIds: ids }) }
    const { fields, once } = fromNow({
      load: () => runningContainerNow(board.trip),
      sent: { ActionType, ...own },
      fields: now => mayStill(now) && own,
      find: before =>
        changedInContainerTrip(before, {
          part: now => [standing(now).length, isContainerTripComplete(now), now.RomoocID] as const,
          // Only one of the ways ends the driver's part of the trip.
          isMade: ([left, isOver]) => !left && isOver === (ActionType === 'breakmoocops'),
        }),
    })
    const subject = `put down ${board.trip.ID} ${ids.join()}`
    return !!(await actOnContainer(board.trip, ActionType, fields, { ...changesRun(), once: { subject, ...once } }))
  }
  const { title, choices } = kinds[kind]
  const buttons = choices.map(([text, ActionType]) => ({ text, main: true, onTap: () => post(ActionType) }))
  return !!(await dialogService.popup({
    title,
    body: PickListPopup,
    popupdata: list,
    buttons: [{ text: 'Hủy Bỏ' }, ...buttons],
  }).closed)
}

/** The stop may have gone on while the driver was asked. */
function refusalAt(stop?: COTOLocation): string | undefined {
  if (!stop || isLeft(stop)) return 'Bạn đã rời điểm, không thực hiện được thao tác này.'
  return stop.COTOLocationStatusID < stopStatus.arrived ? 'Vui lòng đến điểm trước.' : undefined
}
