import { reactive } from 'vue'
import { askText } from '@/flows/ask'
import { dialogService } from '@/services/dialogs/dialog.service'
import { actOnContainer } from '../actions'
import { checkNote } from '../checks/note'
import NotesPopup from './notes.popup.vue'
import type { RunningBoard } from './running-board'

const own = 'Ghi chú của tài xế cho chuyến'

/** Shows the notes of dispatcher and driver on the trip. */
export function noteMaster(board: RunningBoard) {
  const { Note, Note1 } = board.trip
  const notes = reactive({
    fromOffice: Note,
    ownHead: own,
    own: Note1,
    edit: () => noteDriverMaster(board, note => (notes.own = note)),
  })
  dialogService.popup({ title: 'Ghi chú cho chuyến', body: NotesPopup, popupdata: notes, buttons: [{ text: 'Đóng' }] })
}

/** Asks for the driver's note. Posting it twice changes nothing, and the trip is not loaded again for it. */
function noteDriverMaster(board: RunningBoard, noted: (note: string) => void) {
  const { trip } = board
  const accepted = (note: string) => () => noted((board.trip.Note1 = note))
  return askText({
    title: own,
    value: trip.Note1 ?? '',
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    check: checkNote(trip.Note1),
    save: Note1 => actOnContainer(trip, 'notedriver', { COTOItem: { Note1 } }, { accepted: accepted(Note1) }),
  })
}
