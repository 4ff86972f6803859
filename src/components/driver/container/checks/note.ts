import { askText } from '@/flows/ask'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'

/** Refuses an empty note, and one that has not been changed. */
export const checkNote = (before?: string | null) => (note: string) =>
  !note.trim() || note === before ? 'Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.' : undefined

/**
 * The driver's note about a stop. It sets a value, so a second try does no harm. The page shows it at once, without
 * loading the trip again.
 */
export async function changeDriverNoteLocation(session: AtContainerStop) {
  const { trip, stop } = session
  const accepted = (DriverNote: string) => () => void (session.stop = { ...session.stop, DriverNote })
  await askText({
    title: 'Ghi chú theo điểm của tài xế',
    value: stop.DriverNote ?? '',
    agree: 'Lưu',
    check: checkNote(stop.DriverNote),
    save: note =>
      actOnContainer(
        trip,
        'editlocationdrivernote',
        { DriverNote: note },
        { stop, done: 'Thao tác thành công !!!', accepted: accepted(note) },
      ),
  })
}
