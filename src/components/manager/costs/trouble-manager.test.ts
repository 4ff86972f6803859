/*
 * Plays the dispatcher who decides about the extra costs of a trip, and checks both the requests
 * sent and the costs that the driver then has. The costs are read from the tenant's records at
 * each call, so a test can change one behind the screen's back or see that a refused request has
 * left it alone. The last test opens the container screen instead, whose requests differ.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { siteContainerTrips } from '../../../../server/data/container'
import { tripID } from '../../../../server/data/trips'
import { driversTrips } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { costStatus, type TroubleItem } from '@/records/costs'
import { goInRole } from '@/services/navigation'
import { holdsUnsent } from '@/services/unsent'

const id = tripID('PHI-CHANG')

/** The costs of a delivery trip, for the dispatcher: the first is approved, the second waits. */
async function open() {
  const { user, tenant } = await openApp('distribution_trouble_manager', { as: 'dispatcher', params: { id } })
  const site = tenant.tenants.find(({ id }) => id === 'mekong')!
  return {
    user,
    tenant,
    tap: async (name: string) => user.click(await screen.findByRole('button', { name })),
    tick: async (name: RegExp) => user.click(await screen.findByRole('checkbox', { name })),
    /** What their driver sees. */
    costs: () => driversTrips(site, 'legs')[0].record.ListTrouble!,
  }
}
/**
 * Reads the ticks from the page itself, so it shows what the manager sees and not what the code
 * remembers.
 */
const ticked = () => screen.getAllByRole<HTMLInputElement>('checkbox').filter(({ checked }) => checked)

test('an extra cost is refused with a reason, and its driver sees it', async () => {
  const { tenant, tap, tick, costs } = await open()
  await tick(/^Vá vỏ/)
  await tap('Từ chối')
  await tap('Đồng ý')
  // Saving without a reason must stop in the dialog: no request has gone out by then.
  await tap('Lưu')
  await screen.findByText('Vui lòng chọn lý do từ chối trước.')
  await tap('OK')
  expect(tenant.calls('Manager_Distribution_Action')).toEqual([])
  screen.getByRole('option', { name: 'Vượt định mức' }).click()
  await tap('Lưu')
  // The selector is needed because a button bears the same words; only the paragraph is the status
  // of the cost.
  await screen.findByText('Từ chối', { selector: 'p' })
  expect(tenant.calls('Manager_Distribution_Action')).toMatchObject([
    {
      action: {
        ActionType: 'rejecttrouble',
        DITOMasterID: String(id),
        ListTrouble: [{ GroupOfTroubleName: 'Vá vỏ', Cost: 100_000 }],
        ReasonID: expect.any(Number),
      },
    },
  ])
  expect(costs()[1]).toMatchObject({ TroubleCostStatusID: costStatus.rejected, Note1: 'Vượt định mức' })
  // The reasons are wanted when the screen opens and again on refusing, yet they are requested
  // once.
  expect(tenant.calls('App_GroupTroubleRejectReason_List')).toHaveLength(1)
  expect(ticked()).toEqual([])
})

test('nobody approves an amount that the driver has changed since it was shown', async () => {
  const { tenant, tap, tick, costs } = await open()
  await tick(/^Vá vỏ/)
  // The screen still shows 100,000 for this cost. The approval must stop, name the new amount and
  // send nothing.
  costs()[1].Cost = 900_000
  await tap('Duyệt')
  await tap('Đồng ý')
  await screen.findByText(/Vá vỏ · 900,000/)
  expect(tenant.calls('Manager_Distribution_Action')).toEqual([])
  await tap('OK')
  await screen.findByText('900,000')
  // The tick belonged to the old amount, so it goes when the costs are loaded again, and the
  // manager has to tick the cost anew.
  await waitFor(() => expect(ticked()).toEqual([]))
  await tick(/^Vá vỏ/)
  await tap('Duyệt')
  await tap('Đồng ý')
  await waitFor(() => expect(costs()[1].ApprovedCost).toBe(900_000))
})

