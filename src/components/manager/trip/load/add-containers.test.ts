/*
 * Adds loads to container trip 9100 through the page and checks both what was posted and what the
 * trip has afterwards. The three tabs are tried: containers, legs of other trips, and loose
 * orders, which first need a container made for them. That makes two posts in a row, and either
 * can be refused or lose its answer, so several tests count posts to show that a second try
 * repeats nothing that was done.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { siteContainerTrips } from '../../../../../server/data/container'
import { openApp, type TestTenant } from '../../../../../tests/open-app'
import { goState, top } from '@/services/navigation'

async function openAdding(prepare?: (server: TestTenant) => void) {
  const { tenant, user } = await openApp('manager_container_detail_add_container', {
    as: 'dispatcher',
    params: { id: 9100 },
    prepare: (_, server) => prepare?.(server),
  })
  // Looked up after the app is open, because the data belongs to the running test server.
  const site = tenant.tenants.find(({ id }) => id === 'mekong')!
  return {
    tenant,
    user,
    // A function and not a value: the trip is searched again at each call, so a test sees its
    // present state.
    driver: () => siteContainerTrips(site).find(({ record }) => record.ID === 9100)!.record,
    tap: async (...names: string[]) => {
      for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    },
    async tick(...rows: (string | RegExp)[]) {
      for (const name of rows) await user.click((await screen.findAllByRole('checkbox', { name }))[0])
    },
  }
}
/**
 * The return to the trip follows the last message, so it has to be waited for.
 */
const arrived = () => waitFor(() => expect(top.value!.state).toBe('manager_container_detail'))

test('containers join a trip; a note of the server keeps the ticks', async () => {
  const { tenant, tap, tick, driver } = await openAdding()
  await screen.findAllByRole('checkbox', { name: /^SC7/ })
  // The question comes before the check for ticked rows, so it must be agreed to even when nothing
  // is ticked.
  await tap('Mượn rỗng', 'Đồng ý')
  await screen.findByText('Vui lòng chọn tối thiểu 1 dòng')
  await tap('OK')
  await tick(/SC701/, /SC702/)
  // This answer removes itself when used: the first post gets the note, the next one reaches the
  // server as usual.
  tenant.answer('Manager_Container_AddContainer_Action', () => {
    tenant.instead.delete('Manager_Container_AddContainer_Action')
    return { OfferNoteError: 'Xe đã đủ tải.' }
  })
  await tap('Kẹp', 'Đồng ý')
  await screen.findByText('Xe đã đủ tải.')
  // No row is ticked again here. That the second post carries both containers shows that the ticks
  // were kept.
  await tap('OK', 'Kẹp', 'Đồng ý')
  await screen.findByText('Thao tác thành công !!!')
  await tap('OK')
  await arrived()
  const ids = [7_000_001, 7_000_002]
  expect(tenant.calls('Manager_Container_AddContainer_Action').at(-1)).toEqual({
    COTOMasterID: '9100',
    IsBorrowEmpty: false,
    IsMergeCont: true,
    ListOPSContainerID: ids,
    ListCOTOMasterID: [],
  })
  expect(
    driver()
      .ListContainer.slice(-2)
      .map(({ ID }) => ID),
  ).toEqual(ids)
})

test('each loose order gets one container, whatever fails on the way', async () => {
  const { tenant, user, tap, tick, driver } = await openAdding()
  await user.click(screen.getByRole('tab', { name: 'Đơn hàng lẻ' }))
  await tick(/DH-100/, /DH-102/)
  await tap('Mượn rỗng', 'Đồng ý')
  await screen.findByText('Đơn hàng lẻ chỉ hỗ trợ kẹp, không hỗ trợ mượn rỗng')
  // One of the two orders is refused and the other gets its container, which the page has to
  // remember for the next try.
  tenant.answer('Manager_Container_CreateOpsContainerLTL', { fault: 'refused', text: 'Hết chỗ.', times: 1 })
  await tap('OK', 'Kẹp', 'Đồng ý')
  await screen.findByText('Hết chỗ.')
  // The trip takes the containers only when all of them exist, so nothing has been added yet.
  expect(tenant.calls('Manager_Container_AddContainer_Action')).toEqual([])
  // This time the containers are complete, and it is the answer to adding them that gets lost.
  tenant.answer('Manager_Container_AddContainer_Action', { fault: 'lost', times: 1 })
  await tap('OK', 'Kẹp', 'Đồng ý')
  await screen.findByText('Lỗi tạo container LTL')
  await tap('OK', 'Kẹp', 'Đồng ý')
  await screen.findByText('Thao tác thành công !!!')
  await tap('OK')
  await arrived()
  // Two posts in the first try and one in the second, for the refused order alone, make three. The
  // third try makes none, and finds that the containers have already joined.
  expect(tenant.calls('Manager_Container_CreateOpsContainerLTL')).toHaveLength(3)
  expect(tenant.calls('Manager_Container_AddContainer_Action')).toHaveLength(1)
  // Two orders bring two containers, so the trip had one before. With a single one there is no
  // question which container takes the orders.
  expect(driver().ListContainer).toHaveLength(3)
})

