import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService, type Call } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import type { TripPage } from '../use-managed-trip'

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

export type PartName = 'vehicle' | 'trailer' | 'driver' | 'coDriver' | 'loader'

/** One thing that a vendor provides for a trip, such as the vehicle or a driver. */
export interface Part<Trip> {
  name: PartName
  title: string
  /** The name of the list from which the part is chosen. */
  list: string
  choice: (row: ResourceRow) => Choice
  /** The trip's present choice. The name is used if the list doesn't have it. */
  held: (trip: Trip) => { key?: number | null; name?: string }
  /** The part is chosen together with the vendor, in the popup. */
  together?: true
  /** The request that changes this part alone. */
  write: (page: TripPage<Trip>, choice: Choice) => Call
}

/** Messages for lists that are empty or lack the trip's present choice. A case without a text is no fault. */
export interface Complaints {
  noVendors?: string
  noVehicles?: string
  noVendor?: string
  noVehicle?: string
  failed: string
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

const emptySelect = (title: string) => reactive(selectOne<Choice>(title, 'name', 'key')) as SelectOptions<Choice>

/** The select fields for vendor, vehicle and crew of a trip, on its page or in the popup that changes them together. */
export function resourceForm<Trip extends { VendorID?: number | null }>(
  resources: Resources<Trip>,
  ofTrip: () => Trip,
) {
  const vendor = emptySelect('Nhà xe')
  const parts = resources.parts.map(part => ({ part, select: emptySelect(part.title) }))
  const selectOf = (name: PartName) => parts.find(({ part }) => part.name === name)?.select
  const keyOf = (name: PartName) => selectOf(name)?.lstSelected[0]?.key ?? -1
  /** The vendor whose lists are loaded. */
  let shownVendor: Choice[] = []

  /** What the trip has now; -1 is none. */
  const ownVendor = () => ofTrip().VendorID || -1
  const heldKey = (name: PartName) => parts.find(({ part }) => part.name === name)?.part.held(ofTrip()).key || -1

  /** Shows the trip's present choice. */
  function showHeld({ part, select }: (typeof parts)[number]) {
    const { key, name } = part.held(ofTrip())
    const listed = select.data.find(choice => choice.key === key)
    const unlisted = key && key > 0 && name ? [{ key, ID: key, name }] : []
    select.lstSelected = listed ? [listed] : unlisted
  }

  /** Only the lists that were asked for last show: the page loads its own while the user chooses another vendor. */
  let asked = 0
  async function loadLists(vendorID: number, held: (name: PartName) => number = () => -1) {
    const mine = ++asked
    const calls = Object.entries(resources.lists(vendorID, held))
    const lists = Object.fromEntries(
      await Promise.all(calls.map(async ([list, call]) => [list, await rowsOf(call)] as const)),
    )
    if (mine !== asked) throw alreadyTold
    for (const { part, select } of parts) select.data = lists[part.list].map(part.choice)
  }

  async function load() {
    vendor.data = (await rowsOf(resources.vendors)).map(({ ID, CustomerName = '' }) => ({
      key: ID,
      ID,
      name: CustomerName,
    }))
    const shown = vendor.data.find(({ key }) => key === ownVendor()) ?? (resources.takesFirst && vendor.data[0])
    vendor.lstSelected = shownVendor = shown ? [shown] : []
    await loadLists(shown ? shown.key : ownVendor(), heldKey)
    return true
  }

  /** What the user has been told about the lists. Each step reads the trip again. */
  let told: string | false | undefined
  /** Starts with the trip's present choices. Answers whether the lists contain them. */
  async function fill({ noVendors, noVehicles, noVendor, noVehicle, failed }: Complaints): Promise<boolean> {
    parts.forEach(showHeld)
    if (!(await attempt(load(), () => complain(failed)))) return false
    parts.forEach(showHeld)
    const vehicle = selectOf('vehicle')!
    const complaint =
      (!vendor.data.length && noVendors) ||
      (!vehicle.data.length && noVehicles) ||
      (!vendor.lstSelected.length && noVendor) ||
      (!vehicle.lstSelected.length && noVehicle)
    const isNews = complaint !== told
    told = complaint
    if (!complaint) return true
    for (const select of [vendor, ...parts.filter(({ part }) => part.together).map(({ select }) => select)])
      Object.assign(select, { data: [], lstSelected: [] })
    return isNews && complain(complaint)
  }

  /** Selects the vehicle's own driver, or the vendor's first driver if it has none. */
  function takeDriver() {
    const driver = selectOf('driver')!
    const driverID = selectOf('vehicle')!.lstSelected[0]?.driverID ?? 0
    driver.lstSelected = driverID > 0 ? driver.data.filter(({ key }) => key === driverID) : driver.data.slice(0, 1)
  }

  /**
   * After a change of vendor, selects the first vehicle, trailer and driver of his lists. With the trip's own vendor,
   * its own choices show again. Nothing is saved yet.
   */
  async function takeVendor([chosen]: Choice[]) {
    const isOwn = chosen.key === ownVendor()
    const isThere = await attempt(loadLists(chosen.key, isOwn ? heldKey : undefined).then(() => true))
    if (!isThere) return void (vendor.lstSelected = shownVendor)
    shownVendor = [chosen]
    for (const each of parts) {
      if (each.part.together && !isOwn) each.select.lstSelected = []
      else showHeld(each)
    }
    if (!selectOf('vehicle')!.data.length) return void complain(resources.noVehicles)
    if (isOwn) return
    for (const name of ['vehicle', 'trailer'] as const) {
      const select = selectOf(name)
      if (select) select.lstSelected = select.data.slice(0, 1)
    }
    takeDriver()
  }
  vendor.onSelect = choice => void takeVendor(choice)

  return { vendor, parts, fill, showHeld, keyOf, takeDriver, vendorID: () => vendor.lstSelected[0]?.key ?? -1 }
}
export type ResourceForm<Trip extends { VendorID?: number | null }> = ReturnType<typeof resourceForm<Trip>>
