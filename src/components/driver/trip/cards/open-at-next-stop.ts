import { nextTick, watch, type Ref } from 'vue'
import { useFirst } from '@/look/use-first'
import { whileDrawn } from '@/look/while-drawn'
import { useVisit } from '@/services/navigation'

/** How far the trip has come: the next stop with its status, and whether that is the first row of the board. */
interface Progress {
  step: string
  atFirst: boolean
}

/**
 * Opens a board at the next stop, marked as the current step. If nothing has happened on the trip since, the board
 * opens where the user left it.
 */
export function openAtNextStop(page: Readonly<Ref<HTMLElement | null>>, trip: () => unknown, progress: () => Progress) {
  const visit = useVisit()
  watch(
    trip,
    async () => {
      if (!trip()) return
      const { step, atFirst } = progress()
      if (visit.kept.step === step) return
      Object.assign(visit.kept, { step, place: undefined })
      await nextTick()
      // For the first stop 'nearest' is enough: it is mostly in sight already, and then the head of the board stays in
      // sight too.
      whileDrawn(() => {
        const row = page.value?.querySelector<HTMLElement>('[aria-current]')
        // The sticky head covers the upper edge. Its height depends on the phone's type.
        const head = page.value?.querySelector<HTMLElement>(':scope > header')
        if (row && head) row.style.scrollMarginTop = `calc(var(--head-top, 0px) + ${head.offsetHeight + 12}px)`
        row?.scrollIntoView({ block: atFirst ? 'nearest' : 'start' })
      })
    },
    { immediate: true },
  )
}

/**
 * Draws first the rows of a board down to the next stop, and as many below it as fill the screen. The others follow.
 */
export const useBoardRows = <Row>(rows: () => Row[], isNext: (row: Row) => boolean) =>
  useFirst(rows, () => rows().findIndex(isNext) + 5)
