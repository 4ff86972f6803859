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
    if (storage.get(copyName)) await storage.remove(copyName)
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
  await storage.set(copyName, key)
  return key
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

  const put = (name: string, value: unknown) => storage.set(prefix + name, encrypt(JSON.stringify(value ?? null), secretKey))

  return {
    get,
    put,
    remove: (name: string) => storage.remove(prefix + name),
    names: () => storage.names().filter(name => name.startsWith(prefix)).map(name => name.slice(prefix.length)),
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
