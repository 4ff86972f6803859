import { onScopeDispose, shallowReactive } from 'vue'
import { VERSION_STRING } from '@/app/build'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api.service'
import { dialogService } from '@/services/dialog.service'
import { getParams, goBack, goState } from '@/services/navigation'
import { loginService } from '@/services/login.service'
import { settingService } from '@/services/setting.service'
import { useSysSetting } from '@/services/sys-setting'
import { finishTrip, isComplete, loadTrip, takeUpTrip } from '../running-trip'
import { isOpen } from '../stop-goods'
import { fleetMessageRead, showMustConfirm } from '../trip-notices'
import type { StopProfile } from './profiles'
import { isDelivery, linesAt } from './stop-facts'
import type { AtStop, PaymentType, StopRequests, StopSession, StopVariant } from './stop-session'
import { takeStep } from './take-step'

const { url } = apiService
const noRequests = (): StopRequests => ({ any: false, open: false, orderIDs: [] })
const usualPaymentTypes: PaymentType[] = [{ ID: 760, Name: 'Tiền mặt' }, { ID: 762, Name: 'Chuyển khoản' }]

/** Loads the trip that the screen was opened for, finds the stop in it, and loads both again after each step. */
export function useStopSession(variant: StopVariant, profile: StopProfile) {
  const params = getParams()
  const tripID = Number(params.masterId ?? apiService.getIDDITOMaster())
  const settings = useSysSetting()
  const tracksPost = !!settingService.data.IsOraxel && !!loginService.userInfo.isMobilePOSTracking
  let loads = 0
  let left = false

  // The trip is there before anything is drawn or done with the session.
  const session = shallowReactive({
    variant, profile, trip: undefined, stop: undefined, lines: [], tenant: settingService.data, tracksPost, leavesByItself: undefined,
    requests: noRequests(), paymentTypes: usualPaymentTypes, hasQrCodeImages: false,
    get settings() {
      return settings.value.value
    },
    reload,
    leave() {
      if (!tracksPost) return goState('distribution_status')
      // Whoever went back while a step was on its way stays there.
      if (!left) goBack()
    },
  }) as unknown as StopSession

  async function reload() {
    if (left) return
    const asked = ++loads
    try {
      // Whatever follows from trip and settings waits for both.
      const [loaded] = await Promise.all([loadTrip(tripID), settings.ready])
      if (asked === loads) await take(loaded)
    } catch (error) {
      if (asked === loads) void dialogService.alertErr(error)
    }
  }
  // Whoever has left the screen hears no more of its trip.
  onScopeDispose(() => {
    left = true
    loads++
  })

  async function take(loaded?: DITOMaster) {
    if (!loaded) return dialogService.alert({ title: 'Thông báo', message: 'Không tìm thấy chuyến!' })
    if (!(await fleetMessageRead(loaded))) return
    if (variant !== 'distribution_ran_detail' && isComplete(loaded)) {
      return finishTrip(loaded, { asksRating: settings.value.value.IsMobileAllowDriverRatingTripComplete, goesBack: tracksPost })
    }
    showMustConfirm(loaded)
    // The screen also shows trips that are over, and those that this phone doesn't run.
    if (!isComplete(loaded) && loaded.ID === apiService.getIDDITOMaster()) takeUpTrip(loaded)
    const stop = loaded.ListLocation.find(({ ID }) => ID === Number(params.ID))
    Object.assign(session, { trip: loaded, stop, lines: stop ? linesAt(loaded, stop) : [] })
    if (!stop) return
    askBeside(session as AtStop)
    if (session.leavesByItself === stop.ID) await takeStep(session as AtStop, 'locationleave')
  }

  /** What the stop offers besides. The screen does not wait for it, and does without what does not come. */
  function askBeside(at: AtStop) {
    const { trip, stop } = at
    const asked = { DITOMasterID: trip.ID, OPSLocationID: stop.ID, CATLocationID: stop.LocationID, Version: VERSION_STRING, VersionString: VERSION_STRING }
    const confirmsLines = trip.IsMobileTruckAllowDriverToConfirmCODByLineItem && isOpen(stop) && stop.DITOLocationStatusID < stopStatus.loaded

    async function ask<Reply>(operation: string, data: object, hear: (reply?: Reply) => void) {
      const reply = await apiService.call<Reply | undefined>({ url: operation, data }).catch(() => undefined)
      if (session.stop === stop) hear(reply || undefined)
    }
    void ask<RequestRow[]>(url.DOD.Distribution_ActionRequest_List, asked, rows => (session.requests = requestsOf(rows)))
    if (!isDelivery(at)) return
    if (trip.IsMobileTruckAllowInputQrCode) {
      void ask<object[]>(url.DOD.Distribution_QRcodeFileList, { LocationID: stop.LocationID }, photos => (session.hasQrCodeImages = !!photos?.length))
    }
    if (trip.IsMobileTruckConfirmCODDelivery || confirmsLines) {
      void ask<PaymentType[]>(url.DOD.Distribution_AllTypeOfContractPayment, {}, types => (session.paymentTypes = types ?? session.paymentTypes))
    }
  }

  void reload()
  return session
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

export function requestsOf(rows: RequestRow[] = []): StopRequests {
  const open = rows.filter(({ TypeOfRequestID, StatusID }) => TypeOfRequestID > 0 && StatusID < refused)
  const orders = open.filter(({ TypeOfRequestID }) => TypeOfRequestID === sameOrder).flatMap(({ ListOrderID }) => ListOrderID?.slice(0, 1) ?? [])
  return { any: rows.length > 0, open: open.length > 0, orderIDs: orders }
}
