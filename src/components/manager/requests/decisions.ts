/*
 * Loads a driver's request and turns a table of decisions into the buttons that its status still
 * allows. A press runs `decide`, which puts the question of the table, if there is one, then loads
 * the request again and sends the decision only if the status is still the one on the page. The
 * page's own `reload` follows a decision that was written.
 */
import { versions } from '@/app/build'
import type { BarAction } from '@/look/ActionBar.vue'
import { requestStatus, type MonitorActionRequest } from '@/records/action-request'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { escaped, markup } from '@/services/dialogs/layers'
import { ifOffered } from '@/trips/if-offered'

const { DOD } = apiService.url
const { processing, approved } = requestStatus

interface Decision {
  Action: string
  caption: string
  /** The decision is on offer until the request has this status. */
  before: number
  /** The decision needs a question first, in which `word` names it in this colour. */
  asks?: { word: string; colour: string }
  main?: true
  takesAway?: true
}

/**
 * `before` is compared as a number, so the filter relies on the order of the status values. At
 * `processing` the first decision is gone, since the status is no longer below its limit.
 */
const decisions: Decision[] = [
  { Action: 'receiveProcessing', caption: 'Nhận xử lý', before: processing },
  {
    Action: 'decline',
    caption: 'Từ chối',
    before: approved,
    asks: { word: 'từ chối', colour: '#c02c1a' },
    takesAway: true,
  },
  {
    Action: 'receiveApproved',
    caption: 'Đồng ý',
    before: approved,
    asks: { word: 'đồng ý', colour: '#187a42' },
    main: true,
  },
]

export const loadRequest = (actionRequestID: number) =>
  apiService.call<(MonitorActionRequest & ServerReply) | undefined>({
    url: DOD.MONMonitor_ActionRequest_Detail,
    data: { actionRequestID },
  })

/** The buttons for the decisions about a request that are possible now. `reload` runs after a decision. */
export const decisionsOn = (request: MonitorActionRequest, reload: () => unknown): BarAction[] =>
  decisions
    .filter(({ before }) => request.StatusID < before)
    .map(decision => ({
      caption: decision.caption,
      main: decision.main,
      takesAway: decision.takesAway,
      // A question that was closed answers undefined, and then the page is not loaded again.
      run: async () => (await decide(request, decision)) && reload(),
    }))

async function decide(request: MonitorActionRequest, { Action, asks, takesAway }: Decision) {
  const { RequestID, RequestCode, StatusID, LocationReturnID } = request
  const question =
    asks &&
    markup(
      `Xác nhận <b style="color: ${asks.colour}">${asks.word}</b> đề nghị [<b style="color: #187a42">${escaped(RequestCode)}</b>] ?`,
    )
  const buttons = { title: 'Xác nhận', okText: 'Xác nhận', cancelText: 'Đóng', takesAway }
  if (question && !(await dialogService.confirm({ ...buttons, message: question }))) return undefined
  const body = ifOffered(async () => {
    // The fresh record is sent, but with the warehouse from the page laid over it: the manager may
    // have chosen another one that the server does not know yet.
    const now = unrefused(await loadRequest(RequestID))
    // The driver may have withdrawn it, or a colleague may have decided.
    return now?.StatusID === StatusID && { action: { Action, ...versions, ListData: [{ ...now, LocationReturnID }] } }
  }, 'đề nghị')
  // Action and request together make the subject, so refusing and approving the same request are
  // two different things to send.
  const once = { subject: `${Action} of request ${RequestID}` }
  return write(DOD.MONMonitor_ActionRequest_Action, body, { refusal: 'close', once })
}
