/*
 * Runs the operations of all tenants behind one route. The path names the tenant and the
 * operation, and the token names the session, which must belong to that same tenant. The call is
 * then logged and given to the handler that `answerTo` picks, with `instead` able to change the
 * answer. What the handler returns or throws decides the form of the reply.
 */
import { Hono } from 'hono'
import { url, type Operation } from '../../src/app/endpoints.ts'
import { answerTo } from '../line.ts'
import type { ServerState } from '../state.ts'
import { Refusal } from '../tenant.ts'

const byPath = new Map(Object.entries(url.DOD).map(([operation, path]) => [path, operation as Operation]))

/** The tenants' servers: each operation by its path, for the user whose token comes along. */
export default function tenantServers({ tenants, sessions, instead }: ServerState) {
  const service = new Hono()

  service.post('/:tenant/api/*', async context => {
    const tenant = tenants.find(({ id }) => id === context.req.param('tenant'))
    // Cuts `/dev/tenants/x/api/Foo` down to `api/Foo`, the form of the keys in `byPath`.
    const operation = byPath.get(context.req.path.slice(context.req.path.indexOf('/api/') + 1))
    const session = sessions.get(context.req.header('Authorization')?.split(' ')[1] ?? '')
    if (!tenant || !operation) return context.json({ ErrorMessage: `Không có ${context.req.path}` }, 404)
    if (!session || session.tenant !== tenant) return context.json({ ErrorMessage: 'Unauthorized' }, 401)

    const form = context.req.header('Content-Type')?.startsWith('multipart/')
    const body = form ? await context.req.formData() : await context.req.json()
    // Logged before the answer, so that refused and failing calls are in the log too.
    tenant.log.push({ operation, body, headers: context.req.raw.headers })
    try {
      // Splitting an empty header gives one empty string; the filter turns that into no rights at
      // all.
      const rights = (context.req.header('ListActionCode') ?? '').split(',').filter(Boolean)
      const reply = await answerTo(
        operation,
        instead,
      )({ body, account: session.account, tenant, rights, session, origin: new URL(context.req.url).origin })
      // A ready response passes through untouched, which lets a handler send something other than
      // JSON.
      if (reply instanceof Response) return reply
      return reply === undefined ? context.body(null, 204) : context.json(reply as object)
    } catch (error) {
      // A refusal is an ordinary answer with its own status; other errors go on to the server.
      if (error instanceof Refusal) return context.json(error.body as object, error.status as 400)
      throw error
    }
  })

  return service
}
