/*
 * Plays drivers at a stop and checks what has to be settled there before arrival or departure:
 * seals, roll cages, the result of an inspection, and the sales orders released by the stock. Most
 * tests open the real stop screen through `openStop` and compare the posted actions as short
 * strings. The sales orders are checked without that screen, by calling `driverCheckSO` with a
 * session made by hand. Faults are set on the tenant right before the post they should hit.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { tripID } from '../../../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { tapTimer } from '@/services/tap-timer'
import type { AtStop } from '../../../trip/stop/stop-session'
import { driverCheckSO } from './sales-orders'

/** Opens the stop that a sample driver has come to, or comes to next. */
async function openStop(as: string, code: string, place: number, more: Partial<DITOLocation> = {}) {
  // Stop IDs are the trip's ID times 100 plus the place, so place 2 of a trip with ID 7 is stop
  // 702.
  const ID = tripID(code) * 100 + place
  const app = await openApp('distribution_showStatusLocation', {
    as,
    params: { ID },
    // `more` is written over the stop in the driver's first trip, which must therefore be the trip
    // that `code` names, or `find` has no result.
    prepare: tenant =>
      Object.assign(
        driversTrips(tenant, as)[0].record.ListLocation.find(stop => stop.ID === ID)!,
        more,
      ),
  })
  const { user, tenant } = app
  const tap = async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  // Uses the last text field, that of the topmost dialog, and sends with Enter instead of a
  // button.
  async function enter(code: string) {
    const field = (await screen.findAllByRole('textbox')).at(-1)!
    await user.clear(field)
    await user.type(field, `${code}{Enter}`)
  }
  // Shows each post as its action and the first given of `InputString`, `ListString1` and
  // `ListID`. A cage posted with `ListString1` null and `ListID` [8102] reads "scanRollCage 8102";
  // an action with none of them is its bare name.
  const posted = () =>
    postedActions(tenant).map(({ ActionType, ListID, ListString1, InputString }) =>
      [ActionType, InputString ?? ListString1 ?? ListID].flat().filter(Boolean).join(' '),
    )
  return { ...app, tap, enter, posted }
}

// Lower case is refused on arrival and blanks around the code are dropped. The seal of the arrival
// cannot serve again for the way on.
test('the seal that a truck comes with has to be the expected one; the next one is put down before it leaves', async () => {
  const { tap, enter, posted } = await openStop('seals', 'SEAL-1', 2, { IsQRCodeComeConstraint: true })
  await tap('VÀO')
  await enter('sg240718')
  await screen.findByText('Số seal không hợp lệ tại điểm giao này.')
  await tap('OK')
  await enter('  SG240718 ')
  // The refused seal has left no trace: it was turned down before anything was posted.
  await waitFor(() => expect(posted()).toEqual(['locationcome']))

  await tap('RA')
  await screen.findByText('Danh sách số seal cho điểm giao kế tiếp')
  await enter(' ')
  await screen.findByText('Vui lòng quét hoặc nhập tay số seal trước.')
  await tap('OK')
  await enter('SG240718')
  await screen.findByText('đã được dùng', { exact: false })
  await tap('OK')
  // The departure has ended with the refusal.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // The departure has to be started again from its button, and it asks for the seal anew.
  await tap('RA')
  await enter('SG240719')
  // The used seal was posted and refused by the server, so it stands in the list, unlike the wrong
  // one on arrival.
  await waitFor(() =>
    expect(posted()).toEqual(['locationcome', 'scanSealOut SG240718', 'scanSealOut SG240719', 'locationleave']),
  )
})

test('a seal that the office puts right while the driver stands there is accepted at once', async () => {
  const { tap, enter, posted, tenant } = await openStop('seals', 'SEAL-1', 2)
  await tap('VÀO')
  await enter('SG9')
  await screen.findByText('Số seal không hợp lệ tại điểm giao này.')
  await tap('OK')
  // Changes the answer for the trip and not the open screen, so the same code can pass only if the
  // trip is read again. Index 1 is the stop at place 2.
  tenant.alter<DITOMaster>('Distribution_Item', trip => {
    trip.ListLocation[1].SealIn = 'SG9'
    return trip
  })
  await enter('SG9')
  await waitFor(() => expect(posted()).toEqual(['locationcome']))
})

