import { watch } from 'vue'
import { layers } from '@/services/dialogs/layers'
import { top, useVisit } from '@/services/navigation'

/**
 * Leads the driver on from a screen whose trip or stop is over. He may be typing into a popup: then it waits until that
 * has closed. The answer of this takes the way on, or nothing if he can stay after all, and answers whether he goes now.
 */
export function useLeadOn() {
  const visit = useVisit()
  const isTyping = () => layers.some(({ kind }) => kind === 'popup')
  let next: (() => unknown) | undefined
  watch(isTyping, typing => !typing && top.value === visit && next?.())
  return (way?: () => unknown): boolean => {
    next = way
    if (!way || isTyping()) return false
    way()
    return true
  }
}
