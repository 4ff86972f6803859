import { outside } from '@/app/addresses'

/**
 * Options that the maker's portal may change after a release. The file is data, never a script: JSON with the
 * text of the options and its signature.
 */
interface SignedConfiguration {
  options: string
  /** ECDSA P-256 over SHA-256, in Base64. */
  signature: string
}

/** Resolves when the options have been applied, and after one second in any case. */
export function applyRemoteConfiguration<Options extends object>(options: Options): Promise<void> {
  if (!outside.configurationKey) return Promise.resolve()
  const applied = fetchConfiguration().then(
    remote => {
      for (const [name, value] of Object.entries(remote))
        if (Object.hasOwn(options, name)) Object.assign(options, { [name]: value })
    },
    () => {}, // the options of the build stay in force
  )
  return Promise.race([applied, new Promise<void>(resolve => setTimeout(resolve, 1000))])
}

async function fetchConfiguration(): Promise<Record<string, unknown>> {
  const reply = await fetch(`${outside.configuration}?v=${Date.now()}`)
  const { options, signature } = (await reply.json()) as SignedConfiguration
  const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
  const key = await crypto.subtle.importKey('jwk', JSON.parse(outside.configurationKey), algorithm, false, ['verify'])
  const sealed = Uint8Array.from(atob(signature), character => character.charCodeAt(0))
  const signed = await crypto.subtle.verify(algorithm, key, sealed, new TextEncoder().encode(options))
  if (!signed) throw new Error('The configuration is not signed by the maker')
  return JSON.parse(options)
}
