import { reactive } from 'vue'
import { openGuide } from '@/flows/open-guide'
import { scanCode } from '@/flows/scan-code'
import type { DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import { scansInto } from '@/trips/rules'
import NotePopup from './note.popup.vue'

interface Notes {
  title: string
  /** The notes for the driver under `head`, and his own note below them. */
  head: string
  notes: string[]
  ownHead: string
  note: string
  /** A code can be scanned in place of the note. */
  scans?: boolean
  /** False keeps the popup open. */
  save: (note: string) => Promise<boolean>
}

function openNotes({ title, scans, save, ...notes }: Notes) {
  const popupdata = reactive({ ...notes, edit: '', isEditNote: false, scan: scans ? scan : undefined })
  async function scan() {
    const code = await scanCode({ photo: true })
    if (code) Object.assign(popupdata, { isEditNote: true, edit: code })
  }
  const onTap = () => (popupdata.isEditNote ? save(popupdata.edit) : dialogService.deny('Vui lòng sửa ghi chú trước'))
  dialogService.popup({
    title,
    body: NotePopup,
    popupdata,
    buttons: [{ text: 'Đóng' }, { text: 'Lưu ghi chú', main: true, onTap }],
  })
}

/** Answers the running trip's present record, since it may be loaded again while the notes are open. */
type Running = () => DITOMaster

/**
 * Opens the notes of dispatcher and driver about a trip, and marks the dispatcher's note as read. With `isPlain` there
 * is neither that mark nor a scanner, and the driver may delete his own note.
 */
export function onNoteMaster(running: Running, isPlain = false) {
  const trip = running()
  const scans = !isPlain && scansInto(trip, 'DriverNoteEnabled')
  openNotes({
    title: 'Ghi chú cho chuyến',
    head: 'Ghi chú từ điều phối cho chuyến',
    notes: [trip.Note || 'Không có ghi chú'],
    ownHead: 'Ghi chú của tài xế cho chuyến',
    note: trip.Note1 ?? '',
    scans,
    async save(Note1) {
      if (!isPlain && (!Note1.trim() || Note1 === trip.Note1))
        return dialogService.deny('Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.')
      const DITOItem = {
        Note: trip.Note,
        Note1,
        Note1Edit: Note1,
        isEditNote: true,
        ...(!isPlain && { isAllowScanNote1: scans }),
      }
      if (!(await act(trip, 'notedriver', { DITOItem }))) return false
      running().Note1 = Note1
      return true
    },
  })
  if (!isPlain) void markRead(trip)
}

/** Marks the note as read in the background. After a failure the next opening tries again. */
const markRead = (trip: DITOMaster) =>
  act(
    trip,
    'opsNoteRead',
    {},
    { quiet: true, failed: () => {}, refusal: 'caller', accepted: () => void (trip.IsOpsNoteRead = true) },
  )

export const subDrivers = ({ SubDriverName1, SubDriverName2, SubDriverName3, SubDriverName4 }: DITOMaster) => ({
  SubDriverName1,
  SubDriverName2,
  SubDriverName3,
  SubDriverName4,
})

export function onViewSubDriver(running: Running) {
  const trip = running()
  openNotes({
    title: 'Thông tin phụ lái',
    head: 'Danh sách phụ lái chuyến',
    notes: Object.values(subDrivers(trip)).map(name => name ?? ''),
    ownHead: 'Ghi chú phụ lái của tài xế',
    note: trip.Note5 ?? '',
    async save(Note5) {
      const DITOItem = { ...subDrivers(trip), Note5, Note5Edit: Note5, isEditNote: true }
      if (!(await act(trip, 'notesubdriver', { DITOItem }))) return false
      running().Note5 = Note5
      return true
    },
  })
}

export const onGuideUser = ({ UserGuideFile }: DITOMaster) =>
  openGuide(UserGuideFile, 'Chưa thiết lập hướng dẫn sử dụng!')
