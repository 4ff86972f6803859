/*
 * Supplies the road costs of sample trips, and the trips that show them by stop, by leg, after
 * completion and in great number. `paidOnTheRoad` builds two cost rows and one station fee with
 * IDs derived from the trip's number, taking the state fields from `costStates`. The `adjust`
 * functions then rework the lists on the record, so `ListTrouble` and `ListStation` must be filled
 * before they run. Several trips also name other vehicles in `ListMasterRefer`.
 */
import { costStatus, type OperatingLeg, type StationFee, type TroubleItem } from '../../../src/records/costs.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** The fields by which a cost shows its state. */
export const costStates: Record<
  number,
  Pick<TroubleItem, 'TroubleCostStatusID' | 'TroubleCostStatusName' | 'TroubleCostStatusColor'>
> = {
  [costStatus.waiting]: {
    TroubleCostStatusID: costStatus.waiting,
    TroubleCostStatusName: 'Chờ duyệt',
    TroubleCostStatusColor: 'color-orange',
  },
  [costStatus.rejected]: {
    TroubleCostStatusID: costStatus.rejected,
    TroubleCostStatusName: 'Từ chối',
    TroubleCostStatusColor: 'color-red',
  },
  [costStatus.approved]: {
    TroubleCostStatusID: costStatus.approved,
    TroubleCostStatusName: 'Đã duyệt',
    TroubleCostStatusColor: 'color-green',
  },
}

/**
 * A fee starts as not approved with an empty note; `overrides` is spread last, so it can replace
 * any of the defaults.
 */
const fee = (
  ID: number,
  station: number,
  LocationName: string,
  Price: number,
  overrides?: Partial<StationFee>,
): StationFee => ({
  ID,
  LocationID: station,
  LocationName,
  LocationAddress: 'Quốc lộ 1A',
  Price,
  Quantity: 1,
  Note: '',
  IsApproved: false,
  ...overrides,
})

/** What every trip that has begun has cost on the road so far. `kind`: 38 a delivery trip, 39 one with containers. */
export const paidOnTheRoad = (trip: number, kind: 38 | 39 = 38) => ({
  TotalTroubleCost: 250_000,
  TotalTroubleApprovedCost: 150_000,
  TotalStationPrice: 120_000,
  TotalStationApprovedPrice: 120_000,
  ListTrouble: [
    {
      ID: trip * 100 + 1,
      GroupOfTroubleID: kind * 10,
      GroupOfTroubleName: 'Bốc xếp',
      Cost: 150_000,
      ApprovedCost: 150_000,
      Description: 'Hai người, 3 tấn',
      Note1: '',
      ...costStates[costStatus.approved],
    },
    {
      ID: trip * 100 + 2,
      GroupOfTroubleID: kind * 10 + 2,
      GroupOfTroubleName: 'Vá vỏ',
      Cost: 100_000,
      Description: 'Bánh sau bên phải',
      ...costStates[costStatus.waiting],
    },
  ] as TroubleItem[],
  ListStation: [fee(trip * 100 + 11, 1, 'Trạm thu phí Trung Lương', 120_000, { IsApproved: true, IsAuto: true })],
})

/**
 * PHI-CHANG offers these as its `ListRoute`, and a cost belongs to a leg through `RouteID`.
 */
const legs: OperatingLeg[] = [
  { ID: 41, Name: 'Kho - Nhà phân phối' },
  { ID: 42, Name: 'Nhà phân phối - Bãi xe' },
]

/**
 * PHI-300 repeats these two by turns, even indexes taking the first, and gives each copy a
 * `VehicleID` of its own from 9000 to 9299.
 */
const targets = [
  { RegNo: '51C-884.12', DriverName: 'Phạm Văn Lành', VehicleID: 884, CUSDriverID: 4101, ConfirmCode: '7788' },
  { RegNo: '65C-031.77', DriverName: 'Huỳnh Thanh Sơn', VehicleID: 317, CUSDriverID: 4102, ConfirmCode: '' },
]

/**
 * Calls `make` with 0 to 299 and returns a new array each time, so lists built with it share no
 * rows unless `make` returns the same object.
 */
