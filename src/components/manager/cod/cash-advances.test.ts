/*
 * Plays the treasurer at the list of cash advances, with a test tenant answering for the server. A
 * trip is prepared whose driver has declared cash, and the tests tap their way through its details
 * and the confirmation. The trip and its stop are the tenant's own records, so changing them
 * midway plays a driver or a colleague while the screen still holds older figures. Faults set for
 * single answers show what is sent again and what is not.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { advanceOf, approveAdvance, meridox } from '../../../../server/actions/meridox'
import type { Trip } from '../../../../server/data/distribution'
import type { Asked } from '../../../../server/actions/rules'
import { runningTrip } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { stopStatus } from '@/records/distribution'
import { advanceStatus } from '@/records/money'

/** The driver `advance` has declared his cash; the office looks at the list. */
async function open(amount = 2_500_000) {
  let trip!: Trip
  const { tenant, user } = await openApp('manage-cod', {
    as: 'treasurer',
    prepare(site) {
      trip = runningTrip(site, 'advance')
      const [stop] = trip.record.ListLocation
      stop.DITOLocationStatusID = stopStatus.arrived
      const action = { OPSLocationID: stop.ID, ActionCODAdvance: { AdvanceTypeID: 11, CODDriver: amount } }
      // The declaration goes straight to the tenant's action, without a request; the cast is
      // needed because only the trip and the action are given.
      meridox.codAdvance!({ trip, action } as unknown as Asked)
    },
  })
  // Taps in the given order and waits for each button to appear; where several bear the same name,
  // the first one is taken.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name }))[0])
  }
  const [stop] = trip.record.ListLocation
  expect(stop.CODAdvanceStatusID).toBe(advanceStatus.declared)
  return { tenant, user, tap, trip, stop, posted: () => tenant.calls('MONMonitorCOD_Action') }
}
const typeAmount = async (
  user: { clear(e: Element): Promise<void>; type(e: Element, t: string): Promise<void> },
  text: string,
) => {
  const field = await screen.findByLabelText('Số tiền xác nhận')
  await user.clear(field)
  if (text) await user.type(field, text)
}

test('the office counts less than the driver has declared; what was typed outlasts a refusal and a lost answer', async () => {
  const { tenant, user, tap, stop, posted } = await open()
  await tap('CHI TIẾT')
  await screen.findByText('Tiền mặt')
  await tap('Xác nhận tiền ứng')
  // An amount that was typed but not confirmed is dropped on closing: the reopened form starts
  // again from the declared 2,500,000.
  await typeAmount(user, '1')
  await tap('Đóng', 'Xác nhận tiền ứng')
  expect((await screen.findByLabelText<HTMLInputElement>('Số tiền xác nhận')).value).toBe('2,500,000')
  await typeAmount(user, '')
  await tap(/^Xác nhận$/)
  await screen.findByText('Vui lòng nhập số tiền xác nhận')
  await tap('OK')
  expect(posted()).toEqual([])

  await typeAmount(user, '2000000')
  const dialog = screen.getByRole('dialog', { name: 'Xác nhận tiền tài xế ứng' })
  // The dialog works this figure out from the 2,000,000 typed, and the same 1,360,000 must be sent
  // below as CODOperatorAdvance.
  within(dialog).getByText('1,360,000')
  tenant.answer('MONMonitorCOD_Action', { fault: 'refused', times: 1, text: 'Đã khóa sổ.' })
  await tap(/^Xác nhận$/)
  await screen.findByText('Đã khóa sổ.')
  await tap('OK')
  tenant.answer('MONMonitorCOD_Action', { fault: 'lost', times: 1 })
  await tap(/^Xác nhận$/, 'OK')
  expect(screen.getByDisplayValue('2,000,000')).toBeTruthy()
  await tap(/^Xác nhận$/)
  await screen.findByText('Đã ứng')
  // With an amount in the field, the confirmation has been tapped three times: refused, answer
  // lost, and once more. Only two requests are counted, so a tap does not always mean another
  // request.
  expect(posted()).toHaveLength(2)
  expect(posted()[1]).toEqual({
    action: 'confirm',
    data: expect.objectContaining({ CODByOperator: 2_000_000, CODOperatorAdvance: 1_360_000 }),
  })
  expect(stop).toMatchObject({ CODAdvanceStatusID: advanceStatus.approved, CODByOperator: 2_000_000 })
  expect(screen.queryByRole('button', { name: 'Xác nhận tiền ứng' })).toBeNull()
})

test('an advance that somebody else has counted meanwhile offers nothing; a filter finds those that wait', async () => {
  const { tenant, user, tap, trip, stop } = await open()
  await screen.findAllByRole('button', { name: 'CHI TIẾT' })
  await tap(/BỘ LỌC/, 'Trạng thái COD chuyến (0)')
  await user.click(await screen.findByRole('option', { name: 'Tài xế đã ứng' }))
  await tap('Áp dụng')
  await expect
    .poll(() => tenant.calls('MONMonitorCOD_List').at(-1))
    .toMatchObject({ filter: { ListStatusID: [12] }, request: { filter: 'DITOMasterCode~contains~' } })
  // The list on the screen is now out of date; opening the details must show the new status and no
  // button for confirming.
  approveAdvance(trip, stop)
  await tap('CHI TIẾT')
  await screen.findByText('Đã ứng')
  expect(screen.queryByRole('button', { name: 'Xác nhận tiền ứng' })).toBeNull()
})

test('the amount of a colleague is not taken for one’s own', async () => {
  const { tenant, user, tap, trip, stop, posted } = await open()
  await tap('CHI TIẾT', 'Xác nhận tiền ứng')
  await typeAmount(user, '2000000')
  tenant.answer('MONMonitorCOD_Action', { fault: 'cut', times: 1 })
  await tap(/^Xác nhận$/, 'OK')
  // The colleague approves 2,500,000 where 2,000,000 was typed. The approved status alone
  // therefore proves nothing about the request that was cut off, and the next taps must warn
  // instead of reporting success.
  approveAdvance(trip, stop, 2_500_000)
  await tap(/^Xác nhận$/)
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  await tap('OK', /^Xác nhận$/)
  await screen.findByText('Trạng thái tiền ứng vừa được thay đổi, vui lòng kiểm tra lại.')
  expect(posted()).toHaveLength(1)
})

test('an advance that its driver has corrected is confirmed once the office has read that', async () => {
  const { user, tap, stop, posted } = await open()
  await tap('CHI TIẾT', 'Xác nhận tiền ứng')
  await typeAmount(user, '2000000')
  // The driver's correction arrives while the dialog is open. The first tap only reports the new
  // amount, and the second sends it with the 2,000,000 that is still typed; the single request
  // expected below proves that the first sent nothing.
  advanceOf(stop).CODDriver = 2_400_000
  await tap(/^Xác nhận$/)
  await screen.findByText(/^Tiền ứng vừa được thay đổi.*Tài xế nộp 2,400,000$/)
  await tap('OK', /^Xác nhận$/)
  await waitFor(() => expect(posted()).toMatchObject([{ data: { CODDriver: 2_400_000, CODByOperator: 2_000_000 } }]))
})
