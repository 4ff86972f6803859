import { Hono } from 'hono'
import { storedFiles } from '../operations/files.ts'
import type { ServerState } from '../state.ts'

/** What was uploaded, and under `sample/` a document or a picture of any name for the sample data. */
export default function files({ tenants }: ServerState) {
  const service = new Hono()

  service.get('/sample/:name', context => {
    const name = context.req.param('name')
    return name.toLowerCase().endsWith('.pdf')
      ? context.body(document(name), 200, { 'Content-Type': 'application/pdf' })
      : context.body(picture(name), 200, { 'Content-Type': 'image/svg+xml' })
  })

  service.get('/:tenant/:name', async context => {
    const file = tenants.find(({ id }) => id === context.req.param('tenant'))?.data(storedFiles).get(context.req.param('name'))
    return file ? context.body(await file.arrayBuffer(), 200, { 'Content-Type': file.type }) : context.notFound()
  })

  return service
}

/** The document's font knows plain letters alone. */
const plain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').replace(/đ/gi, 'd').replace(/[^\w .-]/g, '_')

/** One page that shows its name. */
function document(name: string) {
  const text = `BT /F1 24 Tf 60 760 Td (${plain(name)}) Tj ET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ]
  let pdf = '%PDF-1.4\n'
  const places = objects.map((object, i) => {
    const place = pdf.length
    pdf += `${i + 1} 0 obj\n${object}\nendobj\n`
    return place
  })
  const table = places.map(place => `${String(place).padStart(10, '0')} 00000 n \n`).join('')
  return `${pdf}xref\n0 6\n0000000000 65535 f \n${table}trailer\n<< /Size 6 /Root 1 0 R >>\nstartxref\n${pdf.length}\n%%EOF\n`
}

/** A lorry at a gate; the colour follows the name, so that pictures differ. */
function picture(name: string) {
  const hue = [...name].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 360
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 600" width="800" height="600">
<rect width="800" height="600" fill="hsl(${hue} 35% 78%)"/><rect y="430" width="800" height="170" fill="#5d666d"/>
<rect x="150" y="190" width="360" height="220" fill="hsl(${hue} 55% 42%)"/><path d="M520 260h90l60 80v70H520z" fill="#fff"/><path d="M540 280h60l40 55H540z" fill="#9cc3d8"/>
<g fill="#222"><circle cx="230" cy="420" r="42"/><circle cx="420" cy="420" r="42"/><circle cx="600" cy="420" r="42"/></g>
<text x="400" y="550" text-anchor="middle" font-family="sans-serif" font-size="34" fill="#fff">${name.replace(/[^\p{L}\p{N}_ .-]/gu, '_')}</text></svg>`
}
