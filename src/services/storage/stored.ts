import { shallowRef, watch, type ShallowRef } from 'vue'
import { cookiesService } from './cookies.service'
import { toDate } from '../dates'

/** A value that a screen finds again after a restart. It is kept when it is replaced, not when its inside changes. */
export const stored = <Value>(owner: string, key: string, start: Value) =>
  kept(owner, key, cookiesService.get<Value>(owner, key) ?? start)

/** A moment that a screen finds again. Only its text outlasts a restart. */
export const storedDate = (owner: string, key: string, start: Date) =>
  kept(owner, key, toDate(cookiesService.get<string>(owner, key)) ?? start)

function kept<Value>(owner: string, key: string, now: Value): ShallowRef<Value> {
  const value = shallowRef(now)
  watch(value, changed => cookiesService.put(owner, key, changed), { flush: 'sync' })
  return value
}
