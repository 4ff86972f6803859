import { onScopeDispose } from 'vue'

interface Drag {
  rows: HTMLElement[]
  scroller: HTMLElement
  /** The upper edges of the rows, and the lower edge of the list. */
  edges: number[]
  from: number
  to: number
  /** The finger's place and the scroll position at the moment at which the row was taken. */
  start: number
  scrolled: number
  /** The finger's present place. */
  y: number
}

/** The list scrolls while the finger is within this many pixels of its upper or lower edge. */
const scrollZone = 120

/**
 * Lets rows be dragged by their handles. The row follows the finger, and the others make room. The list itself changes
 * only when the row is dropped: `moved` gets its old and its new place.
 */
export function useDrag(moved: (from: number, to: number) => void) {
  let drag: Drag | undefined

  function take(event: PointerEvent, from: number) {
    if (drag || event.button) return
    const handle = event.currentTarget as HTMLElement
    const list = handle.closest('ol')!
    const scroller = handle.closest('main')!
    const rows = [...list.children] as HTMLElement[]
    const edges = [...rows.map(row => row.offsetTop), list.offsetTop + list.offsetHeight]
    drag = {
      rows,
      scroller,
      edges,
      from,
      to: from,
      start: event.clientY,
      scrolled: scroller.scrollTop,
      y: event.clientY,
    }
    list.classList.add('dragging')
    rows[from].classList.add('dragged')
    handle.setPointerCapture(event.pointerId)
    follow(performance.now())
  }

  function move({ clientY }: PointerEvent) {
    if (drag) drag.y = clientY
  }

  function follow(before: number) {
    requestAnimationFrame(now => {
      if (!drag) return
      scrollAtEdge(drag, now - before)
      place(drag)
      follow(now)
    })
  }

  function end(): Drag | undefined {
    const ended = drag
    drag = undefined
    if (!ended) return
    ended.rows[0].parentElement?.classList.remove('dragging')
    for (const row of ended.rows) row.style.translate = ''
    ended.rows[ended.from].classList.remove('dragged')
    return ended
  }

  function drop() {
    if (drag) place(drag)
    const ended = end()
    if (ended && ended.to !== ended.from) moved(ended.from, ended.to)
  }

  onScopeDispose(end)
  return { take, move, drop, cancel: end }
}

/**
 * Scrolls while the row is held near an edge. A row that was taken there scrolls only once the finger moves outwards.
 */
function scrollAtEdge({ scroller, start, y }: Drag, milliseconds: number) {
  const { top, bottom } = scroller.getBoundingClientRect()
  const beyond = Math.min(0, y - top - scrollZone) + Math.max(0, y - bottom + scrollZone)
  if (beyond * (y - start) > 0) scroller.scrollTop += (beyond * milliseconds) / 100
}

function place(drag: Drag) {
  const { rows, edges, from, to: before, scroller, start, scrolled, y } = drag
  const wanted = y - start + scroller.scrollTop - scrolled
  const offset = Math.min(Math.max(wanted, edges[0] - edges[from]), edges[rows.length] - edges[from + 1])
  const middle = (row: number) => (edges[row] + edges[row + 1]) / 2
  let to = from
  while (to > 0 && edges[from] + offset < middle(to - 1)) to--
  while (to < rows.length - 1 && edges[from + 1] + offset > middle(to + 1)) to++
  drag.to = to
  rows[from].style.translate = `0 ${offset}px`

  const height = edges[from + 1] - edges[from]
  for (let row = Math.min(from, to, before); row <= Math.max(from, to, before); row++) {
    const makesRoom = row > from && row <= to ? -height : row < from && row >= to ? height : 0
    if (row !== from) rows[row].style.translate = makesRoom ? `0 ${makesRoom}px` : ''
  }
}
