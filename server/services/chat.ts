import { Hono } from 'hono'

const user = {
  id: 1,
  uid: 'dod',
  email: 'dod@mekong.example',
  display_name: 'Điều phối Mekong',
  name: 'Điều phối Mekong',
  nickname: 'dieuphoi',
  presence: 'active',
  created_at: '2026-01-05T02:00:00Z',
  modified_at: '2026-01-05T02:00:00Z',
}

/** The hosted chat service: a token for its one user, and who that is. */
export default function chat() {
  const service = new Hono()
  const tokens = new Set<string>()

  service.post('/api/users/:uid/tokens', context => {
    if (!context.req.header('Authorization')?.startsWith('Bearer dev_'))
      return context.json({ error: 'Unauthorized' }, 401)
    const access_token = crypto.randomUUID()
    tokens.add(access_token)
    return context.json({ access_token, expires_in: 3_456_000 })
  })

  service.use('/api/*', async (context, next) => {
    if (!tokens.has(context.req.header('Authorization')?.split(' ')[1] ?? ''))
      return context.json({ error: 'Unauthorized' }, 401)
    await next()
  })
  service.get('/api/user', context => context.json(user))

  return service
}
