export interface Answer {
  /** 0: none came, the connection was lost or the time ran out. */
  status: number
  /** Read as JSON where it is JSON; undefined where there is none. */
  body?: unknown
}

export interface Sending {
  method?: string
  headers?: Record<string, string>
  body?: BodyInit
}

/** One exchange over HTTP. It never fails: what went wrong stands in the answer. */
export async function exchange(address: string, { method = 'POST', headers, body }: Sending = {}): Promise<Answer> {
  // iOS 15 has no `AbortSignal.timeout`.
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(), 180_000)
  try {
    const reply = await fetch(address, {
      method,
      headers: { 'Accept-Language': 'vi-VN', ...headers },
      body: method === 'GET' ? undefined : body,
      signal: limit.signal,
    })
    return { status: reply.status, body: readBody(await reply.text()) }
  } catch {
    return { status: 0 }
  } finally {
    clearTimeout(timer)
  }
}

export function readBody(text: string): unknown {
  if (text === '') return undefined
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
