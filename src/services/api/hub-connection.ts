import { exchange } from './request'

type HubState = 'connecting' | 'connected' | 'reconnecting' | 'disconnected'

/** A method that the server calls. */
interface HubCall {
  M: string
  A: unknown[]
}

/** What the server sends: its place in the stream, the mark of a connection that stands, calls, and the failure of one of ours. */
interface Frame {
  C?: string
  S?: 1
  M?: HubCall[]
  E?: string
}

interface Negotiation {
  ConnectionToken: string
  /** Seconds for which the server keeps missed events. */
  DisconnectTimeout: number
}

interface HubHandlers {
  stateChanged(state: HubState, before: HubState): void
  received(call: HubCall): void
  failed(error: string): void
}

export interface HubConnection {
  /** Calls a method of the server. It throws while there is no connection. */
  invoke(method: string, ...args: unknown[]): void
  close(): void
}

const retryAfter = 2000

/** A lasting connection to one hub of a server. Its address carries the user's authorisation: it must not reach a log. */
export async function openHub(
  address: string,
  hub: string,
  query: Record<string, string>,
  on: HubHandlers,
): Promise<HubConnection> {
  const given: Record<string, string> = {
    ...query,
    clientProtocol: '1.5',
    connectionData: JSON.stringify([{ name: hub }]),
  }
  const at = (step: string) => `${address}/${step}?${new URLSearchParams(given)}`
  async function ask(step: string) {
    const { status, body } = await exchange(at(step), { method: 'GET' })
    if (status !== 200) throw new Error(`${step}: ${status}`)
    return body
  }

  let state: HubState = 'disconnected'
  function change(next: HubState) {
    on.stateChanged(next, state)
    state = next
  }

  let socket: WebSocket
  let closed = false
  let calls = 0

  /** Resolves when the connection stands; from then on its loss is mended. */
  function connect(step: 'connect' | 'reconnect') {
    return new Promise<void>((resolve, reject) => {
      let stands = false
      const standing = () => {
        stands = true
        resolve()
      }
      socket = new WebSocket(at(step).replace(/^http/, 'ws'))
      if (step === 'reconnect') socket.onopen = standing
      socket.onmessage = ({ data }) => {
        const { C, S, M, E } = JSON.parse(data) as Frame
        if (C) given.messageId = C
        if (S) standing()
        if (E) on.failed(E)
        M?.forEach(on.received)
      }
      socket.onclose = () => (stands ? void mend() : reject(new Error(`${step}: closed`)))
    })
  }

  async function mend() {
    const lost = Date.now()
    if (!closed) change('reconnecting')
    while (!closed && Date.now() - lost < DisconnectTimeout * 1000) {
      try {
        await connect('reconnect')
        return change('connected')
      } catch {
        await new Promise(resolve => setTimeout(resolve, retryAfter))
      }
    }
    change('disconnected')
  }

  change('connecting')
  const { ConnectionToken, DisconnectTimeout } = (await ask('negotiate')) as Negotiation
  Object.assign(given, { transport: 'webSockets', connectionToken: ConnectionToken })
  await connect('connect')
  await ask('start')
  change('connected')
  return {
    invoke(method, ...args) {
      // A closed socket would drop the call without a word.
      if (state !== 'connected') throw new Error(`The hub is ${state}`)
      socket.send(JSON.stringify({ H: hub, M: method, A: args, I: calls++ }))
    },
    close() {
      closed = true
      socket.close()
    },
  }
}
