/*
 * Drives the manager's trip lists for deliveries (DI) and containers (CO) through the rendered
 * app, and checks both the screen and the requests it sends. A test usually opens a list with
 * openApp, puts stored filters or tenant flags in place through prepare, acts by role and label,
 * and then reads the recorded requests with asked. Cookies, settings and the filters in apiService
 * are the state that lists and dashboards share, so several tests leave a list and return to it to
 * see which choice survives. Requests follow the user's taps with a delay, hence the many waitFor
 * calls.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { siteContainerTrips } from '../../../../server/data/container'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import type { Operation } from '@/app/endpoints'
import { apiService } from '@/services/api/api.service'
import { goBack, reloadState, top } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { cookiesService } from '@/services/storage/cookies.service'

/**
 * The request that loads each kind of list. The satisfies clause makes a misspelt operation a type
 * error, while as const keeps the exact names for the lookup by kind.
 */
const lists = {
  CO: 'Manager_List_Cont_PageLoadingFull',
  DI: 'Manager_List_Distribution_PageLoadingFull_Change',
} as const satisfies Record<string, Operation>

/** What the first pages have been asked for, the latest last. */
const asked = (tenant: TestTenant, kind: keyof typeof lists) =>
  tenant
    .calls(lists[kind])
    .map(body => (kind === 'DI' ? (body as { filter: object }).filter : body) as Record<string, unknown>)
    .filter(({ PageIndex, pageIndex }) => (PageIndex ?? pageIndex) === 1)
    .filter(({ PageSize, pageSize }) => (PageSize ?? pageSize) === 10)

/**
 * getByText throws when the text is missing or occurs twice, so a call also asserts that exactly
 * one element on the screen has this text.
 */
const cardOf = (text: string | RegExp) => screen.getByText(text).closest<HTMLElement>('.card')!

// The two lists word a running trip differently. Deliveries have several texts for it, so a
// pattern anchored at the start is used, while containers have one fixed band.
test.each([
  { tile: 'GIÁM SÁT TẢI', kind: 'DI', running: /^Đi giao hàng|^Đã/, detail: 'manager_distribution_detail' },
  { tile: 'GIÁM SÁT CONTAINER', kind: 'CO', running: 'ĐANG CHẠY', detail: 'manager_container_detail' },
] as const)('a dispatcher comes to a running trip in three taps: $tile', async ({ tile, kind, running, detail }) => {
  const { user, tenant } = await openApp('main', { as: 'dispatcher' })
  await user.click(await screen.findByRole('button', { name: tile }))
  await user.click(await screen.findByRole('tab', { name: 'Danh sách chuyến' }))
  await screen.findAllByRole('button', { name: 'CHI TIẾT' })
  // The wait for the detail buttons comes first, because querySelector does not wait and would
  // give null on a list that is still loading.
  const first = document.querySelector<HTMLElement>('.card')!
  // This is an assertion too: it throws unless the first card shows the text of a running trip.
  within(first).getByText(running)
  await user.click(within(first).getByRole('button', { name: 'CHI TIẾT' }))
  await waitFor(() =>
    expect(top.value).toMatchObject({ state: detail, params: { id: expect.stringMatching(/^\d+$/) } }),
  )
  // One request for a first page in all: coming in through the tile and the tab must not load the
  // list twice.
  expect(asked(tenant, kind)).toHaveLength(1)
})

test('one of three hundred trucks is found by its plate', async () => {
  // A statusId of -1 stands for no tile, so the list opens with its own stored filters instead of
  // a status from a dashboard.
  const { user, tenant } = await openApp('manager_distribution', { as: 'busy', params: { statusId: -1 } })
  await user.selectOptions(await screen.findByLabelText('Tìm theo'), 'Số xe')
  // The leading blank is deliberate. The request below must carry the plate without it.
  await user.type(screen.getByRole('searchbox'), ' 178.07{Enter}')
  await waitFor(() => expect(document.querySelectorAll('.card')).toHaveLength(1))
  within(cardOf('65C-178.07')).getByText('Đi lấy hàng')
  // The kind chosen by its name, 'Số xe', goes out as FilterType 2. The last request counts, as
  // the list has already loaded once without a search.
  expect(asked(tenant, 'DI').at(-1)).toMatchObject({ Filter: '178.07', FilterType: 2, FilterOrderCode: '' })
  // The search is found again.
  await user.click(screen.getByRole('button', { name: 'CHI TIẾT' }))
  await waitFor(() => expect(top.value!.state).toBe('manager_distribution_detail'))
  // Going back has to restore the text in the search field as well as the single result, which
  // shows that the list was asked with the search again.
  goBack()
  await screen.findByDisplayValue('178.07')
  await waitFor(() => expect(document.querySelectorAll('.card')).toHaveLength(1))
})

