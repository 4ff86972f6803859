import { Hono } from 'hono'
import { url, type Operation } from '../src/services/endpoints.ts'
import { sampleAccounts } from './data/accounts.ts'
import { tenants as tenantRecords } from './data/tenants.ts'
import { operations } from './operations/index.ts'
import { signInService, type Sessions } from './services/sign-in.ts'
import { createTenant, Refusal, type Answer } from './tenant.ts'

const byPath = new Map(Object.entries(url.DOD).map(([operation, path]) => [path, operation as Operation]))

/** All that the app talks to, in one process: the sign-in, the tenants' servers and the services beside them. */
export function createServer() {
  const accounts = sampleAccounts()
  const tenants = tenantRecords.map(createTenant)
  const sessions: Sessions = new Map()
  /** Answers that a test or a trial puts in the place of the usual ones. */
  const instead = new Map<Operation, Answer>()
  const server = new Hono().basePath('/dev')

  for (const path of ['/sign-in', '/sign-in-test']) server.route(path, signInService(accounts, tenants, sessions))

  server.post('/tenants/:tenant/api/*', async context => {
    const tenant = tenants.find(({ id }) => id === context.req.param('tenant'))
    const operation = byPath.get(context.req.path.split('/').slice(4).join('/'))
    const session = sessions.get(context.req.header('Authorization')?.split(' ')[1] ?? '')
    if (!tenant || !operation) return context.json({ ErrorMessage: `Không có ${context.req.path}` }, 404)
    if (!session || session.tenant !== tenant) return context.json({ ErrorMessage: 'Unauthorized' }, 401)

    const form = context.req.header('Content-Type')?.startsWith('multipart/')
    const body = form ? await context.req.formData() : await context.req.json()
    tenant.log.push({ operation, body, headers: context.req.raw.headers })
    const answer = instead.get(operation) ?? operations[operation]
    if (!answer) return context.json({ ErrorMessage: `${operation} is not there yet` }, 501)
    try {
      const rights = (context.req.header('ListActionCode') ?? '').split(',').filter(Boolean)
      const reply = await answer({ body, account: session.account, tenant, rights })
      return reply === undefined ? context.body(null, 204) : context.json(reply as object)
    } catch (error) {
      if (error instanceof Refusal) return context.json(error.body as object, error.status as 400)
      throw error
    }
  })

  return { fetch: (request: Request) => server.fetch(request), accounts, tenants, sessions, instead }
}

export type DevServer = ReturnType<typeof createServer>
