/*
 * Fills in facts about a stop that its screen can do without, each through its own request.
 * `askBeside` starts the requests without waiting, and each reply is written into the shared
 * session when it arrives. Until then, or after a failure, the values of `nothingBeside` can stand
 * in.
 */
import { versions } from '@/app/build'
import { requestKind, requestStatus, type ActionRequest } from '@/records/action-request'
import { waysToPay } from '@/records/cod'
import { stopStatus } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { isOpen } from '@/trips/stop/stop-status'
import { newWork } from '../orders/order-work'
import { isDelivery } from './stop-facts'
import type { AtStop, DeliveryMore, PaymentType, StopRequests } from './stop-session'

const { DOD } = apiService.url

/** The stop's further facts, as long as the server has not answered. */
export const nothingBeside = (): Omit<DeliveryMore, 'lines'> => ({
  requests: { any: false, open: false, orderIDs: [] },
  paymentTypes: waysToPay,
  hasQrCodeImages: false,
  photoOrders: [],
  returnStocks: [],
  work: newWork(),
})

export interface Place {
  trip: { ID: number }
  stop: { ID: number; LocationID: number }
}

/** The fields with which the server is asked about a stop. */
export const placeOf = ({ trip, stop }: Place) => ({
  DITOMasterID: trip.ID,
  OPSLocationID: stop.ID,
  CATLocationID: stop.LocationID,
  ...versions,
})

/** Loads further facts. The screen does not wait for them, and works without them. */
export function askBeside(session: AtStop) {
  const { trip, stop } = session
  // Line by line confirmation also needs the ways to pay, but only while the stop is open and not
  // yet loaded.
  const confirmsLines =
    trip.IsMobileTruckAllowDriverToConfirmCODByLineItem && isOpen(stop) && stop.DITOLocationStatusID < stopStatus.loaded

  async function ask<Reply>(url: string, data: object, hear: (reply?: Reply) => void) {
    // A failed call counts as no reply, so these unawaited promises do not reject because of it.
    const reply = await apiService.call<Reply | undefined>({ url, data }).catch(() => undefined)
    // A late reply is dropped if the session has taken another trip object meanwhile. A null reply
    // becomes undefined, so that the default of `requestsOf` applies.
    if (session.trip === trip) hear(reply || undefined)
  }
  void ask<ActionRequest[]>(
    DOD.Distribution_ActionRequest_List,
    placeOf(session),
    rows => (session.requests = requestsOf(rows)),
  )
  // Requests are asked for at any stop, the rest only at a delivery.
  if (!isDelivery(session)) return
  if (trip.IsMobileTruckAllowInputQrCode) {
    void ask<object[]>(
      DOD.Distribution_QRcodeFileList,
      { LocationID: stop.LocationID },
      photos => (session.hasQrCodeImages = !!photos?.length),
    )
  }
  if (trip.IsMobileTruckConfirmCODDelivery || confirmsLines) {
    void ask<PaymentType[]>(
      DOD.Distribution_AllTypeOfContractPayment,
      {},
      types => (session.paymentTypes = types?.length ? types : session.paymentTypes),
    )
  }
}

/** The driver still waits for the answer to a request, or has got the one that he wanted. */
export const isOpenRequest = ({ TypeOfRequestID, StatusID }: ActionRequest) =>
  TypeOfRequestID > 0 && StatusID < requestStatus.refused

function requestsOf(rows: ActionRequest[] | ServerReply = []): StopRequests {
  // A reply that is no list, such as a refusal, counts as no requests.
  const all = Array.isArray(rows) ? rows : []
  const open = all.filter(isOpenRequest)
  // Only the first order of each open return counts: lists [4, 9] and [7] give `orderIDs` [4, 7].
  const returns = open.filter(({ TypeOfRequestID }) => TypeOfRequestID === requestKind.returnSameOrder)
  return {
    any: all.length > 0,
    open: open.length > 0,
    orderIDs: returns.flatMap(({ ListOrderID }) => ListOrderID?.slice(0, 1) ?? []),
  }
}
