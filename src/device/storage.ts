import { Preferences } from '@capacitor/preferences'

/**
 * The values of the phone's lasting storage. Reading them takes a moment, so all are loaded into memory before the
 * first screen. Each change goes to the memory and to the phone.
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
