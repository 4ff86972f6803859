import { nextTick, watch, type Ref } from 'vue'
import { useFirst } from '@/look/use-first'
import { whileDrawn } from '@/look/while-drawn'
import { useVisit } from '@/services/navigation'

/** How far the trip has come: the next stop with its status, and whether that is the first row of the board. */
interface Progress {
  step: string
  atFirst: boolean
}

/** A board opens at the stop that comes next, marked as the current step. Who has only looked at one finds it where it was. */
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
      // The first one mostly is in sight, together with what stands above it.
      whileDrawn(() =>
        page.value?.querySelector('[aria-current]')?.scrollIntoView({ block: atFirst ? 'nearest' : 'start' }),
      )
    },
    { immediate: true },
  )
}

/** The rows of a board down to the next stop, and those that fill the screen below it, come first. */
export const useBoardRows = <Row>(rows: () => Row[], isNext: (row: Row) => boolean) =>
  useFirst(rows, () => rows().findIndex(isNext) + 5)
