/*
 * Signs users in and opens the sessions that the other services look up by token. The checks run
 * in order: account and password, right to the site, then the code if the account has one. Only
 * after all of them is a session stored and the reply built with the addresses for later calls.
 * Sessions end here too, when a user's tokens are made to expire.
 */
import { Hono } from 'hono'
import type { ServerState } from '../state.ts'

/** The sign-in service: name and password, a code or a new password where the account asks for one. */
export default function signIn({ accounts, tenants, sessions }: ServerState) {
  const service = new Hono()

  service.post('/connect/token', async context => {
    const { username, password, TwoFactorProvider, TwoFactorCode } = await context.req.json()
    const refuse = (error_description: string, more?: object) => context.json({ error_description, ...more }, 400)
    // To sign in on another site than his first one, the user writes its name before his own.
    const site = tenants.find(({ name }) => username.startsWith(`${name} `))
    // For a site named `Nam`, `Nam driver` is cut after 3 + 1 characters and leaves `driver`.
    const account = accounts.find(
      ({ userName }) => userName === (site ? username.slice(site.name.length + 1) : username),
    )
    if (!account || account.password !== password) return refuse('Tài khoản hoặc mật khẩu không đúng.')
    // Without a site in the name, the account's first tenant is taken.
    const tenant = tenants.find(({ id }) => id === (site?.id ?? account.tenants[0]))!
    if (!account.tenants.some(id => id === tenant.id)) return refuse(`Tài khoản không có quyền ở ${tenant.name}.`)

    // The first request comes without a code and learns here that one is needed; the client then
    // repeats it with the code, and the password is checked again.
    if (account.code && TwoFactorCode === undefined) {
      return refuse('RequiresTwoFactor', {
        TwoFactorProvider: TwoFactorProvider ?? 'All',
        Email: account.email,
        Phone: account.phone,
      })
    }
    if (account.code && TwoFactorCode !== account.code) return refuse('InvalidAuthenticatorCode')

    const origin = new URL(context.req.url).origin
    const token = crypto.randomUUID()
    // Stored even when the account has a rule, so the token in that 400 reply already works;
    // `temporary` marks such a session.
    sessions.set(token, { account, tenant, temporary: !!account.rule })
    // A silent tenant gets a host under `.invalid`, a reserved domain that never resolves, so
    // calls to it fail to connect.
    const reply = {
      access_token: token,
      domain: tenant.silent ? `https://${tenant.id}.invalid` : `${origin}/dev/tenants/${tenant.id}`,
      domain_name: tenant.host,
      tenant_id: tenant.id,
      report_domain: `${origin}/dev/report`,
      auth_time: Math.floor(Date.now() / 1000),
    }
    return account.rule ? context.json({ ...reply, rule: account.rule }, 400) : context.json(reply)
  })

  service.get('/api/saas/tenants/by-user', context => {
    // Takes the part after the space in `Bearer abc`; a missing header looks up the empty string.
    const session = sessions.get(context.req.header('Authorization')?.split(' ')[1] ?? '')
    if (!session) return context.body(null, 401)
    return context.json(
      tenants.filter(({ id }) => session.account.tenants.some(own => own === id)).map(({ id, name }) => ({ id, name })),
    )
  })

  // Opened in a browser, it lets a user's sessions run out: /dev/sign-in/expire?user=driver
  service.get('/expire', context => {
    const user = context.req.query('user')
    const ended = [...sessions].filter(([, { account }]) => account.userName === user)
    for (const [token] of ended) sessions.delete(token)
    return context.text(`${user}: ${ended.length}`)
  })

  return service
}
