import { gunzipSync } from 'node:zlib'
import { Hono } from 'hono'

/** The analytics service: takes every event, and shows them all at /dev/analytics. */
export default function analytics() {
  const service = new Hono()
  const events: unknown[] = []

  service.post('/*', async context => {
    const body = Buffer.from(await context.req.arrayBuffer())
    // Events come compressed; those that are sent when the user leaves the app come as a form with Base64 in it.
    const text =
      body[0] === 0x1f
        ? gunzipSync(body)
        : Buffer.from(new URLSearchParams(body.toString()).get('data') ?? 'W10=', 'base64')
    const sent = JSON.parse(text.toString())
    events.push(...(sent.batch ?? [sent].flat()))
    return context.json({ status: 1 })
  })
  service.get('/', context => context.json(events))

  return service
}
