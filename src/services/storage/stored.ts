import { shallowRef, watch, type ShallowRef } from 'vue'
import { cookiesService } from './cookies.service'
import { toDate } from '../dates'

/** A ref whose value outlasts a restart. It is stored when the value is replaced, not when a part of it changes. */
export const stored = <Value>(owner: string, key: string, start: Value) =>
  storedRef(owner, key, cookiesService.get<Value>(owner, key) ?? start)

/** The same for a date, which is stored as text. */
export const storedDate = (owner: string, key: string, start: Date) =>
  storedRef(owner, key, toDate(cookiesService.get<string>(owner, key)) ?? start)

function storedRef<Value>(owner: string, key: string, now: Value): ShallowRef<Value> {
  const value = shallowRef(now)
  watch(value, changed => cookiesService.put(owner, key, changed), { flush: 'sync' })
  return value
}
