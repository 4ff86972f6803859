import { Hono, type Context } from 'hono'
import type { ChatMessage, Conversation } from '../../src/records/chat.ts'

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

/**
 * IDs run from 11 to 17, apart from the user's own 1.
 */
const people = [
  'Trần Quốc Bảo',
  'Nguyễn Thùy Dương',
  'Lê Văn Đường',
  'Phạm Minh Phát',
  'Huỳnh Kim Ngân',
  'Đỗ Hoài Nam',
  'Kho Bình Dương, ca đêm',
].map((display_name, i) => ({ id: 11 + i, uid: `nguoi-${11 + i}`, display_name }))

const talk = [
  'Xe 51C-681.93 tới kho chưa anh?',
  'Mười phút nữa tới, kẹt ở cầu Đồng Nai.',
  'Dạ, dock 3 đang trống.',
  'Nhận 120 thùng hay 140 vậy chị?',
  '140 thùng, em xem lại phiếu xuất.',
]

interface Talk {
  id: number
  display_name: string
  /** The oldest first. */
  messages: (ChatMessage & { id: number })[]
}

/** What has been said so far: some have much to talk about, others have just begun. */
function sampleTalks(origin: string): Talk[] {
  const hour = 3_600_000
  // The first conversation ends an hour ago, and each further one a day earlier. The picture hangs
  // on the last message but one, so the conversation with a single message has none.
  return [23, 4, 1].map((count, i) => ({
    id: 501 + i,
    display_name: people[i].display_name,
    messages: Array.from({ length: count }, (_, j) => ({
      id: (i + 1) * 1000 + j,
      text: talk[(i + j) % talk.length],
      created_at: new Date(Date.now() - (count - j) * hour - i * 24 * hour).toISOString(),
      created_by: j % 2 ? user : people[i],
      attachments: j === count - 2 ? [{ thumbnail_url: `${origin}/dev/files/sample/dock-${i}.jpg` }] : [],
    })),
  }))
}

/** The hosted chat service, for its one user: a token, who he is, with whom he talks, and what is said. */
export default function chat() {
  const service = new Hono()
  const tokens = new Set<string>()
  let talks: Talk[] | undefined
  // The samples need the server's address for their pictures, and that is known only from a
  // request. Later requests get the same array.
  const open = ({ req: { url } }: Context) => (talks ??= sampleTalks(new URL(url).origin))
  const shown = ({ id, display_name, messages }: Talk): Conversation => ({
    id,
    display_name,
    last_message: messages.at(-1) ?? null,
  })

  // Registered ahead of the token check below. Handlers run in order of registration, so this
  // route answers without a token.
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
  service.get('/api/users', context => context.json({ data: people, count: people.length }))

  service.get('/api/conversations', context => {
    const all = open(context)
    return context.json({ data: all.map(shown), count: all.length })
  })
  service.post('/api/conversations', async context => {
    const { members } = await context.req.json<{ members: number[] }>()
    // IDs that aren't in people, such as the user's own, are dropped. If no name is left, the
    // user's own is shown.
    const names = people.filter(({ id }) => members.includes(id)).map(({ display_name }) => display_name)
    const all = open(context)
    // Nothing is ever removed, so the length gives a free ID: 504 after the three samples.
    const begun: Talk = { id: 501 + all.length, display_name: names.join(', ') || user.display_name, messages: [] }
    all.unshift(begun)
    return context.json(shown(begun), 201)
  })

  const messagesOf = (context: Context) =>
    open(context).find(({ id }) => id === Number(context.req.param('id')))?.messages ?? []
  service.get('/api/apps/:id/messages', context => {
    const { top = '25', skip = '0' } = context.req.query()
    const all = messagesOf(context)
    // Reversing makes a copy, so the stored order stays. With skip 10 and top 10, the ten newest
    // messages are passed over.
    return context.json({ data: all.toReversed().slice(+skip, +skip + +top), count: all.length })
  })
  service.post('/api/apps/:id/messages', async context => {
    const { text } = await context.req.json<{ text: string }>()
    const all = messagesOf(context)
    // Counts on from the last message. An empty conversation 504 starts at 504001.
    const id = (all.at(-1)?.id ?? Number(context.req.param('id')) * 1000) + 1
    const message = { id, text, created_at: new Date().toISOString(), created_by: user, attachments: [] }
    all.push(message)
    return context.json(message, 201)
  })

  return service
}
