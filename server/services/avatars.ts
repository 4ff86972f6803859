/*
 * Draws an SVG square with the initials of a name, its colour worked out from the first letter so
 * that it stays the same between requests.
 */
import { Hono } from 'hono'

/** The initials-avatar service. */
export default function avatars() {
  const service = new Hono()

  service.get('/', context => {
    const words = (context.req.query('name') ?? '').trim().split(/\s+/)
    const letters = [words[0], words.length > 1 ? words.at(-1)! : '']
      .map(([first = '']) => first.toUpperCase())
      .join('')
    // These two characters would break the SVG as text.
    const shown = letters.replace(/[<&]/g, '')
    // K has code 75, and 75 * 47 = 3525 gives hue 285. An empty name gives NaN, hence 0.
    const colour = `hsl(${(letters.charCodeAt(0) * 47 || 0) % 360} 45% 35%)`
    const image = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><path fill="${colour}" d="M0 0h64v64H0z"/><text x="32" y="41" fill="#fff" font-family="sans-serif" font-size="25" text-anchor="middle">${shown}</text></svg>`
    return context.body(image, 200, { 'Content-Type': 'image/svg+xml' })
  })

  return service
}
