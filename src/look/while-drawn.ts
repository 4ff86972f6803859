/**
 * Cards that were never in sight only have a guessed height, so the right place moves while they are drawn: scrolls
 * there again for some frames.
 */
export function whileDrawn(show: () => void, frames = 3) {
  show()
  if (frames) requestAnimationFrame(() => whileDrawn(show, frames - 1))
}
