import { reactive, toRaw } from 'vue'
import type { COTOContainer } from '@/records/container'
import { withEntries } from '@/services/values'
import { isNews } from '@/trips/if-seen'
import { textOf } from '@/trips/made'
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
  /** Others' numbers in fields where the user has entered his own. Each is news only once. */
  news(now: COTOContainer[]): string[]
}

/** A container without the fields that a stop adds to it. */
const plain = ({ STTCont: _, lines: _lines, ...container }: COTOContainer & Partial<StopContainer>): COTOContainer =>
  container

/** What the driver enters, with its captions. */
export const numberFields = [
  ['ContainerNo', 'SỐ CONT'],
  ['SealNo1', 'SỐ SEAL 1'],
  ['SealNo2', 'SỐ SEAL 2'],
  ['SealNo3', 'SỐ SEAL 3'],
] as const

/** `key` tells each number from any other in its place. Servers may write it in capitals. */
const numbersOf = (container: COTOContainer) =>
  numberFields.map(([field, caption]) => {
    const number = textOf(container[field]).toUpperCase()
    return { key: `${container.ID} ${field} ${number}`, text: `${caption}: ${number || 'Chờ nhập'}` }
  })

export function copiesOf(stored: () => COTOContainer[]): ContainerCopies {
  let before = stored().map(plain)
  const containers = reactive(before.map(container => ({ ...container })))
  const known = new Set(before.flatMap(numbersOf).map(({ key }) => key))
  function follow(now: COTOContainer[]) {
    const fresh = now.map(plain)
    for (const copy of containers) {
      const [loaded, after] = [before, fresh].map(list => list.find(({ ID }) => ID === copy.ID))
      if (loaded && after) Object.assign(copy, withEntries(after, toRaw(copy), loaded))
    }
    before = fresh
  }
  function news(now: COTOContainer[]) {
    follow(now)
    return containers.flatMap(copy => {
      const mine = numbersOf(copy)
      const theirs = now.filter(({ ID }) => ID === copy.ID).flatMap(numbersOf)
      return theirs.flatMap(({ key, text }, i) => (isNews(known, key, mine[i].key) ? text : []))
    })
  }
  return { containers, stored, follow, news }
}
