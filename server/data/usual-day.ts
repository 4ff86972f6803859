/*
 * Lays out the whole list of trips for a sample driver, as plans that say state, places, start and
 * special demands. Every start is counted from the one `now` that is passed in, so the list keeps
 * its shape whatever the hour. The tables above the function hold just what differs between trips;
 * the function adds the state, the places and the start by the entry's position. Moving an entry
 * in a table therefore also changes its places and its start.
 */
import { drivers } from './company.ts'
import type { Plan } from './distribution.ts'
import { shops, warehouses } from './places.ts'
import { askForCash } from './trip-load.ts'

/**
 * One hour in milliseconds, the unit of `Date.now()`, so that starts can be written as a number of
 * hours.
 */
const hours = 3_600_000

/** What new and accepted trips ask of their driver, by their place in the list. */
const newTrips: Record<number, Plan['fields']> = {
  2: { IsMobileTruckAllowChangeDriverTel: true, IsMobileTruckAllowChangeDriverName: true },
  3: { IsMobileTruckDisableReject: true },
  4: { IsMobileTruckAutoStartOnAccept: true, IsMobileConstraintKM: true },
  5: { IsMobileTruckAutoStartOnAccept: true, IsMobileWarningStart: true, IsMobileTruckLocationStart: true },
}
// prettier-ignore
const acceptedTrips: Pick<Plan, 'fields' | 'lacks'>[] = [
  { fields: { IsMobileTruckShowTypeOfContractPayment: true, IsMobileTruckShowCODByOrder: true } },
  { fields: { IsMobileTruckLocationStart: true } },
  { fields: { IsMobileConstraintKM: true } },
  { fields: { IsMobileWarningStart: true } },
  { lacks: 'stock' },
  { fields: { IsMobileTruckAutoStartOnAccept: true } },
  { fields: { IsMobileTruckAutoStartOnAccept: true, IsMobileTruckDisableReject: true, IsMobileConstraintKM: true }, lacks: 'stand' },
  { fields: { IsMobileTruckDisableReject: true } },
]

/** Stops of every kind, on trips that come after all others: loading times, yards, columns and orders of a tenant's own. */
// prettier-ignore
const stopVariants: Pick<Plan, 'fields' | 'atStops' | 'deliveryActions' | 'yards' | 'adjust'>[] = [
  { fields: { IsMobileLoadingTime: true, IsMobileAllowUndoComeIn: true, IsMobileTruckShowLocationEstimateTime: true }, atStops: { IsMobileLoadingTime: true, IsDockRegisterCancel: true } },
  { fields: { IsMobileTruckConstraintKMLeave: true, IsMobileConstraintKM: true }, yards: true },
  {
    fields: {
      IsMobileTruckAllowChangeQuantity: true, IsMobileTruckRunningShowDetailByOrder_InLocationTo: true, IsMobileTruckConfirmCODDelivery: true,
      DitoGopInforFromSetting: [{ STT: 2, Code: 'Quantity' }, { STT: 1, Code: 'Product' }, { STT: 3, Code: 'SOcode', Describe: 'SỐ SO' }, { STT: 4, Code: 'Unit', Describe: 'ĐƠN VỊ' }],
      DitoGopInforToSetting: [{ STT: 1, Code: 'Product' }, { STT: 2, Code: 'Quantity' }, { STT: 3, Code: 'Unit', Describe: 'ĐƠN VỊ' }, { STT: 4, Code: 'Weight', Describe: 'SỐ TẤN', Value: 'Ton' }],
    },
    deliveryActions: ['ReturnSameOrder', 'ReturnOtherOrder', 'ReturnSameOrder_RequireRequest', 'ReturnOtherOrder_RequireRequest', 'Redelivery', 'CancelDelivery'],
    adjust: askForCash,
  },
  { fields: { IsMobileTruckEmpty: true, IsMobileTruckEmptyAlwaysReturnToStand: true } },
  { fields: { IsMobileTruckEmpty: true, IsMobileShowProduct: true } },
  // Steps count only at the place, and postal drivers leave no bag behind.
  {
    fields: {
      IsMobileActionConstraintGPSRunning: true, IsMobileTruckConstraintGPSMobileOnComingStock: true, IsMobileTruckConstraintGPSMobileOnComingDelivery: true,
      IsMobileTruckConstraintGPSMobileOnLeavingStock: true, IsMobileTruckConstraintGPSMobileOnLeavingDelivery: true,
      IsMobileWarningScanMissing: true, IsMobileWarningScanMissingBD10LeaveLocationDelivery: true,
    },
  },
]

