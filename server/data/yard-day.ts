/*
 * Lays out the trips of a sample container driver, with every start counted from one `now`. A trip
 * is a list of visits, pairs of a kind of stop and a place, which `exported` and `imported` build
 * from an index and `inYard` can wrap in trailer stops. What a trip asks beyond that comes from
 * the tables or from an `adjust` function that changes the built record in place. Some of those
 * functions address stops by position, so they fit only the visits they are paired with here.
 */
import { freeContainer, stopKind } from '../../src/records/container.ts'
import type { ContainerPlan, Visit } from './container.ts'
import { ownFleet } from './company.ts'
import { shops, stands, warehouses, type Place } from './places.ts'

const hours = 3_600_000

/** Where empty containers come from and go back to, and the port. Lookup lists name them by the same numbers. */
const depot = (id: number, code: string, name: string, address: string, lat: number, lng: number): Place => ({
  id,
  code,
  name,
  address,
  lat,
  lng,
  phone: '0908601601',
})
/**
 * The visits choose between these by `i % 2`, so a third depot would not be used until that
 * changes.
 */
export const depots = [
  depot(601, 'DP1', 'Depot Cát Lái', 'Nguyễn Thị Định, TP. Thủ Đức, TP. Hồ Chí Minh', 10.7589, 106.7937),
  depot(602, 'DP2', 'Depot Trường Thọ', 'Đường số 2, TP. Thủ Đức, TP. Hồ Chí Minh', 10.8386, 106.7561),
]
/**
 * Kept under a name of its own because exports end here and imports begin here; it is also the
 * first entry of `ports`.
 */
export const port = depot(603, 'CCU', 'Cảng Cái Cui', 'Quốc lộ Nam Sông Hậu, Cái Răng, Cần Thơ', 9.9731, 105.8379)
export const ports = [port, depot(604, 'TNC', 'Cảng Trà Nóc', 'Lê Hồng Phong, Bình Thủy, Cần Thơ', 10.1021, 105.7108)]

/**
 * An export fetches an empty container, loads it and takes it to the port: `exported(3)` visits
 * `depots[1]`, `warehouses[3]` and `port`. The `i % 4` needs at least four warehouses, or the
 * place would be undefined.
 */
const exported = (i: number): Visit[] => [
  ['takeEmpty', depots[i % 2]],
  ['load', warehouses[i % 4]],
  ['deliver', port],
]
/**
 * An import goes the other way: `imported(2)` loads at the port, delivers to `shops[2]` and
 * returns the empty container to `depots[0]`. The index may be higher than the number of shops, as
 * it wraps.
 */
const imported = (i: number): Visit[] => [
  ['load', port],
  ['deliver', shops[i % shops.length]],
  ['returnEmpty', depots[i % 2]],
]
/**
 * Puts two stops before the trip and two after it. `exported(0)` becomes seven: start, trailer,
 * empty container, load, deliver, trailer left, end. The delivery at the port is then at index 4,
 * which is the stop that `putsDown` changes, so a stop added in front has to be matched there.
 */
const inYard = (trip: Visit[]): Visit[] => [
  ['start', stands[0]],
  ['takeTrailer', stands[0]],
  ...trip,
  ['leaveTrailer', stands[1]],
  ['end', stands[1]],
]

/**
 * `adjust` is optional in a plan; without the undefined case its type can give the functions below
 * their parameter types.
 */
type Adjust = NonNullable<ContainerPlan['adjust']>

/** The container is put down at the port, and the trailer goes back to the yard. */
const putsDown: Adjust = ({ ListLocation: stops, ListContainer: [{ ID, ContainerNo }] }) =>
  void Object.assign(stops[4], { IsHewDown: true, ListContainerBreakHew: [{ OPSContainerID: ID, ContainerNo }] })

/** The driver says which port the containers really go to, and scans the codes of the docks. */
const asksAtPort: Adjust = ({ ListLocation: stops }) => {
  // Both flags are written on each stop, so yard and depot stops get an explicit false and not a
  // missing value.
  for (const stop of stops) {
    const isDelivery = stop.isCheck === stopKind.delivery
    Object.assign(stop, {
      IsShowScanQRCode: isDelivery || stop.isCheck === stopKind.pickUp,
      IsUpdateDeliveryStatus: isDelivery,
    })
  }
}

