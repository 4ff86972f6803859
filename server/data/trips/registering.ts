import { stopKind } from '../../../src/records/distribution.ts'
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** Both trips load at one warehouse, so that the driver can register them together. */
const loads = {
  driver: 'registering',
  role: 'dockDriver',
  site: 'mekong',
  pickUps: [warehouses[0]],
} satisfies Partial<SampleTrip>

/** A driver who has still to register at the docks. */
export const registering: SampleTrip[] = [
  {
    ...loads,
    code: 'DANG-TAI-1',
    state: 'running',
    done: 0,
    deliveries: shops.slice(0, 2),
    adjust: ({ ListLocation }) =>
      Object.assign(
        ListLocation.find(({ LocationType }) => LocationType === stopKind.pickUp)!,
        { ...arrived(), IsStockHasSettingDock: true },
      ),
    settings: { IsMobileAllowsDriverViewRegisterLocation: true },
  },
  { ...loads, code: 'DANG-TAI-2', state: 'accepted', deliveries: shops.slice(2, 3) },
]
