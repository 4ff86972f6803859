import type { ErrorReply, ServerReply } from '@/records/reply'
import { forScreen, alreadyTold } from '../dialogs/dialog.service'
import { url } from '@/app/endpoints'
import { SendGPSPingFailed } from '../position/gps-service'
import {
  checkDistance,
  getGPS,
  getGpsCoordinates,
  resetGPS,
  setGPS,
  setRunning,
  startGPS,
  stopGPS,
} from '../position/position-loop'
import { Failure } from './failure'
import { exchange, succeeded, type Answer } from './request'
import { endTrip, heldLists, session, type HeldList } from '../session/session'
import { replyFrom } from './reply-from'
import { forUser } from '../session/signed-in-again'
import { mgr } from '../session/sign-in-client'
import { askTenant } from './tenant-request'
import { readPicture, uploadFile, uploadFiles } from './upload'

export interface Call {
  /** A path of the endpoint table. */
  url: string
  data?: object | null
  /** Sends the request with the temporary session of a forced password change. */
  isAccessTemp?: boolean
  /** If the user has signed out before the answer comes, he gets it after his next sign-in. */
  waits?: boolean
}

/** Asks the tenant server. Session and body are read at once: later changes do not reach the request. */
function call<Reply = ServerReply>({ url: path, data, isAccessTemp, waits }: Call): Promise<Reply> {
  const auth = mgr.getUser(isAccessTemp)
  // Without a session the sign-in screen is open already: a screen that is still loading must show no error.
  if (!auth) return Promise.reject(alreadyTold)
  return forScreen(replyFrom(forUser(auth, askTenant(auth, path, data), waits), 'session', auth))
}

interface ExternalCall {
  /** An absolute address. */
  url: string
  type?: 'GET' | 'POST'
  data?: object
  token: string
}

/** Asks another service with a bearer token. */
function callExternal<Reply>({ url: address, type = 'POST', data = {}, token }: ExternalCall): Promise<Reply> {
  const answer = exchange(address, { method: type, headers: { Authorization: `Bearer ${token}` }, data })
  return forScreen(replyFrom(answer, 'external'))
}

/** The reply to a request without a session. Any failure rejects with the service's own message. */
async function plainReply<Reply>(answer: Promise<Answer>): Promise<Reply> {
  const outcome = await answer
  if (!succeeded(outcome)) throw new Failure(outcome.body as ErrorReply | string | undefined)
  return outcome.body as Reply
}

/** One of the tenant's installations on which the user has an account. */
export interface TenantSite {
  id: number | string
  name: string
}

/** The sites of the signed-in user, as the sign-in service knows them. */
function getAccountTenants(): Promise<TenantSite[] | undefined> {
  const auth = mgr.getUser()
  if (!auth) return Promise.reject(alreadyTold)
  const answer = exchange(`${mgr.getOptions().authority}/api/saas/tenants/by-user`, {
    method: 'GET',
    headers: { Authorization: auth.HeaderKey },
  })
  return replyFrom(answer, 'session', auth)
}

type HeldAccess = {
  [Name in HeldList as `setList${Name}`]: (ids: number[], rows: unknown[]) => void
} & {
  [Name in HeldList as `getList${Name}`]: () => { [Field in `list${Name}ID`]: number[] } & {
    [Field in `list${Name}`]: unknown[]
  }
}

/** A setter and a getter for each choice that one list screen hands on to another. */
const listAccess = Object.fromEntries(
  heldLists.flatMap(name => [
    [`setList${name}`, (ids: number[], rows: unknown[]) => void (session.lists[name] = { ids, rows })],
    [
      `getList${name}`,
      () => ({ [`list${name}ID`]: session.lists[name].ids, [`list${name}`]: session.lists[name].rows }),
    ],
  ]),
) as HeldAccess

export const apiService = {
  url,
  call,
  callExternal,
  getAccountTenants,
  get: <Reply>(address: string) => plainReply<Reply>(exchange(address, { method: 'GET' })),
  post: <Reply>(address: string, data: object) => plainReply<Reply>(exchange(address, { data })),
  /** Stores one picture, and shows the progress. */
  file: uploadFile,
  readPicture,
  /** Stores several files, sent in one form. */
  multiFile: uploadFiles,
  getDomain: () => mgr.getUser(true)?.Domain ?? '',
  getDomainName: () => mgr.getUser(true)?.DomainName ?? '',

  /** Answers the code if it is in the list, by default that of the user's rights; else undefined. */
  getAction: (code: string, codes = session.rights) => codes.find(other => other === code),

  // The phone's position
  interval: { startGPS, stopGPS },
  setGPS,
  getGPS,
  resetGPS,
  getGpsCoordinates,
  checkDistance,
  SendGPSPingFailed,

  // The running trip
  setRunning,
  setIDDITOMaster: (id?: number) => void (session.deliveryTripID = id),
  getIDDITOMaster: () => session.deliveryTripID,
  setIDCOTOMaster: (id?: number) => void (session.containerTripID = id),
  getIDCOTOMaster: () => session.containerTripID,
  setDITOMaster: (code?: string) => void (session.deliveryTripCode = code),
  getDITOMaster: () => session.deliveryTripCode,
  setCOTOMaster: (code?: string) => void (session.containerTripCode = code),
  getCOTOMaster: () => session.containerTripCode,
  getRunning: () => session.trip.running,
  setComplete: endTrip,
  /** Remembers the stop at which the right code was entered. It counts for that stop alone. */
  setConfirmCode: (stop?: number) => void (session.trip.confirmedStop = stop),
  getConfirmCode: (stop: number) => session.trip.confirmedStop === stop,
  setRunningItem: (item?: object) => void (session.trip.item = item),
  getRunningItem: () => session.trip.item,
  setListStationCheck: (stations: object[]) => void (session.trip.stations = stations),

  // Values that one screen leaves for another
  ...listAccess,
  setTimeFilter: (startTime?: Date, endTime?: Date) => void (session.timeFilter = { startTime, endTime }),
  getTimeFilter: () => ({ ...session.timeFilter }),
  setFilterChoose: (listStatusID: number[], listStatusTrobleID: number[]) =>
    void (session.statusChoice = { listStatusID, listStatusTrobleID }),
  getFilterChoose: () => ({ ...session.statusChoice }),
  setMapItem: (item: object) => void (session.mapItem = item),
  getMapItem: () => session.mapItem,
  isMobileCustomerAction: () => session.customer,
  setSaveIDRental: (id: number) => void (session.rentalID = id),
  getSaveIDRental: () => session.rentalID,

  /** Asks, a moment later, whether there are unread notifications. After a failure the menu's dot stays as it is. */
  checkNewNotification() {
    setTimeout(async () => {
      const isNew = await call<boolean | null | undefined>({ url: url.DOD.Mobile_Driver_NotiCheck }).catch(() => null)
      if (isNew !== null && isNew !== undefined) session.newNotification = !!isNew
    }, 700)
  },

  /** The user has seen the notifications; nobody waits for the server to note it. */
  setReadNewNotification() {
    call({ url: url.DOD.Mobile_Driver_Read }).catch(() => {})
    session.newNotification = false
  },
}