/**
 * Writes a value where the delivery list looks for its stored filters. It has an effect on the
 * first request only if it runs before the list opens, so the tests call it from prepare.
 */
const kept = (key: string, value: unknown) => cookiesService.put('distributionComponent', key, value)
/**
 * The filter names that go out for each of the three tenants below. A case adds its own four in
 * fields, and the two together must be the complete set.
 */
const everywhere = ['ListStatusID', 'ListStatusTroubleID', 'ListTransportModeID', 'ListVendorID', 'TypeOfDate']

test.each([
  {
    tenant: { IsTolveg: true, IsJexlar: true },
    entries: [
      'Loại ngày (1)',
      'Trạng thái chuyến (2)',
      'Loại hình vận chuyển (0)',
      'Điểm lấy hàng (1)',
      'Điểm giao hàng (0)',
      'Khu vực giao hàng (0)',
      'Nhà vận tải (0)',
      'Loại nhóm hàng (0)',
      'Trạng thái chi phí phát sinh (0)',
    ],
    fields: ['ListLocationFromID', 'ListLocationToID', 'ListAreaLocationToID', 'ListTypeGroupProductID'],
  },
  {
    tenant: { IsJexlar: true },
    entries: [
      'Nhà thầu (0)',
      'Loại ngày (1)',
      'Khách hàng (1)',
      'Điểm lấy hàng (0)',
      'Nhà phân phối (0)',
      'Trạng thái chuyến (2)',
      'Trạng thái chi phí phát sinh (0)',
    ],
    fields: ['ListCustomerID', 'ListCATLocationID', 'ListCATPartnerID', 'ListServiceOfOrderID'],
  },
  {
    tenant: {},
    entries: [
      'Nhà thầu (0)',
      'Loại ngày (1)',
      'Khách hàng (1)',
      'Điểm lấy hàng (0)',
      'Nhà phân phối (0)',
      'Loại hình vận chuyển (0)',
      'Trạng thái chuyến (2)',
      'Trạng thái chi phí phát sinh (0)',
      'Dịch vụ (0)',
    ],
    fields: ['ListCustomerID', 'ListCATLocationID', 'ListCATPartnerID', 'ListServiceOfOrderID'],
  },
])('each tenant has filters of its own, and sends no others: $tenant', async ({ tenant: flags, entries, fields }) => {
  // The number in an entry is how many values are chosen. The stored customer 12 gives 'Khách hàng
  // (1)' for two tenants, but the first one has no such filter and must not send ListCustomerID
  // either.
  const { user, tenant } = await openApp('manager_distribution', {
    as: 'dispatcher',
    params: { statusId: -1 },
    prepare() {
      // The flags of the case are merged last, over the settings that are already there, so a flag
      // that a case leaves out keeps its present value.
      Object.assign(settingService.data, { IsShowMasterETDMasterETA: false }, flags)
      kept('popupdataMasterStatus', [4, 5])
      kept('popupdataCustomer', [12])
      // An earlier version of the app stored other names.
      kept('popupdataTypeOfDate', {
        listTypeOfDate: [
          { ID: 1, Name: 'ETD' },
          { ID: 5, Name: 'ATA', isCheck: true },
        ],
      })
      // One place of loading is chosen in apiService. Only the first tenant reads it, hence 'Điểm
      // lấy hàng (1)' there and (0) for the two others, whose entry of the same name has another
      // source.
      apiService.setListLocationFrom([501], [{ ID: 501, Name: 'Kho Bình Dương 2' }])
    },
  })
  await waitFor(() => expect(asked(tenant, 'DI')).toHaveLength(1))
  const filter = asked(tenant, 'DI')[0]
  // Comparing the sorted names exactly makes a superfluous filter fail as well as a lacking one.
  // The values are checked separately below.
  expect(
    Object.keys(filter)
      .filter(name => /^List|^TypeOf/.test(name))
      .sort(),
  ).toEqual([...everywhere, ...fields].sort())
  // The stored dates mark ID 5 with isCheck, and this ID alone is sent, as a plain number.
  expect(filter).toMatchObject({ ListStatusID: [4, 5], TypeOfDate: 5 })
  await user.click(await screen.findByRole('button', { name: /BỘ LỌC/ }))
  const sheet = await screen.findByRole('dialog')
  // Buttons without text are left out. The rest must match in order too, since the order of the
  // entries differs between tenants.
  expect(
    within(sheet)
      .getAllByRole('button')
      .map(button => button.textContent)
      .filter(Boolean),
  ).toEqual(entries)
})

