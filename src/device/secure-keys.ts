import { platform } from './platform'

interface SecureKeys {
  /** Undefined: the store has nothing under this name. Rejects if the store can't be read. */
  get(name: string): Promise<string | undefined>
  set(name: string, value: string): Promise<void>
}

/** The phone's key store; a browser has none. */
export async function secureKeys(): Promise<SecureKeys | undefined> {
  if (!platform.native()) return undefined
  const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  return {
    get: async name => (await SecureStorage.getItem(name)) ?? undefined,
    set: (name, value) => SecureStorage.setItem(name, value),
  }
}
