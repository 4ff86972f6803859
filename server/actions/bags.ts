/*
 * Keeps a trip's postal bags in step with what the driver scans, removes or asks for at a stop.
 * The rules change lists on the trip's record: ListBD10 for scanned and generated bags,
 * ListBD10DPT for bags that are filled with singles, and ListBD8DPT for those singles, each tied
 * to its bag by PackageID. New rows in these lists draw their numbers from one counter, and
 * countSingles refreshes a bag's tally after singles come or go.
 */
import type { PostalBag, SingleBag } from '../../src/records/postal.ts'
import type { Trip } from '../data/distribution.ts'
import { atStop, refuse, stopKind, type AtStop, type Outcome, type Rules } from './rules.ts'

type Lists = AtStop<{ ListBD10?: PostalBag[]; IsReturn?: boolean }>
type Singles = AtStop<{ DITOPackageID?: number; ListString1?: string[]; ListBD8?: SingleBag[] }>

const onBoard = 1
const handedOver = 2

/**
 * One counter serves all trips and lists. If a list already holds 95000, the next number is 95001
 * and the counter goes on from there.
 */
let lastID = 90_000
/** No number is used twice, not even that of a bag that has been removed. */
const nextID = (bags: { ID?: number }[]) => (lastID = Math.max(lastID, ...bags.map(({ ID }) => ID ?? 0)) + 1)

/** Marks that only the phone puts on its rows are not stored. */
const stored = ({
  isScanned: _,
  isBD10QrCode: __,
  ...bag
}: PostalBag & { isScanned?: boolean; isBD10QrCode?: boolean }): PostalBag => bag

const placeOf = ({ record }: Trip, code?: string) =>
  record.ListLocation.find(({ LocationCode }) => LocationCode === code)?.LocationID

/** The phone sends the whole list of a stop each time: bags that are known already keep their state. */
function scan({ trip, stop, action: { ListBD10 = [] } }: Lists): Outcome {
  const bags = (trip.record.ListBD10 ??= [])
  const known = new Map(bags.map(bag => [bag.Code, bag]))
  for (const scanned of ListBD10) {
    const bag = known.get(scanned.Code) ?? { ...stored(scanned), ID: nextID(bags) }
    // This check has to run before the bag enters the map, or a new bag would never be stored.
    // Entering it afterwards keeps a code that is posted twice from being added twice.
    if (!known.has(bag.Code)) bags.push(bag)
    known.set(bag.Code, bag)
    if (stop.LocationType === stopKind.pickUp) {
      // A scan at a pick-up never sets a bag back: one with status 2 keeps it, and a destination
      // that is already known is not looked up again.
      Object.assign(bag, {
        LocationFromID: stop.LocationID,
        ReferOPSLocationFromID: stop.ID,
        LocationToID: bag.LocationToID ?? placeOf(trip, bag.LocationToCode),
        StatusID: bag.StatusID ?? onBoard,
      })
    } else {
      Object.assign(bag, {
        LocationToID: stop.LocationID,
        ReferOPSLocationToID: stop.ID,
        LocationFromID: bag.LocationFromID ?? placeOf(trip, bag.LocationFromCode),
        StatusID: handedOver,
      })
    }
  }
  // Looks at the bags of the whole trip, so an empty post still gives true while others are on
  // record.
  stop.IsBDScanned = bags.length > 0
}

function unload({ trip: { record }, action: { ListBD10 = [] } }: Lists): Outcome {
  const codes = ListBD10.map(({ Code }) => Code)
  // A single handed-over bag refuses the whole request, before anything is removed.
  if (record.ListBD10?.some(({ Code, StatusID }) => codes.includes(Code) && StatusID === handedOver))
    return refuse('Túi đã được giao, không thể xóa.')
  record.ListBD10 = record.ListBD10?.filter(({ Code }) => !codes.includes(Code))
}

/** Adds a bag that the driver has asked for: the server makes up its code. */
function make(bags: PostalBag[], { stop }: Lists, [asked]: PostalBag[]): PostalBag {
  const ID = nextID(bags)
  // With ID 90001 the code ends in 2600090001, after the codes of the stop and the destination.
  const Code = `${stop.LocationCode}${asked.LocationToCode}26${String(ID).padStart(8, '0')}`
  const bag = { ...asked, ID, Code, LocationFromID: stop.LocationID, StatusID: onBoard }
  bags.push(bag)
  return bag
}

/** What a postal driver loads and hands over at a stop. */
export const bags: Rules = {
  confirmScanBD10: atStop(scan),
  removeScanBD10: atStop(unload),
  confirmScanBD6_BD13: atStop(scan),
  removeScanBD6_BD13: atStop(unload),
  autoGenBD10: atStop((asked: Lists) => {
    const {
      trip,
      stop,
      action: { ListBD10 = [] },
    } = asked
    // Also catches an empty list, from which make could not read a destination.
    if (!ListBD10[0]?.KG) return refuse('Thiếu khối lượng của lô.')
    const bag = make((trip.record.ListBD10 ??= []), asked, ListBD10)
    bag.ReferOPSLocationFromID = stop.ID
    return { ListID: [bag.ID!] }
  }),

  autoGenBD10Multi: atStop((asked: Lists) => {
    const {
      trip,
      action: { ListBD10 = [], IsReturn },
    } = asked
    Object.assign(make((trip.record.ListBD10DPT ??= []), asked, ListBD10), { IsReturn, QuantityPackageScan: 0 })
  }),
  removeScanBD10Multi: atStop(({ trip: { record }, action: { ListBD10 = [] } }: Lists) => {
    const gone = ListBD10.map(({ ID }) => ID)
    record.ListBD10DPT = record.ListBD10DPT?.filter(({ ID }) => !gone.includes(ID))
    // Singles go with their bag, so none is left pointing to a removed PackageID.
    record.ListBD8DPT = record.ListBD8DPT?.filter(({ PackageID }) => !gone.includes(PackageID))
  }),
  confirmScanBD8Multi: atStop(
    ({ trip: { record }, action: { DITOPackageID: PackageID, ListString1 = [] } }: Singles) => {
      const list = record.ListBD10DPT?.find(({ ID }) => ID === PackageID)
      if (!list) return refuse('BD10 không còn tồn tại.')
      const singles = (record.ListBD8DPT ??= [])
      // Codes are unique across the trip: a single that is already in another bag stays there.
      for (const Code of ListString1)
        if (!singles.some(bag => bag.Code === Code)) singles.push({ ID: nextID(singles), Code, PackageID })
      countSingles(record, PackageID)
    },
  ),
  removeScanBD8Multi: atStop(({ trip: { record }, action: { ListBD8 = [] } }: Singles) => {
    record.ListBD8DPT = record.ListBD8DPT?.filter(({ ID }) => !ListBD8.some(gone => gone.ID === ID))
    for (const { PackageID } of ListBD8) countSingles(record, PackageID)
  }),
}

/**
 * Counts afresh instead of adding or subtracting, so a repeated request cannot make the tally
 * drift. It has to run after the list of singles has changed.
 */
function countSingles({ ListBD10DPT, ListBD8DPT = [] }: Trip['record'], bagID?: number) {
  const bag = ListBD10DPT?.find(({ ID }) => ID === bagID)
  if (bag) bag.QuantityPackageScan = ListBD8DPT?.filter(({ PackageID }) => PackageID === bagID).length
}
