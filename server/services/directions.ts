import { Hono } from 'hono'

/** Where a phone opens its map, this page says where it would lead. */
export default function directions() {
  return new Hono().get('/', context => context.text(`Chỉ đường đến ${context.req.query('destination')}`))
}
