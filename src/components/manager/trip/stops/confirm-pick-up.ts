import type { QuantityColumn } from '@/flows/quantities/enter-quantities'
import type { ManagerDITOLocation, ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { attempt, read, unrefused } from '@/services/api/read'
import { grouped } from '@/services/numbers'
import {
  confirmQuantities,
  leaveConfirmed,
  markShort,
  receiptTitle,
  type ConfirmedLine,
} from '@/trips/goods/confirm-quantities'
import { ifStill, type TripPage } from '../use-managed-trip'

const { DOD } = apiService.url

const columns: QuantityColumn<ConfirmedLine>[] = [
  { caption: 'Đơn hàng', text: line => line.OrderCode },
  { caption: 'Nhóm hàng', text: line => line.GroupOfProductCode },
  { caption: 'Hàng hóa', text: line => line.ProductCode },
  { caption: 'Đơn vị', text: line => line.UOM },
  { caption: 'SL kế hoạch', text: line => grouped(line.Volume) },
  { caption: 'SL nhận', edit: 'VolumeBBGN', edited: markShort('VolumeBBGN') },
]

/** Confirms the loaded quantities in the driver's place. Once all are confirmed, the truck leaves the stop. */
export async function confirmPickUp(page: TripPage<ManagerDITOMaster>, stop: ManagerDITOLocation) {
  const { ID: opsLocationID, LocationID: locationID, IsConfirmStockProductRequired } = stop
  const asked = {
    url: DOD.Manager_Distribution_DeliveryProductList,
    data: { masterID: page.id, locationID, opsLocationID },
  }
  const lines = await read<ConfirmedLine[]>(asked.url, asked.data)
  const settings = lines !== undefined && (await attempt(page.settings))
  if (!settings) return
  const outcome = await confirmQuantities(lines ?? [], {
    title: receiptTitle(),
    columns,
    field: 'VolumeBBGN',
    needsReason: settings.IsMobileTruckConfirmStockProductRequireReasonDelivery,
    check: ({ VolumeBBGN }) =>
      (VolumeBBGN ?? -1) >= 0 ? undefined : 'Sản lượng nhận không được để trống và không bé hơn 0',
    url: DOD.Manager_Distribution_DeliveryProduct_Update,
    now: async () => unrefused(await apiService.call<ConfirmedLine[] | undefined>(asked)),
    about: { opsLocationID, IsConfirmStockProductRequired },
    body: fields => ifStill(page, () => fields, 'điểm'),
    done: `Xác nhận nhận hàng thành công điểm ${stop.LocationName}`,
    leave: () =>
      leaveConfirmed(
        page.trip,
        stop,
        { DITOMasterID: page.id, IsConfirmStockProductRequired },
        async () => (await page.find())?.trip,
      ),
  })
  if (outcome === 'saved') await page.reload()
}
