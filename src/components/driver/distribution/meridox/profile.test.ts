import { beforeEach, expect, test, vi } from 'vitest'
import { stopKind, stopStatus } from '@/records/distribution'
import { session as user } from '@/services/session/session'
import type { StopStep } from '@/trips/stop/stop-session'
import { takeAt, type Given } from '../../../../../tests/take-at'
import { meridox } from './profile'

const { met } = vi.hoisted(() => ({ met: [] as string[] }))
vi.mock('./tasks', async load => ({ ...(await load<object>()), tasks: new Proxy({}, { get: (_, name: string) => () => Promise.resolve(met.push(`→ ${name}`) > 0) }) }))

beforeEach(() => {
  met.length = 0
  user.userInfo.Email = 'tam@mekong.example'
})

const { pickUp, stand } = stopKind
const { planned, left } = stopStatus
const last = { others: [{ DITOLocationStatusID: left }] }
const fed = { CATLocationFromID: 5, CATLocationToID: 1 }
const order = (OrderID: number, HasUpload = true) => ({ ...fed, OrderID, HasUpload })
const pickUpFirst = 'Vui lòng thao tác vào và ra điểm lấy hàng của điểm giao này.'
const agreed = ['Xác nhận rời điểm?', '✓ locationleave']

/** Only what differs from the general stop. */
test.each<[StopStep, string, Given, ...string[]]>([
  [
    'locationcome', 'after a pick-up that comes later in the trip', { others: [{ ID: 5, LocationID: 5, SortOrder: 8, LocationType: pickUp, DITOLocationStatusID: planned }], lines: [fed] },
    pickUpFirst,
  ],
  ['locationcome', 'without a seal or a code', { stop: { IsConstraintSealCome: true, IsQRCodeComeConstraint: true } }, 'Xác nhận đến điểm?', '✓ locationcome'],
  ['locationleave', 'with goods that are still on board', { trip: { IsMobileTruckUsingBarcode: true }, lines: [{ ...fed, DITOGroupProductStatusID: 218 }] }, '→ quickGoods'],
  ['locationleave', 'with cash that nobody has confirmed', { stop: { IsMobileTruckConfirmCODDelivery: true } }, ...agreed],
  [
    'locationleave', 'with freight, also where orders are paid one by one',
    { trip: { IsMobileTruckConfirmCODDeliveryPerOrder: true }, stop: { IsMobileTruckConstraintDirectPayment: true } },
    'Vui lòng xác nhận thu tiền trước khi rời điểm.', '→ locationConfirmDirectPayment',
  ],
  [
    'locationleave', 'without the papers of one order', { trip: { IsMobilePODLocationLeave: true }, lines: [order(1), order(2, false)] },
    'Vui lòng chụp hình chứng từ trước khi rời điểm giao.', '→ confirmDelivery7pkView1',
  ],
  [
    'locationleave', 'without any order', { trip: { IsMobilePODLocationLeave: true }, lines: [] },
    'Vui lòng chụp hình chứng từ trước khi rời điểm giao.', '→ confirmDelivery7pkView1',
  ],
  ['locationleave', 'with all papers', { trip: { IsMobilePODLocationLeave: true }, lines: [order(1), order(1, false), order(2)] }, '✓ locationleave'],
  ['locationleave', 'from the last stop', { trip: { IsMobileTruckEmpty: true }, ...last }, 'Xác nhận điểm cuối', '✓ locationleave'],
  ['locationleave', 'from the last stop, which is not loaded yet', { trip: { IsMobileTruckEmpty: true, IsMobileLoadingTime: true }, ...last }, ...agreed],
  ['locationcome', 'at the yard of a rented truck', { stop: { LocationType: stand, TypeOfTOLocationID: 666 }, trip: { IsRental: true } }, 'Vui lòng ghi nhận ca làm việc trước khi kết thúc chuyến.', '→ onReCordWorkingTime'],
])('%s %s', async (step, _, given, ...expected) => {
  expect(await takeAt(meridox, met, step, given)).toEqual(expected)
})
