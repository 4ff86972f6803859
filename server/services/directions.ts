import { Hono } from 'hono'

/** Takes the place of the phone's map app: a page that names the destination. */
export default function directions() {
  return new Hono().get('/', context => context.text(`Chỉ đường đến ${context.req.query('destination')}`))
}
