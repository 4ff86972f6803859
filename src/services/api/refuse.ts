import { dialogService } from '../dialogs/dialog.service'
import { markup, openLayer, type PopupButton } from '../dialogs/layers'

/** How a refusal looks: titled with "Đóng", untitled with "OK", an alert, or two buttons that only close. */
export type RefusalLook = 'close' | 'ok' | 'alert' | 'question'

/** Shows why the server refused: a text in markup. Settles when the user has closed it. */
export function refuse(error: string, look: RefusalLook = 'alert') {
  const message = markup(error)
  const popup = (kind: 'alert' | 'popup', buttons: PopupButton[]) =>
    openLayer(kind, { title: 'Thông báo', body: message, informs: true, buttons }).closed
  const looks: Record<RefusalLook, () => Promise<unknown>> = {
    alert: () => dialogService.tell(message),
    ok: () => dialogService.alert({ message }),
    close: () => popup('popup', [{ text: 'Đóng', main: true }]),
    question: () => popup('alert', [{ text: 'Hủy' }, { text: 'Đồng ý', main: true }]),
  }
  return looks[look]()
}
