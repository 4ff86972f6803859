import { registerPlugin } from '@capacitor/core'
import type { FirebaseMessagingPlugin, Notification } from '@capacitor-firebase/messaging'
import { outside } from '@/app/addresses'
import { log } from '@/app/log'
import { platform } from './platform'

export interface ReceivedMessage {
  /** True: the user tapped it in the phone's list of notifications. False: it came while the app was in front. */
  wasTapped: boolean
  title?: string
  /** May hold markup. */
  body?: string
  /** JSON of a `PushMessage`. */
  data?: string
}

interface PushListener {
  /** Called with the address under which messages reach this phone. It may change while the app runs. */
  token(token: string): void
  message(message: ReceivedMessage): void
}

/** Push messages: the phone's own, and in a browser those that the development server sends. */
export const push = {
  /** Listens until the app ends. */
  start: (listener: PushListener): Promise<void> =>
    platform.native() ? startOnPhone(listener) : startInBrowser(listener),
}

async function startOnPhone({ token, message }: PushListener) {
  // The plug-in is registered here, because its package would also load code for browsers, which the app does not need.
  const messaging = registerPlugin<FirebaseMessagingPlugin>('FirebaseMessaging')
  await messaging.addListener('tokenReceived', reply => token(reply.token))
  await messaging.addListener('notificationReceived', ({ notification }) => message(received(notification, false)))
  await messaging.addListener('notificationActionPerformed', ({ notification }) =>
    message(received(notification, true)),
  )
  await messaging.requestPermissions()
  void askForToken(messaging).then(token)
}

/** A message that the system does not show by itself has its texts in the data. */
function received({ title, body, data }: Notification, wasTapped: boolean): ReceivedMessage {
  const fields = (data ?? {}) as Omit<ReceivedMessage, 'wasTapped'>
  return { wasTapped, title: title ?? fields.title, body: body ?? fields.body, data: fields.data }
}

/** Asks every two seconds until the phone has a token: it needs a connection to get one. */
async function askForToken(messaging: FirebaseMessagingPlugin): Promise<string> {
  for (let failed = false; ; failed = true) {
    try {
      const { token } = await messaging.getToken()
      if (token) return token
    } catch (error) {
      if (!failed) log(`interval FCM error: ${JSON.stringify((error as Error).message)}`)
    }
    await new Promise(resolve => setTimeout(resolve, 2000))
  }
}

async function startInBrowser({ token, message }: PushListener) {
  if (!outside.push) return
  const stream = new EventSource(outside.push)
  stream.addEventListener('token', ({ data }) => token(data))
  stream.addEventListener('message', ({ data }) => message(JSON.parse(data)))
}
