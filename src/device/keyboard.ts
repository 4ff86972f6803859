import { platform } from './platform'

/** `handler` hears when the phone's own keyboard opens and closes. The answer ends that. */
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
 * A phone keeps the focus in the field when its keyboard closes. For entries that only count once the field is left.
 */
export const leaveFieldWithKeyboard = () =>
  onKeyboard(isShown => !isShown && (document.activeElement as HTMLElement | null)?.blur())
