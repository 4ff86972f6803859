import { shallowReactive } from 'vue'
import type { PickList } from '@/controls/pick-list'
import PickListPopup from '@/controls/pick-list.popup.vue'
import type { ItemRental } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'

interface VehicleUser {
  ID: number
  DriverName: string
}

/** Asks who uses the truck at the customer's. Answers his ID, or -1 for nobody. Undefined: the question was closed. */
export async function askVehicleUser({ CustomerID, CUSDriverID }: ItemRental): Promise<number | undefined> {
  const rows = await read<VehicleUser[]>(apiService.url.DOD.App_CusDriver_List, { customerID: CustomerID })
  if (rows === undefined) return undefined
  const list: PickList<VehicleUser> = shallowReactive({
    rows: rows ?? [],
    lines: ({ DriverName }) => [DriverName],
    key: ({ ID }) => ID,
    chosen: (rows ?? []).filter(({ ID }) => ID === CUSDriverID),
    pick: 'one',
    search: 'Nhập người sử dụng xe',
  })
  const buttons = [
    { text: 'Hủy Bỏ' },
    // Without a new choice the answer is the shift's present user, even if he is no longer in the list.
    { text: 'Xác nhận', main: true, onTap: () => list.chosen[0]?.ID ?? CUSDriverID ?? -1 },
  ]
  const title = 'Chọn người sử dụng xe'
  return (await dialogService.popup({ title, body: PickListPopup, popupdata: list, buttons }).closed) as
    number | undefined
}
