import { platform } from './platform'

/**
 * On some Android phones the system's navigation bar lies over the web view. The phone shell calls one of these
 * functions to tell whether that bar has three buttons or works by gestures. They set classes on the body, and the
 * theme leaves room for the bar accordingly.
 */
export function installNavigationBar() {
  if (platform.name() === 'android')
    Object.assign(window, { setNavigationBar, setNavigationBarMode, navigationBarFunctionsReady: true })
}

export function setNavigationBar(hasBar: unknown) {
  const buttons = [true, 'true', 'three-button', 1, '1'].includes(hasBar as string)
  const { classList } = document.body
  classList.add('platform-android')
  classList.toggle('has-navigation-bar', buttons)
  classList.toggle('is-gesture-navigation', !buttons)
  return buttons ? 'three-button' : 'gesture'
}

export const setNavigationBarMode = (mode: unknown) =>
  void setNavigationBar(!!mode && !['gesture', 'false', '0'].includes(mode as string))
