import { computed, inject, ref, watch } from 'vue'
import { visitKey } from '@/services/navigation'

/** The rows in sight are drawn first, the others once those are painted: a cheap phone answers a tap sooner. */
export function useFirst<Row>(rows: () => Row[], first = 3) {
  // Who comes back to a place further down needs them all.
  const drawn = ref(inject(visitKey, undefined)?.kept.place ? Infinity : first)
  const stop = watch(rows, ({ length }) => length && requestAnimationFrame(() => setTimeout(drawRest)), { immediate: true, flush: 'post' })
  function drawRest() {
    drawn.value = Infinity
    stop()
  }
  return computed(() => rows().slice(0, drawn.value))
}
