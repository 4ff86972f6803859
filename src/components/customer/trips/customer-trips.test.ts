/*
 * Drives the customer's trip list and trip detail screens through the rendered app, with a test
 * tenant that records the calls made to it. List tests open the app directly, while most detail
 * tests go through `open`, which finds a fitting trip and fills in the address. A test then
 * changes single replies, acts as the user would and checks the screen, the navigation state or
 * the recorded calls. Several expectations count calls, so an additional read of the same record
 * makes them fail.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { siteContainerTrips } from '../../../../server/data/container'
import { customersOf } from '../../../../server/data/site-trips'
import { ownCustomer } from '../../../../server/data/company'
import { ownTrip } from '../../../../tests/customer-trip'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import * as links from '@/device/links'
import { scanner } from '@/device/scanner'
import type { SysSetting } from '@/records/settings'
import { goBack, goState, reloadState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { settingService, type TenantSettings } from '@/services/session/setting.service'
import { renewScreen } from '@/services/unsent'
import { cookiesService } from '@/services/storage/cookies.service'

const owner = 'distributionListCustomerComponent'

/**
 * Queues one result per scan, in the order given; `undefined` stands for a scan that yields no
 * code. Once the queue is used up, the spy calls the real scanner.
 */
const scans = (...codes: (string | undefined)[]) => {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  const scan = vi.spyOn(scanner, 'scan')
  for (const code of codes) scan.mockResolvedValueOnce(code as string)
  return scan
}
/** What lists have been asked for, the latest last. */
const asked = (tenant: TestTenant) =>
  tenant
    .calls('Customer_List_Distribution')
    .map(body => (body as { filter: Record<string, unknown> }).filter)
    .filter(({ PageIndex, PageSize }) => PageIndex === 1 && PageSize === 10)

test('the code on a delivery note leads to its trip, and no other code does', async () => {
  let id = 0
  const { user, tenant } = await openApp('customer_distribution_list', {
    as: 'customer',
    // The id is known only once the tenant's data exists, so it is stored here and put into the
    // scanned code afterwards.
    prepare: own => (id = ownTrip(own).ID),
  })
  // The three scans give nothing, a code that is not a trip's, and `DI` followed by the trip's id.
  const scan = scans(undefined, 'SO-7', `DI${id}`)
  const button = await screen.findByRole('button', { name: 'Quét mã' })
  await user.click(button)
  // The first scan shows nothing to wait for, so its call is awaited before the button is pressed
  // again.
  await waitFor(() => expect(scan).toHaveBeenCalledTimes(1))
  await user.click(button)
  await user.click(within(await screen.findByRole('dialog', { name: 'Thông báo' })).getByText('OK'))
  expect(top.value?.state).toBe('customer_distribution_list')
  await user.click(button)
  await screen.findByText('Đang vận chuyển')
  expect(top.value?.params).toEqual({ masterID: String(id) })
  expect(tenant.calls('Customer_Item_Distribution')).toEqual([{ masterID: String(id) }])
  // The list was asked for once, with an empty filter: none of the scans turned into a search.
  expect(asked(tenant).map(({ Filter }) => Filter)).toEqual([''])
})

test('where nobody confirms on his phone, a code is searched for, and the way back leads to what was found', async () => {
  let Code = ''
  const { user, tenant } = await openApp('customer_distribution_list', {
    as: 'customer',
    prepare(own, server) {
      ;({ Code } = ownTrip(own))
      // With no system setting switched on, the scanned code goes into the list's filter instead
      // of opening the trip at once.
      server.answer('App_SYSSettingSystem', () => ({}))
    },
  })
  scans(Code)
  await user.click(await screen.findByRole('button', { name: 'Quét mã' }))
  await vi.waitFor(() => expect(asked(tenant).at(-1)!.Filter).toBe(Code))
  await waitFor(() => expect(screen.getAllByText('CHI TIẾT')).toHaveLength(1))
  await user.click(screen.getByText('CHI TIẾT'))
  await screen.findByText(`Mã chuyến - ${Code}`)
  goBack()
  // Going back must restore both the search text and the single trip it found.
  await screen.findByDisplayValue(Code)
  await waitFor(() => expect(screen.getAllByText('CHI TIẾT')).toHaveLength(1))
})

