import { platform } from './platform'

/** Fits the phone's status bar and keyboard to the app, and keeps the screen lit while the app runs. */
export async function prepareScreen() {
  if (!platform.native()) return
  const android = platform.name() === 'android'
  const [{ KeepAwake }, { Keyboard }, { StatusBar }] = await Promise.all([
    import('@capacitor-community/keep-awake'),
    import('@capacitor/keyboard'),
    import('@capacitor/status-bar'),
  ])
  const steps = [
    KeepAwake.keepAwake(),
    StatusBar.setBackgroundColor({ color: '#0e6f96' }),
    android ? StatusBar.setOverlaysWebView({ overlay: false }) : Keyboard.setAccessoryBarVisible({ isVisible: true }),
  ]
  // The app works just as well if the phone refuses one of the steps.
  for (const step of await Promise.allSettled(steps))
    if (step.status === 'rejected') console.error('The phone refused:', step.reason)
}