const many = <Row>(make: (i: number) => Row) => Array.from({ length: 300 }, (_, i) => make(i))
const usual = {
  state: 'running',
  done: 1,
  pickUps: [warehouses[0]],
  deliveries: shops.slice(0, 3),
} satisfies Partial<SampleTrip>

/** What is paid on the road, and goods that another vehicle takes over. */
export const costs: SampleTrip[] = [
  {
    ...usual,
    code: 'PHI-1',
    driver: 'costs',
    settings: { IsMobileTroubleByLocation: true },
    fields: { ListMasterRefer: targets },
    adjust(record) {
      // These are the record's own row objects, so assigning to them below changes the trip
      // itself.
      const [first, second] = record.ListTrouble!
      // With a single pick-up, index 1 is the first delivery.
      const { ID, LocationName } = record.ListLocation[1]
      Object.assign(first, { OPSLocationID: ID, LocationName })
      Object.assign(second, { OPSLocationID: ID, LocationName })
      // The copies are made after the stop was assigned, so they belong to it too. The first
      // replaces the approved state with the rejected one, while the second keeps it. Offsets 5
      // and 6 stay clear of the IDs in use: trip 5 has costs 501 and 502, gains 506 and 507, and
      // its fees are 511 and 512.
      record.ListTrouble!.push(
        {
          ...first,
          ID: first.ID + 5,
          Cost: 400_000,
          ApprovedCost: 0,
          Description: 'Không có hóa đơn',
          Note1: 'Thiếu chứng từ',
          ...costStates[costStatus.rejected],
        },
        {
          ...first,
          ID: first.ID + 6,
          GroupOfTroubleName: 'Phụ cấp đêm',
          GroupOfTroubleDefindCostID: 3,
          Cost: 60_000,
          ApprovedCost: 60_000,
          Description: '',
        },
      )
      // No `IsApproved` is passed, so this fee stays unapproved beside the approved one.
      record.ListStation!.push(fee(record.ID * 100 + 12, 2, 'Trạm thu phí Cai Lậy', 35_000, { Note: 'Vé giấy' }))
    },
  },
  {
    ...usual,
    code: 'PHI-2',
    driver: 'costs',
    state: 'completed',
    fields: { IsTroubleApproved: true, IsMobileTruckDisableStationAction: true },
  },
  {
    ...usual,
    code: 'PHI-CHANG',
    driver: 'legs',
    site: 'mekong',
    settings: { IsMobileTroubleByRoute: true, IsMobileAllowDriverRatingTripComplete: true },
    fields: {
      ListRoute: legs,
      ListMasterRefer: targets,
      IsMobileTruckAllowCoLoadMultiple: true,
      IsMobileTruckAllowCoLoadByDelivery: true,
    },
    // Ties the first cost to leg 41 and leaves the second without a leg.
    adjust: ({ ListTrouble }) => Object.assign(ListTrouble![0], { RouteID: legs[0].ID }),
  },
  {
    ...usual,
    code: 'PHI-300',
    driver: 'costsmany',
    fields: { ListMasterRefer: many(i => ({ ...targets[i % 2], VehicleID: 9000 + i })) },
    adjust(record) {
      const [first] = record.ListTrouble!
      const long =
        'Phí gửi xe qua đêm tại bãi của nhà phân phối khu vực đồng bằng sông Cửu Long, có thu thêm phụ phí ngày lễ'
      // What isn't overridden, such as the approved state, comes from the first cost. Amounts rise
      // by one from 1,234,567,890, so the rows can be told apart despite their identical text.
      record.ListTrouble = many(i => ({
        ...first,
        ID: first.ID + i,
        GroupOfTroubleName: long,
        Cost: 1_234_567_890 + i,
        Description: long,
      }))
      // The factor is 1000 here because 300 fees would outgrow a block of 100: trip 5 gets 5000 to
      // 5299, short of trip 6 at 6000.
      record.ListStation = many(i => fee(record.ID * 1000 + i, 1, `${long} ${i + 1}`, 120_000 + i, { Note: long }))
    },
  },
]
