/*
 * Describes two kinds of goods sent back on a customer's own trip, one entered by quantity and one
 * by weight, and hands both to `testLostPosts`. `sentBack` builds the steps for entering,
 * correcting and sending a line, and for reading what the record holds. The steps share `trip`, so
 * `open` must have run before `stored` or `colleague` is used.
 */
import { screen } from '@testing-library/dom'
import type { DITOMaster } from '@/records/distribution'
import { openOwnTrip } from '../../../tests/customer-trip'
import { testLostPosts, type Hand, type LostPost } from '../../../tests/lost-posts'

let trip: DITOMaster
type Figures = { Quantity?: number; Ton?: number }

/** Goods that go back. `field` is the one in which their figure is entered, `colleague` what somebody else sends back. */
function sentBack(name: RegExp, field: keyof Figures, caption: RegExp, colleague: object): LostPost {
  // Serves both a new line and a correction, which differ only in how they reach the field.
  async function count({ tap, type }: Hand, value: string) {
    await type(await screen.findByRole('textbox', { name: caption }), value)
    await tap('Lưu')
  }
  return {
    async open() {
      const opened = await openOwnTrip()
      trip = opened.record
      await opened.user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
      return opened
    },
    begin: ['Tạo đơn'],
    async fill(hand, value) {
      await hand.tap('Thêm hàng hóa')
      await hand.user.click(await screen.findByRole('option', { name }))
      await hand.tap('Tiếp theo')
      await count(hand, value)
    },
    async correct(hand, value) {
      await hand.tap(name)
      await count(hand, value)
    },
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ', 'Xác nhận'],
    // One figure for each returned line, in the order of the record; [] while nothing has been
    // sent back.
    stored: () => trip.ListGroupProductReturn?.map(line => (line as Figures)[field]) ?? [],
    // Changes the record directly, not through the page. The copied goods get their own IDs, so
    // that the line differs from the one it was copied from.
    colleague: () =>
      void (trip.ListGroupProductReturn ??= []).push({
        ...trip.ListGroupProduct[0],
        ID: 990001,
        OrderID: 990002,
        ...colleague,
      }),
  }
}

testLostPosts({
  'goods sent back': sentBack(/Két nhựa 24/, 'Quantity', /^Số lượng/, { ProductCode: 'KET24-XANH', Quantity: 40 }),
  'weighed goods sent back': sentBack(/Giấy vụn/, 'Ton', /^Tấn/, { ProductCode: 'GIAY-VUN', Ton: 40 }),
})
