import { platform } from './platform'

const plugin = () => import('@capacitor/app')

/** Calls the handler each time that the app comes back to the front. */
export async function onReturn(handler: () => void) {
  const { App } = await plugin()
  await App.addListener('resume', handler)
}

/** Calls the handler each time that the app goes to the background. */
export async function onLeave(handler: () => void) {
  const { App } = await plugin()
  await App.addListener('pause', handler)
}

/** Handles the back key of an Android phone, in place of the system. */
export async function onBackKey(handler: () => void) {
  if (platform.name() !== 'android') return
  const { App } = await plugin()
  await App.addListener('backButton', handler)
}

export async function exitApp() {
  const { App } = await plugin()
  await App.exitApp()
}