/** Every line is scanned where it is loaded, and where it is delivered. */
const scansGoods: Adjust = ({ ListGroupProduct }) => {
  for (const line of ListGroupProduct)
    Object.assign(line, { ConstraintBarCodeStatusID: 1, ConstraintBarCodeDeliveryStatusID: 1 })
}

/** Goods of several orders in each container are counted, weighed, photographed and given back. */
const countsGoods: Adjust = ({ ListLocation: stops, ListGroupProduct: lines }) => {
  // Fits the visits of the plan that uses it: index 0 is the warehouse where goods are loaded,
  // index 1 the shop where they are unloaded. The return of the empty container at index 2 stays
  // as it is.
  Object.assign(stops[0], { IsGroupProductLoad: true })
  Object.assign(stops[1], {
    IsGroupProduct: true,
    IsGroupProductUnLoad: true,
    ConfirmCode: '2468',
    ActionConfigs: ['ReturnSameOrder', 'ReturnSameOrder_RequireRequest'],
  })
  // Runs over a copy, since pushing to the list being looped over would never end. Each line gets
  // a twin in the same container with the next order number, so an order code X gains X-B with 120
  // planned. The step of 5 has to lead to ids that no other line has.
  for (const line of [...lines])
    lines.push({
      ...line,
      ID: line.ID + 5,
      OrderID: line.OrderID + 1,
      OrderCode: `${line.OrderCode}-B`,
      QuantityPlan: 120,
    })
}

/** What new trips are, and ask of their driver. */
// prettier-ignore
const newTrips: Omit<ContainerPlan, 'state' | 'start' | 'visits'>[] = [
  { fields: { StartStatusID: 2, StartStatusName: 'Xe sẵn sàng' } },
  { fields: { StartStatusID: 1, StartStatusName: 'Đang chờ chuyến trước', IsBreakRomooc: true, TripType: 'Cắt mooc' } },
  { fields: { IsMobileContQuickStart: true, Is2Container: true, TripType: 'Kẹp' }, containers: 2 },
  { fields: { IsMobileContDisableReject: true, IsContainerDown: true, TripType: 'Hạ cont' } },
  { fields: { IsContainerSwap: true, IsContainerDown: true, TripType: 'Swap & Hạ cont', IsContainerBorrowEmpty: true } },
  { fields: { IsMasterRepair: true, StatusOfAssetTimeSheetID: 196, StatusOfAssetTimeSheetName: 'Sửa chữa romooc' }, containers: 0 },
]

/** What accepted trips ask for before they start, and at their stops. */
const acceptedTrips: Omit<ContainerPlan, 'state' | 'start'>[] = [
  {
    visits: inYard(exported(0)),
    adjust: putsDown,
    fields: {
      IsMobileConstraintKM: true,
      IsMobileContAllowDriverToChangeSubDriver: true,
      IsMobileContAllowDriverToChangeLoadingDriver: true,
      IsMobileContShowListOrder: true,
    },
  },
  { visits: exported(1), fields: { RomoocID: 1, RomoocRegNo: '' } },
  { visits: imported(2), lacks: 'trailer' },
  { visits: exported(3), lacks: 'stock' },
  {
    visits: imported(4),
    fields: {
      IsMobileContEmpty: true,
      IsMobileContDisableReject: true,
      VendorOfVehicleID: ownFleet.id,
      VendorShortName: ownFleet.name,
    },
  },
  {
    visits: [
      ['load', port],
      ['inspect', stands[2]],
      ['deliver', shops[2]],
      ['returnEmpty', depots[0]],
    ],
    fields: {
      IsMobileInspectionCheck: true,
      IsMobileContDeliveryConfirm: true,
      IsMobileContUsingBarcode: true,
      IsMobileContUsingBarcodeToDelivery: true,
      IsMobileContScanBarcodeBeforeLeaveLocationStock: true,
      IsMobileContScanBarcodeBeforeLeaveLocationDelivery: true,
    },
    // A plan takes one `adjust`, so the two are joined here. One changes stops and the other goods
    // lines, so their order does not matter.
    adjust(record) {
      asksAtPort(record)
      scansGoods(record)
    },
  },
]