test('a roll cage is put down as soon as its code is read', async () => {
  const { tap, enter, posted, tenant } = await openStop('cages', 'CAGE-1', 2)
  await tap('DANH SÁCH ROLL CAGE')
  await enter('RC-9')
  await screen.findByText('ID Roll Cage không hợp lệ ở điểm giao này.')
  await tap('OK')
  // Copying fills the field without posting; the code goes out with the button that adds it.
  await tap('Chép vào ô nhập RC-8102')
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1 })
  tapTimer.isTapped = false
  await tap('Thêm')
  await tap('OK')
  // A refused post can be sent again.
  expect(screen.getByPlaceholderText<HTMLInputElement>('Nhập tay ID Roll Cage').value).toBe('RC-8102')
  // The cage is marked when the server accepts the post, so a refusal must leave it unmarked.
  expect(screen.queryByText('Đã giao')).toBeNull()
  await enter('RC-8102')
  await screen.findByText('Đã giao')
  // The refused post is listed too, which is why the same cage appears twice.
  expect(posted()).toEqual(['scanRollCage 8102', 'scanRollCage 8102'])
  await tap('Xác nhận')
  await screen.findByText('DANH SÁCH ROLL CAGE ĐÃ GIAO')
})

// The stop starts with its unloading already timed and one cage not handed over, which blocks the
// departure until the cage is scanned.
test('cages can still be handed over after a timed unloading, since the departure waits for them', async () => {
  const unloaded = { IsMobileLoadingTime: true, DITOLocationStatusID: 225, ListRollCage: [{ ID: 1, Code: 'RC-1' }] }
  const { tap, enter, posted } = await openStop('cages', 'CAGE-1', 2, unloaded)
  await tap('ĐI')
  await screen.findByText('Chưa bàn giao đủ Roll cage không được phép rời điểm.')
  await tap('OK')
  await tap('DANH SÁCH ROLL CAGE')
  await enter('RC-1')
  await screen.findByText('Đã giao')
  await tap('Xác nhận')
  await tap('ĐI')
  await tap('Đồng ý')
  await waitFor(() => expect(posted()).toEqual(['scanRollCage 1', 'locationleave']))
})

// RC-7201 is already stored with the stop, so scanning it again is a duplicate. The three new
// codes live in the list until they are confirmed.
test('cages taken back go out as one list, and wait for it', async () => {
  const { tap, enter, posted } = await openStop('cages', 'CAGE-1', 2)
  await tap('DANH SÁCH ROLL CAGE TRẢ VỀ')
  await enter('RC-7201')
  await screen.findByText('ID Roll Cage đã được quét.')
  await tap('OK')
  for (const code of ['RC-1', 'RC-2', 'RC-3']) await enter(code)
  // The server knows the first alone.
  for (const code of ['RC-1', 'RC-7201']) {
    await tap(`Xóa ${code}`)
    await tap('Đồng ý')
    await waitFor(() => expect(screen.queryByText(code)).toBeNull())
  }
  // Removing RC-1 posted nothing, as it had never been sent; only the stored cage needs a deletion
  // on the server.
  expect(posted()).toEqual(['deleteRollCageReturn 7201'])
  await tap('Đóng')
  await screen.findByText(/^Roll cage trả về vừa quét chưa được gửi/)
  await tap('OK')
  // RC-2 and RC-3 are back in the reopened list although the server has not heard of them, because
  // the unsent cages are kept for the session.
  await tap('DANH SÁCH ROLL CAGE TRẢ VỀ')
  await tap('Xác nhận')
  // The first post is the deletion from before, so it is skipped.
  await waitFor(() => expect(posted().slice(1)).toEqual(['scanRollCageReturn RC-2 RC-3']))
})

// The answer is held back for a second, so the list closes while the post is still on its way. The
// cages are not stored yet at that moment, but a reminder to send them would be wrong.
test('who closes the list while his cages go out is not told to send them', async () => {
  const { tap, enter, posted, tenant } = await openStop('cages', 'CAGE-1', 2)
  await tap('DANH SÁCH ROLL CAGE TRẢ VỀ')
  await enter('RC-1')
  tenant.answer('Distribution_Action', { fault: 'late', seconds: 1, times: 1 })
  await tap('Xác nhận')
  await tap('Đóng')
  // The whole list goes out, including the stored RC-7201, since posting a code twice does no
  // harm.
  await waitFor(() => expect(posted()).toEqual(['scanRollCageReturn RC-7201 RC-1']))
  expect(screen.queryByText(/^Roll cage trả về vừa quét chưa được gửi/)).toBeNull()
})