test('whoever has left while his loose orders are refused reads one message', async () => {
  const { tenant, user, tap, tick } = await openAdding()
  await user.click(screen.getByRole('tab', { name: 'Đơn hàng lẻ' }))
  await tick(/DH-100/, /DH-102/)
  // The answers are held back here, so that the test decides when the refusals arrive.
  const refusals: (() => void)[] = []
  tenant.answer(
    'Manager_Container_CreateOpsContainerLTL',
    () => new Promise(answer => refusals.push(() => answer({ Error: 'Hết chỗ.' }))),
  )
  await tap('Kẹp', 'Đồng ý')
  // Both posts must be under way before the page is left, or there would be fewer than two
  // refusals to deliver.
  await waitFor(() => expect(refusals).toHaveLength(2))
  goState('notification')
  for (const refuse of refusals) refuse()
  await screen.findByText('Hết chỗ.')
  await tap('OK')
  // Closing one message leaves no other behind, and the user stays on the page he went to.
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(top.value!.state).toBe('notification')
})

test('a container whose number was lost on the way is found among the others', async () => {
  const { tenant, user, tap, tick, driver } = await openAdding()
  await user.click(screen.getByRole('tab', { name: 'Đơn hàng lẻ' }))
  await tick(/DH-100/)
  // The container is made, but its number never reaches the page. The second try finds that it
  // exists and answers NaN, which leads to the message instead of another post.
  tenant.answer('Manager_Container_CreateOpsContainerLTL', { fault: 'lost', times: 1 })
  await tap('Kẹp', 'Đồng ý')
  await screen.findByText('Lỗi tạo container LTL')
  await tap('OK', 'Kẹp', 'Đồng ý')
  await screen.findByText(/^Container cho đơn hàng đã được tạo/)
  await tap('OK')
  expect(tenant.calls('Manager_Container_CreateOpsContainerLTL')).toHaveLength(1)
  await user.click(screen.getByRole('tab', { name: 'Container' }))
  // The new container stands among the others under the code of its order, and joins the trip from
  // there.
  await tick(/DH-100/)
  await tap('Kẹp', 'Đồng ý')
  await screen.findByText('Thao tác thành công !!!')
  expect(driver().ListContainer.at(-1)!.OrderCode).toBe('DH-100')
})

test('a leg is named by its trip, and found by the day and the way that were chosen', async () => {
  const { tenant, user, tap, tick } = await openAdding()
  await user.click(screen.getByRole('tab', { name: 'Chặng' }))
  await tick(/^CO/)
  await tap('BỘ LỌC', 'Loại ngày')
  await user.click(await screen.findByRole('option', { name: 'ETA' }))
  await tap('Áp dụng')
  await waitFor(() =>
    expect(tenant.calls('Manager_Container_AddContainer_ListData')).toContainEqual({
      filter: expect.objectContaining({ ActionType: 'route', TypeOfDate: 2, TypeOfShow: 3 }),
      request: { page: 1, pageSize: 10, sort: '', group: '', filter: '' },
    }),
  )
  // A new search drops the tick that was set before it, so the leg has to be ticked again.
  await waitFor(() => expect(screen.getAllByRole('checkbox', { checked: false }).length).toBeGreaterThan(1))
  expect(screen.queryByRole('checkbox', { checked: true })).toBeNull()
  await tick(/^CO/)
  await tap('Mượn rỗng', 'Đồng ý')
  await screen.findByText('Thao tác thành công !!!')
  const site = tenant.tenants.find(({ id }) => id === 'mekong')!
  // The leg is posted under the ID of the trip it belongs to, here the rejected one, and not as a
  // container.
  const { record } = siteContainerTrips(site).find(({ state }) => state === 'rejected')!
  expect(tenant.calls('Manager_Container_AddContainer_Action')).toMatchObject([
    { IsBorrowEmpty: true, IsMergeCont: false, ListOPSContainerID: [], ListCOTOMasterID: [record.ID] },
  ])
})
