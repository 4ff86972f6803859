export interface Answer {
  /** 0: no answer came, because the connection was lost or the time ran out. */
  status: number
  /** The parsed JSON, or the text if it is none; undefined for an empty body. */
  body?: unknown
}

export const succeeded = ({ status }: Answer) => status >= 200 && status < 300

interface Sending {
  method?: 'GET' | 'POST'
  headers?: Record<string, string>
  /** Sent as JSON. A GET sends no data. */
  data?: object
  /** How a page begins that comes in place of the answer, such as the sign-in of a public Wi-Fi. */
  page?: RegExp
}

export const json = { 'Content-Type': 'application/json; charset=utf-8' }

/** One exchange over HTTP. It never rejects: a failure is part of the answer. */
export async function exchange(
  address: string,
  { method = 'POST', headers, data, page = /^\s*<(!doctype\s|html)/i }: Sending = {},
): Promise<Answer> {
  const body = method === 'GET' ? undefined : JSON.stringify(data)
  // iOS 15 has no `AbortSignal.timeout`.
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(), 180_000)
  try {
    const reply = await fetch(address, {
      method,
      headers: { 'Accept-Language': 'vi-VN', ...(data && json), ...headers },
      body,
      signal: limit.signal,
    })
    const text = await reply.text()
    // Then the server has not got the request.
    return reply.ok && page.test(text) ? { status: 0 } : { status: reply.status, body: readBody(text) }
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
