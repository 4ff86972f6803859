import { Hono } from 'hono'
import { html } from 'hono/html'
import { page } from '../page.ts'

const apps: Record<string, string> = {
  android: 'DOD, cửa hàng Android',
  ios: 'DOD, App Store',
  'new-android': 'PLX Orvalle, cửa hàng Android',
  'new-ios': 'PLX Orvalle, App Store',
}

/** The pages of the app and of the newer one in both stores. */
export default function store() {
  const service = new Hono()
  service.get('/:page', context => {
    const app = apps[context.req.param('page')]
    return app ? context.html(page(app, html`<p>Trang cửa hàng thử nghiệm.</p>`)) : context.notFound()
  })
  return service
}