test('a list that a dashboard opens counts as its tile did, and what is chosen there holds from the next time on', async () => {
  // The dashboard keeps its kind of date under a name of its own. The list has to take it over
  // from there, or it would count other trips than the tile did.
  const dashboardDates = { listTypeOfDate: [{ ID: 5, Name: 'ATA', isCheck: true }] }
  const { user, tenant } = await openApp('manager_distribution', {
    as: 'dispatcher',
    params: { statusId: 2 },
    prepare() {
      Object.assign(settingService.data, { IsTolveg: true })
      // A kind of goods is stored for the list itself. The first request must still have an empty
      // ListTypeGroupProductID, because the tile did not narrow by it.
      kept('popupdataTypeGroupProduct', { listTypeGroupProduct: [{ ID: 2, Name: 'Bao bì', isCheck: true }] })
      cookiesService.put('dashboardDistMasterComponent', 'popupdataTypeOfDate', dashboardDates)
    },
  })
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click(await screen.findByRole(role, { name }))
  const last = () => asked(tenant, 'DI').at(-1)
  await waitFor(() =>
    expect(last()).toMatchObject({ ListStatusID: [2, 3, 4, 5], TypeOfDate: 5, ListTypeGroupProductID: [] }),
  )

  // Choosing nothing on the status page loads the list once more, but with the same four statuses:
  // the second request repeats those of the tile.
  await tap('button', /BỘ LỌC/)
  await tap('button', 'Trạng thái chuyến (4)')
  await tap('button', 'Không chọn')
  await waitFor(() => expect(asked(tenant, 'DI')).toHaveLength(2))
  expect(last()).toMatchObject({ ListStatusID: [2, 3, 4, 5] })

  // A second tap takes the kind of goods off again.
  for (const ListTypeGroupProductID of [[2], []]) {
    await tap('button', /BỘ LỌC/)
    await tap('button', /^Loại nhóm hàng/)
    await tap('option', 'Bao bì')
    await waitFor(() => expect(last()).toMatchObject({ ListTypeGroupProductID }))
  }

  // The tab leaves the tile behind. The four statuses go, and the kind of date falls back from the
  // dashboard's 5 to 1.
  await user.click(screen.getByRole('tab', { name: 'Danh sách chuyến' }))
  await waitFor(() => expect(last()).toMatchObject({ ListStatusID: [], TypeOfDate: 1, ListTypeGroupProductID: [] }))
  // As phones have always kept it.
  await tap('button', /BỘ LỌC/)
  await tap('button', 'Loại ngày (1)')
  await tap('option', /^ATA/)
  // toMatchObject compares arrays by length and position, so this fixes the stored order 3, 1, 2,
  // 4, 5 as well as the mark, which has moved from 1 to 5.
  expect(cookiesService.get('distributionComponent', 'popupdataTypeOfDate')).toMatchObject({
    listTypeOfDate: [{ ID: 3 }, { ID: 1, isCheck: false }, { ID: 2 }, { ID: 4 }, { ID: 5, isCheck: true }],
  })
})

