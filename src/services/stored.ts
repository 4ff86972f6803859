import { shallowRef, watch, type ShallowRef } from 'vue'
import { cookiesService } from './cookies.service'
import { toDate } from './dates'

/** A value that a screen finds again after a restart. It is kept when it is replaced, not when its inside changes. */
export function stored<Value>(owner: string, key: string, start: Value): ShallowRef<Value> {
  const value = shallowRef<Value>(cookiesService.get<Value>(owner, key) ?? start)
  watch(value, changed => cookiesService.put(owner, key, changed), { flush: 'sync' })
  return value
}

/** A moment that a screen finds again. Only its text outlasts a restart. */
export function storedDate(owner: string, key: string, start: Date): ShallowRef<Date> {
  const value = shallowRef(toDate(cookiesService.get<string>(owner, key)) ?? start)
  watch(value, changed => cookiesService.put(owner, key, changed), { flush: 'sync' })
  return value
}
