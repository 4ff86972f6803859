import { shallowRef } from 'vue'
import type { Text } from './layers'

interface ToastOptions {
  template?: Text
  /** Milliseconds until the toast hides itself. */
  timehide?: number
  /** "background-orange" marks a warning. */
  backgroundColor?: string
  /** Lets the toast in sight be read first. */
  waits?: boolean
}

export const toast = shallowRef<{ template: Text; backgroundColor?: string; busy?: boolean } | null>(null)
let timer: ReturnType<typeof setTimeout> | undefined
const waiting: ToastOptions[] = []

/** A short text over the screen. There is one at a time: the next replaces it, unless it waits. */
export const loading = {
  show({ template, timehide = 1500, backgroundColor, waits }: ToastOptions) {
    if (waits && toast.value) return void waiting.push({ template, timehide, backgroundColor })
    clearTimeout(timer)
    toast.value = { template: template || 'Loading ...', backgroundColor }
    timer = setTimeout(goOn, timehide)
  },
  hide() {
    waiting.length = 0
    goOn()
  },
}

/** Takes the toast away, and shows the next one that waits. */
function goOn() {
  clearTimeout(timer)
  toast.value = null
  const next = waiting.shift()
  if (next) loading.show(next)
}

/** Shows a text until the work has ended, well or badly. */
export async function whileBusy<Result>(template: string, work: Promise<Result>): Promise<Result> {
  clearTimeout(timer)
  const shown = (toast.value = { template, busy: true })
  try {
    return await work
  } finally {
    if (toast.value === shown) goOn()
  }
}
