/*
 * Opens the dashboards of container and distribution trips with a test tenant and compares what
 * they ask the server to count with what they show. Some tests take the tenant's own figures;
 * others set the answers with rows, so that totals, shares and slices can be worked out by hand.
 * Saved choices are put into cookies before the screen opens, and the list of requests shows what
 * was asked again after a filter, a reload or a refusal.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import type { Operation } from '@/app/endpoints'
import type { StateName } from '@/app/states'
import { apiService } from '@/services/api/api.service'
import { reloadState, top } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { cookiesService } from '@/services/storage/cookies.service'

/**
 * The satisfies clause checks each name against the known operations and still keeps its literal
 * type.
 */
const counted = {
  cont: 'Manager_Container_DashBoard_Item',
  cost: 'Manager_Distribution_DashBoard_Item',
  dist: 'Manager_Distribution_DashBoard_Item_Change',
} as const satisfies Record<string, Operation>
/**
 * The two families of requests spell the chart type differently: chartType for container trips,
 * ChartType for distribution.
 */
type Asked = Record<string, unknown> & { chartType?: number; ChartType?: number }

/** What the server has been asked to count, the latest last. */
const asked = (tenant: TestTenant, of: keyof typeof counted) => tenant.calls(counted[of]) as Asked[]
const types = (bodies: Asked[]) => bodies.map(({ chartType, ChartType }) => chartType ?? ChartType)
/**
 * rows(2, 3) answers with 'Dòng 1' at 2 and 'Dòng 2' at 3.
 */
const rows = (...values: number[]) => ({ ListData: values.map((Value, i) => ({ Legend: `Dòng ${i + 1}`, Value })) })
/**
 * Gives the title and the total run together, as in 'Trạng thái chuyến11'.
 */
const card = (name: string) =>
  screen.findByRole('heading', { name }).then(({ parentElement }) => parentElement!.textContent)
/**
 * Local midnight, counted in days from today: setHours rolls over into other days, so day(-1) is
 * the start of yesterday and day(1) the start of tomorrow.
 */
const day = (days: number) => new Date(new Date().setHours(24 * days, 0, 0, 0)).toISOString()
/**
 * The filters of a distribution dashboard are sent as empty lists even when nothing has been
 * chosen.
 */
const none = {
  ListTransportModeID: [],
  ListLocationFromID: [],
  ListLocationToID: [],
  ListAreaLocationToID: [],
  ListVendorID: [],
}

test.each([
  {
    state: 'manager_dashboard_cont_master',
    of: 'cont',
    types: [1],
    body: { ListTransportModeID: [], ListCustomerID: [] },
  },
  { state: 'manager_dashboard_cont_order', of: 'cont', types: [6], body: { ListTransportModeID: [] } },
  { state: 'manager_dashboard_cont_trouble', of: 'cont', types: [4], body: {} },
  { state: 'manager_dashboard_dist_trouble', of: 'cost', types: [4], body: {} },
  {
    state: 'manager_dashboard_dist_master',
    of: 'dist',
    types: [1, 2],
    body: { ...none, ListCustomerID: [], TypeOfDate: 1, ListStatusOfAssetTimeSheetID: [0] },
  },
  { state: 'manager_dashboard_dist_order', of: 'dist', types: [6], body: { ...none, TypeOfDate: 1 } },
] as const satisfies { state: StateName; of: keyof typeof counted; types: number[]; body: object }[])(
  '$state asks once for what it shows, and hands its days on',
  async ({ state, of, types: wanted, body }) => {
    const { tenant } = await openApp(state, { as: 'dispatcher' })
    await screen.findAllByRole('table')
    const bodies = asked(tenant, of)
    // Comparing the whole list also catches a chart that is asked for twice.
    expect(types(bodies)).toEqual(wanted)
    // The days have other names in each family, too. The comparison below is exact, so an
    // additional filter in the request would fail it.
    const window = of === 'dist' ? { DateFrom: day(-1), DateTo: day(1) } : { dtfrom: day(-1), dtto: day(1) }
    expect(bodies[0]).toEqual({ ...window, [of === 'dist' ? 'ChartType' : 'chartType']: wanted[0], ...body })
    // The days end up in the time filter of the shared service, where they outlast this screen.
    expect(apiService.getTimeFilter().startTime?.toISOString()).toBe(day(-1))
  },
)

