/** The size of what is read in a drawing. */
const size = 14
const pen = document.createElement('canvas').getContext('2d')!

/**
 * The phone's type may be larger than the page asks for: that of a drawing does not follow by itself. Answers the size that it
 * needs there, and how wide and high a text then is. Measured once: whoever draws lays nothing out for it.
 */
export function measureLetters(page: HTMLElement) {
  const probe = document.createElement('div')
  probe.style.cssText = `position: absolute; visibility: hidden; white-space: nowrap; font-size: ${size}px`
  probe.innerHTML = '<span>0123456789</span><svg><text>0123456789</text></svg>'
  page.append(probe)
  const [shown, drawn] = [...probe.querySelectorAll('span, text')].map(element => element.getBoundingClientRect())
  pen.font = `${size}px ${getComputedStyle(probe).fontFamily}`
  probe.remove()
  const scale = shown.width / pen.measureText('0123456789').width || 1
  return {
    size: (size * shown.width) / drawn.width || size,
    height: shown.height,
    widthOf: (text: string) => pen.measureText(text).width * scale,
  }
}

export type Letters = ReturnType<typeof measureLetters>
