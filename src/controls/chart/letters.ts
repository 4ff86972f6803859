/** The font size of a chart's texts, in pixels. */
const size = 14
const pen = document.createElement('canvas').getContext('2d')!

/**
 * A phone may be set to show larger type than the page asks for, but a drawing does not follow that by itself. Answers
 * the font size that a drawing needs for the same effect, and how wide and high its texts are. All is measured once, so
 * that drawing a chart needs no layout of the page.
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
