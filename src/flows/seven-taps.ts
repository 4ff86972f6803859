import { onScopeDispose, reactive } from 'vue'

/** Opens hidden tools for support after exactly seven taps within five seconds. `text` shows the count. */
export function useSevenTaps(done: () => void) {
  const taps = reactive({ text: '', onCount })
  let count = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  function onCount() {
    count++
    if (count === 1) timer = setTimeout(close, 5000)
    if (count >= 3 && count <= 7) taps.text = `${count} click`
  }

  function close() {
    if (count === 7) done()
    else taps.text = 'Reset 0 click'
    count = 0
    setTimeout(() => {
      if (!count) taps.text = ''
    }, 1000)
  }

  return taps
}
