/*
 * Fills the form for a new shift and takes the user from there to a started one. The choices
 * become a draft, which the server checks before the first question is asked. Without a photo the
 * start is posted straight from the odometer dialog; with one, it waits until the truck's user and
 * the overtime are known. Both ways go through the inner `start`, which leaves its reply in
 * `started` for the last steps.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { askNumber } from '@/flows/ask'
import type { PODFile } from '@/records/files'
import type { ItemRental, RentalReply } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { changedIn } from '@/trips/made'
import { askOvertime } from './ask-overtime'
import { odometer, type OdometerPhotos } from './odometer-photos'
import type { Shifts } from './use-shifts'
import { askVehicleUser } from './vehicle-user'

/** The customer and the vehicle of a new shift. `loaded` settles once both lists are there. */
export function startForm() {
  const { DOD } = apiService.url
  const customer = select<{ ID: number; CustomerName: string }>('Khách hàng', 'CustomerName')
  const vehicle = select<{ ID: number; VehicleCode: string }>('Số xe', 'VehicleCode')
  const loaded = Promise.all([
    fill(customer, DOD.App_CustomerVehicleRental_List),
    fill(vehicle, DOD.App_VehicleDefault_List),
  ])
  // The caller handles a failure. This only keeps it from being reported as unhandled as well.
  loaded.catch(() => {})
  // Compares with the first row, which `fill` has preselected. Empty lists give undefined on both
  // sides and count as untouched.
  const isTouched = () => [customer, vehicle].some(({ data, lstSelected }) => lstSelected[0] !== data[0])
  return { customer, vehicle, loaded, isTouched }
}
type StartForm = ReturnType<typeof startForm>

const select = <Row extends { ID: number }>(title: string, text: keyof Row) =>
  reactive({ ...selectOne<Row>(title, text, 'ID'), isRequire: true }) as SelectOptions<Row>

async function fill<Row extends object>(field: SelectOptions<Row>, url: string) {
  field.data = unrefused(await apiService.call<Row[] | undefined>({ url })) ?? []
  // An empty list leaves nothing selected, and `startShift` then stops with its request to choose.
  field.lstSelected = field.data.slice(0, 1)
}

/**
 * Starts a shift. Asks for the odometer and, if its photo is demanded, also for the user of the truck and the overtime.
 */
export async function startShift(shifts: Shifts, form: StartForm, photos: OdometerPhotos) {
  const [customer] = form.customer.lstSelected
  const [vehicle] = form.vehicle.lstSelected
  if (!customer) return dialogService.tell('Vui lòng chọn khách hàng.')
  if (!vehicle) return dialogService.tell('Vui lòng chọn số xe.')
  photos.begin()
  const draft: ItemRental = { ...shifts.shift!, CustomerID: customer.ID, VehicleID: vehicle.ID }
  const checked = await shifts.post('startCheck', draft)
  if (!checked) return

  let photo: PODFile | undefined
  let started: RentalReply | undefined
  // The photo needs the new shift's ID, so it can't be handed over before the reply. Clearing it
  // keeps a second call from giving it twice.
  function accepted({ ID }: RentalReply) {
    if (photo) void photos.give({ shiftID: ID!, kind: odometer.start, file: photo })
    photo = undefined
  }
  const start = async (sent: Partial<ItemRental>) => {
    const isLost = (now: ItemRental, lost: Partial<ItemRental>) =>
      now.VehicleID === vehicle.ID && now.CustomerID === customer.ID && now.KMStart === lost.KMStart
    const once: Once<RentalReply, Partial<ItemRental>> = {
      subject: 'start of a shift',
      sent,
      find: lost =>
        changedIn({
          load: shifts.current,
          // `ask` makes an ID of 0 out of an empty answer, so 0 means that there is no shift which
          // the lost start could have made.
          part: now => (now.ID > 0 ? now : undefined),
          before: undefined,
          isMade: now => isLost(now!, lost),
          reply: ({ ID }): RentalReply => ({ ID }),
        })(),
    }
    return (started = await shifts.post('start', { ...draft, ...sent }, { accepted, once }))
  }

  const isPhotographed = !!draft.IsMobileTruckRentalTripConstraintPODStart
  const KMStart = await askNumber({
    title: 'Số KM bắt đầu',
    value: checked.DataNumber ?? 0,
    close: 'Hủy Bỏ',
    // Without a `DataNumber` the dialog proposes 0, which is refused here, so the user has to type
    // a figure.
    check: km => (km > 0 ? undefined : 'Lỗi: Số KM bắt đầu phải lớn hơn 0!!'),
    save: async km => (isPhotographed ? !!(photo = await photos.take()) : !!(await start({ KMStart: km }))),
  })
  if (isPhotographed && KMStart !== undefined) {
    const CUSDriverID = await askVehicleUser(draft)
    // No start has been posted up to here, so leaving one of the earlier questions starts no
    // shift.
    if (CUSDriverID !== undefined) await askOvertime('đầu', 0, DOStart => start({ KMStart, CUSDriverID, DOStart }))
  }
  if (!started) return
  // `useShifts` reads this ID when it is set up and asks for that shift, or for the running one if
  // it is -1.
  apiService.setSaveIDRental(started.ID!)
  await shifts.reload()
}
