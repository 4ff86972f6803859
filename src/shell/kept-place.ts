import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { whileDrawn } from '@/look/while-drawn'
import type { Visit } from '@/services/navigation'

/**
 * The place where a screen was left: its first visible row, by text and number, and that row's distance from the top.
 */
interface KeptPlace {
  text: string
  number: number
  offset: number
}

const rowsOf = (scroller: HTMLElement) => [...scroller.querySelectorAll<HTMLElement>('.card')]
const textOf = (row: HTMLElement) => (row.textContent ?? '').slice(0, 80)
const topOf = (element: HTMLElement) => element.getBoundingClientRect().top

function placeIn(scroller: HTMLElement): KeptPlace | undefined {
  if (!scroller.scrollTop) return undefined
  const rows = rowsOf(scroller)
  const number = rows.findIndex(row => row.getBoundingClientRect().bottom > topOf(scroller))
  return number < 0 ? undefined : { text: textOf(rows[number]), number, offset: topOf(rows[number]) - topOf(scroller) }
}

/** Brings a screen that is built again back to where it was left, as soon as its rows are there. */
export function useKeptPlace(scroller: Ref<HTMLElement | null>, { kept }: Visit) {
  let stop = () => {}

  onMounted(() => {
    const place = kept.place as KeptPlace | undefined
    const main = scroller.value
    if (!place || !main) return
    const find = () => {
      // The screen shows another tab than the one that was left.
      if (!kept.place) return stop()
      const rows = rowsOf(main)
      const row = rows.find(other => textOf(other) === place.text) ?? rows[place.number]
      if (row) main.scrollTop += topOf(row) - topOf(main) - place.offset
    }
    const show = () => whileDrawn(find)
    const observer = new MutationObserver(show)
    observer.observe(main, { childList: true, subtree: true })
    const limit = setTimeout(() => stop(), 5000)
    stop = () => {
      observer.disconnect()
      clearTimeout(limit)
    }
    // Once the user scrolls himself, his place counts.
    for (const event of ['touchstart', 'wheel', 'pointerdown'])
      main.addEventListener(event, () => stop(), { once: true, passive: true })
    // Some screens have rows at once: those that they showed last.
    show()
  })

  onBeforeUnmount(() => {
    stop()
    if (scroller.value) kept.place = placeIn(scroller.value)
  })
}
