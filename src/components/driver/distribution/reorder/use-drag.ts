import { onScopeDispose } from 'vue'

interface Drag {
  rows: HTMLElement[]
  /** Where the rows lie in the list: their upper edges, and one more where the list ends. */
  edges: number[]
  from: number
  to: number
  scroller: HTMLElement
  /** Of the finger, and of the list below it, when the row was taken. */
  start: number
  scrolled: number
  /** Where the finger is now. */
  y: number
}

/** So near to an edge of what is in sight, in pixels, the list runs on under the finger. */
const edge = 120

/**
 * A row follows the finger that holds its handle, and the others make room. The list itself changes once, when the row
 * is let go: `moved` is told its old place and its new one.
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
    drag = { rows, edges, from, to: from, scroller, start: event.clientY, scrolled: scroller.scrollTop, y: event.clientY }
    list.classList.add('dragging')
    rows[from].classList.add('dragged')
    handle.setPointerCapture(event.pointerId)
    requestAnimationFrame(runOn)
  }

  function follow({ clientY }: PointerEvent) {
    if (!drag) return
    drag.y = clientY
    draw(drag)
  }

  function draw(drag: Drag) {
    const { rows, edges, from, scroller, start, scrolled, y } = drag
    const wanted = y - start + scroller.scrollTop - scrolled
    const way = Math.min(Math.max(wanted, edges[0] - edges[from]), edges[rows.length] - edges[from + 1])
    const height = edges[from + 1] - edges[from]
    const middle = (row: number) => (edges[row] + edges[row + 1]) / 2
    const passedUp = rows.findIndex((_, row) => row < from && edges[from] + way < middle(row))
    const passedDown = rows.findLastIndex((_, row) => row > from && edges[from + 1] + way > middle(row))
    drag.to = passedUp >= 0 ? passedUp : Math.max(passedDown, from)
    rows.forEach((row, i) => {
      const makesRoom = i > from && i <= drag.to ? -height : i < from && i >= drag.to ? height : 0
      const shift = i === from ? way : makesRoom
      row.style.translate = shift ? `0 ${shift}px` : ''
    })
  }

  /** Far places are reached by holding the row near an edge. */
  function runOn() {
    if (!drag) return
    const { top, bottom } = drag.scroller.getBoundingClientRect()
    const beyond = Math.min(0, drag.y - top - edge) + Math.max(0, drag.y - bottom + edge)
    // A row that is taken there stays until the finger goes on outwards.
    if (beyond * (drag.y - drag.start) > 0) {
      drag.scroller.scrollTop += beyond / 8
      draw(drag)
    }
    requestAnimationFrame(runOn)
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
    const ended = end()
    if (ended && ended.to !== ended.from) moved(ended.from, ended.to)
  }

  onScopeDispose(end)
  return { take, follow, drop, cancel: end }
}
