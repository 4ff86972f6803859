/*
 * Hands goods over to another vehicle in the opened app, as a driver would, against a tenant whose
 * answers can be made to fail. The tests open the page for one trip, pick a vehicle, tick goods in
 * the popup, and then look at the posted actions or, in the last test, at the tenant's own record.
 * Reaching `distribution_status` shows that the popup closed with success. The order of the posted
 * actions matters: after a lost answer, a further `comfirmcoload` is the check of what became of
 * the goods.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { top } from '@/services/navigation'
import { mgr } from '@/services/session/sign-in-client'
import { tripID } from '../../../../../server/data/trips'
import { driversTrips, postedActions } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

async function open(as: string, ID: number) {
  const { tenant, user } = await openApp('distribution_coload', { as, params: { ID } })
  // Several buttons can have one name, which `findByRole` would reject, so the last of them is
  // taken.
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  return {
    tenant,
    user,
    tap,
    // Takes the first button of this name, where `tap` would take the last.
    first: async () => user.click((await screen.findAllByRole('button', { name: 'Chuyển hàng' }))[0]),
  }
}
/**
 * `toEqual` compares whole objects, so both version fields have to be named although their values
 * do not matter here.
 */
const versions = { Version: expect.any(String), VersionString: expect.any(String) }

test('goods go to another vehicle; a refusal leaves the choice and the code as they are', async () => {
  const DITOMasterID = tripID('PHI-1')
  const { tenant, user, tap, first } = await open('costs', DITOMasterID)
  await first()
  const boxes = await screen.findAllByRole('checkbox')
  await user.click(boxes[0])
  await tap('Xác nhận')
  await screen.findByText('Mã nhận hàng không đúng.')
  await tap('OK')
  // This trip's lines all start ticked, so the click has unticked the first, and the refusal must
  // not reset that. With three lines the boxes read false, true, true.
  expect(screen.getAllByRole('checkbox').map(box => (box as HTMLInputElement).checked)).toEqual(
    boxes.map((_, i) => i > 0),
  )
  await user.type(screen.getByPlaceholderText('Nhập mã chuyến nhận hàng'), 'DI-9')
  await tap('Xác nhận')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  const common = { DITOMasterID, VehicleReferID: 884, ...versions }
  const ListGroupCoLoad = boxes.map((_, i) => expect.objectContaining({ IsChoose: i > 0 }))
  // The goods are listed once, when the popup opens. A refusal is a clear answer, so the second
  // attempt is sent without listing them again. Unticked lines are sent too, with `IsChoose`
  // false.
  expect(postedActions(tenant)).toEqual([
    { ActionType: 'comfirmcoload', ...common },
    { ActionType: 'sendgroupcoload', ...common, MasterReferCode: '', ListGroupCoLoad },
    { ActionType: 'sendgroupcoload', ...common, MasterReferCode: 'DI-9', ListGroupCoLoad },
  ])
})

test.each([false, true])(
  'goods that went although the answer was lost are not sent again, one unticked since: %s',
  async isChanged => {
    const { tenant, tap, user, first } = await open('costs', tripID('PHI-1'))
    await first()
    await user.type(await screen.findByPlaceholderText('Nhập mã chuyến nhận hàng'), 'DI-9')
    tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
    await tap('Xác nhận')
    await screen.findByText(/Mất kết nối/)
    await tap('OK')
    // Unticking a line changes which goods should stay behind, so the second attempt differs in
    // content from the one that got through.
    if (isChanged) await user.click((await screen.findAllByRole('checkbox'))[0])
    await tap('Xác nhận')
    if (isChanged) {
      await screen.findByText('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')
      expect(screen.queryByText('Thao tác thành công !!!')).toBeNull()
      await tap('OK')
    }
    await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
    // The second `comfirmcoload` finds the goods gone, so no second `sendgroupcoload` follows.
    expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual([
      'comfirmcoload',
      'sendgroupcoload',
      'comfirmcoload',
    ])
  },
)

test('one of several vehicles takes over whole places, once its driver has given his code', async () => {
  const { tenant, user, tap, first } = await open('legs', tripID('PHI-CHANG'))
  await first()
  await user.click(await screen.findByRole('checkbox', { name: 'Chọn tất cả' }))
  // No code has been typed yet, so the popup refuses by itself and nothing is sent for this tap.
  await tap('Xác nhận')
  await screen.findByText('Mã xác nhận nhập không đúng')
  await tap('OK')
  await user.type(screen.getByPlaceholderText('Nhập mã xác nhận của tài xế'), '7788')
  await tap('Hủy Bỏ')

  // The next vehicle's goods are ticked afresh; the code that was typed stays.
  await first()
  const [all, place] = await screen.findAllByRole<HTMLInputElement>('checkbox')
  expect([all.checked, place.checked]).toEqual([false, false])
  await user.click(place)
  await tap('Xác nhận')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  expect(postedActions(tenant).map(({ ActionType }) => ActionType)).toEqual([
    'comfirmcoloadbydeliverymul',
    'comfirmcoloadbydeliverymul',
    'sendgroupcoloadbydeliverymul',
  ])
  // One place chooses one of the three lines here. The other two are still sent, unticked.
  expect(postedActions(tenant).at(-1)).toMatchObject({
    CUSDriverID: 4101,
    ConfirmCode: '7788',
    ListGroupCoLoad: [{ IsChoose: true }, { IsChoose: false }, { IsChoose: false }],
  })
})

test('goods that the office has changed meanwhile do not pass for handed over', async () => {
  const { tenant, tap, user, first } = await open('costs', tripID('PHI-1'))
  await first()
  await user.type(await screen.findByPlaceholderText('Nhập mã chuyến nhận hàng'), 'DI-9')
  tenant.answer('writes', { fault: 'cut', times: 1 })
  await tap('Xác nhận')
  await screen.findByText(/Mất kết nối/)
  await tap('OK')
  const site = tenant.tenants.find(({ id }) => id === mgr.getTenantID())!
  const goods = () => driversTrips(site, 'costs').find(({ record }) => record.ID === tripID('PHI-1'))!.record
  // With all lines ticked, a hand-over would leave an empty list. One more unit makes the list
  // differ from that and also from the list first offered, so neither outcome can be concluded.
  goods().ListGroupProduct[0].Quantity! += 1
  await tap('Xác nhận')
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  await tap('OK')
  expect(goods().ListGroupProduct.length).toBeGreaterThan(0)
  // Once the unclear outcome has been told, the next tap does send, and only then are the goods
  // gone.
  await tap('Xác nhận')
  await waitFor(() => expect(goods().ListGroupProduct).toEqual([]))
})
