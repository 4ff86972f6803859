/*
 * Lets a person or a test replace the answers of tenant operations with faults. Settings live in
 * the shared map `instead`, keyed by reach, which the tenants' servers hand to `answerTo` with
 * each operation. The page lists what is set, and its script posts the form or deletes an entry,
 * then reloads to show the new state. A refused request leaves the map as it was, and its reason
 * appears under the form.
 */
import { Hono } from 'hono'
import { html, raw } from 'hono/html'
import { url } from '../../src/app/endpoints.ts'
import { faults, type Fault, type Reach } from '../line.ts'
import { page } from '../page.ts'
import type { ServerState } from '../state.ts'

/**
 * Besides the single operations, the two group names `all` and `writes` are accepted; the form
 * offers this same list.
 */
const reaches = ['all', 'writes', ...Object.keys(url.DOD)]

/**
 * Spoils the answers of the tenants' servers: by hand at /dev/line, from a browser test by
 * `request.post('/dev/line', { data: { reach: 'Distribution_Action', fault: 'lost', times: 1 } })`.
 */
export default function line({ instead }: ServerState) {
  const service = new Hono()

  service.post('/', async context => {
    const { reach, ...more } = await context.req.json<Fault & { reach: Reach }>()
    // Compared as text because a form sends the fault as a string. The value taken on is the one
    // from `faults`, so the entry keeps the table's own type.
    const fault = faults.map(([name]) => name).find(name => String(name) === String(more.fault))
    if (!reaches.includes(reach)) return context.text(`There is no operation ${reach}`, 400)
    if (!fault) return context.text(`The fault is one of ${faults.map(([name]) => name).join(', ')}`, 400)
    // A second fault for the same reach replaces the first; faults for other reaches stay.
    instead.set(reach, { ...more, fault })
    return context.text('set')
  })
  service.delete('/:reach?', context => {
    const reach = context.req.param('reach')
    // Without a reach everything goes, including answers that tests have put in as functions.
    if (reach) instead.delete(reach as Reach)
    else instead.clear()
    return context.text('mended')
  })
  service.get('/', context => {
    // Entries that are functions have no fault to describe, so the page leaves them out.
    const set = [...instead].flatMap(([reach, entry]) => (typeof entry === 'function' ? [] : [{ reach, entry }]))
    return context.html(page('The line', html`${form()}${set.map(({ reach, entry }) => state(reach, entry))}${script}`))
  })

  return service
}

/**
 * The field names are the keys of the posted JSON, so they must match what the POST route reads.
 * The datalist only suggests; an unknown reach is turned down by the server.
 */
const form = () =>
  html` <style>
      form {
        display: grid;
        grid-template-columns: auto 1fr;
        gap: 12px;
        align-items: center;
      }
      input,
      select,
      button {
        font: inherit;
        min-width: 0;
        padding: 8px;
      }
      form button {
        grid-column: 1 / -1;
      }
      .set {
        display: flex;
        gap: 12px;
        align-items: center;
        justify-content: space-between;
        margin-top: 12px;
        overflow-wrap: anywhere;
      }
      .set button {
        flex-shrink: 0;
      }
    </style>
    <form>
      <label for="reach">Answers to</label>
      <input id="reach" name="reach" list="reaches" value="writes" onfocus="this.select()" />
      <datalist id="reaches">${reaches.map(reach => html`<option>${reach}</option>`)}</datalist>
      <label for="fault">are</label>
      <select id="fault" name="fault">
        ${faults.map(([value, text]) => html`<option value="${value}">${text}</option>`)}
      </select>
      <label for="seconds">after seconds</label>
      <input id="seconds" name="seconds" type="number" min="0" step="any" value="4" /> <label for="every">one in</label>
      <input id="every" name="every" type="number" min="1" placeholder="1" /> <label for="times">the next</label>
      <input id="times" name="times" type="number" min="1" placeholder="until switched off" />
      <label for="text">saying</label> <input id="text" name="text" placeholder="the server's usual words" />
      <button>Set</button>
    </form>
    <p id="result"></p>`

/**
 * Parts that are unset or zero are left out, and `met` counts as 0 until the entry has one. With
 * seconds 4 and times 1 the line ends in `, 4 s later, 1 more (0 met)`.
 */
const state = (reach: Reach, { fault, seconds, every, times, text, met = 0 }: Fault) =>
  html` <div class="set">
    <span
      ><b>${reach}</b>:
      ${new Map<unknown, string>(faults).get(fault)}${seconds ? `, ${seconds} s later` : ''}${every ? `, one in ${every}` : ''}${times ? `, ${times} more` : ''}${text ? `, “${text}”` : ''}
      (${met} met)</span
    >
    <button data-reach="${reach}">Mend</button>
  </div>`

/**
 * `raw` keeps the interpolated script from being escaped as HTML. Empty fields are dropped before
 * the conversion, since `Number('')` would turn a blank `times` into 0; a typed `0` is a non-empty
 * string and stays.
 */
const script = html`<script type="module">
  ${raw(`
  const form = document.querySelector('form')
  const send = async (path, init) => {
    const reply = await fetch('/dev/line' + path, init)
    if (reply.ok) location.reload()
    else result.textContent = await reply.text()
  }
  form.onsubmit = event => {
    event.preventDefault()
    const given = [...new FormData(form)].filter(([, value]) => value)
    const numbers = ['seconds', 'every', 'times']
    const body = Object.fromEntries(given.map(([name, value]) => [name, numbers.includes(name) ? Number(value) : value]))
    send('', { method: 'POST', body: JSON.stringify(body) })
  }
  for (const button of document.querySelectorAll('[data-reach]')) button.onclick = () => send('/' + button.dataset.reach, { method: 'DELETE' })
`)}
</script>`
