/*
 * Delivers push messages to browsers over server-sent events. A browser opens the stream, receives
 * a fresh token and is reachable as long as the connection lasts. A message addressed to a user
 * name goes through the account's `pushToken` to the stream listening under it, so the account
 * must carry that token first. The page offers sample messages for users who are both signed in
 * and listening.
 */
import { Hono } from 'hono'
import { html, raw } from 'hono/html'
import { streamSSE, type SSEStreamingApi } from 'hono/streaming'
import { sampleMessages } from '../data/push-messages.ts'
import { page } from '../page.ts'
import type { ServerState } from '../state.ts'

/** Browsers that listen, by their push token. They go on listening when the sample data starts anew. */
const listening = new Map<string, SSEStreamingApi>()

/** Push messages for signed-in browsers. Opened in a browser, /dev/push sends them by hand. */
export default function push({ accounts, sessions }: ServerState) {
  const service = new Hono()
  // An unknown user or an account without a token looks up the empty string. Keys are random
  // UUIDs, so that finds nothing and the result is undefined.
  const phoneOf = (userName: string) =>
    listening.get(accounts.find(account => account.userName === userName)?.pushToken ?? '')

  service.get('/stream', context =>
    streamSSE(context, async stream => {
      const token = crypto.randomUUID()
      // Registered before the token is sent, so that a message can be delivered as soon as the
      // browser knows its token.
      listening.set(token, stream)
      await stream.writeSSE({ event: 'token', data: token })
      // The stream closes when this callback returns, so it waits here until the browser
      // disconnects.
      await new Promise<void>(resolve => stream.onAbort(resolve))
      // From here on a message to this token gets the 404 instead of going to a closed stream.
      listening.delete(token)
    }),
  )

  service.post('/:user', async context => {
    const { data, ...message } = await context.req.json()
    const phone = phoneOf(context.req.param('user'))
    if (!phone) return context.text('Nobody listens under this name: sign in first', 404)
    // `data` is turned into text on its own and again with the whole, so the receiver parses
    // twice: `{ MessageTypeID: 1 }` arrives as the string `{"MessageTypeID":1}`. `wasTapped` comes
    // first so that a value in the message overrides it.
    await phone.writeSSE({
      event: 'message',
      data: JSON.stringify({ wasTapped: false, ...message, data: JSON.stringify(data) }),
    })
    return context.text('sent')
  })

  service.get('/', context => {
    const users = [...sessions.values()].filter(({ account }) => phoneOf(account.userName))
    // A user with several sessions yields several pairs; `Object.fromEntries` keeps the last, so
    // each name appears once in the list.
    const samples = users.map(user => [user.account.userName, sampleMessages(user)])
    return context.html(page('Push messages', sender(Object.fromEntries(samples))))
  })

  return service
}

/** `samples`: the messages for each user who listens. */
const sender = (samples: Record<string, ReturnType<typeof sampleMessages>>) =>
  html` <style>
      button {
        display: block;
        width: 100%;
        margin: 8px 0;
        padding: 12px;
        text-align: left;
        font: inherit;
      }
      select {
        font: inherit;
      }
    </style>
    <p>
      To
      <select id="user">
        ${Object.keys(samples).map(user => html`<option>${user}</option>`)}
      </select>
      <label><input type="checkbox" id="tapped" /> tapped in the phone's list</label>
    </p>
    <p id="result">${Object.keys(samples).length ? '' : 'Nobody is signed in.'}</p>
    <div id="messages"></div>
    <script type="module">
      const samples = ${raw(JSON.stringify(samples).replaceAll('<', '\\u003c'))}
      function buttonFor(message) {
        const button = document.createElement('button')
        button.textContent = message.data.MessageTypeID + ': ' + message.title
        button.onclick = async () => {
          const body = JSON.stringify({ ...message, wasTapped: tapped.checked })
          const reply = await fetch('push/' + user.value, { method: 'POST', body })
          result.textContent = button.textContent + ': ' + (await reply.text())
        }
        return button
      }
      const show = () => messages.replaceChildren(...(samples[user.value] ?? []).map(buttonFor))
      user.onchange = show
      show()
    </script>`
