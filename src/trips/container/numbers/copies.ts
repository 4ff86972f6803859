import { reactive, toRaw } from 'vue'
import type { COTOContainer } from '@/records/container'
import type { StopContainer } from '../stop/containers'

/** Copies of the containers for a form. The trip keeps its own numbers until the server has accepted these. */
export interface ContainerCopies {
  containers: COTOContainer[]
  /** As the trip has them by now. */
  stored(): COTOContainer[]
  /**
   * The trip was loaded again. Fields that the user has not touched take its new values: saving must not undo others'
   * changes.
   */
  follow(now: COTOContainer[]): void
}

/** Without the fields that a stop adds to a container. */
const plain = ({ STTCont: _, lines: _lines, ...container }: COTOContainer & Partial<StopContainer>): COTOContainer =>
  container

export function copiesOf(stored: () => COTOContainer[]): ContainerCopies {
  let known = stored().map(plain)
  const containers = reactive(known.map(container => ({ ...container })))
  function follow(now: COTOContainer[]) {
    const fresh = now.map(plain)
    for (const copy of containers) {
      const [was, is] = [known, fresh].map(list => list.find(({ ID }) => ID === copy.ID))
      const isUntouched = (field: string) =>
        toRaw(copy)[field as keyof COTOContainer] === was?.[field as keyof COTOContainer]
      Object.assign(copy, Object.fromEntries(Object.entries(is ?? {}).filter(([field]) => isUntouched(field))))
    }
    known = fresh
  }
  return { containers, stored, follow }
}
