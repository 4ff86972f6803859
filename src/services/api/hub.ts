import { log } from '@/app/log'
import { openHub, type HubConnection } from './hub-connection'
import { mgr } from '../session/sign-in-client'

interface Component {
  name?: string
}
type Callback = (...args: unknown[]) => void

/** The callbacks for one kind of event, in the order of registration. */
function channel() {
  const registered: { key: string; callback: Callback }[] = []
  return {
    on: ({ name = '' }: Component, callback: Callback) => void registered.push({ key: name, callback }),
    /** Removes the component's first registration. */
    off({ name = '' }: Component) {
      const place = registered.findIndex(({ key }) => key === name)
      if (place >= 0) registered.splice(place, 1)
    },
  }
}

/** The tenant server's live connection. No screen opens it yet, and no event of the server is bound to a channel. */
export const signalRHubProxy = {
  isLoadHub: false,
  hub: undefined as HubConnection | undefined,

  async loadHub(): Promise<void> {
    const user = mgr.getUser()
    if (signalRHubProxy.isLoadHub) throw new Error('The hub is connected')
    if (!user) throw new Error('Nobody is signed in')
    signalRHubProxy.hub?.close()
    signalRHubProxy.hub = await openHub(
      `${user.Domain}/signalr`,
      'clientHub',
      { d: user.Domain, k: user.HeaderKey },
      {
        stateChanged(state, before) {
          log(`signalRHub stateChanged: ${state}`)
          if (state === 'disconnected') log('signalRHub disconnected: ')
          if (state === 'connected' && before === 'reconnecting') log('signalRHub reconnected: ')
        },
        received: ({ M }) => log(`signalRHub received: ${M}`),
        failed: error => log(`signalRHub error: ${error}`),
      },
    )
    signalRHubProxy.isLoadHub = true
    log('signalRHub start: connected')
  },

  loadInit: (typeconnect: unknown) => signalRHubProxy.mobilejoin(typeconnect),

  mobilejoin(typeconnect: unknown) {
    if (!mgr.getUser()) return
    try {
      if (!signalRHubProxy.hub) throw new Error('The hub is not connected')
      signalRHubProxy.hub.invoke('mobilejoin', typeconnect)
      log('mobilejoin')
    } catch (error) {
      log((error as Error).message)
    }
  },

  /** Lets `loadHub` start again. The old connection stays open until then. */
  closeHub: () => void (signalRHubProxy.isLoadHub = false),

  mobileContainerReject: channel(),
  mobileDistributionReject: channel(),
  mobileContainerAccept: channel(),
  mobileDistributionAccept: channel(),
  mobileDIMaster: channel(),
  mobileCOMaster: channel(),
}
