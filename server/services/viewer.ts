import { Hono } from 'hono'
import { html } from 'hono/html'
import { page } from '../page.ts'

/** The online viewer of documents: here it only names the one it is given. */
export default function viewer() {
  const service = new Hono()
  service.get('/', context => {
    const name = decodeURIComponent(new URL(context.req.query('url') ?? '', context.req.url).pathname.split('/').pop()!)
    return context.html(page(name, html`<p>Trang 1</p>`))
  })
  return service
}
