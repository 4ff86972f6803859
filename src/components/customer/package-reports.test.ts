/*
 * Checks the filters of two package reports by working them as a customer would and reading the
 * `filter` of each request. The debt report must keep its choice when it is opened again, offer a
 * way out of an empty result, and not open a late picker over another screen. The tracking report
 * must hold back a period whose end lies before its start, also when another filter is applied
 * afterwards.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { VERSION_STRING } from '@/app/build'
import { cookiesService } from '@/services/storage/cookies.service'
import { goState } from '@/services/navigation'
import { openApp } from '../../../tests/open-app'

test('the debt report is narrowed by warehouse and product, and both are found again', async () => {
  const { tenant, user } = await openApp('manage-package-debit', { as: 'customer' })
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click(await screen.findByRole(role, { name }))
  const row = (await screen.findAllByRole('row', { name: /^KET24-XANH/ }))[0]
  expect(within(row).getAllByRole('cell')).toHaveLength(7)

  await tap('button', /BỘ LỌC/)
  await tap('button', 'Kho (0)')
  await tap('option', 'K03 - Kho Cát Lái')
  await tap('button', 'Áp dụng')
  // The other warehouse's disappearance shows that the narrowed report has been drawn, so leaving
  // now doesn't cut its request short.
  await vi.waitFor(() => expect(screen.queryByText('K01 - Kho Bình Dương 2')).toBeNull())
  goState('manage-package-debit')
  // One request on opening, one after 'Áp dụng' and one on coming back. The third must carry the
  // warehouse again, though nobody chose it anew.
  await vi.waitFor(() => expect(tenant.calls('GetPackageDebits')).toHaveLength(3))
  const requests = tenant.calls('GetPackageDebits')
  expect(requests[0]).toEqual({
    filter: {
      CATLocationFromIDs: [],
      ProductIDs: [],
      DateFilter: expect.stringMatching(/Z$/),
      VersionString: VERSION_STRING,
    },
  })
  expect(requests.slice(1)).toMatchObject([
    { filter: { CATLocationFromIDs: [503] } },
    { filter: { CATLocationFromIDs: [503] } },
  ])
  expect(tenant.calls('App_CUSLocation_List')).toEqual([{ ListCustomerID: [] }])

  // A choice that leaves nothing says so, and goes at one tap.
  tenant.answer('GetPackageDebits', () => [])
  goState('manage-package-debit')
  await screen.findByText('Không có dữ liệu')
  await tap('button', 'Bỏ lọc')
  await vi.waitFor(() =>
    expect(tenant.calls('GetPackageDebits').at(-1)).toMatchObject({
      filter: { CATLocationFromIDs: [], ProductIDs: [] },
    }),
  )
  // A plain string must match the whole name, so this finds the button only if no count of active
  // filters follows the words.
  expect(screen.getByRole('button', { name: 'BỘ LỌC' })).toBeTruthy()
})

test('a filter whose rows come after the report has been left does not open over the next screen', async () => {
  const { tenant, user } = await openApp('manage-package-debit', { as: 'customer' })
  // Replaced by the promise's resolver in the next line, so the test can deliver the rows after it
  // has left the report.
  let arrive = (_: object[]) => {}
  const rows = new Promise<object[]>(resolve => (arrive = resolve))
  tenant.answer('App_CUSLocation_List', () => rows)
  await user.click(await screen.findByRole('button', { name: /BỘ LỌC/ }))
  await user.click(await screen.findByRole('button', { name: 'Kho (0)' }))
  await vi.waitFor(() => expect(tenant.calls('App_CUSLocation_List')).toHaveLength(1))
  goState('KPI')
  arrive([{ LocationID: 1, LocationCode: 'K', LocationName: 'Kho' }])
  // Gives a late dialog time to appear; without the wait its absence would prove nothing.
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a refused period is never sent, not even with the next filter', async () => {
  const { tenant, user } = await openApp('manage-package-tracking', { as: 'customer' })
  const tap = async (role: 'button' | 'option', name: string | RegExp) =>
    user.click(await screen.findByRole(role, { name }))
  const filters = () =>
    tenant.calls('GetPackageTracking').map(body => (body as { filter: Record<string, unknown> }).filter)
  await screen.findAllByRole('row', { name: /^VT-/ })
  // The period that the report starts with is not stored as if the user had chosen it.
  expect(cookiesService.get('packageTrackingComponent', 'dateStart')).toBeNull()

  // The end, moved a year back, lies before the start.
  await tap('button', /^ĐẾN NGÀY/)
  const dialog = await screen.findByRole('dialog', { name: 'Lịch' })
  await tap('button', 'Năm trước')
  // A calendar can show more than one 15, so the first is taken.
  await user.click((await within(dialog).findAllByText('15'))[0])
  await tap('button', 'Đồng ý')
  await screen.findByText('Vui lòng chọn [Từ ngày] không lớn hơn [Đến ngày]')
  await tap('button', 'OK')
  // The button still shows the refused day, although no request has carried it.
  expect(screen.getByRole('button', { name: /^ĐẾN NGÀY15/ })).toBeTruthy()

  // Ticks of the kinds of trip stay as they were left, and count only when they are applied.
  const openKinds = async () => {
    await tap('button', /BỘ LỌC/)
    await tap('button', 'Loại chuyến (0)')
  }
  await openKinds()
  await tap('option', 'Bao bì')
  await tap('button', 'Đóng')
  // Still only the request from opening: neither the refused period nor the ticks left with 'Đóng'
  // were sent.
  expect(filters()).toHaveLength(1)
  await openKinds()
  await screen.findByRole('option', { name: 'Bao bì', selected: true })
  await tap('button', 'Áp dụng')
  await vi.waitFor(() => expect(filters()).toHaveLength(2))
  const [first, second] = filters()
  // Apart from the kind of trip the filter equals the first one, dates included, so the refused
  // end did not slip in with it.
  expect(second).toEqual({ ...first, ListTypeGroupProductID: [2] })
})
