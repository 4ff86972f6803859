/*
 * Answers with the text in `data` drawn as an SVG QR code.
 */
import { Hono } from 'hono'
import { toString } from 'qrcode'

/** The online QR-image service. */
export default function qrImages() {
  const service = new Hono()

  service.get('/v1/create-qr-code/', async context => {
    const { data = '', size = '200x200' } = context.req.query()
    // `parseInt` stops at the `x`, so `200x200` gives a width of 200.
    const image = await toString(data, { type: 'svg', width: parseInt(size) })
    return context.body(image, 200, { 'Content-Type': 'image/svg+xml' })
  })

  return service
}
