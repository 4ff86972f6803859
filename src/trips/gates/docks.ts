import { scanCode } from '@/flows/scan-code'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { act } from '../actions'
import type { AtStop } from '../stop/stop-session'
import { offerScan } from './scan-again'

const title = 'Thông báo'

interface Passage {
  action: 'dockCome' | 'dockLoading' | 'dockLoadingQRAddAndInto' | 'dockEndQROutDock'
  fields: { Barcode: string; InputInt1?: number }
  done?: string
  /** Scans another code after a refusal. */
  again: (session: AtStop) => unknown
}

/** The vehicle goes into a dock, or out of it. */
async function pass(session: AtStop, { action, fields, done, again }: Passage) {
  const { trip, stop, reload } = session
  const refusal = (error: string) => offerScan(session, markup(error), () => again(session))
  if (await act(trip, action, fields, { stop, done, refusal })) await reload()
}

/** Into the dock of a scheduled run. */
export async function scanQRDockCome(session: AtStop) {
  const Barcode = (await scanCode())?.trim()
  if (!Barcode || !(await dialogService.confirm({ title, message: `Xác nhận vào dock ${Barcode}?` }))) return
  await pass(session, { action: 'dockCome', fields: { Barcode }, again: scanQRDockCome })
}

const placeWord = ({ tenant }: AtStop) => (tenant.IsRWQVixta ? 'kho' : 'dock')

/** Into a dock: the server first says what the code stands for. Some tenants register the vehicle there in the same go. */
export async function scanQRDockLoading(session: AtStop) {
  const { trip, stop, tenant, settings } = session
  const Barcode = await scanCode()
  if (!Barcode) return
  const registers = tenant.IsRWQVixta || settings.IsDockMobileTruckScanQRToAddAndIntoDock
  const checked = await act(trip, registers ? 'checkDockQRAddAndInto' : 'checkDockQR', { Barcode }, { stop })
  if (!checked || !(await dialogService.confirm({ title, message: markup(checked.OutputString1 ?? '') }))) return
  await pass(session, {
    ...(registers
      ? { action: 'dockLoadingQRAddAndInto', fields: { Barcode, InputInt1: checked.OutputInt1 } }
      : { action: 'dockLoading', fields: { Barcode } }),
    done: `Vào ${placeWord(session)} thành công !!!`,
    again: scanQRDockLoading,
  })
}

export async function scanQROutDockEnd(session: AtStop) {
  const Barcode = await scanCode()
  if (!Barcode) return
  await pass(session, { action: 'dockEndQROutDock', fields: { Barcode }, done: `Ra ${placeWord(session)} thành công !!!`, again: scanQROutDockEnd })
}

/** A turn at the docks of this place, for the vehicle of this trip. */
export const onRegisterDock = ({ trip, stop, settings }: AtStop) =>
  goState('dock-manage-home', {
    masterCode: trip.Code, vehicleRegNo: trip.VehicleRegNo, opsLocationID: stop.ID, locationID: stop.LocationID,
    autoRegister: !settings.IsMobileWhenButtonRegisterAutoFillInfoAndNotAutoRegister,
  })
