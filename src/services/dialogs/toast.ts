import { shallowRef } from 'vue'
import type { Text } from './layers'

interface ToastOptions {
  template?: Text
  /** Milliseconds until the toast hides itself. */
  timehide?: number
  /** "background-orange" marks a warning. */
  backgroundColor?: string
}

export const toast = shallowRef<{ template: Text; backgroundColor?: string; busy?: boolean } | null>(null)
let timer: ReturnType<typeof setTimeout> | undefined

/** A short text over the screen. There is one at a time: the next replaces it. */
export const loading = {
  show({ template, timehide = 1500, backgroundColor }: ToastOptions) {
    clearTimeout(timer)
    toast.value = { template: template || 'Loading ...', backgroundColor }
    timer = setTimeout(loading.hide, timehide)
  },
  hide() {
    clearTimeout(timer)
    toast.value = null
  },
}

/** Shows a text until the work has ended, well or badly. */
export async function whileBusy<Result>(template: string, work: Promise<Result>): Promise<Result> {
  clearTimeout(timer)
  const shown = (toast.value = { template, busy: true })
  try {
    return await work
  } finally {
    if (toast.value === shown) toast.value = null
  }
}
