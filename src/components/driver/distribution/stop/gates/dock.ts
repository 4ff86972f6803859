import { scanCode } from '@/flows/scan-code'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState } from '@/services/navigation'
import { act } from '@/trips/actions'
import { pass } from '@/trips/gates/docks'
import type { AtStop } from '../../../trip/stop/stop-session'

/** Scans the code of the dock for a scheduled run, and takes the vehicle in. */
export async function scanQRDockCome(session: AtStop, last?: string) {
  const code = await scanCode({ last })
  const Barcode = code?.trim()
  if (!Barcode || !(await dialogService.confirm({ title: 'Thông báo', message: `Xác nhận vào dock ${Barcode}?` })))
    return
  await pass<'dockCome'>(session, act, {
    action: 'dockCome',
    fields: { Barcode },
    again: () => scanQRDockCome(session, code),
  })
}

/** Opens the registration for the docks of this place, filled in for this trip. */
export const onRegisterDock = ({ trip, stop, settings }: AtStop) =>
  goState('dock-manage-home', {
    masterCode: trip.Code,
    vehicleRegNo: trip.VehicleRegNo,
    opsLocationID: stop.ID,
    locationID: stop.LocationID,
    autoRegister: !settings.IsMobileWhenButtonRegisterAutoFillInfoAndNotAutoRegister,
  })
