/*
 * Runs the dock screens against a server that withholds something: pages shorter than asked for, a
 * refused history, a lost answer. Each test opens the app as the guard with those answers prepared
 * beforehand, acts on one card, and then reads the outcome from the tenant's own turn records.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { turnsOf } from '../../../server/data/dock-turns'
import { operations } from '../../../server/operations/index'
import { handOf } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'
import type { StateName } from '@/app/states'
import { VEHICLE_STATUS } from '@/records/dock'

async function open(state: StateName, prepare: (server: TestTenant) => void) {
  const { tenant, user } = await openApp(state, { as: 'guard', prepare: (_, server) => prepare(server) })
  // Live records: the tests find one here before they tap, and see the server's change on that
  // same object.
  const turns = tenant.tenants[0].data(turnsOf)
  return { tenant, turns, ...handOf({ user }) }
}

test.each([
  ['dock-vehicle-gate-in', 'DockManagement_List', ['Cho xe vào cổng', 'Đồng ý']],
  ['manager-dock-schedule-operation', 'DockScheduleOperation_DockRegister_ListVehicle', ['Gọi vào cổng']],
] as const)(
  'at %s a vehicle far down is let in, though the server sends short pages',
  async (state, list, [step, ...rest]) => {
    // The usual operation still answers, but with at most 3 rows a page: a PageSize of 20 becomes
    // 3, one of 2 stays 2. A list that took a short page for its end would never reach the turn
    // below.
    const { turns, tap, user } = await open(state, server =>
      server.answer(list, ({ body: { filter }, ...request }) =>
        operations[list]!({ ...request, body: { filter: { ...filter, PageSize: Math.min(filter.PageSize, 3) } } }),
      ),
    )
    // Picked before the tap, because its status no longer matches afterwards.
    const last = turns.findLast(({ status }) => status === VEHICLE_STATUS.REGISTRY)!
    const card = (await screen.findByText(last.plate, { exact: false })).closest<HTMLElement>('.card')!
    await user.click(within(card).getByRole('button', { name: step }))
    await tap(...rest)
    await waitFor(() => expect(last.status).toBe(VEHICLE_STATUS.WAITING_WEIGHT))
  },
)

test('a weight is approved by a guard who may not see earlier decisions; after a lost answer nobody can tell', async () => {
  const { tenant, turns, tap, user } = await open('dock-vehicle-gate-out', server =>
    server.answer('DockVehicleManage_GetHistoryApproved', { fault: 'refused' }),
  )
  const heavy = turns.find(({ approval }) => approval)!
  const card = (await screen.findByText(`XE: ${heavy.plate}`)).closest<HTMLElement>('.card')!
  await user.click(within(card).getByRole('button', { name: 'Duyệt cấp 1' }))
  // The write is carried out and only its answer is lost. With the history refused as well, the
  // second 'Lưu' can't find out whether the first one counted, so it must say so and leave the
  // single decision alone.
  tenant.answer('writes', { fault: 'lost', times: 1 })
  await tap('Lưu', 'OK', 'Lưu')
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  expect(heavy.decisions).toHaveLength(1)
})
