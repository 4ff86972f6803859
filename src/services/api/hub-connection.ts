import { exchange } from './request'

type HubState = 'connecting' | 'connected' | 'reconnecting' | 'disconnected'

/** A method that the server calls. */
interface HubCall {
  M: string
  A: unknown[]
}

/** What the server sends. */
interface Frame {
  /** The frame's place in the stream: after a loss the server goes on from there. */
  C?: string
  /** The connection is open. */
  S?: 1
  M?: HubCall[]
  /** Why a call of the app has failed. */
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

/** Opens a lasting connection to one hub of a server. Never log its address, which holds the user's authorisation. */
export async function openHub(
  address: string,
  hub: string,
  query: Record<string, string>,
  on: HubHandlers,
): Promise<HubConnection> {
  const parameters: Record<string, string> = {
    ...query,
    clientProtocol: '1.5',
    connectionData: JSON.stringify([{ name: hub }]),
  }
  const at = (step: string) => `${address}/${step}?${new URLSearchParams(parameters)}`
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

  /** Resolves when the connection is open. If it is lost after that, `reopen` opens it again. */
  function connect(step: 'connect' | 'reconnect') {
    return new Promise<void>((resolve, reject) => {
      let isOpen = false
      const opened = () => {
        isOpen = true
        resolve()
      }
      socket = new WebSocket(at(step).replace(/^http/, 'ws'))
      if (step === 'reconnect') socket.onopen = opened
      socket.onmessage = ({ data }) => {
        const { C, S, M, E } = JSON.parse(data) as Frame
        if (C) parameters.messageId = C
        if (S) opened()
        if (E) on.failed(E)
        M?.forEach(on.received)
      }
      socket.onclose = () => (isOpen ? void reopen() : reject(new Error(`${step}: closed`)))
    })
  }

  async function reopen() {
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
  Object.assign(parameters, { transport: 'webSockets', connectionToken: ConnectionToken })
  await connect('connect')
  await ask('start')
  change('connected')
  return {
    invoke(method, ...args) {
      // A closed socket would drop the call without an error.
      if (state !== 'connected') throw new Error(`The hub is ${state}`)
      socket.send(JSON.stringify({ H: hub, M: method, A: args, I: calls++ }))
    },
    close() {
      closed = true
      socket.close()
    },
  }
}
