/*
 * Leads customers through the screens where they watch, rate, send back and receive goods. A test
 * opens a phone, binds the helpers of by to that page, signs in, and hands walk a map from the
 * name of a screen to the steps that reach it. An entry starts where the one before it stopped,
 * open popups included, so moving or dropping an entry breaks those after it.
 */
import { test } from 'vitest'
import { openNextStop, openPhone, signIn } from '../browser'
import { by, walk } from './walk'

test('whoever sees little or uses no finger can read the customer’s reports', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'customer')
  // JavaScript keeps string keys in the order written, except those that look like whole numbers:
  // a screen named '2' would jump ahead of the rest.
  await walk(page, {
    'orders at a glance': () => page.locator('.ground svg path').first().waitFor(),
    'where the moving ones are': () => button('(i) Chi tiết'),
    'what is owed': async () => {
      // The details of the step before still lie open and have to go before the menu can be
      // reached.
      await button('Đóng')
      await button('Menu')
      await button('Báo cáo công nợ')
      await text('Công nợ đầu')
    },
    'its filters': () => button('BỘ LỌC'),
    'a filter': () => button('Kho (0)'),
    'goods on the road': async () => {
      await button('Đóng')
      await button('Menu')
      await button('Theo dõi công nợ')
      await text('Mã NVT')
    },
    'a new password': async () => {
      await button('Menu')
      await button('Đổi mật khẩu')
      await text('Mật khẩu hiện tại')
    },
  })
})

test('whoever sees little or uses no finger can follow his goods', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'customer')
  await walk(page, {
    'trips that carry them': async () => {
      await button('Danh sách chuyến')
      await text('CHI TIẾT')
    },
    'an order for them': async () => {
      await button('BỘ LỌC')
      await button('Sắp xếp theo (0)')
    },
    'a trip': async () => {
      // A click on a locator fails when several elements match, so just one trip on the list may
      // carry this text.
      await page.getByText('Mã chuyến: Lớn - Bé nhất').click()
      await button('CHI TIẾT')
      await text('Danh sách hàng hóa')
    },
    'whom to call': () => button('Gọi'),
    'its papers': async () => {
      await button('Đóng')
      await page.getByRole('tab', { name: 'CHỨNG TỪ' }).click()
    },
    'its route': async () => {
      await tab('LỘ TRÌNH')
      // Waits for the button without pressing it: its presence shows that the route has arrived.
      await page.getByRole('button', { name: 'Làm mới' }).waitFor()
    },
  })
})

test('whoever sees little or uses no finger can follow his orders', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'customer')
  await walk(page, {
    'his orders': async () => {
      await button('Danh sách đơn hàng')
      await text('CHI TIẾT')
    },
    'those of some steps': async () => {
      await button('BỘ LỌC')
      await button('Theo trạng thái')
    },
    'the trips of an order': async () => {
      // Leaves the filter without applying it, so the list still holds its orders.
      await button('Hủy bỏ')
      await button('CHI TIẾT')
      await text('ĐÁNH GIÁ')
    },
  })
})

test('whoever sees little or uses no finger can say how he found his trip, and send crates back', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'ratings')
  await walk(page, {
    'a trip that has to be rated': async () => {
      await button('Danh sách chuyến')
      await text('Hàng nguyên vẹn')
    },
    'what goes back on it': async () => {
      // Case counts here, and Đ is another letter than D: a button named 'Đóng' does not match,
      // one that begins with 'D' does.
      await page.getByRole('dialog').getByRole('button', { name: /^D/ }).click()
      await page.getByRole('tab', { name: /^HÀNG TRẢ VỀ/ }).click()
    },
    'crates to send back': async () => {
      await button('Tạo đơn')
      await text('Danh sách hàng trả về')
    },
    'how many': async () => {
      await button('Thêm hàng hóa')
      await page.getByRole('option', { name: /^Két nhựa 24/ }).click()
      await button('Tiếp theo')
      await text('Nhập số lượng')
    },
    'what is chosen': async () => {
      await page.getByRole('textbox', { name: 'Số lượng *' }).fill('3')
      await page.getByRole('dialog', { name: 'Nhập số lượng' }).getByRole('button', { name: 'Lưu' }).click()
      // Counts the kinds of goods, not the pieces: 3 were entered for one kind, and 1 is expected.
      await text('Hàng hóa trả về: 1')
    },
  })
})

test('whoever sees little or uses no finger can say what he has received', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'receives')
  await tab('Đang chạy')
  await openNextStop(page)
  await walk(page, {
    'an order': async () => {
      // Any order button that starts with SO and has '-2' further on fits, such as 'SO7-2', but
      // 'SO7-1' does not.
      await button(/^SO.*-2/)
      await button('Đặt lại số lượng')
      await text('Tổng Kg')
    },
    'its note': async () => {
      await tab('Đơn Hàng')
      await text('Tài xế ghi chú')
    },
  })
})
