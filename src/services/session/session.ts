import { reactive } from 'vue'
import { Common } from '@/app/log'
import { stopRunBackground } from '@/device/background-tracking'
import type { ChatUser } from '@/records/chat'
import type { SysSetting } from '@/records/settings'
import type { ContactContent } from '@/records/terms'
import type { RightsReply } from '@/records/user'
import { sealedEntries } from '../storage/vault'
import { rightsOf, type Rights } from './rights'

/** System settings that stand on the user's record as well. */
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

/** Choices that a list of the managers or the customers hands on to the next one. */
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

/** The phone's knowledge of the trip that it runs. */
const noTrip = () => ({
  running: false,
  gpscodemobile: undefined as string | undefined,
  regNo: undefined as string | undefined,
  isBidding: false,
  isBiddingTest: false,
  /** The phone follows the vehicle also while the app is in the background. */
  inBackground: false,
  /** It carries containers. Unknown where an earlier run of the app has not kept it. */
  container: undefined as boolean | undefined,
  /** Where it has been since the tender platform was last told: milliseconds since 1970, latitude and longitude. */
  tenderTrack: [] as { t: number; l: [number, number] }[],
  item: undefined as object | undefined,
  stations: [] as object[],
  /** The stop whose confirmation code has been entered. */
  confirmedStop: undefined as number | undefined,
})

/** Nothing: never known, or forgotten with the session. -1: none runs. */
type TripID = number | undefined

const noSession = () => ({
  userInfo: noUser(),
  /** The tenant server of this user. */
  tenant: '',
  /** Known before the user's record is: the sign-in of an earlier run holds it. */
  email: '',
  /** Codes of what the user may do in the function that was entered last. */
  rights: [] as string[],
  trip: noTrip(),
  deliveryTripID: undefined as TripID,
  containerTripID: undefined as TripID,
  deliveryTripCode: undefined as string | undefined,
  containerTripCode: undefined as string | undefined,
  /** The delivery trip that was loaded last, by any screen. */
  loadedTrip: undefined as object | undefined,
  /** The driver's lists as the server sent them last, by state; none after he has told it something. */
  tripRows: {} as Record<string, object[]>,
  timeFilter: { startTime: undefined as Date | undefined, endTime: undefined as Date | undefined },
  lists: Object.fromEntries(heldLists.map(name => [name, { ids: [], rows: [] }])) as unknown as Record<HeldList, Held>,
  statusChoice: { listStatusID: [] as number[], listStatusTrobleID: [] as number[] },
  mapItem: undefined as object | undefined,
  /** The user looks at the app as a customer. */
  customer: false,
  rentalID: -1,
  /** The last answer of the system settings: screens start from it and ask again. */
  sysSetting: undefined as SysSetting | undefined,
  newNotification: false,
  /** The server's name for the driver's salary. */
  salaryTitle: 'Lương tài xế',
  /** The texts of the contact screens. */
  contact: {} as ContactContent,
  /** The user of the hosted chat service, with the token that its requests carry. */
  weavyUserInfo: undefined as (ChatUser & { access_token: string }) | undefined,
})

/** All that belongs to one user on one tenant. Another user starts from an empty record. */
export const session = reactive(noSession())

export function emptySession(tenant = '') {
  void stopRunBackground()
  if (session.email) Common.Forget()
  // Every reader holds on to the user's record: it is emptied, not replaced.
  const { userInfo } = session
  for (const name of Object.keys(userInfo)) delete (userInfo as unknown as Record<string, unknown>)[name]
  Object.assign(session, noSession(), { tenant, userInfo: Object.assign(userInfo, noUser()) })
}

/** The vehicle for which positions go out, by its driver: it outlasts the session and the app. */
const vehicles = sealedEntries('vehicle.')
const driver = () => `${session.tenant} ${session.email}`
/** As long as a session that is not used: after that somebody else may drive it. */
const lasts = 3 * 24 * 3_600_000

/** Called with each load of the running trip. */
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

/** The session's user is known, and goes on with the vehicle that he drives. */
export function nameUser(email: string) {
  session.email = email
  const kept = vehicles.get(driver()) as { vehicle: object; seen: number } | null
  if (kept && Date.now() - kept.seen < lasts) Object.assign(session.trip, kept.vehicle)
}

/**
 * No trip runs any more: from now on no position may go out under its vehicle. Its record stays, since the driver rates
 * a completed trip.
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
  void vehicles.remove(driver()).catch(error => console.error('The vehicle was not forgotten:', error))
  void stopRunBackground()
}
