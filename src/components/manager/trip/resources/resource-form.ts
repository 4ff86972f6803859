import { computed, reactive, ref, shallowRef, type ShallowRef } from 'vue'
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

  const trip = shallowRef() as ShallowRef<Trip>
  /** What a trip has; -1 is none. */
  const keyIn = (record: Trip, { part }: Entry) => part.held(record).key || -1
  const heldKey = (name: PartName) => keyIn(trip.value, entryOf(name)!)
  function choiceIn(record: Trip, entry: Entry): Choice | undefined {
    const [key, { name }] = [keyIn(record, entry), entry.part.held(record)]
    const listed = entry.select.data.find(choice => choice.key === key)
    return listed ?? (key > 0 && name ? { key, ID: key, name } : undefined)
  }

  /** The vendor whose lists show. */
  const vendorID = ref<number>()
  /** False while the user looks at another vendor than the trip's. What he chooses there does not belong to the trip. */
  const isOwn = computed(() => vendorID.value === heldKey('vendor'))
  const isListed = ({ data }: SelectOptions<Choice>, key?: number) => data.some(choice => choice.key === key)
  function showVendor() {
    const shown = isOwn.value ? choiceIn(trip.value, parts[0]) : vendor.data.find(({ key }) => key === vendorID.value)
    vendor.lstSelected = shown ? [shown] : []
  }
  /** Shows the trip's present choice. What another vendor would provide is still to be chosen. */
  function showHeld(entry: Entry) {
    const choice = isOwn.value || !entry.part.together ? choiceIn(trip.value, entry) : undefined
    entry.select.lstSelected = choice ? [choice] : []
  }
  function show(id: number) {
    vendorID.value = id
    showVendor()
    provided.forEach(showHeld)
  }

  /** Only the lists that were asked for last show: the page loads its own while the user looks at another vendor's. */
  let asked = 0
  async function load(lists: Record<string, Call>) {
    const mine = ++asked
    const loaded = await Promise.all(
      Object.entries(lists).map(async ([list, call]) => [list, await rowsOf(call)] as const),
    )
    if (mine !== asked) throw alreadyTold
    for (const [list, rows] of loaded)
      for (const { part, select } of parts) if (part.list === list) select.data = rows.map(part.choice)
  }
  async function loadVendor(id: number): Promise<true> {
    await load(resources.lists(id, id === heldKey('vendor') ? heldKey : () => -1))
    show(id)
    return true
  }
  async function loadOwn() {
    await load({ vendors: resources.vendors })
    const own = heldKey('vendor')
    const [first] = vendor.data
    return loadVendor(resources.takesFirst && first && !isListed(vendor, own) ? first.key : own)
  }

  /** Starts with the trip's present choices. Answers whether there is anything to choose from. */
  async function fill(
    now: Trip,
    { noVendors, noVehicles, noVendor, noVehicle, failed }: Complaints,
    tell: (complaint: string) => unknown = complain,
  ): Promise<boolean> {
    trip.value = now
    // Nobody chooses from the lists of another vendor, even if the trip's own don't come.
    if (!isOwn.value) for (const { select } of provided) select.data = []
    show(heldKey('vendor'))
    for (const entry of parts) entry.known = new Set([keyIn(now, entry)])
    // The old lists of the same vendor still serve.
    const serves = vehicle.data.length > 0
    if (!(await attempt(loadOwn(), () => !serves && failed && tell(failed), { reads: true }))) return serves
    const isKnown = isListed(vendor, vendorID.value)
    const complaint =
      (!vendor.data.length && noVendors) ||
      (!vehicle.data.length && noVehicles) ||
      (!isKnown && noVendor) ||
      (!isListed(vehicle, heldKey('vehicle')) && noVehicle)
    if (!isKnown && noVendor)
      for (const { part, select } of parts)
        if (part.together) Object.assign(select, { lstSelected: [] }, select !== vendor && { data: [] })
    if (complaint) await tell(complaint)
    return vendor.data.length > 0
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

  /**
   * Selects the vehicle's own driver, or the vendor's first driver if it has none. If there is no such driver, the chosen
   * one stays.
   */
  function takeDriver() {
    const driver = entryOf('driver')!.select
    const driverID = vehicle.lstSelected[0]?.driverID ?? 0
    const found = driverID > 0 ? driver.data.filter(({ key }) => key === driverID) : driver.data.slice(0, 1)
    if (found.length) driver.lstSelected = found
  }

  /**
   * After a change of vendor, selects the first vehicle, trailer and driver of his lists. With the trip's own vendor,
   * its own choices show again. Nothing is saved yet.
   */
  async function takeVendor([{ key }]: Choice[]) {
    // He shows together with his lists.
    showVendor()
    if (!(await attempt(loadVendor(key)))) return
    if (!vehicle.data.length) return void complain(resources.noVehicles)
    if (isOwn.value) return
    for (const select of [vehicle, entryOf('trailer')?.select]) if (select) select.lstSelected = select.data.slice(0, 1)
    takeDriver()
  }
  vendor.onSelect = choice => void takeVendor(choice)
  if (resources.bringsDriver) vehicle.onSelect = takeDriver

  /** Whether the chosen vehicle is in its list. The trip's own one shows even if it has left that. */
  const isVehicleThere = () => isListed(vehicle, keyOf('vehicle'))
  return { parts, vendorID, isOwn, fill, refuseIfNew, showHeld, keyOf, isVehicleThere }
}
export type ResourceForm<Trip extends ManagedRecord> = ReturnType<typeof resourceForm<Trip>>
