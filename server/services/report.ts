/*
 * Exchanges a sign-in token for a report token and shows a page with the details of the requested
 * paper. The page takes those details from the URL's hash, which browsers do not send to the
 * server, so its script asks for the token's user separately. It shows the paper only if that user
 * matches the one in the hash.
 */
import { html } from 'hono/html'
import { Hono } from 'hono'
import { page } from '../page.ts'
import type { ServerState } from '../state.ts'

/** The report service: it lets a signed-in user in, and its page shows which paper it was asked for. */
export default function report({ sessions }: ServerState) {
  const service = new Hono()
  // User names by report token, kept apart from the sessions: a token still resolves after its
  // session has ended.
  const users = new Map<string, string>()

  service.post('/auth/register', async context => {
    const { PlxToken, Username } = await context.req.json<Record<string, string>>()
    if (!sessions.has(PlxToken)) return context.json({ Message: 'Phiên đăng nhập không hợp lệ.' }, 401)
    const ReportToken = crypto.randomUUID()
    users.set(ReportToken, Username)
    return context.json({ ReportToken })
  })

  service.get('/tokens/:token', context => context.json({ user: users.get(context.req.param('token')) ?? null }))

  // A hash of `#/A5/tok/driver/17` splits into `#`, layout, token, user and record. An unknown
  // token gives a null user, which matches no name, so the page shows the refusal.
  service.get('/', context =>
    context.html(
      page(
        'Phiếu in',
        html` <dl>
            <dt>Mẫu in</dt>
            <dd></dd>
            <dt>Người in</dt>
            <dd></dd>
            <dt>Số phiếu</dt>
            <dd></dd>
          </dl>
          <script type="module">
            const [, layout, token, user, record] = decodeURIComponent(location.hash).split('/')
            const known = await (await fetch(location.pathname + '/tokens/' + token)).json()
            const shown = known.user === user ? [layout, user, record] : ['Mã truy cập không hợp lệ', '', '']
            document.querySelectorAll('dd').forEach((line, i) => (line.textContent = shown[i]))
          </script>`,
      ),
    ),
  )

  return service
}
