/*
 * Runs the customer's trip screen against replies that are reordered or stripped of fields, and
 * checks what the app posts. Each case is a title with a function that changes the server's data,
 * works through the screen by hand and then inspects the recorded calls.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { ownCustomer } from '../../../server/data/company'
import { handOf } from '../../../tests/lost-posts'
import { openOwnTrip } from '../../../tests/customer-trip'
import type { CustomerDITOMaster } from '@/records/customer-trips'

/** Other companies' servers send fewer fields than ours, and lines in any order. */
test.each<[string, () => Promise<void>]>([
  [
    'a received quantity stays with its line',
    async () => {
      // Flips with every read of the products: the first read comes in order, the second reversed,
      // and so on.
      let isTurned = false
      const opened = await openOwnTrip({
        change(trip) {
          const own = trip.ListGroupProduct.find(({ CustomerID }) => CustomerID === ownCustomer.id)!
          // Two of the three lines share the code SO-2, so the order code alone does not tell them
          // apart.
          trip.ListGroupProduct = ['SO-1', 'SO-2', 'SO-2'].map((OrderCode, i) => ({
            ...own,
            ...{ ID: i, OrderID: i, OrderCode, QuantityPlan: 10, QuantityTranfer: 10, QuantityBBGN: 10 },
          }))
        },
        prepare: server =>
          server.alter<{ ID: number }[]>('Customer_Distribution_DeliveryProductList', rows => {
            // Without `ID` and `OrderID`, rows must be matched by what is left in them.
            const unnumbered = rows.map(({ ID: _, ...row }) => ({ ...row, OrderID: undefined }))
            isTurned = !isTurned
            return isTurned ? unnumbered : unnumbered.reverse()
          }),
      })
      const { tap, type } = handOf(opened)
      await tap('Nhận hàng')
      await type((await screen.findAllByLabelText('Sản lượng thực nhận'))[0], '7')
      await tap('Lưu')
      await waitFor(() => expect(opened.tenant.calls('Customer_Distribution_DeliveryProduct_Update')).toHaveLength(1))
      const [body] = opened.tenant.calls('Customer_Distribution_DeliveryProduct_Update') as { products: object[] }[]
      // The lines are posted in reversed order, yet the 7 typed for SO-1 is still with SO-1. Its
      // return is 10 - 7 = 3.
      expect(body.products).toMatchObject([
        { OrderCode: 'SO-2', VolumeBBGN: 10 },
        { OrderCode: 'SO-2', VolumeBBGN: 10 },
        { OrderCode: 'SO-1', VolumeBBGN: 7, VolumeReturn: 3 },
      ])
    },
  ],
  [
    'goods sent back are not taken for missing where the server has worked out their quantity',
    async () => {
      const opened = await openOwnTrip({
        // The return lines keep a quantity of 12 but lose `Ton`, the figure typed below, so the
        // new line cannot be matched with certainty.
        prepare: server =>
          server.alter<CustomerDITOMaster>('Customer_Item_Distribution', trip => ({
            ...trip,
            ListGroupProductReturn: trip.ListGroupProductReturn?.map(({ ID, OrderID, ProductCode }) => ({
              ...{ ID, OrderID, ProductCode, Quantity: 12 },
            })),
          })),
      })
      const { tap, type, user } = handOf(opened)
      await user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
      await tap('Tạo đơn', 'Thêm hàng hóa')
      await user.click(await screen.findByRole('option', { name: /^Giấy vụn/ }))
      await tap('Tiếp theo')
      await type(await screen.findByRole('textbox', { name: /^Tấn/ }), '0.5')
      await tap('Lưu')
      const post = 'Customer_Distribution_GroupReturn_Action'
      opened.tenant.answer(post, { fault: 'lost', times: 1 })
      await tap('Lưu', 'OK', 'Lưu')
      await screen.findByText(/^Không rõ nội dung gửi lần trước/)
      // The second save must not post again, since that could create the goods twice.
      expect(opened.tenant.calls(post)).toHaveLength(1)
    },
  ],
])('%s', (_, run) => run())
