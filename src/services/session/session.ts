import { reactive } from 'vue'
import { Common } from '@/app/log'
import { stopRunBackground } from '@/device/background-tracking'
import type { ChatUser } from '@/records/chat'
import type { SysSetting } from '@/records/settings'
import type { ContactContent } from '@/records/terms'
import type { RightsReply } from '@/records/user'
import { sealedEntries } from '../storage/vault'
import { rightsOf, type Rights } from './rights'

/** The system settings that are copied into the user's record. */
export const userSettings = [
  'IsMobileShowUserGuide',
  'UserGuideFile',
  'UserGuideCustomerFile',
  'IsMobileShowPolicyRegulation',
  'PolicyRegulationFile',
  'IsBindingUserAcceptTermAndCondition',
  'IsConstraintAccecptUseDriverInfo',
  'IsAllowViewContactInformation',
] as const satisfies (keyof SysSetting)[]

export interface UserInfo extends RightsReply, Rights, Pick<SysSetting, (typeof userSettings)[number]> {
  FullName: string
  avatar: string
  isHasAvatar: boolean
}

/** Names of the choices that one list screen of managers or customers hands on to another. */
export const heldLists = [
  'Customer',
  'TransportMode',
  'LocationFrom',
  'LocationTo',
  'AreaLocationTo',
  'Vendor',
  'CUSPartner',
  'CUSLocation',
] as const
export type HeldList = (typeof heldLists)[number]
interface Held {
  ids: number[]
  rows: unknown[]
}

const noUser = (): UserInfo => ({
  UserID: null,
  Email: '',
  FirstName: '',
  LastName: '',
  FullName: '',
  avatar: '',
  isHasAvatar: false,
  EmployeeID: null,
  ListFunction: [],
  ...rightsOf([]),
})

/** What the phone knows of its running trip. */
const noTrip = () => ({
  running: false,
  gpscodemobile: undefined as string | undefined,
  regNo: undefined as string | undefined,
  isBidding: false,
  isBiddingTest: false,
  /** Whether the phone also follows the vehicle while the app is in the background. */
  inBackground: false,
  /** Whether it is a container trip. Undefined if that is not known, for a vehicle that was stored without it. */
  container: undefined as boolean | undefined,
  /**
   * Positions that the tender platform has not got yet: the time in milliseconds since 1970, latitude and longitude.
   */
  tenderTrack: [] as { t: number; l: [number, number] }[],
  item: undefined as object | undefined,
  stations: [] as object[],
  /** The stop whose confirmation code has been entered. */
  confirmedStop: undefined as number | undefined,
})

/** Undefined: not known yet, or forgotten at the session's end. -1: no trip is running. */
type TripID = number | undefined

const noSession = () => ({
  userInfo: noUser(),
  /** The tenant server of this user. */
  tenant: '',
  /** After a restart it is known before the user's record arrives: the phone has stored it with the sign-in. */
  email: '',
  /** Codes of what the user may do in his present role. */
  rights: [] as string[],
  /** Those of the role whose tile he tapped last. A screen may have rights of its own; the next one goes on with these. */
  tileRights: [] as string[],
  trip: noTrip(),
  deliveryTripID: undefined as TripID,
  containerTripID: undefined as TripID,
  deliveryTripCode: undefined as string | undefined,
  containerTripCode: undefined as string | undefined,
  /**
   * The rows of the driver's lists, and his running trip, as the server sent them last, by state. Each write empties them.
   */
  tripRows: {} as Record<string, object[]>,
  timeFilter: { startTime: undefined as Date | undefined, endTime: undefined as Date | undefined },
  lists: Object.fromEntries(heldLists.map(name => [name, { ids: [], rows: [] }])) as unknown as Record<HeldList, Held>,
  statusChoice: { listStatusID: [] as number[], listStatusTrobleID: [] as number[] },
  mapItem: undefined as object | undefined,
  /** Whether the user works in the role of a customer. */
  customer: false,
  rentalID: -1,
  /** The last system settings that the server sent: screens start with them and ask for new ones. */
  sysSetting: undefined as SysSetting | undefined,
  newNotification: false,
  /** The server's name for the driver's salary. */
  salaryTitle: 'Lương tài xế',
  /** The texts of the contact screens. */
  contact: {} as ContactContent,
  /** The user of the hosted chat service, with the token for its requests. */
  weavyUserInfo: undefined as (ChatUser & { access_token: string }) | undefined,
})

/** All that belongs to one user on one tenant. Another user starts from an empty record. */
export const session = reactive(noSession())

export function emptySession(tenant = '') {
  void stopRunBackground()
  if (session.email) Common.Forget()
  // The user's record is emptied, not replaced: other modules keep a reference to it.
  const { userInfo } = session
  for (const name of Object.keys(userInfo)) delete (userInfo as unknown as Record<string, unknown>)[name]
  Object.assign(session, noSession(), { tenant, userInfo: Object.assign(userInfo, noUser()) })
}

/** The vehicle of each driver's running trip. It outlasts the session and the app. */
const vehicles = sealedEntries('vehicle.')
const driver = () => `${session.tenant} ${session.email}`
/** After three days, as long as an unused session lasts, somebody else may drive the vehicle. */
const maxAge = 3 * 24 * 3_600_000

/** Stores the vehicle of the running trip. Called each time that the trip is loaded. */
export function keepVehicle() {
  const { running, gpscodemobile, regNo, isBidding, isBiddingTest, item } = session.trip
  if (!running || !session.email) return
  const inBackground = !!(item as { IsMobileBackgroundGPS?: boolean } | undefined)?.IsMobileBackgroundGPS
  if (item) session.trip.container = 'StatusOfCOTOMasterID' in item
  session.trip.inBackground = inBackground
  const { container } = session.trip
  const vehicle = { running, gpscodemobile, regNo, isBidding, isBiddingTest, inBackground, container }
  vehicles
    .put(driver(), { vehicle, seen: Date.now() })
    .catch(error => console.error('The vehicle will not outlast the app:', error))
}

/** Sets the session's user, and takes up the vehicle of his running trip. */
export function nameUser(email: string) {
  session.email = email
  const kept = vehicles.get(driver()) as { vehicle: object; seen: number } | null
  if (kept && Date.now() - kept.seen < maxAge) Object.assign(session.trip, kept.vehicle)
}

/**
 * Ends the running trip: no more positions go out for its vehicle. The trip's record stays, since the driver rates a
 * completed trip.
 */
export function endTrip() {
  Object.assign(session.trip, {
    running: false,
    gpscodemobile: undefined,
    regNo: undefined,
    inBackground: false,
    container: undefined,
    stations: [],
    tenderTrack: [],
  })
  session.tripRows = {}
  void vehicles.remove(driver()).catch(error => console.error('The vehicle was not forgotten:', error))
  void stopRunBackground()
}
