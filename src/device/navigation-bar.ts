import { platform } from './platform'

/**
 * For an Android shell whose web view reaches under the system's own bar: it calls one of these to tell whether the
 * bar has three buttons or is moved by gestures. The look leaves room by the marks on the body.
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
