import { cbc } from '@noble/ciphers/aes.js'
import { concatBytes, randomBytes } from '@noble/ciphers/utils.js'
import { md5 } from '@noble/hashes/legacy.js'

/** Texts under AES-256-CBC in the salted format of OpenSSL ("openssl enc -aes-256-cbc -md md5 -a -A"). */

const magic = new TextEncoder().encode('Salted__')

function keyAndVector(passphrase: string, salt: Uint8Array) {
  const secret = new TextEncoder().encode(passphrase)
  let block = new Uint8Array()
  let derived = new Uint8Array()
  while (derived.length < 48) {
    block = md5(concatBytes(block, secret, salt))
    derived = concatBytes(derived, block)
  }
  return cbc(derived.subarray(0, 32), derived.subarray(32, 48))
}

export function encrypt(text: string, passphrase: string): string {
  const salt = randomBytes(8)
  const sealed = keyAndVector(passphrase, salt).encrypt(new TextEncoder().encode(text))
  return btoa(binary(concatBytes(magic, salt, sealed)))
}

/** Undefined: the text is not encrypted. Throws if it was encrypted with another key. */
export function decrypt(stored: string, passphrase: string): string | undefined {
  const bytes = fromBase64(stored)
  if (!bytes || bytes.length < 32 || magic.some((byte, i) => bytes[i] !== byte)) return undefined
  const opened = keyAndVector(passphrase, bytes.subarray(8, 16)).decrypt(bytes.subarray(16))
  return new TextDecoder('utf-8', { fatal: true }).decode(opened)
}

/** Writes each byte as one letter. In pieces, because a very long list of arguments overflows the stack. */
function binary(bytes: Uint8Array): string {
  let text = ''
  for (let i = 0; i < bytes.length; i += 8192) text += String.fromCharCode(...bytes.subarray(i, i + 8192))
  return text
}

function fromBase64(text: string): Uint8Array | undefined {
  try {
    return Uint8Array.from(atob(text), character => character.charCodeAt(0))
  } catch {
    return undefined
  }
}
