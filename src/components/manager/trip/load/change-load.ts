import type { ManagerDITOGroupProduct, ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import type { Step } from '@/services/api/once'
import { read } from '@/services/api/read'
import { write, type Making } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { settingService } from '@/services/session/setting.service'
import { fromNow } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import type { TripPage } from '../use-managed-trip'

export type Page = TripPage<ManagerDITOMaster>
export type Line = ManagerDITOGroupProduct
export type LineList = 'ListGroupProduct' | 'ListGroupProductReturn'
const { DOD } = apiService.url

type Trip = ManagerDITOMaster
/** What the user has entered for a change, and the part of the trip that shows whether the change has arrived. */
interface Entries<Part> {
  sent: unknown
  part: (trip: Trip) => Part
  isMade: (now: Part, before: Part) => unknown
}

export const postLoad = (fields: Making, once?: Step) =>
  write(DOD.Manager_Distribution_GroupProductAction, fields, { done: 'Thao tác thành công !!!', once })

/**
 * Changes the load of a trip. `fieldsIn` makes the action from the newest record, and answers nothing if others have
 * changed there what it is about. Undefined: the server has not accepted it, or nothing went out, and the user knows.
 */
export function changeLoad<Part>(
  page: Page,
  ActionType: string,
  fieldsIn: (now: Trip) => object | false | undefined,
  entries?: Entries<Part>,
) {
  const { fields, once } = fromNow({
    what: 'đơn hàng',
    load: page.current,
    sent: entries?.sent,
    fields({ trip }) {
      const found = !isStopped(page, trip) && fieldsIn(trip)
      return !!found && { data: { ActionType, ...found } }
    },
    find: ({ trip }) =>
      changedIn({
        load: page.find,
        part: now => entries!.part(now.trip),
        before: entries!.part(trip),
        isMade: entries!.isMade,
      }),
  })
  const subject = `${ActionType} in DI ${page.id}`
  return postLoad(fields, entries ? { subject, ...once } : { subject })
}

/** Whether somebody has cancelled the trip since the user opened it. */
export const isStopped = ({ trip }: Page, now: Trip) => now.StatusCanceledID === 1 && trip.StatusCanceledID !== 1

/**
 * Finds a line in a newer record of the trip. Undefined: it is no longer on the trip. Goods that come back may have the
 * numbers of goods that are delivered.
 */
export const lineIn = (trip: Trip, { ID }: Line, list: LineList = 'ListGroupProduct'): Line | undefined =>
  trip[list].find(line => line.ID === ID)

export const nameOf = ({ OrderCode, ProductName, ProductCode }: Line) =>
  [OrderCode, ProductName ?? ProductCode].filter(Boolean).join(' · ')

/**
 * Whether goods for these places may be taken off the trip. If they are its last order with cash on delivery, the data
 * about the advanced cash would be lost, so the user is asked first.
 */
export async function mayLeave({ id: masterId }: Page, locationToIds: number[], message: string): Promise<boolean> {
  if (settingService.data.IsCheckLastOrderCOD !== true) return true
  const { hasLeft } = asker()
  const url = DOD.Manager_Distribution_GroupOfProduct_CheckLastOrderCOD
  const isLast = await read<boolean>(url, { masterId, locationToIds }, { anywhere: true })
  if (isLast !== true) return isLast !== undefined
  return hasLeft()
    ? dialogService.deny('Hàng hóa vẫn còn trong chuyến: đây là đơn hàng COD cuối cùng. Vui lòng thực hiện lại.')
    : dialogService.confirm({ title: 'Xác nhận', message, takesAway: true })
}
