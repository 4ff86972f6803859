import { outside } from '@/app/addresses'
import { openExternalUrl } from '@/device/links'
import { chooseRow } from '@/flows/ask'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import type { StopTool } from '@/trips/cards/stop-row'

/** Shows the way to a stop in the phone's own map. */
export function gotoDirection({ Lat, Lng }: Pick<DITOLocation, 'Lat' | 'Lng'>) {
  if (Lat && Lng) return openExternalUrl(`${outside.directions}?api=1&destination=${Lat},${Lng}`)
  void dialogService.tell('Địa điểm chưa được thiết lập tọa độ, vui lòng liên hệ quản trị viên để được cập nhật')
}

/** Lets the driver choose one of a stop's phone numbers, and calls it. */
async function callNumber({ IsStock, ListPhone }: DITOLocation) {
  const call = await chooseRow({
    title: IsStock ? 'Liên hệ số điện thoại người gửi' : 'Liên hệ số điện thoại người nhận',
    rows: (ListPhone ?? []).map(phone => ({ phone })),
    key: ({ phone }) => phone,
    lines: ({ phone }) => [phone],
    close: 'Đóng',
  })
  if (call) openExternalUrl(`tel:${call.phone}`)
}

/** Buttons of a stop: call somebody there, show the way. */
export const roadTools = (trip: DITOMaster, stop: DITOLocation): StopTool[] => [
  ...when(trip.IsMobileTruckUsingBarcode, { text: 'Gọi', icon: 'phone-o', run: () => callNumber(stop) }),
  ...when(trip.IsMobileShowDrivingDirections, { text: 'Chỉ đường', icon: 'guide-o', run: () => gotoDirection(stop) }),
]