// Each row holds the tenant's flags, the fields that the filter must contain, and those that must
// be absent altogether. Absent differs from null: without flags `DataFieldSort` is sent as null,
// with `IsTolveg` it is not sent.
test.each<[TenantSettings, object, string[]]>([
  [{}, { TypeOfDate: 1, DataFieldSort: null, ListCustomerID: [], ListCATPartnerID: [] }, ['ListVendorID']],
  [{ IsQuillbert: true }, { DataFieldSort: 'MasterDesc' }, []],
  [{ IsTolveg: true }, { ListVendorID: [], ListTypeGroupProductID: [] }, ['DataFieldSort', 'ListCustomerID']],
])('the list of tenant %j asks for %j', async (flags, sent, missing) => {
  const { tenant } = await openApp('customer_distribution_list', {
    as: 'customer',
    prepare: () => void Object.assign(settingService.data, flags),
  })
  await vi.waitFor(() => expect(asked(tenant)).toHaveLength(1))
  const [filter] = asked(tenant)
  expect(filter).toMatchObject({ PageIndex: 1, PageSize: 10, FilterType: 0, FilterOrderCode: '', ...sent })
  for (const field of missing) expect(filter).not.toHaveProperty(field)
  // Merely opening the list must not store a sort order.
  expect(cookiesService.get(owner, 'popupdataSortBy')).toBeNull()
})

test('a new order begins a new list, and is kept as phones hold it', async () => {
  const { user, tenant } = await openApp('customer_distribution_list', { as: 'customer' })
  await user.type(await screen.findByPlaceholderText('Nhập mã chuyến'), 'xyz{Enter}')
  await user.click(screen.getByRole('button', { name: /BỘ LỌC/ }))
  await user.click(await screen.findByRole('button', { name: 'Sắp xếp theo (0)' }))
  await user.click(await screen.findByText(/^ETA.*: Gần - Xa nhất/))
  // The three requests come from opening the list, from searching for xyz and from choosing the
  // order.
  await vi.waitFor(() => expect(asked(tenant)).toHaveLength(3))
  // The new order has dropped the search for xyz, so the filter is empty again.
  expect(asked(tenant).at(-1)).toMatchObject({
    Filter: '',
    DataFieldSort: 'MasterETADesc',
  })
  const kept = cookiesService.get<{ isHasSort: boolean; listTypeOfSort: object[] }>(owner, 'popupdataSortBy')!
  expect(kept.isHasSort).toBe(true)
  expect(kept.listTypeOfSort).toContainEqual(expect.objectContaining({ Key: 'MasterETADesc', isCheck: true }))
})

type Detail = 'customer_distribution_detail' | 'customer_truck_master_detail' | 'customer_cont_master_detail'
/**
 * Opens a detail screen on a trip of the customer's own. `params` is handed over empty and filled
 * by `prepare`, so the same object must be passed on and not a copy. `without` names a right to be
 * taken from all roles of the user; left out, it removes none.
 */
function open(state: Detail, settings: SysSetting = {}, without?: string) {
  const params = { masterID: '', orderID: '' }
  return openApp(state, {
    as: 'customer',
    params,
    prepare(own, server) {
      // The container trip must be completed and carry goods of this customer; the `!` makes the
      // setup fail if the data has none.
      const container = siteContainerTrips(own).find(
        trip => trip.state === 'completed' && customersOf(trip).includes(ownCustomer),
      )!.record
      const trip = ownTrip(own)
      params.masterID = String(state === 'customer_cont_master_detail' ? container.ID : trip.ID)
      // The whole-trip screen keeps an empty `orderID`, by which the test of the three screens
      // tells it from the others.
      if (state !== 'customer_distribution_detail')
        params.orderID = String(trip.ListGroupProduct.find(({ CustomerID }) => CustomerID === ownCustomer.id)!.OrderID)
      server.answer('App_SYSSettingSystem', () => settings)
      for (const role of session.userInfo.ListFunction)
        role.ListAction = role.ListAction?.filter(right => right !== without)
    },
  })
}
const tabs = () => screen.getAllByRole('tab').map(({ textContent }) => textContent)

