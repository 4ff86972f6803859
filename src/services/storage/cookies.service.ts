import { sealedEntries } from './vault'

const entries = sealedEntries('dod.')

/** A full or broken storage must not stop the work at hand: the value holds until the app ends. */
const kept = (change: Promise<void>) =>
  void change.catch(error => console.error('The phone did not keep a value:', error))

/**
 * Values that survive a restart. An entry's name is its owner's name (a screen's registered name or a group's),
 * followed at once by the key.
 */
export const cookiesService = {
  put: (owner: string, key: string, value: unknown) => kept(entries.put(owner + key, value)),
  get: <Value>(owner: string, key: string) => entries.get(owner + key) as Value | null,
  remove: (owner: string, key: string) => kept(entries.remove(owner + key)),
  /** Also values that this run can't decrypt. */
  move: (owner: string, key: string, to: string) => kept(entries.move(owner + key, owner + to)),
  /** All entries by their full names; `setRaw` writes one of them back. */
  getAll: (): Record<string, unknown> => Object.fromEntries(entries.names().map(name => [name, entries.get(name)])),
  setRaw: (name: string, value: unknown) => kept(entries.put(name, value)),
}