test('a list that a dashboard opens starts without what is stored, and keeps what is searched and picked there', async () => {
  // Values of four stored filters that differ from the empty ones, so that any of them reaching
  // the first request would be noticed.
  const before = { filterText: '-022', selectedFilterTypeID: 1, popupdataTroubleStatus: [5], popupdataCustomer: [12] }
  const { user, tenant } = await openApp('manager_distribution', {
    as: 'dispatcher',
    params: { statusId: 2 },
    prepare: () => Object.entries(before).forEach(([key, value]) => kept(key, value)),
  })
  const last = () => asked(tenant, 'DI').at(-1)
  // Takes the first match, since each card has its own 'CHI TIẾT' button and a lookup for a single
  // one would throw.
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click((await screen.findAllByRole(role, { name }))[0])
  // Opens a trip and returns. The count is taken before goBack and must then rise by exactly one,
  // so the checks that follow look at the request made on return and not at an older one.
  async function lookAtTrip() {
    await tap('button', 'CHI TIẾT')
    await waitFor(() => expect(top.value!.state).toBe('manager_distribution_detail'))
    const { length } = asked(tenant, 'DI')
    goBack()
    await waitFor(() => expect(asked(tenant, 'DI')).toHaveLength(length + 1))
  }
  await screen.findAllByRole('button', { name: 'CHI TIẾT' })
  expect(last()).toMatchObject({ Filter: '', FilterType: 0, ListStatusTroubleID: [], ListCustomerID: [] })
  // Opening from a tile only passes over the stored values. They must still be there unchanged for
  // the next visit without a tile.
  for (const [key, value] of Object.entries(before))
    expect(cookiesService.get('distributionComponent', key)).toEqual(value)

  await user.type(screen.getByRole('searchbox'), 'DI{Enter}')
  await tap('button', /BỘ LỌC/)
  await tap('button', 'Trạng thái chi phí phát sinh (0)')
  await tap('option', 'Chưa duyệt')
  await tap('button', 'Áp dụng')
  await waitFor(() => expect(last()).toMatchObject({ ListStatusTroubleID: [2] }))
  await lookAtTrip()
  // After the return the search, the tile's statuses and the picked cost status all hold together.
  expect(last()).toMatchObject({ Filter: 'DI', ListStatusID: [2, 3, 4, 5], ListStatusTroubleID: [2] })

  // No running trip has this number. Without the tile's filters, another one has.
  await user.clear(screen.getByRole('searchbox'))
  await user.type(screen.getByRole('searchbox'), '-022{Enter}')
  // Dropping the filters removes the tile's statuses and the cost status but leaves the search
  // text, which the last request shows.
  await tap('button', 'Bỏ lọc')
  await lookAtTrip()
  expect(last()).toMatchObject({ Filter: '-022', ListStatusID: [], ListStatusTroubleID: [] })
})

test('a search and customers of another site are not looked for on this one', async () => {
  const { tenant } = await openApp('manager_distribution', {
    as: 'dispatcher',
    params: { statusId: -1 },
    prepare() {
      // Kind 4 is offered only to tenants with IsJexlar. For others the list falls back to kind 0
      // instead of sending a kind it cannot show.
      kept('selectedFilterTypeID', 4)
      kept('popupdataMasterStatus', [4])
      kept('popupdataCustomer', [12])
      // The stored customers are marked with the site and user they belong to. As this mark is of
      // another site, customer 12 must be dropped, while the trip status 4 is still used.
      kept('popupdataCustomerUser', 'https://other.example dispatcher')
    },
  })
  await screen.findByLabelText('Tìm theo')
  await waitFor(() =>
    expect(asked(tenant, 'DI')).toMatchObject([{ FilterType: 0, ListStatusID: [4], ListCustomerID: [] }]),
  )
  // The foreign customers are also removed from storage, so they do not come back on a later
  // visit.
  expect(cookiesService.get('distributionComponent', 'popupdataCustomer')).toEqual([])
})

test('a list that did not load says so until it has come in some other way', async () => {
  const { user, tenant } = await openApp('manager_distribution', { as: 'dispatcher' })
  await screen.findAllByRole('button', { name: 'CHI TIẾT' })
  // The list has loaded once by now, so the fault strikes the reload and not the opening.
  tenant.answer(lists.DI, { fault: 'lost' })
  reloadState()
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await screen.findByRole('button', { name: 'Thử lại' })
  // From here on the server answers with an empty list. The reload button is used instead of 'Thử
  // lại', and the retry offer must vanish all the same.
  tenant.answer(lists.DI, () => [])
  await user.click(screen.getByRole('button', { name: 'Tải lại' }))
  await screen.findByText('Không có dữ liệu')
  expect(screen.queryByRole('button', { name: 'Thử lại' })).toBeNull()
})

