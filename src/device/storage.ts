import { Preferences } from '@capacitor/preferences'

/**
 * The phone's lasting storage. It answers late, the app reads at once: everything is read into memory before
 * the first screen, and each change is written through.
 */
const entries = new Map<string, string>()

export const storage = {
  async load() {
    entries.clear()
    const { keys } = await Preferences.keys()
    const values = await Promise.all(keys.map(key => Preferences.get({ key })))
    keys.forEach((key, i) => entries.set(key, values[i].value ?? ''))
  },
  names: () => [...entries.keys()],
  get: (name: string) => entries.get(name),
  set(name: string, value: string) {
    entries.set(name, value)
    return Preferences.set({ key: name, value })
  },
  remove(name: string) {
    entries.delete(name)
    return Preferences.remove({ key: name })
  },
}
