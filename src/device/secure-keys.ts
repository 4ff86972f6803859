export interface SecureKeys {
  /** Undefined: nothing is held under the name. Rejects when the key store cannot be read. */
  get(name: string): Promise<string | undefined>
  set(name: string, value: string): Promise<void>
}

/** The phone's key store; a browser has none. */
export async function secureKeys(): Promise<SecureKeys | undefined> {
  return undefined
}
