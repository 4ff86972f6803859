import type { Place } from '../places.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** A long day: thirty places along the roads of the delta. */
const many: Place[] = Array.from({ length: 29 }, (_, i) => {
  const near = shops[i % shops.length]
  const round = Math.floor(i / shops.length)
  return {
    ...near,
    id: 9001 + i,
    code: `${near.code}-${round + 1}`,
    name: `${near.name} ${round + 1}`,
    lat: near.lat + round * 0.021,
    lng: near.lng - round * 0.017,
  }
})

const labelled = { TypeOfQRCodeConstraintID: 1 }

/** Stops that the driver puts in an order of his own, before the start or on the road. */
export const order: SampleTrip[] = [
  {
    code: 'XEP-1',
    driver: 'sorts',
    state: 'accepted',
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 5),
    atStops: labelled,
    fields: {
      IsMobileTruckAllowDriverSortLocation_StartTrip: true,
      IsMobileTruckEmptyVendor: true,
      IsMobileTruckLocationStart: true,
      IsMobileConstraintKM: true,
    },
    settings: {
      IsMobileTruckEmptyVendorAlwaysReturnToStand: true,
      MobileTruckEmptyVendor_TimeToShowPopupSelectStandID: 3,
    },
    /** Heavy goods come first, and one place is too low for the vehicle. */
    adjust({ ListLocation: [, first, second, third], ListGroupProduct }) {
      ListGroupProduct.forEach(line => (line.Ton = 1.5))
      Object.assign(first, { LocationGrossWeight: 12, ETARequest: new Date().toISOString() })
      Object.assign(second, { LocationVehicleMaxHeight: 3.2, TotalQuantity: 1250 })
      Object.assign(third, { ETARequest: new Date(Date.now() - 48 * 3_600_000).toISOString() })
    },
  },
  {
    code: 'XEP-2',
    driver: 'sortsrunning',
    state: 'running',
    startsIn: -3,
    done: 2,
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 6),
    atStops: labelled,
    fields: { IsMobileTruckAllowDriverSortLocation_RunningTrip: true },
  },
  {
    code: 'XEP-30',
    driver: 'manystops',
    site: 'quillbert',
    state: 'running',
    startsIn: -18,
    done: 12,
    pickUps: [warehouses[0]],
    deliveries: many,
    atStops: labelled,
    fields: { IsMobileTruckAllowDriverSortLocation_RunningTrip: true },
  },
  {
    code: 'XEP-QUET',
    driver: 'scans',
    site: 'quillbert',
    state: 'new',
    pickUps: [warehouses[1]],
    deliveries: shops.slice(2, 6),
    atStops: labelled,
    /** Stands on the label of `e2e/pictures/label.jpg`. */
    fields: { ApiCode: 'DI2612-001' },
  },
]
