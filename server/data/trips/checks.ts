/*
 * Defines sample trips that each hold the driver up at a stop: for seals, roll cages, an
 * inspection, an order check or labels. `next` makes an `adjust` function that merges fields into
 * the first stop still planned, so a trip needs at least one such stop, or `Object.assign` throws
 * on undefined. The trips differ mainly in the fields they hand to it.
 */
import { stopKind, stopStatus, type DITOLocation } from '../../../src/records/distribution.ts'
import { arrived } from '../arrived.ts'
import { placeFields, shops, stands, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** What the driver finds at the stop that comes next. */
const next =
  (fields: Partial<DITOLocation>): SampleTrip['adjust'] =>
  ({ ListLocation }) =>
    Object.assign(
      ListLocation.find(({ DITOLocationStatusID }) => DITOLocationStatusID === stopStatus.planned)!,
      fields,
    )

/**
 * `satisfies` checks the fields but keeps `state` as the literal 'running'; widened to string, it
 * would not fit `SampleTrip` when spread.
 */
const usual = {
  state: 'running',
  done: 1,
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 3),
} satisfies Partial<SampleTrip>
/**
 * With no stop done, the first planned stop that `next` finds is the pick-up instead of a
 * delivery.
 */
const atPickUp = { ...usual, done: 0 }

/**
 * IDs run on from `from`: `cages(3, 8101)` gives RC-8101 to RC-8103. Callers choose starts far
 * enough apart that the two lists of a stop don't overlap.
 */
const cages = (count: number, from: number) =>
  Array.from({ length: count }, (_, i) => ({ ID: from + i, Code: `RC-${from + i}`, StatusID: 21 }))

/** Each driver has to show something before he may go on. */
export const checks: SampleTrip[] = [
  {
    ...usual,
    code: 'SEAL-1',
    driver: 'seals',
    adjust: next({ IsConstraintSealCome: true, SealIn: 'SG240718', IsConstraintSealLeave: true }),
  },
  {
    ...usual,
    code: 'CAGE-1',
    driver: 'cages',
    adjust: next({
      ...arrived(),
      ListRollCage: cages(3, 8101),
      IsAllowRollCageReturn: true,
      ListRollCageReturn: cages(1, 7201),
    }),
  },
  {
    ...usual,
    code: 'CAGE-500',
    driver: 'cagesmany',
    adjust: next({
      ...arrived(),
      ListRollCage: cages(500, 10_001),
      IsAllowRollCageReturn: true,
      ListRollCageReturn: cages(500, 20_001),
    }),
  },
  {
    ...usual,
    code: 'KIEM-HOA-1',
    driver: 'inspected',
    fields: { IsMobileInspectionCheck: true },
    adjust(record) {
      // Turns the coming delivery stop itself into the inspection stand, so no stop is added. The
      // order matters: the keys after the spreads win over whatever `arrived` and `placeFields`
      // set.
      next({
        ...arrived(),
        ...placeFields(stands[1]),
        LocationType: stopKind.hub,
        TypeOfTOLocationName: 'Điểm kiểm hóa',
        ActionConfigs: [],
        IsInspectionStand: true,
      })!(record)
    },
  },
  {
    ...atPickUp,
    code: 'SO-1',
    driver: 'orders',
    atLines: { ConfirmStatusID: 1 },
    adjust: next({ ...arrived(), IsMobileTruckConstraintDriverCheckSO: true }),
  },
  {
    ...atPickUp,
    code: 'SO-7PK',
    driver: 'orders7pk',
    site: '7pk',
    atLines: { ConfirmStatusID: 1 },
    adjust: next({ ...arrived(), IsMobileTruckConstraintDriverCheckSO: true }),
  },
  {
    ...atPickUp,
    code: 'TEM-1',
    driver: 'labels',
    fields: { IsMobilePrintBarcode: true },
    adjust(record) {
      next(arrived())!(record)
      // The `UserDefine` fields repeat values of the same line, so a label agrees with its goods.
      record.ListGroupProduct.forEach((line, i) =>
        Object.assign(line, {
          DNCode: `DN${81_001 + i}`,
          Price: 125_000,
          UserDefine2: line.LocationToPhone,
          UserDefine4: line.ProductName,
          UserDefine33: line.LocationToContact,
          ORDLocationToAddress: line.LocationToAddress,
        }),
      )
    },
  },
]
