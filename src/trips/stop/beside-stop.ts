/*
 * Fills in the extras of a stop in the background while its screen is already in use.
 * `nothingBeside` gives the values that stand until then, and `askBeside` sends up to three
 * independent calls, each writing its own field of the shared session, so their replies may land
 * in any order. Requests are asked for at every stop, the photos and payment types only at
 * deliveries.
 */
import { VERSION_STRING } from '@/app/build'
import { stopStatus } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { isOpen } from './stop-status'
import { isDelivery } from './stop-facts'
import type { AtStop, PaymentType, StopRequests, StopSession } from './stop-session'

const { DOD } = apiService.url

/** What a stop offers besides its trip, until the server has been heard. */
export const nothingBeside = (): Pick<StopSession, 'requests' | 'paymentTypes' | 'hasQrCodeImages'> => ({
  requests: { any: false, open: false, orderIDs: [] },
  paymentTypes: [{ ID: 760, Name: 'Tiền mặt' }, { ID: 762, Name: 'Chuyển khoản' }],
  hasQrCodeImages: false,
})

/** The screen does not wait for any of it, and does without what does not come. */
export function askBeside(session: AtStop) {
  const { trip, stop } = session
  const asked = { DITOMasterID: trip.ID, OPSLocationID: stop.ID, CATLocationID: stop.LocationID, Version: VERSION_STRING, VersionString: VERSION_STRING }
  const confirmsLines = trip.IsMobileTruckAllowDriverToConfirmCODByLineItem && isOpen(stop) && stop.DITOLocationStatusID < stopStatus.loaded

  async function ask<Reply>(url: string, data: object, hear: (reply?: Reply) => void) {
    // A failed call becomes undefined, so `hear` runs after a failure too and has to cope with no
    // reply.
    const reply = await apiService.call<Reply | undefined>({ url, data }).catch(() => undefined)
    // The session may hold another stop by now, whose data a late reply must not overwrite. Null
    // becomes undefined here, which lets the default of `requestsOf` apply.
    if (session.stop === stop) hear(reply || undefined)
  }
  void ask<RequestRow[]>(DOD.Distribution_ActionRequest_List, asked, rows => (session.requests = requestsOf(rows)))
  if (!isDelivery(session)) return
  if (trip.IsMobileTruckAllowInputQrCode) {
    void ask<object[]>(DOD.Distribution_QRcodeFileList, { LocationID: stop.LocationID }, photos => (session.hasQrCodeImages = !!photos?.length))
  }
  if (trip.IsMobileTruckConfirmCODDelivery || confirmsLines) {
    // Without a reply the types already held stay, so the choice is not emptied.
    void ask<PaymentType[]>(DOD.Distribution_AllTypeOfContractPayment, {}, types => (session.paymentTypes = types ?? session.paymentTypes))
  }
}

interface RequestRow {
  TypeOfRequestID: number
  StatusID: number
  ListOrderID?: number[] | null
}

/** Requests below this status are still open. */
const refused = 25
/** A return within the same order. */
const sameOrder = 89

function requestsOf(rows: RequestRow[] = []): StopRequests {
  const open = rows.filter(({ TypeOfRequestID, StatusID }) => TypeOfRequestID > 0 && StatusID < refused)
  // Each open return gives its first order at most: a ListOrderID of [7, 8] adds 7, a null or
  // empty one nothing.
  const orders = open.filter(({ TypeOfRequestID }) => TypeOfRequestID === sameOrder).flatMap(({ ListOrderID }) => ListOrderID?.slice(0, 1) ?? [])
  return { any: rows.length > 0, open: open.length > 0, orderIDs: orders }
}