test('the buttons wait for a tick, and any ticked cost may forbid a decision', async () => {
  const { tenant, tap, tick } = await open()
  await tick(/^Vá vỏ/)
  // The second tap takes the tick away again, which leaves nothing chosen and the buttons
  // disabled.
  await tick(/^Vá vỏ/)
  for (const name of ['Sửa', 'Hủy duyệt', 'Từ chối', 'Duyệt'])
    expect(screen.getByRole<HTMLButtonElement>('button', { name }).disabled).toBe(true)

  await tick(/^Vá vỏ/)
  await tick(/^Bốc xếp/)
  // The total of both ticked costs: 150,000 for Bốc xếp and 100,000 for Vá vỏ.
  await screen.findByText(/250,000/)
  // Ticks alone already count as unsent work.
  expect(holdsUnsent()).toBe(true)
  // Only Bốc xếp is approved, but one such cost among the ticked ones is enough to forbid the
  // decision for both.
  for (const [name, refusal] of [
    ['Từ chối', 'Không thể từ chối chi phí đã duyệt'],
    ['Sửa', 'Chi phí đã duyệt. Vui lòng huỷ duyệt để chỉnh sửa chi phí'],
  ]) {
    await tap(name)
    await screen.findByText(refusal)
    await tap('OK')
  }
  expect(tenant.calls('Manager_Distribution_Action')).toEqual([])
})

test('the first ticked cost is changed and all go along; a refusal keeps what was typed', async () => {
  const { user, tenant, tap, tick, costs } = await open()
  // The approved cost has to lose its approval first, because an approved cost cannot be edited.
  await tick(/^Bốc xếp/)
  await tap('Hủy duyệt')
  await tap('Đồng ý')
  await waitFor(() => expect(screen.getAllByText('Chưa duyệt')).toHaveLength(2))
  // Ticked in reverse on purpose: the form still opens for Bốc xếp, as the order of the trip's
  // costs counts and not the order of the ticks.
  await tick(/^Vá vỏ/)
  await tick(/^Bốc xếp/)
  await tap('Sửa')
  const dialog = await screen.findByRole('dialog', { name: 'Bốc xếp' })
  const amount = within(dialog).getByLabelText('Số tiền')
  await user.clear(amount)
  await user.type(amount, '180000')

  tenant.answer('Manager_Distribution_Action', { fault: 'refused', text: 'Chuyến đang khóa.', times: 1 })
  await tap('Lưu')
  await screen.findByText('Chuyến đang khóa.')
  await tap('OK')
  // The costs are there as the server has them, and the ticks stay.
  await screen.findByText('Đã chọn:', { selector: 'p', exact: false })
  expect(ticked()).toHaveLength(2)
  expect(costs()[0].Cost).toBe(150_000)

  // Nothing is typed again here, so the 180,000 sent now comes from the form that outlived the
  // refusal.
  await tap('Lưu')
  await screen.findByText('180,000')
  const { action } = tenant.calls('Manager_Distribution_Action').at(-1) as { action: { ListTrouble: TroubleItem[] } }
  // Both ticked costs are sent, but only the first carries the typed amount.
  expect(action.ListTrouble).toMatchObject([{ Cost: 180_000 }, { GroupOfTroubleName: 'Vá vỏ', Cost: 100_000 }])
})

test('the costs of a container trip, and their photos, have requests of their own', async () => {
  // Assigned in prepare, which has run by the time openApp is done; hence the assertion that it is
  // set.
  let trip!: ReturnType<typeof siteContainerTrips>[0]['record']
  const { tenant } = await openApp('main_manager_container', {
    as: 'dispatcher',
    prepare: site => void (trip = siteContainerTrips(site)[0].record),
  })
  goInRole('container_trouble_manager', { id: trip.ID })
  const details = await screen.findAllByRole('button', { name: 'Xem chi tiết' })
  expect(tenant.calls('Manager_Item_Cont')).toEqual([{ id: String(trip.ID) }])
  tenant.answer('Container_TroubleFileList', { fault: 'lost', times: 1 })
  details[0].click()
  const dialog = await screen.findByRole('dialog', { name: 'Chi Tiết Sự Cố' })
  ;(await screen.findByRole('button', { name: 'OK' })).click()
  ;(await within(dialog).findByRole('button', { name: 'Tải lại' })).click()
  await within(dialog).findByRole('button', { name: 'Xem hình' })
  const { ID: troubleid } = trip.ListTrouble![0]
  // The lost request and the one after the tap on 'Tải lại' are both counted, and both ask for the
  // same cost.
  expect(tenant.calls('Container_TroubleFileList')).toEqual([{ troubleid }, { troubleid }])
})
