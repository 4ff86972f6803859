import { bytesToHex, randomBytes } from '@noble/ciphers/utils.js'
import { secureKeys } from '@/device/secure-keys'
import { storage } from '@/device/storage'
import { decrypt, encrypt } from './cipher'

const keyName = 'DRAVELIN_ENC_KEY'
/** Holds the store key only until the phone's key store has accepted it. */
const copyName = 'DRAVELIN_ENC_KEY_TMP'

let secretKey = ''

/** Reads the storage and settles the store key. Nothing is read or written before. */
export async function openVault() {
  await storage.load()
  secretKey = await settleKey()
}

async function settleKey(): Promise<string> {
  const keys = await secureKeys()
  if (!keys) return copiedKey()

  let held: string | undefined
  try {
    held = await keys.get(keyName)
  } catch {
    // A key store that cannot be read may still hold the key of all stored values: never write over it.
    return copiedKey()
  }
  if (held) {
    await takeOver(held)
    return held
  }
  const key = await copiedKey()
  try {
    await keys.set(keyName, key)
    await storage.remove(copyName)
  } catch {
    // The copy stays, and the next start tries again.
  }
  return key
}

/** The key that lies in the plain storage, made when first needed. */
async function copiedKey(): Promise<string> {
  const copy = storage.get(copyName)
  if (copy !== undefined) return copy
  const key = bytesToHex(randomBytes(32))
  // If the phone can't store the key, the encrypted values can only be read until the app ends.
  await storage.set(copyName, key).catch(error => console.error('The phone did not keep the store key:', error))
  return key
}

/** While the key store could not be read, values were sealed under the copy: they come under the key that it holds. */
async function takeOver(held: string) {
  const copy = storage.get(copyName)
  if (!copy) return
  const sealAnew = storage.names().map(name => {
    const sealed = storage.get(name)!
    const text = unseal(sealed, held) === undefined ? unseal(sealed, copy) : undefined
    return text === undefined ? undefined : storage.set(name, encrypt(text, held))
  })
  try {
    await Promise.all(sealAnew)
    await storage.remove(copyName)
  } catch {
    // The copy stays, and the next start goes on.
  }
}

/** Undefined: plain, or sealed under another key. */
function unseal(sealed: string, key: string): string | undefined {
  try {
    const text = decrypt(sealed, key)
    // A wrong key may yield a few letters by chance.
    if (text !== undefined) JSON.parse(text)
    return text
  } catch {
    return undefined
  }
}

/**
 * Encrypted values whose names begin with a prefix of their own, so that a list of one owner's entries never
 * holds another's.
 */
export function sealedEntries(prefix: string) {
  function get(name: string): unknown {
    const stored = storage.get(prefix + name)
    if (stored === undefined) return null
    try {
      const opened = decrypt(stored, secretKey)
      if (opened !== undefined) return JSON.parse(opened)
    } catch {
      return null // sealed under a key that has been lost: left in place, never shown as text
    }
    const plain = plainValue(stored)
    put(name, plain).catch(() => {}) // it can be read as it is, and the next read tries again
    return plain
  }

  const put = (name: string, value: unknown) =>
    storage.set(prefix + name, encrypt(JSON.stringify(value ?? null), secretKey))

  return {
    get,
    put,
    remove: (name: string) => storage.remove(prefix + name),
    /** Sealed as it is, also when its key is out of reach. */
    async move(name: string, to: string) {
      const sealed = storage.get(prefix + name)
      if (sealed === undefined) return
      await Promise.all([storage.remove(prefix + name), storage.set(prefix + to, sealed)])
    },
    names: () =>
      storage
        .names()
        .filter(name => name.startsWith(prefix))
        .map(name => name.slice(prefix.length)),
  }
}

/** An entry from before values were encrypted. */
function plainValue(stored: string): unknown {
  try {
    return JSON.parse(stored)
  } catch {
    return stored
  }
}
