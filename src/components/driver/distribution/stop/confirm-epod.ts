import { signDocuments } from '@/flows/signing/sign-documents'
import { stopStatus } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { isDelivery, isPickUp, statusOf } from '../../trip/stop/stop-facts'
import type { AtStop } from '../../trip/stop/stop-session'

/** The rows that are hidden on documents to sign. If a row has several entries, the last one counts. */
export function hiddenRows({ MobileTruckUseEPOD_ListSetupFieldApply: rows }: SysSetting): string[] {
  const hides = new Map(Array.isArray(rows) ? rows.map(row => [row?.Code, row?.IsHide]) : [])
  return [...hides].flatMap(([code, isHidden]) => (code && isHidden === true ? [code] : []))
}

/** Has documents signed: at a pick-up or a delivery those for its goods, at any other stop those of the whole trip. */
export async function showPopupConfirmEPOD(session: AtStop) {
  const { trip, stop, settings, reload } = session
  const signed = await signDocuments({
    event: 1,
    masterId: trip.ID,
    opsLocationId: stop.ID,
    from: isPickUp(session) ? stop.LocationID : undefined,
    to: isDelivery(session) ? stop.LocationID : undefined,
    isOver: statusOf(session) >= stopStatus.loaded,
    hiddenRows: hiddenRows(settings),
    collects: settings.MobileTruckUseEPOD_AllowSignMultiple ? 'together' : 'each',
    qualityImage: trip.QualityImage,
  })
  if (signed) await reload()
}
