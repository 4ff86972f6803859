/** Cards far out of sight have only a guessed height: whoever scrolls to one does so again as its neighbours are drawn. */
export function whileDrawn(show: () => void, frames = 3) {
  show()
  if (frames) requestAnimationFrame(() => whileDrawn(show, frames - 1))
}
