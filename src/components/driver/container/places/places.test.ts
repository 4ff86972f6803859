/*
 * Plays the driver's part on the container stop screen against a tenant server that the tests
 * control, covering changes of depot and port, the confirmation of a port and the scans of dock
 * codes. Each test opens a stop through `open`, taps by visible names, and compares the recorded
 * request bodies with the expected ones. Refused, cut and late answers are set up with
 * `tenant.answer` before the tap that meets them.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { scanner } from '@/device/scanner'
import { stopStatus } from '@/records/container'
import type { Request } from '../../../../../server/tenant'
import { openContainerStop, postedForContainers, type Change } from '../../../../../tests/container'

async function open(place: number, change?: Change) {
  const { tenant, user } = await openContainerStop(place, change)
  const tap = async (...names: (string | RegExp)[]) => {
    // When several buttons bear the name, the last in the document is clicked, and each click is
    // finished before the next name is looked up.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const choose = async (field: RegExp, row: string) => {
    await tap(field)
    await user.click(await screen.findByRole('option', { name: row }))
  }
  // Refused posts are recorded too, so after one refusal the accepted move stands at index 1.
  const moved = () => tenant.calls('Mobile_Container_EditLocation').map(body => (body as { action: object }).action)
  const filters = () =>
    tenant.calls('Mobile_Container_ListLocationDepot').map(body => (body as { filter: object }).filter)
  return { tenant, tap, choose, moved, filters, posts: () => postedForContainers(tenant) }
}
const shows = (name: RegExp) => screen.findByRole('button', { name })
const isOff = (name: string) => screen.getAllByRole('button', { name }).at(-1)!.hasAttribute('disabled')

test('a container is taken from another depot of its shipping line', async () => {
  const { tenant, tap, choose, moved, filters } = await open(3)
  await tap('ĐỔI THÔNG TIN ĐIỂM')
  await shows(/^Hãng tàu\s*Hãng tàu Hậu Giang/)
  // The first load selects no depot, so there is nothing to save until the driver picks one.
  expect(isOff('Lưu')).toBe(true)
  await choose(/^Tên điểm/, 'Depot Trường Thọ')
  tenant.answer('Mobile_Container_EditLocation', { fault: 'refused', text: 'Depot đã đầy', times: 1 })
  await tap('Lưu')
  await screen.findByText('Depot đã đầy')
  await tap('OK', 'Lưu')
  await screen.findByRole('heading', { name: 'Depot Trường Thọ' })
  // One filter in all: neither the refused save nor the second one asks for the depots again.
  expect(filters()).toEqual([
    { ActionTypeID: 2, CustomerID: 12, OPSContainerID: 91000, LocationID: 910003, PartnerID: 651 },
  ])
  expect(moved()[1]).toEqual({
    ActionType: 'depotget_carrier',
    COTOMasterID: 9100,
    OPSContainerID: 91000,
    LocationID: 602,
    IsLocationOrder: true,
    ServiceOfOrderID: 2,
    CustomerID: 12,
    PartnerID: 651,
  })
})

test('a list of an earlier choice comes too late', async () => {
  const { tenant, tap, choose, moved } = await open(3)
  const late: (() => void)[] = []
  tenant.answer(
    'Mobile_Container_ListLocationDepot',
    ({ body: { filter } }: Request<{ filter: { ActionTypeID: number; PartnerID?: number } }>) => {
      // Without a partner the depot gets ID 600 and a name such as `Bãi 3-undefined`, which shows
      // that no line was sent.
      const rows = [
        { LocationID: 600 + (filter.PartnerID ?? 0), LocationName: `Bãi ${filter.ActionTypeID}-${filter.PartnerID}` },
      ]
      // Lists for a line wait in `late` until the test releases them; the list for a kind without
      // a line comes at once.
      return filter.PartnerID ? new Promise(resolve => late.push(() => resolve(rows))) : rows
    },
  )
  await tap('ĐỔI THÔNG TIN ĐIỂM')
  await screen.findByText('Đang tải danh sách điểm ...')
  await choose(/^Hãng tàu/, 'Hãng tàu Biển Đông')
  await choose(/^Loại điểm/, 'Kho')
  await shows(/^Tên điểm\s*Bãi 3-undefined/)
  late.forEach(answer => answer())
  // Gives the released answers time to arrive, so that the next check would notice if one replaced
  // the newer list.
  await new Promise(resolve => setTimeout(resolve, 50))
  await shows(/^Tên điểm\s*Bãi 3-undefined/)
  expect(screen.queryByText('Hãng tàu')).toBeNull()
  // Saving works without a tap on a depot, since the list loaded after a choice preselects its
  // first row.
  await tap('Lưu')
  await waitFor(() => expect(moved()).toMatchObject([{ ActionType: 'depotget', LocationID: 600 }]))
  expect(moved()[0]).not.toHaveProperty('PartnerID')
})

test('without a shipping line there are none of its yards; a list that did not come is asked for again', async () => {
  const { tenant, tap, choose } = await open(3)
  // A null list of carriers counts as empty, so the form opens without a line and without a first
  // load.
  tenant.answer('Mobile_Container_ListCarrier', () => null)
  await tap('ĐỔI THÔNG TIN ĐIỂM')
  tenant.answer('Mobile_Container_ListLocationDepot', { fault: 'cut', times: 1 })
  await choose(/^Loại điểm/, 'Bãi xe')
  // The first tap closes the error, the tap on the field only starts the new request; `choose`
  // below then opens the field.
  await tap('OK', /^Tên điểm/)
  await choose(/^Tên điểm/, 'Bãi xe An Sương')
  expect(isOff('Lưu')).toBe(false)
  await choose(/^Loại điểm/, 'Bãi cont theo hãng tàu')
  await screen.findByText('Vui lòng chọn hãng tàu trước.')
  expect(isOff('Lưu')).toBe(true)
})

const atPort = { COTOLocationStatusID: stopStatus.arrived, IsUpdateDeliveryStatus: true }

test('another port is confirmed only when the containers go there', async () => {
  const { tenant, tap, moved, filters, posts } = await open(5, { stop: atPort })
  const answer = async (name: string) => (await screen.findByRole('option', { name })).click()
  await tap('Xác nhận cảng giao hàng', 'Cập nhật')
  await screen.findByText('Vui lòng chọn kết quả cảng giao hàng trước.')
  await tap('OK')
  await answer('Khác kế hoạch')
  await tap('Cập nhật')
  tenant.answer('Mobile_Container_EditLocation', { fault: 'refused', text: 'Cảng đã đóng', times: 1 })
  expect((await screen.findByRole('option', { name: 'Cảng Cái Cui' })).getAttribute('aria-selected')).toBe('true')
  await answer('Cảng Trà Nóc')
  await tap('Lưu')
  await screen.findByText('Cảng đã đóng')
  // A refused change of port must not be followed by a confirmation.
  expect(posts()).toEqual([])
  await tap('OK', 'Lưu')
  const button = await shows(/^Cảng giao hàng: Khác kế hoạch/)
  expect(button.hasAttribute('disabled')).toBe(true)
  expect(filters()).toEqual([{ ActionTypeID: 4, ListCustomerID: [12] }])
  expect(moved()[1]).toEqual({
    ActionType: 'seaport',
    COTOMasterID: 9100,
    LocationID: 604,
    ListContainerRequest: [{ CustomerID: 12, OPSContainerID: 91000 }],
  })
  // The confirmation carries the newly chosen port, 604, as the move before it did.
  expect(posts()).toEqual([{ ActionType: 'updateDelivery', DeliveryStatusID: 1, CATLocationID: 604 }])
})

test('a port that was changed but not confirmed is the one that the stop shows', async () => {
  const { tenant, tap } = await open(5, { stop: atPort })
  const answer = async (name: string) => (await screen.findByRole('option', { name })).click()
  await tap('Xác nhận cảng giao hàng')
  await answer('Khác kế hoạch')
  await tap('Cập nhật')
  await answer('Cảng Trà Nóc')
  tenant.answer('Container_Action', { fault: 'refused', text: 'Chưa xác nhận được', times: 1 })
  await tap('Lưu')
  await screen.findByText('Chưa xác nhận được')
  // Giving up here still reloads the stop, because the change of port had already been accepted.
  await tap(/^(OK|Đóng)$/, 'Hủy Bỏ')
  await screen.findByRole('heading', { name: 'Cảng Trà Nóc' })
})

// Since this trip does not let the driver change the port, either answer is posted without asking
// for another one, and the departure follows without a second tap on `RA`.
test.each([
  ['Đúng kế hoạch', { DeliveryStatusID: 2, CATLocationID: 603 }],
  ['Khác kế hoạch', { DeliveryStatusID: 1, CATLocationID: -1 }],
])('a port is confirmed as "%s" on the way out, which goes on by itself', async (name, expected) => {
  const { tap, posts } = await open(5, {
    trip: { IsMobileContDeliveryConfirm: true, IsMobileContAllowChangeSeaPortToWhenWrongPlan: false },
    stop: atPort,
  })
  await tap('RA')
  ;(await screen.findByRole('option', { name })).click()
  await tap('Cập nhật')
  await waitFor(() =>
    expect(posts()).toMatchObject([{ ActionType: 'updateDelivery', ...expected }, { ActionType: 'locationleave' }]),
  )
})

// The setting changes the first two actions; the one for leaving the dock stays the same.
test.each<[string, Change['settings'], string[]]>([
  ['is entered', {}, ['checkDockQR', 'dockLoading', 'dockEndQROutDock']],
  [
    'is registered for, and entered,',
    { IsDockMobileTruckScanQRToAddAndIntoDock: true },
    ['checkDockQRAddAndInto', 'dockLoadingQRAddAndInto', 'dockEndQROutDock'],
  ],
])('a dock %s by its code', async (_, settings, expected) => {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  // The first scan is canceled and must post nothing; later scans all give the same code.
  const scan = vi.spyOn(scanner, 'scan').mockRejectedValueOnce(new Error('scan canceled.')).mockResolvedValue('Dock 4')
  const { tap, posts } = await open(5, { stop: { ...atPort, IsShowScanQRCode: true }, settings })
  await tap('SCAN QR CODE VÀO DOCK')
  await waitFor(() => expect(scan).toHaveBeenCalledOnce())
  expect(posts()).toEqual([])
  await tap('SCAN QR CODE VÀO DOCK', 'Đồng ý', 'SCAN QR CODE RA DOCK')
  await waitFor(() => expect(screen.queryByRole('button', { name: /^SCAN/ })).toBeNull())
  expect(posts().map(({ ActionType }) => ActionType)).toEqual(expected)
  expect(posts()[1]).toMatchObject({ OPSLocationID: 910005, CATLocationID: 603, Barcode: 'Dock 4', Lat: null })
})