test.each([
  { state: 'manager_dashboard_dist_master', list: 'manager_distribution' },
  { state: 'manager_dashboard_cont_master', list: 'manager_container' },
] as const)('a tile of $state leads into the list that it counts', async ({ state, list }) => {
  const { user } = await openApp(state, { as: 'dispatcher' })
  const tile = await screen.findByRole('button', { name: /^Đang vận chuyển/ })
  const figure = Number(tile.querySelector('b')!.textContent)
  // With a figure of 0 an empty list would pass the last check without proving anything.
  expect(figure).toBeGreaterThan(0)
  await user.click(tile)
  await waitFor(() => expect(top.value).toMatchObject({ state: list, params: { statusId: '2' } }))
  await waitFor(() => expect(document.querySelectorAll('.managed')).toHaveLength(figure))
})

test('charts are chosen, found again, and read aloud with their figures', async () => {
  const { user, tenant } = await openApp('manager_dashboard_cont_master', {
    as: 'dispatcher',
    prepare: (_, server) =>
      server.answer(counted.cont, ({ body }) => (body.chartType === 1 ? rows(2, 3, 5, 1, 0) : rows(1.5, 2))),
  })
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click(await screen.findByRole(role, { name }))
  const figures = within(await screen.findByRole('table', { name: 'Trạng thái chuyến' }))
  figures.getByRole('row', { name: 'Dòng 3 5' })
  // 2 + 3 + 5 + 1 + 0 = 11, joined to the title without a space.
  expect(await card('Trạng thái chuyến')).toBe('Trạng thái chuyến11')
  // The last colour serves all further columns.
  const colours = () =>
    [...document.querySelectorAll('svg path')]
      .map(path => path.getAttribute('fill'))
      .filter(fill => fill?.startsWith('#'))
  await waitFor(() => expect(colours()).toEqual(['#EEA25C', '#25B857', '#4D70EC', '#4D70EC', '#4D70EC']))

  await tap('button', /BỘ LỌC/)
  await tap('button', 'Biểu đồ (1)')
  // This chart is already chosen, so the tap removes it; the next one adds the other chart.
  await tap('option', 'Trạng thái chuyến')
  await tap('option', 'Tỷ lệ theo trạng thái')
  await tap('button', 'Đồng ý')
  // The answer for this chart is 1.5 and 2, together 3.50, and 2 of 3.5 is 57% when rounded.
  await screen.findByRole('row', { name: 'Dòng 2 2 57%' })
  expect(await card('Tỷ lệ theo trạng thái')).toContain('3.50')
  expect(screen.queryByRole('heading', { name: 'Trạng thái chuyến' })).toBeNull()
  const owner = 'dashboardContMasterComponent'
  // One flag for each chart, in the order of the options.
  expect(cookiesService.get(owner, owner)).toEqual([false, true, false])
  reloadState()
  // First type 1 alone, then types 1 and 2 after the choice, and both again after the reload. Type
  // 1 is asked for even while its chart is not chosen.
  await vi.waitFor(() => expect(types(asked(tenant, 'cont'))).toEqual([1, 1, 2, 1, 2]))
})

test('of the costs the first chart always shows, and three totals do', async () => {
  const owner = 'dashboardContTroubleComponent'
  const { user } = await openApp('manager_dashboard_cont_trouble', {
    as: 'dispatcher',
    prepare(_, server) {
      // The first flag is false, yet the first chart must show and count as selected, which makes
      // two selected options.
      cookiesService.put(owner, owner, [false, true])
      server.answer(counted.cont, () => rows(1200, 30))
    },
  })
  await screen.findByText('1,230.00')
  screen.getByRole('table', { name: 'Phí phát sinh' })
  // The server answers with two rows only; the third tile still stands there with 0.
  expect([...document.querySelectorAll('.tile b')].map(figure => figure.textContent)).toEqual(['1,200', '30', '0'])
  await user.click(screen.getByRole('button', { name: 'BIỂU ĐỒ' }))
  expect(await screen.findAllByRole('option', { selected: true })).toHaveLength(2)
})

