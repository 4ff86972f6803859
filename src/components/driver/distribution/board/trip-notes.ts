import { reactive } from 'vue'
import { openFrame } from '@/flows/open-frame'
import { scanCode } from '@/flows/scan-code'
import type { DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialog.service'
import { act } from '@/trips/actions'
import NotePopup from './note.popup.vue'

const tell = (message: string) => dialogService.alert({ title: 'Thông báo', message })

/** What dispatcher and driver tell one another about a trip. Opening it marks the dispatcher's note as read. */
export function onNoteMaster(trip: DITOMaster) {
  const popupdata = reactive({
    head: 'Ghi chú từ điều phối cho chuyến',
    told: [trip.Note || 'Không có ghi chú'],
    ownHead: 'Ghi chú của tài xế cho chuyến',
    note: trip.Note1 ?? '',
    edit: trip.Note1 ?? '',
    isEditNote: false,
    scan: scansNotes(trip) ? scan : undefined,
  })

  async function scan() {
    const code = await scanCode({ photo: true })
    if (code) Object.assign(popupdata, { isEditNote: true, edit: code })
  }

  async function save() {
    const { isEditNote, edit: Note1 } = popupdata
    if (!isEditNote) return refuse('Vui lòng sửa ghi chú trước')
    if (!Note1.trim() || Note1 === trip.Note1) return refuse('Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.')
    const DITOItem = { Note: trip.Note, Note1, Note1Edit: Note1, isEditNote, isAllowScanNote1: !!popupdata.scan }
    if (!(await act(trip, 'notedriver', { DITOItem }))) return false
    trip.Note1 = Note1
  }

  dialogService.popup({ title: 'Ghi chú cho chuyến', body: NotePopup, popupdata, buttons: [{ text: 'Đóng' }, { text: 'Lưu ghi chú', main: true, onTap: save }] })
  void markRead(trip)
}

function refuse(message: string) {
  void tell(message)
  return false
}

/** Nobody waits for it; the next opening tries again. */
const markRead = (trip: DITOMaster) =>
  act(trip, 'opsNoteRead', {}, { quiet: true, refusal: 'caller', failure: 'caller' }).then(
    reply => void (trip.IsOpsNoteRead ||= !!reply && !reply.Error),
    () => {},
  )

/** A tenant may let codes be scanned into the note; the setting comes as a record or as its text. */
function scansNotes({ IsMobileTruckAllowScanBarcodeToFillInfo: allowed, MobileTruckAllowScanBarcodeToFillInfo_FieldApply: fields }: DITOMaster): boolean {
  if (!allowed || !fields) return false
  try {
    return !!(typeof fields === 'string' ? (JSON.parse(fields) as { DriverNoteEnabled?: boolean }) : fields).DriverNoteEnabled
  } catch {
    return false
  }
}

export const subDrivers = ({ SubDriverName1, SubDriverName2, SubDriverName3, SubDriverName4 }: DITOMaster) => [SubDriverName1, SubDriverName2, SubDriverName3, SubDriverName4]

export function onViewSubDriver(trip: DITOMaster) {
  const names = subDrivers(trip)
  const popupdata = reactive({
    head: 'Danh sách phụ lái chuyến', told: names.map(name => name ?? ''), ownHead: 'Ghi chú phụ lái của tài xế',
    note: trip.Note5 ?? '', edit: trip.Note5 ?? '', isEditNote: false,
  })
  async function save() {
    const { isEditNote, edit: Note5 } = popupdata
    if (!isEditNote) return refuse('Vui lòng sửa ghi chú trước')
    const [SubDriverName1, SubDriverName2, SubDriverName3, SubDriverName4] = names
    const DITOItem = { SubDriverName1, SubDriverName2, SubDriverName3, SubDriverName4, Note5, Note5Edit: Note5, isEditNote }
    if (!(await act(trip, 'notesubdriver', { DITOItem }))) return false
    trip.Note5 = Note5
  }
  dialogService.popup({ title: 'Thông tin phụ lái', body: NotePopup, popupdata, buttons: [{ text: 'Đóng' }, { text: 'Lưu ghi chú', main: true, onTap: save }] })
}

export const onGuideUser = ({ UserGuideFile }: DITOMaster) => openFrame('Xem video hướng dẫn', UserGuideFile, 'Chưa thiết lập hướng dẫn sử dụng!')
