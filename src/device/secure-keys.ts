import { platform } from './platform'

interface SecureKeys {
  /** Undefined: nothing is held under the name. Rejects when the key store cannot be read. */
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
