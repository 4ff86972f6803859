import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService, type Call } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { isNews, tellNews } from '@/trips/if-seen'
import type { ManagedRecord, TripPage } from '../use-managed-trip'

/** A vendor, a vehicle or a person in one of the server's lists. */
export interface ResourceRow {
  ID: number
  CustomerName?: string
  TractorRegNo?: string
  RomoocRegNo?: string
  Regno?: string
  CATDriverID?: number | null
  DriverID?: number
  DriverName?: string
  FirstName?: string | null
  LastName?: string | null
}

export interface Choice {
  /** The ID by which the trip's record names the choice. */
  key: number
  /** The ID of the row in its list. */
  ID: number
  name: string
  /** For a vehicle: its own driver, if it has one. */
  driverID?: number | null
}

export type PartName = 'vendor' | 'vehicle' | 'trailer' | 'driver' | 'coDriver' | 'loader'

/** The vendor of a trip, or one thing that he provides for it, such as the vehicle or a driver. */
export interface Part<Trip> {
  name: PartName
  title: string
  /** The name of the list from which the part is chosen. */
  list: string
  choice: (row: ResourceRow) => Choice
  /** The trip's present choice. The name shows until the list has come, and if the list doesn't have it. */
  held: (trip: Trip) => { key?: number | null; name?: string }
  /** The part is in the popup that changes several of them together. */
  together?: true
  /** The request that changes this part alone. */
  write?: (page: TripPage<Trip>, choice: Choice) => Call
}

const vendorPart: Part<ManagedRecord> = {
  name: 'vendor',
  title: 'Nhà xe',
  list: 'vendors',
  choice: ({ ID, CustomerName = '' }) => ({ key: ID, ID, name: CustomerName }),
  held: ({ VendorID, VendorShortName }) => ({ key: VendorID, name: VendorShortName }),
  together: true,
}

/** Messages for lists that are empty, lack the trip's present choice or don't load. A case without a text is no fault. */
export interface Complaints {
  noVendors?: string
  noVehicles?: string
  noVendor?: string
  noVehicle?: string
  failed?: string
}

export interface Resources<Trip> {
  vendors: Call
  /** The requests for a vendor's lists. Some need to know the trip's present choice; -1 is none. */
  lists: (vendorID: number, held: (part: PartName) => number) => Record<string, Call>
  parts: Part<Trip>[]
  /** If the trip's vendor is unknown, the first one is shown. */
  takesFirst?: true
  /** A change of vehicle also changes the driver. */
  bringsDriver?: true
  /** The message for a vendor without vehicles. */
  noVehicles: string
}

export const complain = (message: string) => dialogService.deny(message, 'Lỗi')

async function rowsOf(call: Call): Promise<ResourceRow[]> {
  const reply = unrefused(await apiService.call<ResourceRow[] | { Data?: ResourceRow[] | null } | undefined>(call))
  return (Array.isArray(reply) ? reply : reply?.Data) ?? []
}

/** The name of a trip's driver. Some servers give only his ID, and he may be in no list. */
export const driverName = ({ DriverName1 }: ManagedRecord) => DriverName1 || 'Tài xế hiện tại'