test('container trips open with the status that a dashboard asks for, until the manager chooses another one', async () => {
  const { user, tenant } = await openApp('manager_container', {
    as: 'dispatcher',
    params: { statusId: 2 },
    // An earlier choice of statuses 1 and 3 and cost status 2. The tile's status 2 has to replace
    // both parts, so the first request has [2] and an empty cost list.
    prepare: () => apiService.setFilterChoose([1, 3], [2]),
  })
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click(await screen.findByRole(role, { name }))
  await screen.findAllByText('ĐANG CHẠY')
  expect(asked(tenant, 'CO')).toMatchObject([{ ListStatusID: [2], ListStatusTroubleID: [], FilterType: 0, filter: '' }])

  await tap('button', /BỘ LỌC/)
  // The filter for the mode of transport depends on a tenant flag that is not set in this test.
  expect(screen.queryByRole('button', { name: /Theo loại hình/ })).toBeNull()
  await tap('button', 'Theo trạng thái (1)')
  await tap('option', 'Trạng thái đã hoàn tất')
  // Leaving it leads back to the sheet.
  await tap('button', 'Hủy Bỏ')
  // The count is still 1 although a second status was ticked before, so cancelling has thrown that
  // tick away.
  await tap('button', 'Theo trạng thái (1)')
  // Running was chosen by the tile, so this tap takes it off. Finished and the unapproved costs
  // are then added, which gives [3] and [2] in two separate fields.
  await tap('option', 'Trạng thái đang chạy')
  await tap('option', 'Trạng thái đã hoàn tất')
  await tap('option', 'Phí phát sinh chưa duyệt')
  await tap('button', 'Đồng ý')
  await waitFor(() => expect(asked(tenant, 'CO').at(-1)).toMatchObject({ ListStatusID: [3], ListStatusTroubleID: [2] }))
  // News from outside builds the screen anew.
  reloadState()
  await waitFor(() => expect(asked(tenant, 'CO')).toHaveLength(3))
  // If the tile's status were set again on a restart, this would be [2] with no cost status.
  expect(asked(tenant, 'CO')[2]).toMatchObject({ ListStatusID: [3], ListStatusTroubleID: [2] })
})

