import { Hono } from 'hono'

/** Signs the sample configuration only. Its public half is the app's development default; a real build names the maker's. */
const sampleKey = {
  kty: 'EC',
  crv: 'P-256',
  x: 'VbEFiTVISNN5YwuPGDXElQZuzmN4ohzND4L-UXNRLIY',
  y: 'sWk9KWvt1VKa23Sm0R52_94OQ03Bl6bNPEpXFRsNCtY',
  d: 'sQvX2kEkRV7uLj0YWbFEEI9BCv3Zx7Ov9Hnh_hWlsu8',
}
const algorithm = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }

/** The remote configuration: options of the sign-in client, as text with its signature. */
export default function configuration() {
  const service = new Hono()
  service.get('/', async context => {
    const options = JSON.stringify({ expired_time: 4320 })
    const key = await crypto.subtle.importKey('jwk', sampleKey, algorithm, false, ['sign'])
    const signature = await crypto.subtle.sign(algorithm, key, new TextEncoder().encode(options))
    return context.json({ options, signature: Buffer.from(signature).toString('base64') })
  })
  return service
}
