import { Hono } from 'hono'
import { html } from 'hono/html'

/** The online viewer of documents: here it only names the one it is given. */
export default function viewer() {
  const service = new Hono()
  service.get('/', context => {
    const name = decodeURIComponent(new URL(context.req.query('url') ?? '', context.req.url).pathname.split('/').pop()!)
    return context.html(html`<!doctype html><body style="font: 18px system-ui; padding: 24px"><h2>${name}</h2><p>Trang 1</p></body>`)
  })
  return service
}
