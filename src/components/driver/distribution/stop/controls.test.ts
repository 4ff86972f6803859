/*
 * Checks, in tables of cases, which buttons stand at a place of the stop's page, in which order
 * and in which state. Each row states only what differs from a plain delivery that is still
 * planned on a running trip. `captions` fills in the rest, asks `controlsOf` for the controls of
 * the place and turns each into one string. The whole list is compared, so an extra button or a
 * changed order fails a case just as a missing button does.
 */
import { expect, test } from 'vitest'
import { stopKind, stopStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import { session as user } from '@/services/session/session'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { newWork, type OrderWork } from '../../trip/orders/order-work'
import type { AtStop, StopRequests, StopVariant } from '../../trip/stop/stop-session'
import { controlsOf } from '../../trip/stop/controls'
import type { DeliveryPlace } from '../../trip/stop/delivery-tasks'
import { general } from './profile'

/**
 * What a case changes about the default stop. The fields `settings`, `tenant`, `requests` and
 * `lines` replace their defaults as a whole, while `trip` and `stop` are merged into theirs field
 * by field.
 */
interface Given {
  /**
   * Left out, it is the running page. The places of the footer stay empty for other variants, as
   * the case with `distribution_ran_detail` shows.
   */
  variant?: StopVariant
  trip?: Partial<DITOMaster>
  stop?: Partial<DITOLocation>
  /**
   * Without lines the list is empty, which is a case of its own: `canShowBarcodeButton` then still
   * offers the scan, whereas one line with `ConstraintBarCodeStatusID: 0` takes it away.
   */
  lines?: Partial<DITOGroupProduct>[]
  settings?: SysSetting
  tenant?: TenantSettings
  requests?: Partial<StopRequests>
  /**
   * Not a part of the session: it goes into the shared services, because `tracksPost()` takes no
   * argument and so cannot learn it from the session.
   */
  tracksPost?: boolean
  /**
   * Which part of the orders is on screen. For a delivery of the tenant `7pk`, any view but
   * `orders` swaps the buttons of `foot7pk` for those of `back7pk`.
   */
  view?: OrderWork['view']
}

/**
 * The cases use these names, not numbers, because the rules compare statuses by size as well as
 * for equality; the cases then follow the records if a value changes there.
 */
const { planned, arrived, loading, loaded, left, cancelled } = stopStatus
const pickUp = { LocationType: stopKind.pickUp }

/**
 * Builds a session from the case and writes each control as text: a tick in front if it is done,
 * brackets around the caption if it is disabled. Both can apply, so an arrival that is over and
 * cannot be taken back reads `✓ (VÀO)`, and one that can be taken back reads `✓ VÀO`.
 */
function captions(
  place: DeliveryPlace,
  { stop, trip, tracksPost, view = 'orders', variant = 'distribution_running_detail', ...given }: Given,
) {
  // These two objects are shared by all cases, so both flags are written on every call. The `!!`
  // turns a missing `tracksPost` into false and thereby clears what an earlier case has set.
  settingService.data.IsOraxel = user.userInfo.isMobilePOSTracking = !!tracksPost
  // The case is spread last and wins over the defaults. `SortOrder: 2` matters for yards: `Đổi
  // bãi` needs a value above 1, so the case of the first yard has to set 1 itself.
  const here = {
    ID: 1,
    SortOrder: 2,
    LocationType: stopKind.delivery,
    DITOLocationStatusID: planned,
    ...stop,
  } as DITOLocation
  // The empty objects are needed because the rules read `settings`, `tenant` and `requests`
  // without checking that they exist. `work`, `stop` and `trip` come after the spread, so a case
  // cannot replace them whole. The cast hides what is left out: a rule that reads a further nested
  // object needs a default for it here.
  const session = {
    variant,
    profile: general,
    settings: {},
    tenant: {},
    requests: {},
    lines: [],
    ...given,
    work: Object.assign(newWork(), { view }),
    stop: here,
    trip: { ListLocation: [here], ...trip },
  } as unknown as AtStop
  // Controls that are not shown are missing from the result, so an empty list means that the place
  // has no buttons at all, not that they are disabled.
  return controlsOf(session, place).map(
    ({ text, enabled, done }) => `${done ? '✓ ' : ''}${enabled ? text : `(${text})`}`,
  )
}

/**
 * Brings up `XÁC NHẬN COD` at a delivery. Its tick needs every payment confirmed: with two
 * payments of which the second has no status it stays off, and with the first one alone it is on.
 */
const cash = { trip: { IsMobileTruckConfirmCODDelivery: true } }
/**
 * Only the permission of the trip. The arrival can be taken back in the case that adds
 * `IsDockRegisterCancel`, and no longer once `IsPODUploaded` is added as well.
 */
const undo = { trip: { IsMobileAllowUndoComeIn: true } }
/**
 * A stop with timed loading in the given status. `more` is spread last, so it can add to the other
 * fields or replace them.
 */
const four = (DITOLocationStatusID: number, more = {}) => ({ IsMobileLoadingTime: true, DITOLocationStatusID, ...more })

// The status moves the one enabled button along the row: with timed loading, `arrived` enables
// `VÀO`, `loading` enables `RỜI` and `loaded` enables `ĐI`, while the steps before it keep their
// ticks. Yards have fewer steps, since nothing is loaded there.
test.each<[string, Given, string[]]>([
  ['before the arrival', {}, ['VÀO', '(RA)']],
  ['at the stop', { stop: { DITOLocationStatusID: arrived } }, ['✓ (VÀO)', 'RA']],
  [
    'with an arrival that can be taken back',
    { ...undo, stop: { DITOLocationStatusID: arrived, IsDockRegisterCancel: true } },
    ['✓ VÀO', 'RA'],
  ],
  [
    'with photos, which keep the arrival',
    { ...undo, stop: { DITOLocationStatusID: arrived, IsDockRegisterCancel: true, IsPODUploaded: true } },
    ['✓ (VÀO)', 'RA'],
  ],
  ['behind the driver', { stop: { DITOLocationStatusID: left } }, ['✓ (VÀO)', '✓ (RA)']],
  ['kept by the server', { stop: { DisableInOut: true } }, ['(VÀO)', '(RA)']],
  [
    'that is a yard, with views of its own for goods',
    { tenant: { Is7pk: true }, stop: { LocationType: stopKind.hub } },
    ['VÀO', '(RA)'],
  ],
  [
    'in the words of the trip',
    { trip: { ListMobileLocationActionConfig: [{ ActionType: 'locationcome', ButtonName: 'Check in' }] } },
    ['Check in', '(RA)'],
  ],
  ['at the yard to return to', { stop: { LocationType: stopKind.stand, TypeOfTOLocationID: 666 } }, ['VỀ BÃI']],
  ['with loading times', { stop: four(arrived) }, ['✓ (ĐẾN)', 'VÀO', '(RỜI)', '(ĐI)']],
  ['while goods are loaded', { stop: four(loading) }, ['✓ (ĐẾN)', '✓ (VÀO)', 'RỜI', '(ĐI)']],
  ['ready to go', { stop: four(loaded) }, ['✓ (ĐẾN)', '✓ (VÀO)', '✓ (RỜI)', 'ĐI']],
  [
    'at the first yard with loading times',
    { stop: four(arrived, { LocationType: stopKind.stand, TypeOfTOLocationID: 665 }) },
    ['✓ (ĐẾN)', 'RỜI BÃI'],
  ],
  [
    'of a tenant with words of its own',
    { tenant: { IsWiraf: true }, stop: four(loaded, { DisableInOut: true }) },
    ['✓ (VÀO)', '✓ (BẮT ĐẦU\nĐÓNG/DỠ HÀNG)', '✓ (KẾT THÚC\nĐÓNG/DỠ HÀNG)', '(RA)'],
  ],
  ['that nobody may take', { trip: { IsMobileTruckDisableLocationAction: true } }, []],
])('the steps of a stop %s', (_, given, expected) => {
  expect(captions('steps', given)).toEqual(expected)
})

/**
 * The switch on which the quantity and return buttons depend. It is not enough alone: the kind of
 * stop, its `ActionConfigs` and settings of the trip decide which of them appear.
 */
const quantities = { IsMobileTruckAllowChangeQuantity: true }
/**
 * A stop that the driver has reached, with the given rights. The returns of `takesBack` need this
 * status, and without arguments the list is empty, so that no right is granted.
 */
const atWork = (...ActionConfigs: string[]) => ({ DITOLocationStatusID: arrived, ActionConfigs })

// The cases with returns show how rights replace buttons. `ReturnSameOrder` removes `NHẬP SẢN
// LƯỢNG GIAO`, `ReturnOtherOrder` removes `HÀNG LẤY VỀ`, and with both rights the single button
// `THU HỒI` is left. A right ending in `_RequireRequest` beside the plain one does not hide the
// button.
test.each<[string, Given, string[]]>([
  ['a delivery to come', { stop: { ActionConfigs: ['Redelivery', 'CancelDelivery'] } }, ['HẸN GIAO', 'HỦY GIAO HÀNG']],
  ['with a request that is open', { stop: { ActionConfigs: ['Redelivery'] }, requests: { open: true } }, []],
  [
    'with a cancellation that is hidden',
    { stop: { ActionConfigs: ['CancelDelivery'], ListActionReturnToHideID: [2] } },
    [],
  ],
  [
    'whose redelivery needs approval',
    { stop: { ActionConfigs: ['Redelivery', 'Redelivery_RequireRequest'] } },
    ['HẸN GIAO'],
  ],
  [
    'one of whose ways needs none',
    { stop: { ActionConfigs: ['Redelivery', 'DeliveryFail', 'Redelivery_RequireRequest'] } },
    ['HẸN GIAO'],
  ],
  ['with quantities', { trip: quantities, stop: atWork() }, ['NHẬP SẢN LƯỢNG GIAO', 'HÀNG LẤY VỀ']],
  [
    'with returns on the same order',
    { trip: quantities, stop: atWork('ReturnSameOrder') },
    ['HÀNG LẤY VỀ', 'NHẬP SẢN LƯỢNG TRẢ VỀ'],
  ],
  [
    'with returns on another order',
    { trip: quantities, stop: atWork('ReturnOtherOrder', 'ReturnOtherOrder_RequireRequest') },
    ['NHẬP SẢN LƯỢNG GIAO', 'THU HỒI KHÁC ĐƠN'],
  ],
  ['with both', { trip: quantities, stop: atWork('ReturnSameOrder', 'ReturnOtherOrder') }, ['THU HỒI']],
  [
    'a pick-up',
    { trip: quantities, stop: { ...pickUp, ...atWork('CancelPickup') } },
    ['HỦY NHẬN HÀNG', 'NHẬP SẢN LƯỢNG NHẬN'],
  ],
  [
    'a pick-up counted by its customers',
    { trip: { ...quantities, IsMobileTruckStockGetByProductDelivery: true }, stop: pickUp },
    [],
  ],
  [
    'postal bags to scan',
    { trip: { IsMobileTruckAllowScanBD10: true }, settings: { IsMobileTruckAllowScanBD10: true } },
    ['SCAN BD6/BD13', 'SCAN BD10', 'BỎ QUA'],
  ],
  [
    'postal bags that were forgotten',
    { trip: { IsMobileTruckAllowScanBD10: true }, stop: { DITOLocationStatusID: left } },
    ['SCAN BD10 BỔ SUNG', 'DANH SÁCH BD10'],
  ],
  [
    'a postal stop that was skipped',
    { trip: { IsMobileTruckAllowScanBD10: true }, stop: { DITOLocationStatusID: cancelled } },
    ['THAO TÁC LẠI ĐIỂM'],
  ],
  [
    'a code that was asked for',
    { stop: { OTPRun: 1, HasActiveActionRequestConfirmOTP: true } },
    ['(NHẬP MÃ XÁC NHẬN GIAO HÀNG)'],
  ],
  [
    'roll cages, one confirmed',
    {
      stop: {
        DITOLocationStatusID: arrived,
        ListRollCage: [
          { Code: 'A', StatusID: 22 },
          { Code: 'B', StatusID: 1 },
        ],
      },
    },
    ['DANH SÁCH ROLL CAGE ĐÃ GIAO'],
  ],
  [
    'a dock',
    {
      tenant: { IsRWQVixta: true },
      stop: { DITOLocationStatusID: loading, IsShowScanQRCode: true, IsShowScanQRCodeOUT: true },
    },
    ['SCAN QR CODE VÀO KHO', 'SCAN QR CODE RA KHO'],
  ],
  [
    'a yard',
    {
      trip: { ...quantities, IsMobileTruckUseEPOD: true },
      stop: { LocationType: stopKind.stand, DITOLocationStatusID: arrived },
    },
    [],
  ],
  ['a repair', { trip: { ...quantities, IsMasterRepair: true } }, []],
  ['a tenant with views of its own', { trip: quantities, tenant: { Is7pk: true } }, []],
  [
    'a tenant that only registers',
    { trip: quantities, settings: { IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister: true } },
    [],
  ],
])('what can be done at a stop: %s', (_, given, expected) => {
  expect(captions('actions', given)).toEqual(expected)
})

/**
 * The full row of photos for a trip that asks for neither the camera alone nor QR codes.
 */
const icons = ['Tải ảnh', 'Chụp ảnh', 'Xem ảnh']
/** A delivery whose orders are closed one by one. */
const orders: Given = { tenant: { Is7pk: true }, lines: [{ OrderID: 1 }] }
/**
 * Empties the places that ask `registersOnly`. Photos of the tenant with `IsQuillbert` are the
 * exception, since their condition looks at the type of the place instead.
 */
const registers = { IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister: true }

// Here each row names its place too, since the table covers several. Where a place is expected to
// be empty, either its own condition can fail, as for `foot` on a finished trip, or each single
// button can be hidden, as for `foot` with an open request.
test.each<[DeliveryPlace, string, Given, string[]]>([
  [
    'photos',
    'camera only',
    { trip: { IsMobileImageConstraintCamera: true, IsMobileTruckAllowInputQrCode: true } },
    ['Chụp ảnh', 'Xem ảnh', 'Chụp QR', 'Ảnh QR'],
  ],
  ['photos', 'postal tracking', { tracksPost: true }, []],
  ['photos', 'registers only', { settings: registers }, []],
  [
    'photos',
    'registers only, but photographs all the same',
    { settings: registers, tenant: { IsQuillbert: true } },
    icons,
  ],
  ['photos', 'a place without photos', { tenant: { IsQuillbert: true }, stop: { TypeOfTOLocationID: 332 } }, []],

  [
    'goods',
    'scans at a stock place',
    { trip: { IsMobileTruckUsingBarcode: true }, stop: { IsStock: true, DITOLocationStatusID: arrived } },
    ['QUÉT HÀNG HÓA'],
  ],
  [
    'goods',
    'nothing left to scan',
    {
      trip: { IsMobileTruckUsingBarcode: true },
      stop: { IsStock: true, DITOLocationStatusID: arrived },
      lines: [{ ConstraintBarCodeStatusID: 0 }],
    },
    [],
  ],
  ['goods', 'not yet there', { trip: { IsMobileTruckUsingBarcodeToDelivery: true } }, []],

  ['place', 'a yard that can be changed', { stop: { LocationType: stopKind.stand } }, ['Đổi bãi', 'Cập nhật vị trí']],
  [
    'place',
    'the first yard',
    { stop: { LocationType: stopKind.stand, SortOrder: 1, Lat: 10, Lng: 106 } },
    ['(Cập nhật vị trí)'],
  ],

  [
    'orderLine',
    'orders that stand for themselves',
    { trip: quantities, stop: pickUp, settings: { IsMobileTruckShowOrderGroup: true } },
    ['Nhập SL nhận'],
  ],
  ['orderLine', 'orders in the columns of the tenant', { trip: quantities, stop: pickUp }, []],

  [
    'actions',
    'cash of which one order still says nothing',
    { ...cash, stop: { ListPaymentDirect: [{ OrderID: 1, StatusOfOrderDirectPaymentID: 2 }, { OrderID: 2 }] } },
    ['XÁC NHẬN COD'],
  ],
  [
    'actions',
    'cash that is settled',
    { ...cash, stop: { ListPaymentDirect: [{ OrderID: 1, StatusOfOrderDirectPaymentID: 2 }] } },
    ['✓ XÁC NHẬN COD'],
  ],

  ['foot', 'requests', { requests: { any: true } }, ['XEM PHÍ TRẠM', 'NHẬP PHÍ PHÁT SINH', 'XEM ĐỀ NGHỊ']],
  ['foot', 'an open request', { stop: { IsHasActiveActionRequest: true } }, []],
  [
    'foot',
    'an inspection that was passed',
    { stop: { IsInspectionStand: true, DITOLocationStatusID: arrived, HubStatusID: 2 } },
    ['Kết quả kiểm hóa: Đạt'],
  ],
  ['foot', 'a trip that is over', { variant: 'distribution_ran_detail' }, []],

  [
    'steps7pk',
    'a plain pick-up',
    { tenant: { Is7pk: true }, stop: { ...pickUp, DITOLocationStatusID: arrived } },
    ['Xác nhận đã nhận hàng'],
  ],
  [
    'steps7pk',
    'a scheduled one, in the dock',
    {
      tenant: { Is7pk: true },
      stop: { ...pickUp, ScheduleRun: 1, DockStatusID: 1, DITOLocationStatusID: arrived },
      lines: [{ ConfirmStatusID: 2 }],
    },
    ['Xác nhận rời kho'],
  ],
  [
    'foot7pk',
    'goods that nobody has released',
    {
      tenant: { Is7pk: true },
      stop: { ...pickUp, ScheduleRun: 1, DockStatusID: 1, DITOLocationStatusID: arrived },
      lines: [{}],
    },
    ['Xác nhận nhận hàng'],
  ],
  [
    'foot7pk',
    'a delivery',
    { ...orders, trip: { IsMobileCancelDelivery: true } },
    ['Vào điểm', 'Giao hàng sau', 'Hủy giao'],
  ],
  [
    'foot7pk',
    'a delivery whose orders all wait for the dispatcher',
    { ...orders, lines: [{ StatusActionRequestID: 10 }] },
    ['Vào điểm', '(Giao hàng sau)'],
  ],
  [
    'foot7pk',
    'a hub',
    { ...orders, stop: { IsLocationHub: true, DITOLocationStatusID: arrived } },
    ['Xác nhận giao hàng'],
  ],
  ['foot7pk', 'orders that are being closed', { ...orders, view: 'deliver' }, []],
  ['back7pk', 'orders that are being closed', { ...orders, view: 'deliver' }, ['Quay lại']],
])('the controls of %s: %s', (region, _, given, expected) => {
  expect(captions(region, given)).toEqual(expected)
})
