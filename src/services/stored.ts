import { shallowRef, watch, type ShallowRef } from 'vue'
import { cookiesService } from './cookies.service'

/** A value that a screen finds again after a restart. It is kept when it is replaced, not when its inside changes. */
export function stored<Value>(owner: string, key: string, start: Value): ShallowRef<Value> {
  const value = shallowRef<Value>(cookiesService.get<Value>(owner, key) ?? start)
  watch(value, changed => cookiesService.put(owner, key, changed), { flush: 'sync' })
  return value
}
