import { bytesToHex, randomBytes } from '@noble/ciphers/utils.js'
import { secureKeys } from '@/device/secure-keys'
import { storage } from '@/device/storage'
import { decrypt, encrypt } from './cipher'

const keyName = 'DRAVELIN_ENC_KEY'
/** Holds the store key only until the phone's key store has accepted it. */
const copyName = 'DRAVELIN_ENC_KEY_TMP'

let secretKey = ''

/** Reads the storage and finds the key for its values. Call it before anything is read or written. */
export async function openVault() {
  await storage.load()
  secretKey = await settleKey()
}

async function settleKey(): Promise<string> {
  const keys = await secureKeys()
  if (!keys) return copiedKey()

  let heldKey: string | undefined
  try {
    heldKey = await keys.get(keyName)
  } catch {
    // A key store that cannot be read may still hold the key of all stored values: never write over it.
    return copiedKey()
  }
  if (heldKey) {
    await takeOver(heldKey)
    return heldKey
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

/** The key from the plain storage. It is made when it is first needed. */
async function copiedKey(): Promise<string> {
  const copy = storage.get(copyName)
  if (copy !== undefined) return copy
  const key = bytesToHex(randomBytes(32))
  // If the phone can't store the key, the encrypted values can only be read until the app ends.
  await storage.set(copyName, key).catch(error => console.error('The phone did not keep the store key:', error))
  return key
}

/** Encrypts values anew that were written with the copied key, while the key store could not be read. */
async function takeOver(heldKey: string) {
  const copy = storage.get(copyName)
  if (!copy) return
  const sealAnew = storage.names().map(name => {
    const sealed = storage.get(name)!
    const text = unseal(sealed, heldKey) === undefined ? unseal(sealed, copy) : undefined
    return text === undefined ? undefined : storage.set(name, encrypt(text, heldKey))
  })
  try {
    await Promise.all(sealAnew)
    await storage.remove(copyName)
  } catch {
    // The copy stays, and the next start goes on.
  }
}

/** Undefined: the value is plain text, or was encrypted with another key. */
function unseal(sealed: string, key: string): string | undefined {
  try {
    const text = decrypt(sealed, key)
    // With a wrong key, decryption may by chance succeed and answer nonsense.
    if (text !== undefined) JSON.parse(text)
    return text
  } catch {
    return undefined
  }
}

/**
 * Encrypted values whose names begin with this prefix. So each owner lists only entries of its own.
 */
export function sealedEntries(prefix: string) {
  function get(name: string): unknown {
    const stored = storage.get(prefix + name)
    if (stored === undefined) return null
    try {
      const opened = decrypt(stored, secretKey)
      if (opened !== undefined) return JSON.parse(opened)
    } catch {
      return null // encrypted with a key that is lost: the entry stays, but is never shown as text
    }
    const plain = plainValue(stored)
    put(name, plain).catch(() => {}) // encrypts it from now on; if that fails, the next read tries again
    return plain
  }

  const put = (name: string, value: unknown) =>
    storage.set(prefix + name, encrypt(JSON.stringify(value ?? null), secretKey))

  return {
    get,
    put,
    remove: (name: string) => storage.remove(prefix + name),
    /** Renames an entry without decrypting it, so its key need not be at hand. */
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

/** Reads an entry from before values were encrypted. */
function plainValue(stored: string): unknown {
  try {
    return JSON.parse(stored)
  } catch {
    return stored
  }
}
