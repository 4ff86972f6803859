import { dialogService } from '../dialogs/dialog.service'
import { markup, openLayer } from '../dialogs/layers'

/** How a refusal looks: titled with "Đóng", untitled with "OK", an alert, or two buttons that only close. */
export type RefusalLook = 'close' | 'ok' | 'alert' | 'question'

/** Shows why the server refused: a text in markup. Settles when the user has closed it. */
export function refuse(error: string, look: RefusalLook = 'alert') {
  const message = markup(error)
  const looks: Record<RefusalLook, () => Promise<unknown>> = {
    alert: () => dialogService.tell(message),
    ok: () => dialogService.alert({ message }),
    close: () =>
      openLayer('popup', { title: 'Thông báo', body: message, informs: true, buttons: [{ text: 'Đóng', main: true }] })
        .closed,
    question: () => dialogService.confirm({ title: 'Thông báo', message }),
  }
  return looks[look]()
}
