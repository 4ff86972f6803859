import type { StateName } from '@/app/states'
import { fleetStatus, type FleetRequestRow } from '@/records/receipts'
import type { ServerDate, ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import { wrapped, write, type Making, type StepOptions } from '@/services/api/write'
import { dates, toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'

const { DOD } = apiService.url

/** The screens of the requests that a driver can make to the fleet, by the server's codes for their kinds. */
export const fleetScreens = {
  TypeOfReceiptRepairSmall: 'driverFleetRequestRepair',
  TypeOfReceiptRegistry: 'driverFleetRequestRegistry',
  TypeOfReceiptInsurance: 'driverFleetRequestInsurance',
  TypeOfReceiptTransferSuggest: 'driverFleetRequestDelivery',
  TypeOfReceiptRepairSmall_Custom: 'driverFleetRequestRepairIncurred',
} as const satisfies Record<string, StateName>
export type FleetKind = keyof typeof fleetScreens

export const isFleetKind = (code: string): code is FleetKind => Object.hasOwn(fleetScreens, code)

/** The answer to a new request, with its ID and its code. */
export type FleetReply = ServerReply & { ID?: number; Code?: string | null }

/** Loads a record of the fleet, or with -1 an empty one. If the record is gone, the server's answer may be empty. */
export const askForRecord = async <Receipt>(url: string, receiptID: number): Promise<Receipt & ServerReply> =>
  (await apiService.call<(Receipt & ServerReply) | undefined>({ url, data: { receiptID } })) ??
  ({ Error: 'Phiếu không còn tồn tại.' } as Receipt & ServerReply)

export const actOnFleetRequest = (ActionType: string, item: object | Making, how?: StepOptions<FleetReply>) =>
  write<FleetReply>(
    DOD.Mobile_Driver_FleetRequest_Action,
    wrapped(item, Item => ({ action: { ActionType, Item } })),
    how,
  )

/** For an answer to a popup that no longer fits, because the office has changed the record while it was open. */
export const tellChanged = () => dialogService.deny('Phiếu vừa được thay đổi, vui lòng kiểm tra lại.')

/** The statuses at which the driver may change his request: nobody has approved it. */
export const openAt: number[] = [fleetStatus.new, fleetStatus.toCorrect, fleetStatus.corrected]

/** A period that includes a record, and all that have been filed since its form was opened. */
export const since = ({ DateReceipt }: { DateReceipt?: ServerDate }) => ({
  DateFrom: dates.addDay(dates.setHour(toDate(DateReceipt) ?? new Date(), 12), -1),
  DateTo: dates.addDay(dates.setHour(new Date(), 12), 1),
})

/** The driver's requests of one kind. The rows don't tell their contents. */
export async function listRequests(kind: FleetKind, receipt: { DateReceipt?: ServerDate }): Promise<FleetRequestRow[]> {
  const filter = { ...since(receipt), ListStatusID: [], TypeOfDate: 1 }
  const rows = await apiService.call<FleetRequestRow[] | null>({
    url: DOD.Mobile_Driver_FleetRequest_List,
    data: { filter },
  })
  return (unrefused(rows) ?? []).filter(({ TypeOfReceiptCode }) => TypeOfReceiptCode === kind)
}