const loaded = { LocationType: 3, IsMobileLoadingTime: true, DITOLocationStatusID: 225 }
// Each row names the way in, the button to tap, a text that shows the end, the expected actions
// and an optional change to the stop. Leaving asks for the result and then carries on; the
// separate button stops after the update.
test.each<[string, string, string, string[], Partial<DITOLocation>?]>([
  ['the departure, which goes on by itself', 'RA', 'Siêu thị Bình An Quận 8', ['updateInspection', 'locationleave']],
  [
    'the departure that follows a timed loading',
    'ĐI',
    'Siêu thị Bình An Quận 8',
    ['updateInspection', 'locationleave'],
    loaded,
  ],
  ['its button', 'Cập nhật kết quả kiểm hóa', 'Kết quả kiểm hóa: Không đạt', ['updateInspection']],
])('the result of an inspection is asked for by %s', async (_, button, shown, expected, stop) => {
  const { user, tap, tenant } = await openStop('inspected', 'KIEM-HOA-1', 2, stop)
  await tap(button)
  // Tried without a choice first, which must be refused and post nothing.
  await tap('Cập nhật')
  await screen.findByText('Vui lòng chọn kết quả kiểm hóa trước.')
  await tap('OK')
  await user.click(screen.getByRole('option', { name: 'Không đạt' }))
  await tap('Cập nhật')
  await screen.findByText(shown)
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual(expected)
  expect(postedActions(tenant)[0]).toMatchObject({ HubStatusID: 1 })
})

/**
 * A line is released by default. Its `ID` is the order's, so two lines of one order share it; the
 * counts go by `OrderID` and are not affected.
 */
const line = (OrderID: number, CATLocationToID: number, more: Partial<DITOGroupProduct> = {}) => ({
  ID: OrderID,
  OrderID,
  CATLocationToID,
  ConfirmStatusID: 1,
  ...more,
})
/**
 * Goods agreed to stay on the vehicle. Their `ConfirmStatusID` of 0 would hold the driver up if
 * such lines were not left out of the waiting check.
 */
const kept = { StatusKeepInVehicleConfirmID: 3, ConfirmStatusID: 0 }

// In the row with goods kept on board, orders 1 and 2 come from the stock, which gives 2, while
// the question counts order 3 as well: 3 orders for places 1 and 2. "leaves 11" means that stop 11
// is then left by itself; "stays" means that it is loaded again without that.
test.each<[string, object, string[], string[]]>([
  ['before the arrival', { stop: { DITOLocationStatusID: 222 } }, ['Vui lòng thao tác đến điểm trước.'], []],
  [
    'before the checker has released all',
    { lines: [line(1, 1), line(2, 1, { ConfirmStatusID: 0 })] },
    ['Vui lòng chờ checker xác nhận bàn giao.'],
    [],
  ],
  [
    'in the words of one tenant',
    { lines: [line(2, 1, { ConfirmStatusID: undefined })], tenant: { IsBrumo: true } },
    ['Vui lòng chờ kho xác nhận ship hàng.'],
    [],
  ],
  [
    'with goods that stayed on board',
    { lines: [line(1, 1), line(1, 1), line(2, 1), line(3, 2, kept)] },
    [
      'Tổng số đơn bàn giao tại kho: 2',
      'Xác nhận nhận hàng',
      'Bạn có chắc đã nhận đủ 3 đơn cho 2 điểm giao?',
      'Đồng ý',
    ],
    ['leaves 11'],
  ],
  [
    'at a stock whose code is scanned on leaving',
    { stop: { ScheduleRun: 1 } },
    ['Xác nhận nhận hàng', 'Đồng ý'],
    ['stays'],
  ],
  [
    'without a position',
    { trip: { IsMobileActionConstraintGPSRunning: true } },
    ['Xác nhận nhận hàng', 'Đồng ý', 'Vui lòng bật GPS điện thoại để thao tác chức năng này.'],
    [],
  ],
])('sales orders are checked %s', async (_, { stop, trip, ...given }: { stop?: object; trip?: object }, road, done) => {
  // Any screen will do here, as the app is needed for its dialogs and its tenant alone.
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  tenant.answer('Distribution_Action', () => ({}))
  const ended: string[] = []
  // Holds just the fields that the check reads, hence the cast. `reload` notes whether the
  // departure was arranged, which works because `leavesByItself` is set before it is called.
  const session = {
    lines: [line(1, 1)],
    tenant: {},
    trip: { ID: 1, Code: 'DI1', ...trip },
    stop: { ID: 11, LocationID: 5, DITOLocationStatusID: 223, ...stop },
    ...given,
    reload: vi.fn(async () => void ended.push(session.leavesByItself ? `leaves ${session.leavesByItself}` : 'stays')),
  } as unknown as AtStop
  // Not awaited, since it ends only after the taps that follow.
  void driverCheckSO(session)
  for (const text of road) {
    await waitFor(() => expect(document.body.textContent).toContain(text))
    const button = screen.queryByRole('button', { name: text })
    if (button) await user.click(button)
  }
  await waitFor(() => expect(ended).toEqual(done))
  // Each finished road posts exactly one confirmation, and a road that is cut short posts none.
  expect(postedActions(tenant)).toHaveLength(done.length)
})