test.each([
  ['customer_distribution_detail', 'Customer_Item_Distribution', 'Customer_Item_Distribution_PODFileList', 'HÀNG HÓA'],
  ['customer_truck_master_detail', 'Customer_Master_Item_Truck', 'Customer_Truck_PODFileList', 'HÀNG HÓA'],
  ['customer_cont_master_detail', 'Customer_Master_Item_Container', 'Customer_Container_PODFileList', 'Cont/Seal'],
] as const)('%s is the same screen with its own record', async (state, item, papers, goods) => {
  const { tenant, user } = await open(state)
  // The photo tab carries its count of 3, so finding it shows that the photos have arrived before
  // the tabs are compared.
  const tab = await screen.findByRole('tab', { name: /H\/A CHUYẾN 3/ })
  const { masterID, orderID } = top.value!.params
  // Goods go back on the trip as a whole.
  const heads = orderID ? [goods] : [goods, 'HÀNG TRẢ VỀ']
  expect(tabs()).toEqual(['TRẠNG THÁI', 'LỘ TRÌNH', ...heads, expect.stringMatching(/^CHỨNG TỪ/), 'H/A CHUYẾN 3'])
  const body = orderID ? { masterID, orderID } : { masterID }
  // The record and its papers are each read exactly once, and `orderID` is sent only where the
  // address has one.
  expect([tenant.calls(item), tenant.calls(papers)]).toEqual([[body], [body]])
  await user.click(tab)
  const tap = state === 'customer_cont_master_detail' ? 'Tải về' : 'Xem hình'
  expect(await screen.findAllByRole('button', { name: tap })).toHaveLength(3)
  // `getByRole` throws if the button is missing, so this line is a check in itself.
  screen.getByRole('button', { name: '19006133' })
})

test('photos of a trip are for those who may see them', async () => {
  await open('customer_truck_master_detail', {}, 'ViewTripAttachment')
  // Waits for a tab that does appear; otherwise the missing photo tab could just mean that the
  // screen is not drawn yet.
  await screen.findByRole('tab', { name: /CHỨNG TỪ/ })
  expect(screen.queryByRole('tab', { name: /H\/A CHUYẾN/ })).toBeNull()
})

test('the map shows the trip of its own address, also when it opens first', async () => {
  const { tenant, user } = await open('customer_distribution_detail')
  await user.click(await screen.findByRole('tab', { name: 'LỘ TRÌNH' }))
  await screen.findByRole('button', { name: 'Làm mới' })
  // The map uses the record already read for the first tab.
  expect(tenant.calls('Customer_Item_Distribution')).toHaveLength(1)
  reloadState()
  await vi.waitFor(() => expect(tenant.calls('Customer_Item_Distribution')).toHaveLength(2))
  await user.click(await screen.findByRole('tab', { name: 'TRẠNG THÁI' }))
  await screen.findByText('Đang vận chuyển')
  // After a reload on the map tab, the status tab in turn shares the map's record, so the count
  // stays at 2.
  expect(tenant.calls('Customer_Item_Distribution')).toHaveLength(2)
})

test('whoever comes back to the trip finds it as it is by then', async () => {
  const { tenant } = await open('customer_distribution_detail')
  await screen.findByText('Đang vận chuyển')
  goState('customer_order_list')
  await waitFor(() => expect(screen.queryByText('Đang vận chuyển')).toBeNull())
  const StatusOfDITOMasterName = 'Hoàn tất v/chuyển'
  // The status changes after the page has been left, so the new text can only come from a fresh
  // read on return.
  tenant.alter<object>('Customer_Item_Distribution', trip => ({ ...trip, StatusOfDITOMasterName }))
  goBack()
  await screen.findByText(StatusOfDITOMasterName)
})

test('the customer calls whom the settings let him call', async () => {
  // The mock keeps the test from really opening a `tel:` link.
  const call = vi.spyOn(links, 'openExternalUrl').mockImplementation(() => {})
  const { user } = await open('customer_distribution_detail', { IsMobileCustomerAllowToCallDriver: true })
  await user.click(await screen.findByRole('button', { name: 'Gọi' }))
  await user.click(await screen.findByRole('button', { name: 'Gọi tổng đài: [19006133]' }))
  expect(call).toHaveBeenCalledExactlyOnceWith('tel:19006133')
})