test('a trip is rated once, whatever the line does', async () => {
  const { user, tenant } = await openApp('manager_container', {
    as: 'dispatcher',
    // Status 3 is that of finished trips, the ones that offer a rating.
    prepare: () => apiService.setFilterChoose([3], []),
  })
  const rating = async () => {
    await user.click((await screen.findAllByRole('button', { name: 'ĐÁNH GIÁ' }))[0])
    return screen.findByRole('dialog', { name: 'Đánh giá chất lượng giao hàng' })
  }
  const agree = async () => user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  // Finds the code on the first card that has a bold text, in the first paragraph that directly
  // follows another. It is read when called, so it shows the card as it then is.
  const code = () => document.querySelector('.card b')!.closest('.card')!.querySelector('p + p')!.textContent
  const posts = () => tenant.calls('Manager_Container_Action')

  const dialog = await rating()
  // Agreeing without stars only brings up a message. It sends nothing, which the count of posts at
  // the end confirms.
  await agree()
  await screen.findByText('Vui lòng chọn số sao để đánh giá.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await user.click(within(dialog).getByRole('radio', { name: '4 sao' }))
  await user.type(within(dialog).getByLabelText('Ghi chú'), 'Đúng giờ')

  // Refused: the row and the entries stay as they are.
  tenant.answer('Manager_Container_Action', { fault: 'refused', text: 'Chuyến đang khóa.', times: 1 })
  await agree()
  await screen.findByText('Chuyến đang khóa.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  expect(screen.queryByRole('img', { name: '4 sao' })).toBeNull()
  // The dialog is still the same element, with the note in it, so the user can try again without
  // typing it anew.
  within(dialog).getByDisplayValue('Đúng giờ')

  // Lost on the way back: the second try finds it.
  tenant.answer('Manager_Container_Action', { fault: 'lost', times: 1 })
  await agree()
  await screen.findByText(/Mất kết nối/)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await agree()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await screen.findByRole('img', { name: '4 sao' })
  // Agree was tapped four times, but only the refused and the lost try were sent. The last one
  // found its rating on the server, and the one without stars never left.
  expect(posts()).toHaveLength(2)
  expect(posts()[1]).toMatchObject({
    action: {
      ActionType: 'rateMasterTrip',
      ContainerItem: {
        Code: code(),
        NumStar: 4,
        RateNote: 'Đúng giờ',
        DateText: expect.stringMatching(/^\d\d\/\d\d\/\d{4}$/),
      },
    },
  })
  // A trip that has its stars no longer offers the button, so it cannot be rated again from the
  // list.
  const card = screen.getByRole('img', { name: '4 sao' }).closest<HTMLElement>('.card')!
  expect(within(card).queryByRole('button', { name: 'ĐÁNH GIÁ' })).toBeNull()
})

test('container trips are kept as they were left, but for what drivers and managers have done meanwhile', async () => {
  let trips: ReturnType<typeof siteContainerTrips> = []
  const { user, tenant } = await openApp('manager_container', {
    as: 'dispatcher',
    prepare(site) {
      // The trips are held on to so that the test can change the server's records later, while the
      // app is looking at another screen.
      trips = siteContainerTrips(site)
      trips.forEach(({ record }) => (record.ListTrouble = record.ListTrouble?.slice(1)))
    },
  })
  const open = async () => user.click((await screen.findAllByRole('button', { name: 'Phí phát sinh chưa duyệt' }))[0])
  await open()
  await screen.findByText('Vá vỏ')
  await vi.waitUntil(() => !screen.queryByRole('status'))
  // The new plate is not on the screen before the change, so finding it later proves that the list
  // has fetched fresh rows.
  expect(screen.queryByText('51C-000.01', { exact: false })).toBeNull()
  trips.forEach(({ record }) => (record.VehicleRegNo = '51C-000.01'))
  goBack()
  await waitFor(() => expect(top.value!.state).toBe('manager_container'))
  // No status element shows on return: the old rows are there at once and the news replaces them
  // quietly.
  expect(screen.queryByRole('status')).toBeNull()
  expect((await screen.findAllByText('51C-000.01', { exact: false })).length).toBeGreaterThan(5)

  await open()
  // findByRole throws if there are several, so the trip opened here may show just one checkbox.
  await user.click(await screen.findByRole('checkbox'))
  await user.click(screen.getByRole('button', { name: 'Duyệt' }))
  await user.click(await screen.findByRole('button', { name: 'Đồng ý' }))
  await screen.findByText('Đã duyệt')
  goBack()
  await screen.findByRole('button', { name: 'Phí phát sinh đã duyệt' })

  // What is chosen on a dashboard narrows this list too.
  await open()
  // Waits until the costs are on top, so that the customer is chosen while the list is in the
  // background.
  await waitFor(() => expect(top.value!.state).toBe('container_trouble_manager'))
  apiService.setListCustomer([12], [{ ID: 12 }])
  goBack()
  await waitFor(() => expect(asked(tenant, 'CO').at(-1)).toMatchObject({ ListCustomerID: [12] }))
})

test.each([
  [{ IsTolveg: true }, 'rateMaster'],
  [{}, 'rateMasterTrip'],
])('a delivery trip is rated under the name that its tenant has for it: %j', async (flags, ActionType) => {
  const { user, tenant } = await openApp('manager_distribution', {
    as: 'dispatcher',
    params: { statusId: 3 },
    // The void makes prepare return nothing instead of the settings object that Object.assign
    // gives back.
    prepare: () => void Object.assign(settingService.data, flags),
  })
  await user.click((await screen.findAllByRole('button', { name: 'ĐÁNH GIÁ' }))[0])
  await user.click(await screen.findByRole('radio', { name: '5 sao' }))
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByRole('img', { name: '5 sao' })
  // The array has one element, so exactly one rating may be sent. Its row is already at TypeID 6,
  // the delivered status of this list.
  expect(tenant.calls('Manager_Distribution_Action')).toMatchObject([
    { action: { ActionType, DITOMasterID: expect.any(Number), DistributionItem: { NumStar: 5, TypeID: 6 } } },
  ])
})
