/**
 * Scrolls to a place, and again in the next few frames: cards that were never in sight have a guessed height, so the
 * place moves while they are drawn.
 */
export function whileDrawn(show: () => void, frames = 3) {
  show()
  if (frames) requestAnimationFrame(() => whileDrawn(show, frames - 1))
}
