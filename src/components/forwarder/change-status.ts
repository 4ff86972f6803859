import { askText, chooseRow } from '@/flows/ask'
import { serviceStatus, type ServiceDocument, type ServiceTaskDetail } from '@/records/service-tasks'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { write, type WriteOptions } from '@/services/api/write'
import { stepOn } from '@/trips/if-seen'

const { DOD } = apiService.url
const { planned, running, warning, completed } = serviceStatus

interface Choice {
  ID: number
  Name: string
  from: number[]
}
/** The statuses that a forwarder can report, and `from` which others. A warning has to be lifted before completion. */
const choices: Choice[] = [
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

  const load = async ({ ID }: ServiceDocument) =>
    (await loadTask(taskID))?.ListOrderServiceDocument?.find(paper => paper.ID === ID)
  const part = ({ OrderServiceDocumentStatusID, ReasonNote }: ServiceDocument) => [
    OrderServiceDocumentStatusID,
    ReasonNote ?? '',
  ]
  /** The step from a paper, as the forwarder sees it, to a status. A colleague may have changed the paper meanwhile. */
  const stepTo = ({ from }: Choice, paper: ServiceDocument) =>
    stepOn({
      seen: paper,
      load: () => load(paper),
      part,
      offered: ({ OrderServiceDocumentStatusID: now }) => from.includes(now),
      what: 'chứng từ',
      words: ({ OrderServiceDocumentStatusID: now, OrderServiceDocumentStatusName: name, ReasonNote }) => [
        name,
        now === warning ? ReasonNote : '',
      ],
    })

  function post(step: ReturnType<typeof stepTo>, statusID: number, ReasonNote?: string) {
    const { ID } = step.seen
    const sent = { statusID, ReasonNote }
    const body = { action: { ActionType: 'changestatus', ID, ...sent } }
    const send = (data: object, how?: WriteOptions) =>
      write(DOD.FWDOrderServiceDocument_Action, data, { quiet: !ReasonNote, ...how })
    const find = step.find(part, ([status, reason]) => status === statusID && (!ReasonNote || reason === ReasonNote))
    return send(step.body(body), { once: { subject: `status of paper ${ID}`, sent, find, amend: () => send(body) } })
  }

  function askReason(paper: ServiceDocument, choice: Choice) {
    const step = stepTo(choice, paper)
    return askText({
      title: 'Ghi chú cảnh báo',
      value: reason,
      missing: 'Cần phải nhập lí do cảnh báo',
      close: 'Hủy Bỏ',
      agree: 'Lưu',
      save: note => post(step, warning, note),
      left: note => (reason = note),
    })
  }

  /** Asks for the new status of a paper. True if the paper has changed. */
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
      async save(choice) {
        if (choice.ID === warning) return true
        const step = stepTo(choice, paper)
        // If a colleague has changed the paper, these may no longer be its choices.
        return !!(await post(step, choice.ID)) || step.hasChanged
      },
    })
    return chosen?.ID === warning ? (await askReason(paper, chosen)) !== undefined : !!chosen
  }
}