/** The select fields for vendor, vehicle and crew of a trip, on its page or in the popup that changes them together. */
export function resourceForm<Trip extends ManagedRecord>(resources: Resources<Trip>) {
  const parts = [vendorPart as Part<Trip>, ...resources.parts].map(part => ({
    part,
    select: reactive(selectOne<Choice>(part.title, 'name', 'key')) as SelectOptions<Choice>,
    known: new Set<number>(),
  }))
  type Entry = (typeof parts)[number]
  const [{ select: vendor }, ...provided] = parts
  const entryOf = (name: PartName) => parts.find(({ part }) => part.name === name)
  const vehicle = entryOf('vehicle')!.select
  const keyOf = (name: PartName) => entryOf(name)?.select.lstSelected[0]?.key ?? -1

  let trip: Trip
  /** What a trip has; -1 is none. */
  const keyIn = (record: Trip, { part }: Entry) => part.held(record).key || -1
  const heldKey = (name: PartName) => keyIn(trip, entryOf(name)!)
  function choiceIn(record: Trip, entry: Entry): Choice | undefined {
    const [key, { name }] = [keyIn(record, entry), entry.part.held(record)]
    const listed = entry.select.data.find(choice => choice.key === key)
    return listed ?? (key > 0 && name ? { key, ID: key, name } : undefined)
  }
  /** Shows the trip's present choice. */
  function showHeld(entry: Entry) {
    const choice = choiceIn(trip, entry)
    entry.select.lstSelected = choice ? [choice] : []
  }

  /** Only the lists that were asked for last show: the page loads its own while the user looks at another vendor's. */
  let asked = 0
  async function load(lists: Record<string, Call>): Promise<true> {
    const mine = ++asked
    const loaded = await Promise.all(
      Object.entries(lists).map(async ([list, call]) => [list, await rowsOf(call)] as const),
    )
    if (mine !== asked) throw alreadyTold
    for (const [list, rows] of loaded)
      for (const { part, select } of parts) if (part.list === list) select.data = rows.map(part.choice)
    return true
  }

  /** The vendor whose lists are loaded. */
  let shownVendor: Choice[] = []
  async function loadOwn() {
    await load({ vendors: resources.vendors })
    const own = heldKey('vendor')
    const shown = vendor.data.find(({ key }) => key === own) ?? (resources.takesFirst && vendor.data[0])
    vendor.lstSelected = shownVendor = shown ? [shown] : []
    await load(resources.lists(shown ? shown.key : own, heldKey))
    provided.forEach(showHeld)
    return true
  }

  /** What the user has been told about the lists. Each step reads the trip again. */
  let told: string | false | undefined
  /** Starts with the trip's present choices. Answers whether the lists contain them. */
  async function fill(now: Trip, { noVendors, noVehicles, noVendor, noVehicle, failed }: Complaints): Promise<boolean> {
    trip = now
    // Nobody chooses from the lists of the former vendor, even if the new ones don't come.
    if (shownVendor[0]?.key !== heldKey('vendor')) for (const { select } of provided) select.data = []
    for (const entry of parts) {
      showHeld(entry)
      entry.known = new Set([keyIn(trip, entry)])
    }
    // The old lists of the same vendor still serve.
    const tellFailure = () => failed && !vehicle.data.length && complain(failed)
    if (!(await attempt(loadOwn(), tellFailure, { reads: true }))) return false
    const complaint =
      (!vendor.data.length && noVendors) ||
      (!vehicle.data.length && noVehicles) ||
      (!vendor.lstSelected.length && noVendor) ||
      (!vehicle.data.some(({ key }) => key === heldKey('vehicle')) && noVehicle)
    const isNews = complaint !== told
    told = complaint
    if (!complaint) return true
    for (const { part, select } of parts) if (part.together) Object.assign(select, { data: [], lstSelected: [] })
    return isNews && complain(complaint)
  }

  /**
   * Called just before a post: others may have changed vendor, vehicle or crew since the user has seen them. `alone`: the
   * only part that is posted.
   */
  function refuseIfNew(now: Trip, alone?: PartName) {
    const changed = parts.filter(
      entry =>
        (entry.part.together || entry.part.name === alone) &&
        isNews(entry.known, keyIn(now, entry), keyOf(entry.part.name)),
    )
    const textOf = (entry: Entry) => [entry.part.title, choiceIn(now, entry)?.name].filter(Boolean).join(' · ')
    if (changed.length) tellNews('chuyến', [changed.map(textOf).join('\n')])
  }

  /** Selects the vehicle's own driver, or the vendor's first driver if it has none. */
  function takeDriver() {
    const driver = entryOf('driver')!.select
    const driverID = vehicle.lstSelected[0]?.driverID ?? 0
    driver.lstSelected = driverID > 0 ? driver.data.filter(({ key }) => key === driverID) : driver.data.slice(0, 1)
  }

  /**
   * After a change of vendor, selects the first vehicle, trailer and driver of his lists. With the trip's own vendor,
   * its own choices show again. Nothing is saved yet.
   */
  async function takeVendor([chosen]: Choice[]) {
    const isOwn = chosen.key === heldKey('vendor')
    const isThere = await attempt(load(resources.lists(chosen.key, isOwn ? heldKey : () => -1)))
    if (!isThere) return void (vendor.lstSelected = shownVendor)
    shownVendor = [chosen]
    for (const entry of provided) {
      if (entry.part.together && !isOwn) entry.select.lstSelected = []
      else showHeld(entry)
    }
    if (!vehicle.data.length) return void complain(resources.noVehicles)
    if (isOwn) return
    for (const select of [vehicle, entryOf('trailer')?.select]) if (select) select.lstSelected = select.data.slice(0, 1)
    takeDriver()
  }
  vendor.onSelect = choice => void takeVendor(choice)
  if (resources.bringsDriver) vehicle.onSelect = takeDriver

  return { vendor, parts, fill, refuseIfNew, showHeld, keyOf }
}
export type ResourceForm<Trip extends ManagedRecord> = ReturnType<typeof resourceForm<Trip>>
