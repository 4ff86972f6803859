import { platform } from './platform'

/** Calls `handler` when the phone's keyboard opens or closes. Call the function that it answers to end that. */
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

/**
 * Leaves the field when the phone's keyboard closes, which a phone does not do by itself. For entries that only count
 * once the field is left.
 */
export const leaveFieldWithKeyboard = () =>
  onKeyboard(isShown => !isShown && (document.activeElement as HTMLElement | null)?.blur())