/** One container driver's trips. The same for everybody, at any hour. */
export function yardDay(now = Date.now()): ContainerPlan[] {
  // In the lists that alternate, even places are exports using `depots[0]` and odd ones imports
  // using `depots[1]`. New trips start 3 to 23 hours ahead, accepted ones from the table 2 to 27,
  // and the free ones 2, 3 and 4, with 1, 2 and 1 containers. Table entries are spread last, so
  // their `containers` and `fields` are kept. Completed trips go back 14 to 157 hours, the paid
  // ones 20 to 53 days.
  return [
    {
      state: 'running',
      visits: inYard(exported(0)),
      start: now - 3 * hours,
      done: 2,
      fields: {
        IsMobileShowDrivingLicence: true,
        IsMobileShowAssetLicence: true,
        IsMobileShowCustomerContract: true,
        TypeOfPrintTOMaster: 'GiayVanTai',
        IsHasOrderDocument: true,
        IsMobileContAllowToChangeRomooc: true,
        IsRunningMaster1: true,
        IsMobileContAllowToStop: true,
        IsMobileBackgroundGPS: true,
        IsMobileConstraintKM: true,
        KMStart: 128_400,
        IsMobileContShowListOrder: true,
        IsMobileContShowOrderDetailGroupByOrder: true,
        PrintOrder: 'PhieuGiaoHang',
        IsMobileContAllowChangeSeaPortToWhenWrongPlan: true,
      },
      // `putsDown` fits because this trip also has the visits of `inYard(exported(0))`. The two
      // functions set different fields, so neither undoes the other.
      adjust(record) {
        putsDown(record)
        asksAtPort(record)
      },
    },
    ...newTrips.map((trip, i): ContainerPlan => ({
      state: 'new',
      visits: i % 2 ? imported(i) : exported(i),
      start: now + (3 + i * 4) * hours,
      ...trip,
    })),
    ...[freeContainer.refused, freeContainer.dropped, freeContainer.dropped].map((TypeOfTripID, i): ContainerPlan => ({
      state: 'free',
      visits: imported(i + 3),
      start: now + (2 + i) * hours,
      containers: 1 + (i % 2),
      fields: { TypeOfTripID, Code: '' },
    })),
    ...acceptedTrips.map((trip, i): ContainerPlan => ({
      state: 'accepted',
      start: now + (2 + i * 5) * hours,
      ...trip,
    })),
    ...Array.from({ length: 14 }, (_, i): ContainerPlan => ({
      state: 'completed',
      visits: i % 2 ? imported(i) : exported(i),
      start: now - (14 + i * 11) * hours,
      containers: 1 + (i % 2),
      fields: [{}, { IsContainerSwap: true, TripType: 'Swap' }, { IsBreakRomooc: true, TripType: 'Cắt mooc' }][i % 3],
    })),
    // What the yard duties have cost.
    ...Array.from({ length: 8 }, (): ContainerPlan => ({
      state: 'duty',
      visits: [['end', stands[0]]],
      start: now,
      containers: 0,
    })),
    {
      state: 'accepted',
      visits: [
        ['load', warehouses[1]],
        ['deliver', shops[1]],
        ['returnEmpty', depots[0]],
      ],
      start: now + 40 * hours,
      containers: 2,
      adjust: countsGoods,
      fields: {
        IsLCLConstraintTransfer: true,
        IsLCLConstraintBBGN: true,
        IsShowReceivedInvoiceNumber: true,
        IsShowDeliveredInvoiceNumber: true,
        IsTruckNotTonBBGN: true,
        IsMobileContShowGroupReturn: true,
        IsMobilePODLocationLeave: true,
        IsMobileContPODByOrder: true,
        IsMobileContPODByOrderWithContainerAndOrder: true,
      },
    },
    // Trips of the months before, for which the driver has been paid.
    ...Array.from({ length: 12 }, (_, i): ContainerPlan => ({
      state: 'completed',
      visits: i % 2 ? imported(i) : exported(i),
      start: now - (20 + i * 3) * 24 * hours,
    })),
  ]
}
