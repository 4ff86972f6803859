import { openExternalUrl } from '@/device/links'
import { askText } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { managedTrips } from '../managed-trips'
import type { SheetEntry } from './sheet'
import type { TripPage } from './use-managed-trip'

export const noteEntry = (page: TripPage): SheetEntry => ({
  text: 'Thêm ghi chú chuyến',
  run: () => sendNote(page),
})

export function callEntry({ trip: { DriverTel1: number } }: TripPage): SheetEntry {
  return {
    text: `Gọi tài xế [${number || 'Chưa có SĐT'}]`,
    disabled: !number,
    run: () => openExternalUrl(`tel:${number}`),
  }
}

async function sendNote({ kind, id, trip, find, reload }: TripPage) {
  const { action, id: tripID, record } = managedTrips[kind]
  const value = trip.Note || ''
  /**
   * Driver and colleagues write to the same note: it is not replaced unread. These are the ones that the user has read,
   * or sent himself.
   */
  const known = new Set([value])
  const sent = await askText({
    title: 'Gửi ghi chú cho tài xế',
    value,
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    async save(Note) {
      const now = await attempt(find().then(found => found?.trip.Note || ''))
      if (now === undefined) return false
      if (!known.add(Note).has(now)) {
        known.add(now)
        return dialogService.deny(`Ghi chú vừa được người khác thay đổi:\n${now}`)
      }
      return write(apiService.url.DOD[action], {
        action: { ActionType: 'notesenddriver', [tripID]: id, [record]: { Note, ID: -1 } },
      })
    },
  })
  if (sent !== undefined) await reload()
}
