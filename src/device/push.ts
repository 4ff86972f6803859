import { registerPlugin } from '@capacitor/core'
import type { FirebaseMessagingPlugin, Notification } from '@capacitor-firebase/messaging'
import { outside } from '@/app/addresses'
import { log } from '@/app/log'
import { platform } from './platform'

export interface ReceivedMessage {
  /** The user opened the app with it; else it came while the app was in front. */
  wasTapped: boolean
  title?: string
  /** May hold markup. */
  body?: string
  /** JSON of a `PushMessage`. */
  data?: string
}

interface PushListener {
  /** The address under which this phone is reached. It may change while the app runs. */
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
  // Registered here, since the package's own registration brings a browser half along that is never used.
  const messaging = registerPlugin<FirebaseMessagingPlugin>('FirebaseMessaging')
  await messaging.addListener('tokenReceived', reply => token(reply.token))
  await messaging.addListener('notificationReceived', ({ notification }) => message(received(notification, false)))
  await messaging.addListener('notificationActionPerformed', ({ notification }) =>
    message(received(notification, true)),
  )
  await messaging.requestPermissions()
  void askForToken(messaging).then(token)
}

/** Messages that the system does not show by itself have their texts in the data. */
function received({ title, body, data }: Notification, wasTapped: boolean): ReceivedMessage {
  const fields = (data ?? {}) as Omit<ReceivedMessage, 'wasTapped'>
  return { wasTapped, title: title ?? fields.title, body: body ?? fields.body, data: fields.data }
}

/** A phone without a network has none yet. */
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
