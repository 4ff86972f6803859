import { outside } from '@/app/addresses'

/**
 * Options that the maker can change after a release. The file holds data, never a script: the options as a JSON text,
 * and the signature of that text.
 */
interface SignedConfiguration {
  options: string
  /** ECDSA P-256 over SHA-256, in Base64. */
  signature: string
}

/** Changes the options as the remote configuration says. Resolves when that is done, or after one second. */
export function applyRemoteConfiguration<Options extends object>(options: Options): Promise<void> {
  if (!outside.configurationKey) return Promise.resolve()
  const applied = fetchConfiguration().then(
    remote => {
      for (const [name, value] of Object.entries(remote))
        if (Object.hasOwn(options, name)) Object.assign(options, { [name]: value })
    },
    () => {}, // without a valid configuration the options stay as they are
  )
  return Promise.race([applied, new Promise<void>(resolve => setTimeout(resolve, 1000))])
}

async function fetchConfiguration(): Promise<Record<string, unknown>> {
  const reply = await fetch(`${outside.configuration}?v=${Date.now()}`)
  const { options, signature } = (await reply.json()) as SignedConfiguration
  const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const key = await crypto.subtle.importKey('jwk', JSON.parse(outside.configurationKey), algorithm, false, ['verify'])
  const signatureBytes = Uint8Array.from(atob(signature), character => character.charCodeAt(0))
  const isGenuine = await crypto.subtle.verify(algorithm, key, signatureBytes, new TextEncoder().encode(options))
  if (!isGenuine) throw new Error('The configuration is not signed by the maker')
  return JSON.parse(options)
}
