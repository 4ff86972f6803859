import { reactive } from 'vue'
import type { DITOMasterRow } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import FilterTripsPopup from './filter-trips.popup.vue'

/** The statuses by which trips can be filtered: with payment documents, or without. */
export const documentStatuses = [
  { ID: 1, Name: 'Đã cập nhật', has: (trip: DITOMasterRow) => hasDocuments(trip) },
  { ID: 2, Name: 'Chưa cập nhật', has: (trip: DITOMasterRow) => !hasDocuments(trip) },
]
export const hasDocuments = ({ NumOfImageTrip }: DITOMasterRow) => (NumOfImageTrip ?? 0) > 0

/** Filters the loaded trips. The entries in the popup stay for the next time, even if they were not applied. */
export function useTripFilter() {
  const typed = reactive({ MasterCode: '', StatusID: 0 })
  const applied = reactive({ MasterCode: '', StatusID: 0 })

  const filters = reactive({
    get on() {
      return Number(!!applied.MasterCode) + Number(!!applied.StatusID)
    },
    clear() {
      Object.assign(typed, { MasterCode: '', StatusID: 0 })
      Object.assign(applied, typed)
    },
    open: () =>
      void dialogService.popup({
        title: 'Bộ lọc',
        body: FilterTripsPopup,
        popupdata: typed,
        buttons: [
          { text: 'Đóng' },
          { text: 'Bỏ lọc', onTap: () => filters.clear() },
          { text: 'Áp dụng', main: true, onTap: apply },
        ],
      }),
  })
  function apply() {
    typed.MasterCode = typed.MasterCode.trim()
    Object.assign(applied, typed)
  }

  const passes = (trip: DITOMasterRow) =>
    (trip.Code ?? '').includes(applied.MasterCode) &&
    (documentStatuses.find(({ ID }) => ID === applied.StatusID)?.has(trip) ?? true)
  return { filters, passes }
}
