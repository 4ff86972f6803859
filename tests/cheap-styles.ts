/** The usual `display` of an element, by its tag. */
const displays = new Map<string, string>()
let cheap: typeof window.getComputedStyle | undefined

/**
 * No style sheet is loaded in tests: what stands on the element, or comes with its tag, is all there is. Every query by
 * role asks for the styles of most elements of the page, and jsdom matches all rules of a browser for each of them.
 */
export function cheapStyles() {
  if (window.getComputedStyle === cheap) return
  const computed = window.getComputedStyle.bind(window)

  function displayOf(element: HTMLElement) {
    if (element.hidden) return 'none'
    const { localName } = element
    if (!displays.has(localName)) displays.set(localName, computed(document.createElement(localName)).display)
    return (element.hasAttribute('style') && element.style.display) || displays.get(localName)!
  }
  /** Unlike `display`, an element takes it over from those around it. */
  function visibilityOf(element: HTMLElement | null): string {
    if (!element) return 'visible'
    return (element.hasAttribute('style') && element.style.visibility) || visibilityOf(element.parentElement)
  }

  cheap = element => {
    const shown = element as HTMLElement
    const value = (name: string | symbol) =>
      name === 'display'
        ? displayOf(shown)
        : name === 'visibility'
          ? visibilityOf(shown)
          : Reflect.get(shown.style, name)
    return new Proxy({} as CSSStyleDeclaration, {
      get: (_, name) => (name === 'getPropertyValue' ? (property: string) => value(property) ?? '' : value(name)),
    })
  }
  window.getComputedStyle = cheap
}
