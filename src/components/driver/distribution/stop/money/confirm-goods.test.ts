/*
 * Checks the sums behind the goods popups directly, then the popups themselves in the opened app.
 * The app tests go to a stop through standAt, tap buttons by their text and finally compare the
 * posted actions, in order, with what the taps should have caused. Later steps build on the server
 * state left by earlier ones, so the taps can't be reordered freely.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { tripID } from '../../../../../../server/data/trips/index'
import { answersHeard, postedActions } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { pickedGoods } from './confirm-pick'
import { startHandover } from './handover'

const lines = (given: object[]) =>
  given.map(line => ({ ID: 1, OrderID: 1, DITOGroupProductStatusID: 218, ...line }) as DITOGroupProduct)

test('what was not handed over costs nothing, nor what is sold with it', () => {
  const [beer, deposit, gift] = lines([
    { CODUnitPrice: 1, QuantityBBGN: 70, Tax: 15 },
    { ID: 2, SaleParentID: 1, CODUnitPrice: 10, QuantityBBGN: 2, QuantityTranfer: 3 },
    { ID: 3 },
  ])
  const { tick, total, price, delivered } = startHandover()
  // 70 at a price of 1 plus 15 percent tax is 80.5, which comes out as 81.
  expect(price(beer)).toBe(81)
  // The deposit adds 2 times 10 to the 81; the gift has no price and adds nothing.
  expect(total([beer, deposit, gift])).toBe(101)
  tick(deposit, [beer, deposit, gift])
  expect(total([beer, deposit, gift])).toBe(81)
  // Taking the beer off also takes off the deposit, which names it as SaleParentID. The gift has
  // no quantity, which counts as 0.
  tick(beer, [beer, deposit, gift])
  expect(delivered([beer, deposit, gift])).toEqual([
    { ID: 1, QuantityBBGN: 0 },
    { ID: 2, QuantityBBGN: 0 },
    { ID: 3, QuantityBBGN: 0 },
  ])
  tick(beer, [beer, deposit, gift])
  // Ticking the beer again brings the deposit back too, though it had been unticked by itself. Its
  // quantity is now the 3 of QuantityTranfer, not the earlier 2.
  expect(delivered([deposit])).toEqual([{ ID: 2, QuantityBBGN: 3 }])
})

test('picks are summed by product and unit, and confirmed when all their lines are', () => {
  const water = { ProductCode: 'NUOC', ProductName: 'Nước', Unit: 'Thùng', QuantityPlan: 2, ConfirmStatusID: 2 }
  const picked = lines([
    water,
    { ...water, ProductName: 'Nước suối', ConfirmStatusID: 1 },
    { ...water, Unit: 'Lốc', QuantityPlan: null },
    { ...water, IsCancelDelivery: true },
  ])
  // The first two lines form one group with 2 + 2 = 4, named after its first line, and the second
  // line's lower status keeps it unconfirmed. A null plan counts as 0. The cancelled line stays in
  // a group of its own.
  expect(pickedGoods(picked, true)).toEqual([
    { name: 'Nước', unit: 'Thùng', planned: 4, isConfirmed: false },
    { name: 'Nước', unit: 'Lốc', planned: 0, isConfirmed: true },
    { name: 'Nước', unit: 'Thùng', planned: 2, isConfirmed: true },
  ])
})

async function standAt(code: string, as: string, place: number) {
  const { user, tenant } = await openApp('distribution_showStatusLocation', {
    as,
    params: { ID: tripID(code) * 100 + place },
  })
  // Waits until the button is there. A place of -1 takes the last button of that name, for when
  // several are on the page.
  const tap = async (name: string, at = 0) => user.click((await screen.findAllByRole('button', { name })).at(at)!)
  return { user, tenant, tap }
}

test('the driver confirms what the warehouse hands over, and may then leave', async () => {
  const { tap, tenant } = await standAt('TIEN-PICK', 'picks', 1)
  await tap('RA')
  await screen.findByText('Kho chưa thực hiện xác nhận xuất hàng, không thể rời điểm.')
  await tap('OK')
  await tap('XÁC NHẬN PICK HÀNG')
  await tap('Xác nhận tất cả')
  // The answer must have arrived before the driver tries to leave again, or the stop could still
  // refuse.
  await answersHeard()
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
  expect(postedActions(tenant)).toEqual([expect.objectContaining({ ActionType: 'confirmPick', CATLocationID: 501 })])
})

test('goods are confirmed order by order with what they cost, all at once, or taken back', async () => {
  const { tap, user, tenant } = await standAt('TIEN-DONG', 'eachline', 2)
  const open = () => tap('XÁC NHẬN GIAO HÀNG')
  // The total's label serves as the sign that the popup is open.
  const closed = () => waitFor(() => expect(screen.queryByText('Tổng COD:')).toBeNull())
  await open()
  // Without its goods an order owes nothing, and nothing is asked.
  await tap(`Xem thêm SO${tripID('TIEN-DONG')}0-1`)
  await user.click(screen.getAllByRole('checkbox')[0])
  // Only the first post is refused. The popup must stay open after it, so that the same button can
  // be tapped again.
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Đơn đang khóa', times: 1 })
  await tap('X.nhận giao hàng')
  await screen.findByText('Đơn đang khóa')
  await tap('Đồng ý')
  await tap('X.nhận giao hàng')
  await closed()
  await open()
  await screen.findByText('Đã x.nhận giao hàng')
  await tap('X.nhận giao hàng')
  await user.click(await screen.findByRole('radio', { name: 'Chuyển khoản' }))
  await tap('Lưu')
  await closed()
  await open()
  await tap('Xác nhận tất cả đơn')
  await screen.findByText('Không thể xác nhận tất cả đơn hàng vì có đơn hàng đã được xác nhận giao.')
  await tap('OK')
  await tap('Hủy xác nhận tất cả đơn')
  await tap('Xác nhận', -1)
  await closed()
  await open()
  await tap('Xác nhận tất cả đơn')
  await tap('Xác nhận', -1)
  await closed()
  // The skipped first action is the refused one. The denied attempt to confirm all posted nothing,
  // which is why exactly these four follow.
  const [, free, paid, withdrawn, all] = postedActions(tenant)
  expect(free).toMatchObject({ ListGroup: [{ QuantityBBGN: 0 }, { QuantityBBGN: 0 }, { QuantityBBGN: 60 }] })
  expect(free).not.toHaveProperty('CODItem')
  expect(paid).toMatchObject({
    ActionType: 'confirmDeliveryAndCod',
    InputInt1: 762,
    CODItem: { Price: 1_620_000, OrderID: paid.ID },
  })
  expect(withdrawn).toMatchObject({ ActionType: 'unConfirmDeliveryAndCod' })
  // 760 is the first way to pay, which confirming all takes without asking, whereas the 762 above
  // follows the radio button chosen.
  expect(all).toMatchObject({ InputInt1: 760, CODItem: { Price: 5_100_000, isConfirmAll: true } })
  expect(all.ListGroup).toHaveLength(5)
})
