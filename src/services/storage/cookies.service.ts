import { sealedEntries } from './vault'

const entries = sealedEntries('dod.')

/** A full or broken storage must not stop the user's work: the value then holds until the app ends. */
const logFailure = (change: Promise<void>) =>
  void change.catch(error => console.error('The phone did not keep a value:', error))

/**
 * Values that outlast a restart. An entry's name is that of its owner (a screen's registered name, or a group) followed
 * by the key, with nothing between them.
 */
export const cookiesService = {
  put: (owner: string, key: string, value: unknown) => logFailure(entries.put(owner + key, value)),
  get: <Value>(owner: string, key: string) => entries.get(owner + key) as Value | null,
  remove: (owner: string, key: string) => logFailure(entries.remove(owner + key)),
  /** Renames an entry, even if its value can't be decrypted in this run. */
  move: (owner: string, key: string, to: string) => logFailure(entries.move(owner + key, owner + to)),
  /** All entries by their full names. `setRaw` writes one back. */
  getAll: (): Record<string, unknown> => Object.fromEntries(entries.names().map(name => [name, entries.get(name)])),
  setRaw: (name: string, value: unknown) => logFailure(entries.put(name, value)),
}
