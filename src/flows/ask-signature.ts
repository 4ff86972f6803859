import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import AskSignaturePopup from './ask-signature.popup.vue'

/** Points as parts of the field's width and height, so that the drawing survives turning the phone. */
export type Stroke = [x: number, y: number][]

/** The field that is signed in. */
export interface SignaturePad {
  strokes: Stroke[]
  /** Undefined as long as nothing is drawn. */
  picture?: () => Promise<Blob> | undefined
}

/**
 * Asks somebody to sign with a finger: a PNG of 200 × 150 pixels, black on white. Undefined: nobody signed. The drawing
 * is kept in `strokes`: pass it again after a failure, and nobody has to sign twice.
 */
export async function askSignature(name = '', strokes: Stroke[] = []): Promise<Blob | undefined> {
  const pad: SignaturePad = { strokes }
  async function take() {
    const picture = pad.picture?.()
    if (picture) return (await attempt(picture)) ?? false
    loading.show({ template: 'Vui lòng ký trước khi xác nhận', timehide: 2000 })
    return false
  }
  const buttons = [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: take }]
  return (await dialogService.popup({ title: `${name} ký điện tử`, body: AskSignaturePopup, popupdata: pad, buttons })
    .closed) as Blob | undefined
}