/** One driver's trips: two dozen to come, one on the road, the rest behind. The same for everybody, at any hour. */
export function usualDay(now = Date.now()): Plan[] {
  // Takes `count` neighbours from a list and begins again at its front when the end is reached:
  // from a list of four, `from` 3 and `count` 2 give the items at 3 and 0. A growing index can
  // thus be passed without a check of the length. The list must not be empty, and a `count` above
  // its length repeats places within one trip.
  const pick = <Item>(list: Item[], from: number, count: number) =>
    Array.from({ length: count }, (_, i) => list[(from + i) % list.length])
  // The running trip has both its pick-ups done, so its next stop is the first shop. New trips
  // start 3, 8 and so on up to 58 hours ahead; the one at index 1 is paused, and places without an
  // entry in `newTrips` get undefined `fields`. Accepted trips start 2 to 30 hours ahead, the stop
  // variants 40 to 70. `asks` and `variant` are spread last, so what they name wins over the
  // values before them. Completed trips go back 14 to 261 hours, and the paid ones 20 to 53 days,
  // so the two groups do not overlap.
  return [
    {
      state: 'running',
      pickUps: warehouses.slice(0, 2),
      deliveries: [shops[0], shops[1], shops[2]],
      start: now - 3 * hours,
      done: 2,
      fields: {
        IsMobileShowDrivingDirections: true,
        IsMobileShowDrivingLicence: true,
        IsMobileShowAssetLicence: true,
        TypeOfPrintTOMaster: 'GiayVanTai',
        IsHasOrderDocument: true,
        IsMobileTruckAllowDropHub: true,
        IsMobileTruckAllowDriverAddHubWhenTripRunning: true,
        IsMobileTruckUsingBarcode: true,
        IsMobileBackgroundGPS: true,
        SubDriverName1: drivers[0].name,
        Note: 'Kho Tân Tạo đóng cửa lúc 17 giờ, gọi trước khi đến.',
      },
      adjust: askForCash,
    },
    ...Array.from({ length: 12 }, (_, i): Plan => ({
      state: i === 1 ? 'paused' : 'new',
      pickUps: pick(warehouses, i, 1 + (i % 2)),
      deliveries: pick(shops, i * 2, 1 + (i % 4)),
      start: now + (3 + i * 5) * hours,
      fields: newTrips[i],
    })),
    ...acceptedTrips.map((asks, i): Plan => ({
      state: 'accepted',
      pickUps: pick(warehouses, i + 1, 1 + (i % 2)),
      deliveries: pick(shops, i * 3, 2 + (i % 3)),
      start: now + (2 + i * 4) * hours,
      ...asks,
    })),
    ...Array.from({ length: 20 }, (_, i): Plan => ({
      state: 'completed',
      pickUps: pick(warehouses, i, 1),
      deliveries: pick(shops, i, 1 + (i % 4)),
      start: now - (14 + i * 13) * hours,
    })),
    ...stopVariants.map((variant, i): Plan => ({
      state: 'accepted',
      pickUps: pick(warehouses, i, 1),
      deliveries: pick(shops, i * 2, 2),
      start: now + (40 + i * 6) * hours,
      ...variant,
    })),
    // Trips of the months before, for which the driver has been paid.
    ...Array.from({ length: 12 }, (_, i): Plan => ({
      state: 'completed',
      pickUps: pick(warehouses, i, 1),
      deliveries: pick(shops, i, 1 + (i % 3)),
      start: now - (20 + i * 3) * 24 * hours,
    })),
  ]
}
