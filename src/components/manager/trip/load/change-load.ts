import type { ManagerDITOGroupProduct, ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import type { Once } from '@/services/api/once'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { settingService } from '@/services/session/setting.service'
import type { TripPage } from '../use-managed-trip'

export type Page = TripPage<ManagerDITOMaster>
export type Line = ManagerDITOGroupProduct
const { DOD } = apiService.url

/** Changes the load of a trip. Undefined: the server has not accepted it, and the user knows. */
export const changeLoad = (data: { ActionType: string } & Record<string, unknown>, once?: Once) =>
  write(DOD.Manager_Distribution_GroupProductAction, { data }, { done: 'Thao tác thành công !!!', once })

/** Finds a line in a newer record of the trip. Undefined: it is no longer on the trip. */
export const lineIn = (
  { ListGroupProduct, ListGroupProductReturn }: ManagerDITOMaster,
  { OPSGroupProductID }: Line,
): Line | undefined =>
  [...ListGroupProduct, ...ListGroupProductReturn].find(line => line.OPSGroupProductID === OPSGroupProductID)

export const nameOf = ({ OrderCode, ProductName, ProductCode }: Line) =>
  [OrderCode, ProductName ?? ProductCode].filter(Boolean).join(' · ')

/**
 * Whether goods for these places may be taken off the trip. If they are its last order with cash on delivery, the data
 * about the advanced cash would be lost, so the user is asked first.
 */
export async function mayLeave({ id: masterId }: Page, locationToIds: number[], message: string): Promise<boolean> {
  if (settingService.data.IsCheckLastOrderCOD !== true) return true
  const isLast = await read<boolean>(DOD.Manager_Distribution_GroupOfProduct_CheckLastOrderCOD, {
    masterId,
    locationToIds,
  })
  if (isLast === undefined) return false
  return isLast !== true || dialogService.confirm({ title: 'Xác nhận', message, takesAway: true })
}
