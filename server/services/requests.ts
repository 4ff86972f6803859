/*
 * Plays the dispatcher for drivers who are signed in: it lists their requests and declared cash
 * advances and takes the answers. Trips are collected from the sessions on every call, so a
 * driver's requests appear once he signs in and vanish with his last session. The buttons carry
 * the path of their answer, and after posting it the page reloads to show the new state.
 */
import { Hono } from 'hono'
import { html, raw } from 'hono/html'
import { requestStatus } from '../../src/records/action-request.ts'
import type { DITOLocation } from '../../src/records/distribution.ts'
import { advanceStatus } from '../../src/records/money.ts'
import { approveAdvance } from '../actions/meridox.ts'
import { tripsOf } from '../data/distribution.ts'
import { answerRequest, requestsOf } from '../data/requests.ts'
import { distinct } from '../../src/services/values.ts'
import { page } from '../page.ts'
import type { ServerState } from '../state.ts'

/** The dispatcher's answers to the requests of signed-in drivers. Opened in a browser, /dev/requests gives them by hand. */
export default function requests({ sessions }: ServerState) {
  const service = new Hono()
  // Two sessions can lead to the same trip; without `distinct` its requests would be listed twice.
  const trips = () => distinct([...sessions.values()].flatMap(({ account, tenant }) => tripsOf(tenant, account)))
  const all = () => trips().flatMap(trip => requestsOf(trip).map(request => ({ trip, request })))
  // Only stops whose advance is declared count as waiting.
  const advances = () =>
    trips()
      .flatMap(trip => trip.record.ListLocation.map(stop => ({ trip, stop })))
      .filter(({ stop }) => stop.CODAdvanceStatusID === advanceStatus.declared)

  // Must stay ahead of `/:id/:status`, which would match `/advance/12` too and look for a request
  // with the ID NaN.
  service.post('/advance/:stop', context => {
    // Searches only the waiting advances, so a stop in another status gets the 404 as well.
    const found = advances().find(({ stop }) => stop.ID === Number(context.req.param('stop')))
    if (!found) return context.text('No such advance waits', 404)
    approveAdvance(found.trip, found.stop)
    return context.text('approved')
  })

  service.post('/:id/:status', context => {
    const { id, status } = context.req.param()
    // An ID that is not a number becomes NaN, equals nothing and ends in the 404.
    const found = all().find(({ request }) => request.ID === Number(id))
    if (!found) return context.text('There is no such request', 404)
    answerRequest(found.trip, found.request, Number(status))
    return context.text('answered')
  })

  service.get('/', context => {
    // Advances come first, then the requests in reverse, so that the last in the list stands on
    // top.
    const waiting = [
      ...advances().map(advance),
      ...all()
        .reverse()
        .map(({ trip, request }) => row(trip.record.Code, request)),
    ]
    const none = html`<p>No driver who is signed in has asked for anything yet.</p>`
    return context.html(page('Requests to the dispatcher', html`${waiting.length ? waiting : none}${script}`))
  })

  return service
}

const advance = ({ stop: { ID, LocationName } }: { stop: DITOLocation }) =>
  html`<p><b>Cash advance</b> at ${LocationName}<br /><button data-answer="advance/${ID}">approved</button></p>`

/**
 * Pairs of button label and the status that the button posts.
 */
const names = Object.entries(requestStatus)

/**
 * There is a button for each status, with the present one disabled; `7/2` on a button means status
 * 2 for request 7.
 */
const row = (
  trip: string,
  { ID, Code, TypeOfRequestID, StatusID, ListOrderCode, ReasonNote }: ReturnType<typeof requestsOf>[number],
) =>
  html` <p>
    <b>${Code}</b> of ${trip}, kind ${TypeOfRequestID}, ${ListOrderCode.join(', ')} ${ReasonNote}<br />
    ${names.map(([name, status]) => html`<button data-answer="${ID}/${status}" ${status === StatusID ? 'disabled' : ''}>${name}</button> `)}
  </p>`

/**
 * `data-answer` holds the rest of the path, `advance/12` or `7/2`, so one handler serves both
 * kinds of button.
 */
const script = html`<script type="module">
  ${raw(`
  for (const button of document.querySelectorAll('[data-answer]')) {
    button.onclick = async () => {
      await fetch('/dev/requests/' + button.dataset.answer, { method: 'POST' })
      location.reload()
    }
  }
`)}
</script>`
