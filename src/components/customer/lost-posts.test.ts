import { screen } from '@testing-library/dom'
import type { DITOMaster } from '@/records/distribution'
import { openOwnTrip } from '../../../tests/customer-trip'
import { testLostPosts, type Hand } from '../../../tests/lost-posts'

let trip: DITOMaster

async function count({ tap, type }: Hand, value: string) {
  await type(await screen.findByRole('textbox', { name: /^Số lượng/ }), value)
  await tap('Lưu')
}

testLostPosts({
  'goods sent back': {
    async open() {
      const opened = await openOwnTrip()
      trip = opened.record
      await opened.user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
      return opened
    },
    begin: ['Tạo đơn'],
    async fill(hand, value) {
      await hand.tap('Thêm hàng hóa')
      await hand.user.click(await screen.findByRole('option', { name: /^Két nhựa 24/ }))
      await hand.tap('Tiếp theo')
      await count(hand, value)
    },
    async correct(hand, value) {
      await hand.tap(/Két nhựa 24/)
      await count(hand, value)
    },
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ', 'Xác nhận'],
    stored: () => trip.ListGroupProductReturn?.map(({ Quantity }) => Quantity) ?? [],
    colleague: () =>
      void (trip.ListGroupProductReturn ??= []).push({
        ...trip.ListGroupProduct[0],
        ID: 990001,
        OrderID: 990002,
        ProductCode: 'KET24-XANH',
        Quantity: 40,
      }),
  },
})
