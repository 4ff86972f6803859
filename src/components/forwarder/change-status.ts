import { askText, chooseRow } from '@/flows/ask'
import { serviceStatus, type ServiceDocument, type ServiceTaskDetail } from '@/records/service-tasks'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { ifOffered } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'

const { DOD } = apiService.url
const { planned, running, warning, completed } = serviceStatus

/** The statuses that a forwarder can report, and `from` which others. A warning has to be lifted before completion. */
const choices: { ID: number; Name: string; from: number[] }[] = [
  { ID: running, Name: 'Đang thực hiện', from: [planned, running, warning] },
  { ID: warning, Name: 'Cảnh báo', from: [running, warning] },
  { ID: completed, Name: 'Hoàn thành', from: [running] },
]

export const loadTask = async (taskID: number) =>
  unrefused(
    await apiService.call<ServiceTaskDetail | undefined>({
      url: DOD.FWDOrderServiceDocument_GetTaskDetail,
      data: { taskID },
    }),
  )

/** Changes the status of a task's papers. `reason` is the text of the last warning: the next one starts with it. */
export function useStatusChange(taskID: number) {
  let reason = ''

  /** `paper` is as the forwarder sees it: a colleague may have completed it meanwhile. */
  function post(paper: ServiceDocument, statusID: number, ReasonNote?: string) {
    const { ID } = paper
    const sent = { statusID, ReasonNote }
    const body = { action: { ActionType: 'changestatus', ID, ...sent } }
    const send = (data: object, how?: WriteOptions) =>
      write(DOD.FWDOrderServiceDocument_Action, data, { quiet: !ReasonNote, ...how })
    const load = async () => (await loadTask(taskID))?.ListOrderServiceDocument?.find(now => now.ID === ID) ?? null
    const part = (now: ServiceDocument) => [now.OrderServiceDocumentStatusID, now.ReasonNote ?? '']
    const before = part(paper)
    const find = changedIn({
      load,
      part,
      before,
      isMade: ([status, reason]) => status === statusID && (!ReasonNote || reason === ReasonNote),
    })
    const ifAsSeen = ifOffered(async () => {
      const now = await load()
      return !!now && String(part(now)) === String(before) && body
    }, 'chứng từ')
    return send(ifAsSeen, { once: { subject: `status of paper ${ID}`, sent, find, amend: () => send(body) } })
  }

  const askReason = (paper: ServiceDocument) =>
    askText({
      title: 'Ghi chú cảnh báo',
      value: reason,
      missing: 'Cần phải nhập lí do cảnh báo',
      close: 'Hủy Bỏ',
      agree: 'Lưu',
      save: note => post(paper, warning, note),
      left: note => (reason = note),
    })

  /** Asks for the new status of a paper. True if the server has accepted it. */
  return async function changeStatus(paper: ServiceDocument): Promise<boolean> {
    const now = paper.OrderServiceDocumentStatusID
    const rows = choices.filter(({ from }) => from.includes(now))
    const chosen = await chooseRow({
      title: 'Lựa chọn trạng thái',
      rows,
      lines: ({ Name }) => [Name],
      selected: rows.find(({ ID }) => ID === now) ?? rows[0],
      close: 'Hủy Bỏ',
      agree: 'Đồng ý',
      save: async ({ ID }) => ID === warning || !!(await post(paper, ID)),
    })
    return chosen?.ID === warning ? (await askReason(paper)) !== undefined : !!chosen
  }
}
