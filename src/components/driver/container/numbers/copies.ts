import { reactive, toRaw } from 'vue'
import type { COTOContainer } from '@/records/container'
import { withEntries } from '@/services/values'
import type { StopContainer } from '../stop/containers'

/** Copies of the containers for a form. The trip keeps its own numbers until the server has accepted these. */
export interface ContainerCopies {
  containers: COTOContainer[]
  /** The containers as the trip has them now. */
  stored(): COTOContainer[]
  /**
   * Takes over the containers of a trip that was loaded again. Only fields that the user has not touched change: saving
   * must not undo others' changes.
   */
  follow(now: COTOContainer[]): void
}

/** A container without the fields that a stop adds to it. */
const plain = ({ STTCont: _, lines: _lines, ...container }: COTOContainer & Partial<StopContainer>): COTOContainer =>
  container

export function copiesOf(stored: () => COTOContainer[]): ContainerCopies {
  let known = stored().map(plain)
  const containers = reactive(known.map(container => ({ ...container })))
  function follow(now: COTOContainer[]) {
    const fresh = now.map(plain)
    for (const copy of containers) {
      const [before, after] = [known, fresh].map(list => list.find(({ ID }) => ID === copy.ID))
      if (before && after) Object.assign(copy, withEntries(after, toRaw(copy), before))
    }
    known = fresh
  }
  return { containers, stored, follow }
}