test('of hundreds of rows the first ones show, and the others at a tap', async () => {
  const owner = 'dashboardContTroubleComponent'
  const { user } = await openApp('manager_dashboard_cont_trouble', {
    as: 'dispatcher',
    prepare(_, server) {
      cookiesService.put(owner, owner, [true, false, false, true])
      server.answer(counted.cont, () => rows(...Array<number>(300).fill(10)))
    },
  })
  const table = await screen.findByRole('table', { name: 'Chi phí chuyến' })
  await screen.findByText('3,000.00')
  // The table starts with 24 of the 300 rows. The chart has 25 slices: one for each of these rows
  // and one for the other 276.
  expect(within(table).getAllByRole('row')).toHaveLength(24)
  // All others are one slice.
  await waitFor(() => expect(table.parentElement!.querySelectorAll('svg path[fill^="#"]')).toHaveLength(25))
  // The second round finds buttons again, since getAllByRole throws without a match: one tap does
  // not yet show everything.
  for (const more of screen.getAllByRole('button', { name: 'Xem thêm' })) await user.click(more)
  for (const more of screen.getAllByRole('button', { name: 'Xem thêm' })) await user.click(more)
  expect(within(table).getAllByRole('row')).toHaveLength(300)
})

test('a tenant that counts litres has names, figures and filters of its own', async () => {
  const owner = 'dashboardDistMasterComponent'
  // A saved list with outdated names and an unknown ID 9. The options below bear none of these
  // names, so only the saved choice, ID 3, is taken over.
  const old = [1, 2, 3, 9].map(ID => ({ ID, Name: `Cũ ${ID}`, isCheck: ID === 3 }))
  const { user, tenant } = await openApp('manager_dashboard_dist_master', {
    as: 'dispatcher',
    prepare(_, server) {
      settingService.data.IsTolveg = true
      cookiesService.put(owner, 'popupdataChartType', { listChartType: old, listChartTypeID: [3] })
      server.answer(counted.dist, () => rows(2.5, 0))
    },
  })
  const tap = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }))
  // The answer of 2.5 is shown as 2,500: the litres are a thousand times the figure sent.
  within(await screen.findByRole('table', { name: 'Sản lượng theo lít' })).getByText('2,500')
  await tap(/BỘ LỌC/)
  await screen.findByRole('button', { name: 'Loại ngày (1)' })
  // Buttons with an aria-label are left out, which leaves the entries of the filter with their
  // counts.
  expect(
    [...document.querySelectorAll('[role=dialog] button:not([aria-label])')].map(entry => entry.textContent?.trim()),
  ).toEqual([
    'Biểu đồ (1)',
    'Loại chuyến (1)',
    'Loại hình vận chuyển (0)',
    'Loại ngày (1)',
    'Khách hàng (0)',
    'Điểm lấy hàng (0)',
    'Điểm giao hàng (0)',
    'Khu vực giao hàng (0)',
    'Nhà vận tải (0)',
  ])
  await tap('Biểu đồ (1)')
  expect((await screen.findAllByRole('option')).map(option => option.textContent?.trim())).toEqual([
    'Trạng thái chuyến',
    'Sản lượng theo tấn',
    'Sản lượng theo lít',
    'Sản lượng theo két/thùng',
    'Sản lượng nhận theo Số lít thực tế và Sản lượng quy đổi 1',
    'Sản lượng giao theo Số lít thực tế và Sản lượng quy đổi 1',
  ])
  await user.click(screen.getByRole('option', { name: /^Sản lượng nhận/ }))
  await tap('Đồng ý')
  // Types 1 and 3 on opening, then 1, 3 and 11 once another chart is chosen. Type 1 is not among
  // the saved IDs but is asked for each time.
  await vi.waitFor(() => expect(types(asked(tenant, 'dist'))).toEqual([1, 3, 1, 3, 11]))
  expect(cookiesService.get(owner, 'popupdataChartType')).toMatchObject({ listChartTypeID: [3, 11] })
  await screen.findByRole('columnheader', { name: 'Số lít thực tế nhận' })
})

