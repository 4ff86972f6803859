/*
 * Plays a manager's work on one trip through its buttons and compares what the test server has
 * received. `openManaged` opens a container trip ('CO') or a delivery trip ('DI') and hands back
 * the means: `tap` presses buttons in turn, `last` and `tenant.calls` show posted bodies, and
 * `driver()` gives the server's own record, so changing it acts as somebody else's change. Faults
 * are set with `tenant.answer` before the tap that is to meet them. Settings and rights are
 * changed directly on the shared `settingService` and `session`.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { siteTrips } from '../../../../server/data/distribution'
import { Refusal } from '../../../../server/tenant'
import { closed, freeDriver, openManaged } from '../../../../tests/managed-trip'
import * as links from '@/device/links'
import { stopStatus } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { goState } from '@/services/navigation'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { renewScreen } from '@/services/unsent'

// The first try ends at a message with "đang chạy" and posts nothing. Once `freeDriver` has
// altered the server's data, the same button leads to a confirmation and a post.
test('a container trip is started, completed with a reason and reopened; nothing of the first arrival is left', async () => {
  const { id, tap, user, last, driver, tenant, site } = await openManaged('CO', { state: 'planned' })
  await tap('Bắt đầu chuyến')
  await screen.findByText(/đang chạy/)
  await tap('OK')
  expect(tenant.calls('Manager_Container_StartTrip')).toEqual([])

  freeDriver(site)
  await tap('Bắt đầu chuyến', 'Đồng ý')
  await screen.findByText('Thao tác thành công !!!')
  // The check and the start have to carry the same body, so that what was checked is what gets
  // started.
  expect(last('Manager_Container_StartTrip')).toEqual(last('Manager_Container_StartTripCheck'))
  expect(driver()).toMatchObject({ StatusOfCOTOMasterID: 111 })

  // The first "Hoàn thành" is pressed without a note and must be held back by the demand for one.
  // As this helper runs twice, it also proves that the second round starts with an empty note. It
  // returns the posted body, so that the times of both rounds can be compared.
  async function complete() {
    await tap('Thao tác', 'Hoàn thành')
    await user.click(await screen.findByRole('option', { name: 'Lý do khác' }))
    await tap('Hoàn thành')
    await screen.findByText('Vui lòng nhập ghi chú')
    await tap('OK')
    await user.type(screen.getByLabelText(/Ghi chú/), 'Tài xế quên')
    await tap('Hoàn thành')
    await closed()
    return last('Manager_Container_Master_Action') as { ATD: string; ATA: string }
  }
  const first = await complete()
  expect(first).toMatchObject({ COTOMasterID: id, ActionType: 'complete', CompleteReasonNote: 'Tài xế quên' })
  await screen.findByText('Hoàn thành', { selector: 'header' })
  expect(driver()).toMatchObject({ StatusOfCOTOMasterID: 112 })

  await tap('Thao tác', 'Hủy hoàn thành', 'Đồng ý')
  await screen.findByText('Đang chạy')
  const second = await complete()
  // The departure outlives the reopening, while the arrival is taken anew and must be strictly
  // later than the first.
  expect(second.ATD).toBe(first.ATD)
  expect(Date.parse(second.ATA)).toBeGreaterThan(Date.parse(first.ATA))
})

test('a delivery trip is started, completed, reopened and taken back; a started one is not cancelled', async () => {
  const { id, tap, last, driver } = await openManaged('DI', { state: 'planned', prepare: freeDriver })
  const { Code } = driver()
  // These fields are compared with `toEqual`, so a further defined field in the post would fail
  // the test, too.
  const choice = { DITOMasterID: id, DITOMasterCode: Code, LocationFromID: 0, LocationToID: 0 }
  // A start already sends both times as texts. A null for the arrival would not match
  // `expect.any(String)`.
  const times = { ATD: expect.any(String), ATA: expect.any(String) }

  await tap('Bắt đầu chuyến (xe rời kho)', 'Đồng ý')
  await screen.findByText('Đang chạy')
  expect(last('Manager_Distribution_MasterAction')).toEqual({
    data: {
      ActionType: 'masterStart',
      IsStockCome: true,
      IsStartSpecial: false,
      IsStartRGB: false,
      ListChoose: [{ ...choice, ...times }],
    },
  })
  // The entry can still be tapped on a running trip, but it ends in a message instead of a
  // cancellation.
  await tap('Thao tác', 'Hủy chuyến')
  await screen.findByText('Không thể hủy chuyến đã bắt đầu')
  await tap('OK', 'Thao tác', 'Hoàn thành', 'Đồng ý')
  await screen.findByText('Hoàn thành', { selector: 'header' })
  expect(driver()).toMatchObject({ StatusOfDITOMasterID: 99 })
  // Going back takes two steps with different posts: 'masterUncomplete' leads from completed (99)
  // to running, and 'uncompleteMaster' further below leads from running to planned (97).
  await tap('Thao tác', 'Hủy hoàn thành', 'Đồng ý')
  await screen.findByText('Đang chạy')
  expect(last('Manager_Distribution_MasterAction')).toEqual({
    data: { ActionType: 'masterUncomplete', ListChoose: [{ DITOMasterID: id }] },
  })
  await tap('Hủy hoàn thành chuyến', 'Đồng ý')
  await screen.findByText('Kế hoạch')
  expect(last('Manager_Distribution_Action')).toEqual({
    action: { ActionType: 'uncompleteMaster', DITOMasterID: id },
  })
  expect(driver()).toMatchObject({ StatusOfDITOMasterID: 97 })
})

// A row without a `name` expects no large button: the footer then holds nothing but "Thao tác",
// which makes one button instead of two.
test.each<[string, { left?: true; DriverTel1?: string }, name?: string | RegExp]>([
  ['stops are open', {}, /^Gọi tài xế \[0\d+]$/],
  ['the driver has no number', { DriverTel1: '' }],
  ['the truck has left every stop', { left: true }, 'Hoàn thành'],
])('the large button of a running trip while %s', async (_, { left, ...change }, name) => {
  await openManaged('DI', {
    // The record is changed before the page opens, so the page loads it this way at once. `left`
    // is taken out of `change` beforehand, since it is no field of the trip.
    prepare(site) {
      const trip = siteTrips(site).find(({ record }) => record.ID === 101_001)!.record
      Object.assign(trip, change)
      if (left) for (const stop of trip.ListLocation) stop.DITOLocationStatusID = stopStatus.left
    },
  })
  // The search is limited to the footer that holds "Thao tác". A button of the same name elsewhere
  // on the page does not count.
  const foot = within(screen.getByRole('button', { name: 'Thao tác' }).closest('footer')!)
  expect(foot.getAllByRole('button')).toHaveLength(name ? 2 : 1)
  if (name) foot.getByRole('button', { name })
})

test('one tenant starts its trips where the truck stands', async () => {
  const { tap, last } = await openManaged('DI', {
    state: 'planned',
    // With this setting the start posts `IsStockCome: false` and `IsStartSpecial: true`, the
    // reverse of the ordinary start tested above.
    prepare(site) {
      freeDriver(site)
      settingService.data.IsTolveg = true
    },
  })
  await tap('Bắt đầu chuyến', 'Đồng ý')
  await waitFor(() =>
    expect(last('Manager_Distribution_MasterAction')).toMatchObject({
      data: { IsStockCome: false, IsStartSpecial: true },
    }),
  )
})

test.each(['CO', 'DI'] as const)('whoever has no right to it finds it on the sheet all the same: %s', async kind => {
  const { tap, tenant } = await openManaged(kind)
  // The rights are taken away while the page is open. The large button has to vanish without a
  // reload, which is why the test waits for that before it opens the sheet.
  session.rights = []
  // The replacement keeps the test from really opening a telephone link and records the address
  // instead.
  const call = vi.spyOn(links, 'openExternalUrl').mockImplementation(() => {})
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Hoàn thành' })).toBeNull())
  await tap('Thao tác')
  const sheet = within(await screen.findByRole('dialog'))
  const entries = sheet.getAllByRole('button').filter(({ textContent }) => textContent)
  // The state may show as a property or as an attribute, so both are read. The first four entries
  // are disabled and the last two are not; buttons without text were left out above.
  expect(entries.map(entry => entry.ariaDisabled === 'true' || entry.getAttribute('aria-disabled') === 'true')).toEqual(
    [...[true, true, true, true], ...[false, false]],
  )
  // A tap on a disabled entry must leave the sheet open, which the next line proves by finding
  // another entry in it. The call to the driver, in contrast, closes the sheet.
  await tap('Hoàn thành')
  sheet.getByText('Thêm ghi chú chuyến')
  await tap(/^Gọi tài xế \[0\d+]$/)
  expect(call).toHaveBeenCalledWith(expect.stringMatching(/^tel:0\d+$/))
  await closed()
  expect(tenant.calls('Manager_Distribution_MasterAction')).toEqual([])
})

test('a reopening whose answer is lost takes the trip back one step, not two', async () => {
  const { tap, tenant, driver } = await openManaged('DI')
  // A 'lost' answer means that the server has done the work but the page never hears of it. The
  // record at the end shows this: the status is 97 after a single post.
  tenant.answer('Manager_Distribution_Action', { fault: 'lost', times: 1 })
  // The page goes on showing the trip as it was.
  tenant.answer('Manager_Item_Distribution', { fault: 'cut', every: 2, times: 1 })
  await tap('Hủy hoàn thành chuyến', 'Đồng ý')
  await screen.findByText(/Mất kết nối/)
  // The user repeats the whole step. The page has to notice that the first post arrived, because a
  // second one would take the trip back once more.
  await tap('OK', 'Hủy hoàn thành chuyến', 'Đồng ý')
  await screen.findByText('Kế hoạch')
  expect(driver()).toMatchObject({ StatusOfDITOMasterID: 97 })
  expect(tenant.calls('Manager_Distribution_Action')).toHaveLength(1)
})

test('whoever completes a trip that its driver has started meanwhile keeps the hour of his departure', async () => {
  const { tap, user, last, driver } = await openManaged('CO', { state: 'planned', prepare: freeDriver })
  const departed = { StatusOfCOTOMasterID: 111, ATD: '2026-12-31T08:00:00.000Z' }
  // This stops short of the last button, leaving the form open with its reason chosen. The driver
  // can then start the trip between the choice and the post.
  const complete = async () => {
    await tap('Thao tác', 'Hoàn thành')
    await user.click(await screen.findByRole('option', { name: 'Tài xế quên thao tác' }))
  }
  await complete()
  // The server's record changes behind the page, which still shows the trip as planned.
  Object.assign(driver(), departed)
  await tap('Hoàn thành')
  await screen.findByText(/vừa được thay đổi/)
  // `last` yields undefined as long as nothing was posted, so the warning came before the
  // completion went out.
  expect(last('Manager_Container_Master_Action')).toBeUndefined()
  await tap('OK', 'Hoàn thành')
  await closed()
  // The second try is allowed, now that the user has been told. It sends the driver's own
  // departure, not one made up on completion.
  expect(last('Manager_Container_Master_Action')).toMatchObject({ ActionType: 'complete', ATD: departed.ATD })
})

test('a note goes to the driver, and stays while the server refuses it', async () => {
  const { id, tap, user, tenant, driver, last } = await openManaged('CO')
  // The refusal holds for one post. "Lưu" is then pressed again without typing, so the right text
  // in the second post proves that the field kept it.
  tenant.answer('Manager_Container_Action', { fault: 'refused', text: 'Chuyến đang khóa.', times: 1 })
  await tap('Thao tác', 'Thêm ghi chú chuyến')
  const field = await screen.findByRole('textbox')
  await user.clear(field)
  await user.type(field, 'Vào cổng số 3')
  await tap('Lưu')
  await screen.findByText('Chuyến đang khóa.')
  await tap('OK', 'Lưu')
  await closed()
  expect(last('Manager_Container_Action')).toEqual({
    action: { ActionType: 'notesenddriver', COTOMasterID: id, ContainerItem: { Note: 'Vào cổng số 3', ID: -1 } },
  })
  expect(driver().Note).toBe('Vào cổng số 3')
})

test('what the office has confirmed goes out whole, though it goes on before the answer', async () => {
  const { tap, tenant } = await openManaged('DI', { state: 'planned' })
  const posts = () => tenant.calls('Manager_Distribution_Action')
  await tap('Thao tác', 'Thêm ghi chú chuyến')
  // The trip is read before a change is posted. Delaying that read leaves time to close the form
  // with "Hủy Bỏ" while the confirmed note is still on its way.
  tenant.answer('Manager_Item_Distribution', { fault: 'late', seconds: 0.1, times: 1 })
  await tap('Lưu', 'Hủy Bỏ')
  await waitFor(() => expect(posts()).toMatchObject([{ action: { ActionType: 'notesenddriver' } }]))

  await tap('Đổi xe', 'Lưu')
  tenant.answer('Manager_Distribution_FTLGroupOfVehicle_Update', { fault: 'late', seconds: 0.1, times: 1 })
  await tap('Đồng ý')
  // The page is left while the update of the orders still waits for its answer. The change of
  // vendor follows that update in `save` and must go out all the same. The list below has to match
  // in length, so exactly two posts are expected.
  goState('main')
  await waitFor(() => expect(posts()).toMatchObject([{}, { action: { ActionType: 'changeVendor' } }]))
})

test('times that were changed here outlast another change, and go out together', async () => {
  const { id, tap, pick, last, tenant } = await openManaged('DI', { state: 'planned' })
  await tap(/^Thực tế đi/, '5')
  await tap('Đồng ý')
  // The caption holds the time just picked and serves as the yardstick after the failed reload.
  const chosen = screen.getByRole('button', { name: /^Thực tế đi/ }).textContent
  // The trip is read before the change, and then does not load after it.
  tenant.answer('Manager_Item_Distribution', { fault: 'lost', every: 2, times: 1 })
  await pick(/^Phụ lái/, 'Ngô Bích Liên')
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  // The one post so far is that of the co-driver. The changed time has not been sent along with
  // it.
  expect(tenant.calls('Manager_Distribution_InfoAction')).toHaveLength(1)
  await screen.findByRole('button', { name: /^Phụ lái\s*Ngô Bích Liên/ })
  expect(screen.getByRole('button', { name: /^Thực tế đi/ }).textContent).toBe(chosen)
  await tap('Lưu thời gian')
  await waitFor(() => expect(screen.queryByText('Lưu thời gian')).toBeNull())
  // One post carries all four times. `ATA` is null because the page has no actual arrival to show,
  // and `toSend` fills such gaps with null.
  expect(last('Manager_Distribution_InfoAction')).toEqual({
    data: {
      ActionType: 'updateMasterTime',
      objInfo: { ID: Number(id), ETD: expect.any(String), ETA: expect.any(String), ATD: expect.any(String), ATA: null },
    },
  })
})

test('photos that fail to come take no times away, and can be asked for again', async () => {
  // The request for photos stays open until the test calls `fail`. The real function is put in
  // place when the page asks, so until then this one does nothing.
  let fail = (_: Refusal) => {}
  const { tap, tenant } = await openManaged('DI', {
    prepare: (_, server) =>
      server.answer('Distribution_MasterFileList', () => new Promise((_, reject) => (fail = reject))),
  })
  await tap(/^Thực tế đến/, '5', 'Đồng ý')
  // The failure arrives after a time was edited. The button "Lưu thời gian" shows below that the
  // edit is still there.
  fail(new Refusal(500, { ErrorMessage: 'Kho hình đang bảo trì.' }))
  await screen.findByText(/Kho hình đang bảo trì/)
  await tap('OK')
  screen.getByRole('button', { name: 'Lưu thời gian' })
  tenant.answer('Distribution_MasterFileList', () => [])
  await tap('Tải lại')
  await screen.findByText('Không có hình ảnh nào')
})

test('saved times do not take away the departure of a driver who has started meanwhile', async () => {
  const { tap, tenant, driver } = await openManaged('CO', { state: 'planned' })
  await tap(/^Dự kiến đến/, '5')
  await tap('Đồng ý')
  // The page knows no departure yet. Since a save sends all four times, it would post `ATD: null`
  // and wipe out the one that the driver has just set.
  Object.assign(driver(), { StatusOfCOTOMasterID: 111, ATD: '2026-12-31T08:00:00.000Z' })
  await tap('Lưu thời gian')
  await screen.findByText(/vừa được thay đổi/)
  expect(tenant.calls('Manager_Container_MasterUpdateInfo_Action')).toEqual([])
})

test('goods on the truck are not shown as delivered, though that figure begins as the loaded one', async () => {
  const { driver } = await openManaged('DI')
  await screen.findByText('Chở 80 / 80 Bao')
  // The first line becomes delivered without a change of quantity. The second keeps its status but
  // gets a figure that differs from the 80 loaded.
  const [delivered, short] = (driver() as ManagerDITOMaster).ListGroupProduct
  delivered.DITOGroupProductStatusID = lineStatus.delivered
  short.QuantityBBGN = 60
  // The records were changed on the server alone, so the page has to load again before it can show
  // them.
  await renewScreen()
  await screen.findByText('Chở 70 / 70, giao 70 Thùng')
  // A delivered quantity of 60 is shown although the status was not touched, because it no longer
  // equals the loaded 80. Equal figures, as at the start, show no "giao".
  await screen.findByText('Chở 80 / 80, giao 60 Bao')
})

test('the map tab finds the trip that the page has loaded', async () => {
  const { id } = await openManaged('DI')
  const { record, ...item } = apiService.getMapItem() as { id: string; record: ManagerDITOMaster }
  // Apart from the record there is just the id, which is a text here, while the record's own `ID`
  // is a number.
  expect(item).toEqual({ id })
  expect(record.ID).toBe(Number(id))
})
