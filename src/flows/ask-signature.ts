import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import AskSignaturePopup from './ask-signature.popup.vue'

/** The points of a line, as parts of the field's width and height: so the drawing stays when the phone is turned. */
export type Stroke = [x: number, y: number][]

/** The field in which somebody signs. */
export interface SignaturePad {
  strokes: Stroke[]
  /** The drawing as a PNG. Undefined as long as nothing is drawn. */
  picture?: () => Promise<Blob> | undefined
}

/**
 * Asks somebody to sign with a finger. Answers a PNG of 200 × 150 pixels, black on white, or undefined if nobody
 * signed. The drawing is kept in `strokes`: pass them again after a failure, so that nobody has to sign twice.
 */
export async function askSignature(name = '', strokes: Stroke[] = []): Promise<Blob | undefined> {
  const pad: SignaturePad = { strokes }
  async function confirm() {
    const picture = pad.picture?.()
    if (picture) return (await attempt(picture)) ?? false
    loading.show({ template: 'Vui lòng ký trước khi xác nhận', timehide: 2000 })
    return false
  }
  const buttons = [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: confirm }]
  return (await dialogService.popup({ title: `${name} ký điện tử`, body: AskSignaturePopup, popupdata: pad, buttons })
    .closed) as Blob | undefined
}
