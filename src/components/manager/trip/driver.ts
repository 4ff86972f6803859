import { openExternalUrl } from '@/device/links'
import { askText } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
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

async function sendNote({ kind, id, trip, reload }: TripPage) {
  const { action, id: tripID, record } = managedTrips[kind]
  const sent = await askText({
    title: 'Gửi ghi chú cho tài xế',
    value: trip.Note || '',
    agree: 'Lưu',
    close: 'Hủy Bỏ',
    save: Note =>
      write(apiService.url.DOD[action], {
        action: { ActionType: 'notesenddriver', [tripID]: id, [record]: { Note, ID: -1 } },
      }),
  })
  if (sent !== undefined) await reload()
}
