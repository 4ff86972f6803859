import { onMounted, onUnmounted, ref, type Ref } from 'vue'

/** Whether an element can be scrolled further down. Not if its end is a sticky footer, which is always in sight. */
function scrollsOn(part: Element): boolean {
  const rest = part.scrollHeight - part.scrollTop - part.clientHeight
  if (rest <= 4 || getComputedStyle(part).overflowY !== 'auto') return false
  return !part.lastElementChild || getComputedStyle(part.lastElementChild).position !== 'sticky'
}

/** Whether a box, or the list at its end, can be scrolled further down. A long text in a field does not count. */
export function useMoreBelow(box: Readonly<Ref<HTMLElement | null>>) {
  const isMore = ref(false)
  function check() {
    let part: Element | null = box.value
    while (part && !part.matches('textarea') && !scrollsOn(part)) part = part.lastElementChild
    isMore.value = !!part && !part.matches('textarea')
  }
  const sizes = new ResizeObserver(check)
  // When a search shortens a list, the size of the box stays the same.
  const contents = new MutationObserver(check)
  onMounted(() => {
    sizes.observe(box.value!)
    contents.observe(box.value!, { childList: true, subtree: true })
    box.value!.addEventListener('scroll', check, { capture: true, passive: true })
  })
  onUnmounted(() => {
    sizes.disconnect()
    contents.disconnect()
  })
  return isMore
}
