/*
 * Builds two entries for the sheet of a managed trip: one sends the driver a note, the other calls
 * him. The note is the longer way: it is edited in a dialog, checked against the trip as it is
 * now, written, and the page then loads again.
 */
import { openExternalUrl } from '@/device/links'
import { askText } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { ifOffered } from '@/trips/if-offered'
import { isNews, tellNews } from '@/trips/if-seen'
import { managedTrips } from '../managed-trips'
import type { SheetEntry } from './sheet'
import type { TripPage } from './use-managed-trip'

export const noteEntry = (page: TripPage): SheetEntry => ({
  text: 'Thêm ghi chú chuyến',
  run: () => sendNote(page),
})

/**
 * Without a number the entry stays visible but disabled, with a text in place of the number.
 */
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
  // Made once per dialog and not per save, so a second press of the button works with the same
  // set.
  const known = new Set([value])
  const sent = await askText({
    title: 'Gửi ghi chú cho tài xế',
    value,
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    save(Note) {
      // Driver and colleagues write to the same note: it is not replaced unread.
      const body = ifOffered(async () => {
        const now = (await find())?.trip.Note || ''
        if (isNews(known, now, Note)) tellNews('ghi chú', [now || 'Chưa có'])
        return { action: { ActionType: 'notesenddriver', [tripID]: id, [record]: { Note, ID: -1 } } }
      })
      return write(apiService.url.DOD[action], body)
    },
  })
  // Undefined means that no note was sent, so there is nothing to load again.
  if (sent !== undefined) await reload()
}