test('a stop shows its code, or why it has none', async () => {
  const { tenant, user } = await open('customer_distribution_detail')
  // The refusal holds for one call. The same button is then tried with a reply that has no code,
  // and at last with the usual reply.
  tenant.answer('Customer_Master_Truck_ShowLocationQRCode', { fault: 'refused', text: 'Xe chưa tới điểm', times: 1 })
  const [button] = await screen.findAllByRole('button', { name: 'QR code' })
  await user.click(button)
  // The OK button is looked up inside the dialog that holds the message, so that no other dialog's
  // button is pressed.
  await user.click(
    within((await screen.findByText('Xe chưa tới điểm')).closest<HTMLElement>('[role=dialog]')!).getByText('OK'),
  )
  tenant.answer('Customer_Master_Truck_ShowLocationQRCode', () => ({ ErrorCode: 'NOQR' }))
  await user.click(button)
  await screen.findByText('Chưa có mã QR cho điểm này.')
  // Drops the replaced answers, so the next press gets a real code.
  tenant.instead.clear()
  await user.click(screen.getByText('OK'))
  await user.click(button)
  await screen.findByText(/^Số xe: 51C/)
})

test('what fails to come after the customer has gone on is no news to him', async () => {
  const { tenant, user } = await open('customer_distribution_detail')
  tenant.answer('Customer_Master_Truck_ShowLocationQRCode', { fault: 'lost', seconds: 0.3, times: 1 })
  await user.click((await screen.findAllByRole('button', { name: 'QR code' }))[0])
  goState('customer_order_list')
  // The call fails after 0.3 seconds, so half a second outlasts it. Checked sooner, the absence of
  // a dialog would prove nothing.
  await new Promise(resolve => setTimeout(resolve, 500))
  expect(tenant.calls('Customer_Master_Truck_ShowLocationQRCode')).toHaveLength(1)
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('what is read again behind a popup neither covers nor closes it', async () => {
  const { tenant, user } = await open('customer_distribution_detail')
  const papers = 'Customer_Item_Distribution_PODFileList'
  await user.click((await screen.findAllByRole('button', { name: 'QR code' }))[0])
  await screen.findByText(/^Số xe:/)
  tenant.answer(papers, { fault: 'lost', times: 1 })
  const renewed = renewScreen()
  // Checked before the renewal is awaited, because a loading sign would show only while it runs.
  expect(screen.queryByRole('status')).toBeNull()
  await renewed
  // One read came from opening the page, and two from the renewal, whose first attempt was lost.
  expect(tenant.calls(papers)).toHaveLength(3)
  expect(screen.getAllByRole('dialog')).toHaveLength(1)
})

test.each(['0', '99'])('there is no trip %s, and the page says so', async masterID => {
  await openApp('customer_distribution_detail', { as: 'customer', params: { masterID } })
  await screen.findByText('Không tìm thấy chuyến!')
  // The missing trip is reported in the page itself and not in a dialog.
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('the papers of several orders are a choice', async () => {
  // Three files with the ids 0 to 2 belong to two orders, 5 and 7, so there is a choice to make.
  const files = [5, 7, 5].map((OrderID, ID) => ({
    ID,
    OrderID,
    OrderCode: `SO${OrderID}`,
    FileName: 'a',
    AttachmentFile: '/a.pdf',
  }))
  const { tenant, user } = await open('customer_distribution_detail', { IsMobileCustomerHasOrderDocument: true })
  tenant.answer('Distribution_OrderFileList', () => files)
  // The answer was replaced after the page had opened, so the page must load again to get it.
  reloadState()
  await user.click(await screen.findByRole('button', { name: 'Chứng từ đính kèm đơn hàng' }))
  await user.click(await screen.findByText('SO7'))
  await waitFor(() =>
    expect(top.value).toMatchObject({ state: 'customer_distribution_order_file_list', params: { orderID: '7' } }),
  )
})