test('ticks that were left with "Hủy bỏ" are gone; an applied choice goes along to the other dashboard', async () => {
  const { user, tenant } = await openApp('manager_dashboard_dist_master', { as: 'dispatcher' })
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click(await screen.findByRole(role, { name }))
  // The count in the name is a check in itself: the button is found only if exactly so many modes
  // are applied.
  const open = async (count: number) => {
    await tap('button', /BỘ LỌC/)
    await tap('button', `Loại hình vận chuyển (${count})`)
  }
  await open(0)
  await tap('option', 'Xe tải ghép')
  await tap('button', 'Áp dụng')
  await open(1)
  await tap('option', 'Container')
  await tap('button', 'Hủy bỏ')
  // Builds the screen anew, so the next count comes from what was applied and no longer from the
  // ticks in the closed dialog.
  reloadState()
  await open(1)
  expect(await screen.findAllByRole('option', { selected: true })).toHaveLength(1)
  // The filter has been opened three times, but its modes are requested once.
  expect(tenant.calls('App_TransportMode_List')).toHaveLength(1)
  expect(asked(tenant, 'dist').at(-1)).toMatchObject({ ListTransportModeID: [2] })
})

test('what the server refuses is said once, and asked for again at a tap', async () => {
  const { user, tenant } = await openApp('manager_dashboard_cont_master', {
    as: 'dispatcher',
    prepare(_, server) {
      cookiesService.put('dashboardContMasterComponent', 'dashboardContMasterComponent', [true, true, true])
      server.answer(counted.cont, () => ({ Error: 'Đang chốt sổ.' }))
    },
  })
  await screen.findByText(/Đang chốt sổ/)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  // Three charts were refused, and closing one dialog leaves none behind: the same refusal is not
  // shown for each chart.
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(asked(tenant, 'cont')).toHaveLength(3)
  // The line on which its columns would stand takes taps, too.
  await user.click(document.querySelector('.names')!)
  // A list that is null counts as empty: each chart says that it has no data, and the total is
  // 0.00.
  tenant.answer(counted.cont, () => ({ ListData: null }))
  await user.click(await screen.findByRole('button', { name: 'Tải lại' }))
  expect(await screen.findAllByText('Không có dữ liệu')).toHaveLength(3)
  expect(await card('Tỷ lệ theo trạng thái')).toContain('0.00')
})

test('a late answer for what is no longer chosen stays away', async () => {
  let arrive = (_: object) => {}
  // The function given to a Promise runs at once, so arrive is the real resolve long before the
  // test calls it.
  const late = new Promise(resolve => (arrive = resolve))
  const { user } = await openApp('manager_dashboard_dist_master', {
    as: 'dispatcher',
    // Only chart type 2 with the first kind of date is held back; all other requests get 7
    // straight away, so the tiles appear while that chart still waits.
    prepare: (_, server) =>
      server.answer(counted.dist, ({ body }) => (body.ChartType === 2 && body.TypeOfDate === 1 ? late : rows(7))),
  })
  // The tiles are there, and nothing holds up the next step.
  await user.click(await screen.findByRole('button', { name: /^Dòng 1/ }).then(() => screen.getByText('BỘ LỌC')))
  await user.click(await screen.findByRole('button', { name: 'Loại ngày (1)' }))
  // Another kind of date makes the request that is still waiting obsolete; the new one is answered
  // with 7.
  await user.click(await screen.findByRole('option', { name: /^ATA/ }))
  const tons = await screen.findByRole('table', { name: 'Sản lượng theo tấn' })
  arrive(rows(99))
  // That nothing happens cannot be waited for, so the late answer gets a short time in which it
  // could do harm.
  await new Promise(resolve => setTimeout(resolve, 50))
  // The only row is still 7, hence 100%; the late 99 has not replaced it.
  within(tons).getByRole('row', { name: 'Dòng 1 7 100%' })
})
