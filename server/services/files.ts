/*
 * Serves files by URL: sample documents made up on request, and uploads read from a tenant's
 * stored data. A sample's name alone decides its type and look, so nothing has to be stored for
 * it. An upload is looked up by tenant and then by name, and a miss at either step ends in 404.
 */
import { Hono } from 'hono'
import { storedFiles } from '../operations/general/files.ts'
import { pdf } from '../pdf.ts'
import type { ServerState } from '../state.ts'

/** What was uploaded, and under `sample/` a document or a picture of any name for the sample data. */
export default function files({ tenants }: ServerState) {
  const service = new Hono()

  // Stands before the tenant route, whose pattern also matches `/sample/x`; the route registered
  // first answers.
  service.get('/sample/:name', context => {
    const name = context.req.param('name')
    return name.toLowerCase().endsWith('.pdf')
      ? context.body(pdf([name]), 200, { 'Content-Type': 'application/pdf' })
      : context.body(picture(name), 200, { 'Content-Type': 'image/svg+xml' })
  })

  service.get('/:tenant/:name', async context => {
    const file = tenants
      .find(({ id }) => id === context.req.param('tenant'))
      ?.data(storedFiles)
      .get(context.req.param('name'))
    return file ? context.body(await file.arrayBuffer(), 200, { 'Content-Type': file.type }) : context.notFound()
  })

  return service
}

/** A lorry at a gate; the colour follows the name, so that pictures differ. */
function picture(name: string) {
  // Starts at 7; for `a` the sum is 7 * 31 + 97 = 314, so hue 314, and for `ab` it is 9832, so hue
  // 112.
  const hue = [...name].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 360
  // The name ends up inside markup, so characters that could break the SVG become underscores:
  // `a&b.png` reads `a_b.png`.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 600" width="800" height="600">
<rect width="800" height="600" fill="hsl(${hue} 35% 78%)"/><rect y="430" width="800" height="170" fill="#5d666d"/>
<rect x="150" y="190" width="360" height="220" fill="hsl(${hue} 55% 42%)"/><path d="M520 260h90l60 80v70H520z" fill="#fff"/><path d="M540 280h60l40 55H540z" fill="#9cc3d8"/>
<g fill="#222"><circle cx="230" cy="420" r="42"/><circle cx="420" cy="420" r="42"/><circle cx="600" cy="420" r="42"/></g>
<text x="400" y="550" text-anchor="middle" font-family="sans-serif" font-size="34" fill="#fff">${name.replace(/[^\p{L}\p{N}_ .-]/gu, '_')}</text></svg>`
}
