import { platform } from './platform'

/** Told when the phone's own keyboard comes and goes. What it answers ends that. */
export function onKeyboard(handler: (isShown: boolean) => void): () => void {
  if (!platform.native()) return () => {}
  const listening = import('@capacitor/keyboard').then(({ Keyboard }) =>
    Promise.all([
      Keyboard.addListener('keyboardWillShow', () => handler(true)),
      Keyboard.addListener('keyboardWillHide', () => handler(false)),
    ]),
  )
  return () => void listening.then(listeners => listeners.forEach(listener => listener.remove()))
}

/** A phone leaves the field in use when it puts its keyboard away: for what counts only once the field is left. */
export const leaveFieldWithKeyboard = () =>
  onKeyboard(isShown => !isShown && (document.activeElement as HTMLElement | null)?.blur())
