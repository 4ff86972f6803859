import { Common } from '@/app/log'
import { text } from '@/app/texts'
import type { ErrorReply } from '@/records/reply'
import { shallowRef } from 'vue'
import { Failure } from '../api/failure'
import { layers, markup, openLayer, type Layer, type LayerOptions, type Text } from './layers'
import { reloadState, top, type Visit } from '../navigation'

interface ConfirmOptions {
  /** Supplies the title and the message that are left out. */
  type?: 'delete' | 'deleteAll' | 'save' | 'saveAll'
  title?: Text
  message?: Text
  okText?: string
  cancelText?: string
  /** Agreeing refuses, deletes or cancels something, as it always does with `type: 'delete'`. */
  takesAway?: boolean
}

const questions = {
  delete: 'Bạn muốn xóa dữ liệu ?',
  deleteAll: 'Bạn muốn xóa tất cả ?',
  save: 'Bạn muốn lưu dữ liệu ?',
  saveAll: 'Bạn muốn lưu tất cả dữ liệu ?',
}

/**
 * A request whose failure the user has been told: the caller has nothing more to say. `attempt`, `read` and `write`
 * keep it from their callers.
 */
export const alreadyTold: Failure = Object.freeze(new Failure())

/** A screen that failed to load twice in a row. The way out of it stays open, so it says so in its own place instead of asking once more. */
export const unloaded = shallowRef<{ visit: Visit; message: string }>()
let retried: Visit | undefined

/** A screen that loads once more, by a filter or a button of its own, will say how that goes. */
export const forgetUnloaded = () => void (unloaded.value = undefined)

export function retryLoad() {
  forgetUnloaded()
  reloadState()
  retried = top.value
}

const askers = new WeakMap<object, Visit | undefined>()

/** Remembers for which screen a request is made, should it fail. */
export async function forScreen<Reply>(answer: Promise<Reply>): Promise<Reply> {
  const screen = top.value
  try {
    return await answer
  } catch (error) {
    if (error instanceof Object) askers.set(error, screen)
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

  /** Resolves when it has closed: true by its OK, false by "back" or with the session. */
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

  /** Says why something does not go on. False is the answer that ends a guard, and keeps a popup open. */
  deny(message: Text, title: Text = 'Thông báo'): false {
    void dialogService.alert({ title, message })
    return false
  },

  /**
   * Shows a failed request. Its OK restarts the screen, unless that is not wanted. If the user has left the screen that
   * failed to load, he is told nothing: the restart would hit another screen.
   */
  async alertErr(error: unknown, isNotReload = false): Promise<void> {
    const screen = askers.get(error as object) ?? top.value
    const hasLeft = () => screen !== top.value
    if (
      error === alreadyTold ||
      (!isNotReload && (hasLeft() || layers.some(({ failed }) => failed && failed === screen)))
    )
      return
    // No server's answer but a fault of the app.
    if (error instanceof Error && !(error instanceof Failure)) console.error(error)
    const reply = typeof error === 'object' && error ? (error as ErrorReply) : {}
    const message = reply.ErrorMessage || reply.ErrorString
    const bare = error instanceof Failure ? error.bareText : typeof error === 'string' && error
    Common.Log(JSON.stringify(message || bare ? error : { ...reply, ErrorMessage: text('Underfined') }))
    const said =
      !message || typeof message === 'string' ? `"${message || text('Underfined')}"` : JSON.stringify(message)
    const why = text('Popup_Error') + said
    if (!isNotReload && screen && screen === retried) return void (unloaded.value = { visit: screen, message: why })
    await dialogService.alert({
      title: text('Popup_Title'),
      message: markup(why),
      failed: isNotReload ? undefined : screen,
    })
    if (!isNotReload && !hasLeft()) retryLoad()
  },

  popup: (options: LayerOptions): Layer => openLayer('popup', options),

  /** The newest popup; alerts and questions stay. */
  closePopup: () => layers.findLast(layer => layer.kind === 'popup')?.close(),

  closeAllPopup: () => layers.filter(layer => layer.kind === 'popup').forEach(layer => layer.close()),
}
