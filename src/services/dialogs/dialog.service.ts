import { Common } from '@/app/log'
import { text } from '@/app/texts'
import type { ErrorReply } from '@/records/reply'
import { shallowRef } from 'vue'
import { Failure } from '../api/failure'
import { layers, markup, openLayer, type Layer, type LayerOptions, type Text } from './layers'
import { reloadState, top, type Visit } from '../navigation'
import { holdsEntries, isCovered } from '../unsent'

interface ConfirmOptions {
  /** Supplies the title and the message that are left out. */
  type?: 'delete' | 'deleteAll' | 'save' | 'saveAll'
  title?: Text
  message?: Text
  okText?: string
  cancelText?: string
  /** The OK refuses, deletes or cancels something, so it is red. Always so with `type: 'delete'` and 'deleteAll'. */
  takesAway?: boolean
}

const questions = {
  delete: 'Bạn muốn xóa dữ liệu ?',
  deleteAll: 'Bạn muốn xóa tất cả ?',
  save: 'Bạn muốn lưu dữ liệu ?',
  saveAll: 'Bạn muốn lưu tất cả dữ liệu ?',
}

/**
 * The error of a request whose failure the user has been told already: whoever catches it shows nothing more. Callers
 * of `attempt`, `read` and `write` never see it.
 */
export const alreadyTold: Failure = Object.freeze(new Failure())

/**
 * The screen that failed to load twice in a row, or while the user was already at work. It shows the message itself,
 * with a button: a further alert would keep the user in it, and a restart would take his entries.
 */
export const unloaded = shallowRef<{ visit: Visit; message: string }>()
let retried: Visit | undefined

/** Takes the message away, when the user makes the screen load again by a filter or a button. */
export const forgetUnloaded = () => void (unloaded.value = undefined)

export function retryLoad() {
  forgetUnloaded()
  reloadState()
  retried = top.value
}

/** The screen that made the request, by the error with which it failed. */
const screenOfError = new WeakMap<object, Visit | undefined>()

/** Remembers for which screen a request is made: if it fails, `alertErr` asks for it. */
export async function forScreen<Reply>(answer: Promise<Reply>): Promise<Reply> {
  const screen = top.value
  try {
    return await answer
  } catch (error) {
    if (error instanceof Object) screenOfError.set(error, screen)
    throw error
  }
}

export const dialogService = {
  /** Answers whether the user agreed. */
  async confirm({
    type,
    title,
    message,
    okText = 'Đồng ý',
    cancelText = 'Hủy',
    takesAway = !!type?.startsWith('delete'),
  }: ConfirmOptions): Promise<boolean> {
    const { closed } = openLayer('alert', {
      title: title || (type && 'Xác nhận'),
      body: message || (type && questions[type]),
      buttons: [
        { text: cancelText, onTap: () => undefined },
        { text: okText, main: true, takesAway, onTap: () => true },
      ],
    })
    return (await closed) === true
  },

  /** Resolves when the alert has closed: true by its OK, false by "back" or the session's end. */
  async alert({
    title,
    message,
    ...how
  }: { title?: Text; message?: Text } & Pick<LayerOptions, 'notice' | 'failed'>): Promise<boolean> {
    return (
      (await openLayer('alert', {
        title,
        body: message,
        ...how,
        informs: true,
        buttons: [{ text: 'OK', main: true, onTap: () => true }],
      }).closed) === true
    )
  },

  /** An alert under the usual title. */
  tell: (message: Text) => dialogService.alert({ title: 'Thông báo', message }),

  /** Tells why something is not possible. Its answer, false, ends a guard and keeps a popup open. */
  deny(message: Text, title: Text = 'Thông báo'): false {
    void dialogService.alert({ title, message })
    return false
  },

  /**
   * Shows why a request failed. The OK restarts the screen, unless `isNotReload`. If the user has left the screen that
   * failed to load, he is told nothing: the restart would hit another screen.
   */
  async alertErr(error: unknown, isNotReload = false): Promise<void> {
    const screen = screenOfError.get(error as object) ?? top.value
    const hasLeft = () => screen !== top.value
    if (
      error === alreadyTold ||
      (!isNotReload && (hasLeft() || layers.some(({ failed }) => failed && failed === screen)))
    )
      return
    // Not a server's answer but a fault of the app itself.
    if (error instanceof Error && !(error instanceof Failure)) console.error(error)
    const reply = typeof error === 'object' && error ? (error as ErrorReply) : {}
    const message = reply.ErrorMessage || reply.ErrorString
    const bare = error instanceof Failure ? error.bareText : typeof error === 'string' && error
    Common.Log(JSON.stringify(message || bare ? error : { ...reply, ErrorMessage: text('Underfined') }))
    const quoted =
      !message || typeof message === 'string' ? `"${message || text('Underfined')}"` : JSON.stringify(message)
    const why = text('Popup_Error') + quoted
    if (!isNotReload && screen && screen === retried) return void (unloaded.value = { visit: screen, message: why })
    await dialogService.alert({
      title: text('Popup_Title'),
      message: markup(why),
      failed: isNotReload ? undefined : screen,
    })
    if (isNotReload || hasLeft()) return
    // What the user has entered or opened while it was loading stays, until he himself has the screen load again.
    if (screen && (isCovered() || holdsEntries())) unloaded.value = { visit: screen, message: why }
    else retryLoad()
  },

  popup: (options: LayerOptions): Layer => openLayer('popup', options),

  /** Closes the newest popup; alerts and questions stay. */
  closePopup: () => layers.findLast(layer => layer.kind === 'popup')?.close(),

  closeAllPopup: () => layers.filter(layer => layer.kind === 'popup').forEach(layer => layer.close()),
}
