import { computed, inject, ref, toValue, watch } from 'vue'
import { visitKey } from '@/services/navigation'

/** The rows in sight are drawn first, the others once those are painted: a cheap phone answers a tap sooner. */
export function useFirst<Row>(rows: () => Row[], first: number | (() => number) = 3) {
  // When the user comes back to a row further down, all rows up to there are drawn at once, and a screenful after it.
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
