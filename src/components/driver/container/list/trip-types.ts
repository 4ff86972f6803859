/*
 * Counts trips by their type and shows the result in a popup. The figures are taken when it opens
 * and don't follow later changes of the list.
 */
import type { ContainerMasterRow } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import TripTypesPopup from './trip-types.popup.vue'

/**
 * TripType is compared with these texts exactly, and their order is also the order of the counts.
 */
const types = [
  'Thường',
  'Kẹp',
  'Swap',
  'Cắt mooc',
  'Hạ cont',
  'Kẹp & Cắt mooc',
  'Kẹp & Hạ cont',
  'Swap & Cắt mooc',
  'Swap & Hạ cont',
]

/** The number of trips of each type. Types without a trip are left out. */
export const countTypes = (trips: ContainerMasterRow[]) =>
  types
    .map(type => ({ type, count: trips.filter(({ TripType }) => TripType === type).length }))
    .filter(({ count }) => count > 0)

export const showTotalTripInfo = (trips: ContainerMasterRow[]) =>
  void dialogService.popup({
    title: 'Số lượng chuyến theo từng loại',
    body: TripTypesPopup,
    popupdata: countTypes(trips),
    buttons: [{ text: 'Đóng' }],
  })
