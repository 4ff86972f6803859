/*
 * Gives a line of goods two tools: one fills its figures from a photo of the export note, the
 * other shows the stored note and lets it be deleted. A photo is chosen, prepared and stored, and
 * what the storing answers is then sent for reading. The figures that come back are written onto
 * the line in memory; posting the line's quantities is left to the form that holds it. All three
 * server actions share one address and one request builder.
 */
import { choosePhoto } from '@/flows/photos/choose-photo'
import ViewPhotoPopup from '@/flows/photos/view-photo.popup.vue'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { refuse } from '@/services/api/refuse'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { photoRule, preparePhoto } from '@/services/photo/prepare-photo'
import { askToUpload, storePhoto } from '@/services/photo/upload-photo'
import type { LineTool } from '@/flows/quantities/enter-quantities'
import type { AtStop } from '../../../trip/stop/stop-session'
import type { Line } from '../../../trip/goods/columns'

/** The fields that the server reads from a warehouse's export note. */
interface Figures {
  ActualLiters?: number
  Liters15?: number
  VcfRate?: number
  DocumentNumber?: string
}

interface StoredNote {
  ID?: number
  FilePath?: string
}

const actions = { read: 10, remove: 11, show: 12 }
const url = apiService.url.DOD.MobileDriver_OCRAction

/** Fills a line of fuel from a photo of its export note, and shows the note that is stored. */
export function exportNotes({ trip, settings }: AtStop): (line: Line) => LineTool[] {
  // The action's number tells the server what to do. The fields of the action are spread last, so
  // one with the same name as a common field would replace it.
  const request = (action: keyof typeof actions, fields: object) => ({
    request: { ActionTypeID: actions[action], MobileDriverOCR_TripType: 1, MasterID: trip.ID, ...fields },
  })
  /** Photos that did not get through: the next tap on the line's camera offers them again. */
  const unsent = new Map<number, Blob>()

  async function newPhoto() {
    const photo = await choosePhoto({ title: 'Chọn nguồn ảnh' })
    return photo && preparePhoto(photo, photoRule(settings))
  }

  async function fillFromPhoto(line: Line) {
    const held = unsent.get(line.ID)
    // Declining the held photo leads to choosing a new one. If that choice is cancelled, the held
    // photo stays in the map for a later tap.
    const photo = held && (await askToUpload()) ? held : await attempt(newPhoto(), undefined, { quiet: true })
    if (!photo) return
    // Held before the upload starts, so a failure while storing or reading keeps the picture. A
    // reply with an Error keeps it too, because the entry is deleted only after that check.
    unsent.set(line.ID, photo)
    const reply = await attempt(recognise(line, photo))
    if (!reply) return
    if (reply.Error) return refuse(reply.Error)
    unsent.delete(line.ID)
    if (!reply.Data) return
    fill(line, reply.Data)
    loading.show({ template: 'Đã tự điền dữ liệu từ OCR' })
  }

  async function recognise({ ID }: Line, photo: Blob) {
    // Storing comes first, since the reading request needs its answer. A failure here rejects into
    // the caller's `attempt`.
    const File = await storePhoto(photo)
    return apiService.call<ServerReply & { Data?: Figures }>({ url, data: request('read', { OpsGroupID: ID, File }) })
  }

  async function show({ ID }: Line) {
    const reply = await read<StoredNote & { Data?: StoredNote }>(url, request('show', { OpsGroupID: ID }))
    if (reply === undefined) return
    // The note may be nested under Data or be the reply itself, and the nested one wins. A
    // candidate without an ID counts as no note.
    const note = [reply?.Data, reply].find(stored => stored?.ID)
    if (!note) return dialogService.tell('Chưa có hình ảnh phiếu xuất kho cho hàng hóa này.')
    const buttons = [{ text: 'Đóng' }, { text: 'Xóa', icon: 'delete-o', takesAway: true, onTap: () => remove(note) }]
    dialogService.popup({ title: 'Phiếu xuất kho', body: ViewPhotoPopup, popupdata: { src: note.FilePath }, buttons })
  }

  async function remove({ ID }: StoredNote) {
    const question = {
      title: 'Xác nhận',
      message: 'Bạn có chắc muốn xóa hình phiếu xuất kho này?',
      okText: 'Xác nhận',
      takesAway: true,
    }
    return (
      (await dialogService.confirm(question)) &&
      !!(await write(url, request('remove', { File: { ID } }), { done: 'Đã xóa hình ảnh' }))
    )
  }

  return line => [
    { text: 'Chụp ảnh', icon: 'photograph', run: () => fillFromPhoto(line) },
    { text: 'Xem ảnh', icon: 'photo-o', run: () => show(line) },
  ]
}

function fill(line: Line, { ActualLiters, Liters15, VcfRate, DocumentNumber }: Figures) {
  // A figure of 0 counts as read: ActualLiters 0 sets QuantityTranfer to 0, while a null VcfRate
  // leaves VCFTransfer alone.
  const found = {
    QuantityTranfer: ActualLiters,
    QuantityConfigTransfer: Liters15,
    VCFTransfer: VcfRate,
    InvoiceNote: DocumentNumber,
  }
  // Fields that are missing on the photo keep their typed values.
  for (const [field, value] of Object.entries(found))
    if (value !== undefined && value !== null) Object.assign(line, { [field]: value })
}
