import { computed, inject, ref, toValue, watch } from 'vue'
import { visitKey } from '@/services/navigation'

/**
 * Draws the first rows of a list at once and the others right after them, so that a cheap phone shows something sooner.
 */
export function useFirst<Row>(rows: () => Row[], first: number | (() => number) = 3) {
  // If the user comes back to a row further down, all rows up to that one and the next few are drawn at once.
  const place = inject(visitKey, undefined)?.kept.place as { number: number } | undefined
  const isWhole = ref(false)
  const stop = watch(rows, ({ length }) => length && requestAnimationFrame(() => setTimeout(drawRest)), {
    immediate: true,
    flush: 'post',
  })
  function drawRest() {
    isWhole.value = true
    stop()
  }
  return computed(() =>
    isWhole.value ? rows() : rows().slice(0, Math.max(toValue(first), place ? place.number + 5 : 0)),
  )
}
