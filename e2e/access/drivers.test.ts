/*
 * Leads drivers through their working day, from sign-in over trips and stops to goods, cash and
 * papers, and measures on a small phone whether the next step can be seen. Most of the tests hand
 * walk a map of screens, in which an entry goes on from the state the one before it left. What is
 * pressed before walk is only the way to the first screen. The test with the type sizes does
 * without walk: it moves by the same helpers, but asks the browser what lies at the corners of a
 * button.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { openNextStop, openPhone, signIn } from '../browser'
import { by, walk } from './walk'

test('whoever sees little or uses no finger can sign in and drive', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  // Starts before signing in, because the sign-in screen is the first one to visit; the next entry
  // then signs in.
  await walk(page, {
    'sign-in': () => text('DOD'),
    'new trips': async () => {
      await signIn(page, 'driver')
      await text('NHẬN LỆNH')
    },
    'an open card': () => button('Xem thêm'),
    'a question': () => button('TỪ CHỐI'),
    'a reason': () => button('Đồng ý'),
    'accepted trips': async () => {
      // Backs out at the question for a reason instead of giving one, then goes on to the trips
      // already accepted.
      await button('Hủy Bỏ')
      await tab('Đã nhận')
      await text('CHI TIẾT')
    },
    'a trip before its start': async () => {
      await button('CHI TIẾT')
      await text('Nhận hàng tại')
    },
    'the running trip': async () => {
      await button('Quay lại')
      await tab('Đang chạy')
      await text('Chưa đến điểm')
    },
    'its tools': () => button('Công cụ của chuyến'),
    'its notes': () => button('Ghi chú chuyến'),
    'its photos': async () => {
      await button('Đóng')
      await tab('HÌNH ẢNH')
      // Waiting on a locator that matches several elements fails, so the first photo stands for
      // all of them.
      await page.getByRole('button', { name: 'Xem hình' }).first().waitFor()
    },
    'its route': async () => {
      await tab('LỘ TRÌNH')
      await text('Dự kiến đến')
    },
    'where the vehicle stood besides': async () => {
      await tab('ĐIỂM LẠ')
      await button('Sửa lý do')
    },
    'a stop': async () => {
      await tab('TRẠNG THÁI')
      await openNextStop(page)
      await text('VÀO')
    },
    'the menu': async () => {
      await button('Quay lại')
      await button('Menu')
    },
    messages: async () => {
      await button('Thông báo')
      await page.getByRole('listitem').first().waitFor()
    },
    'completed trips': async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Chuyến đã chạy')
      await text('Tổng số chuyến')
    },
    'the calendar': () => button('TỪ NGÀY'),
  })
})

// Runs twice, at normal type and at type a third larger: at 130 percent, letters of 16 pixels grow
// to 20.8. Larger type makes rows taller and can push a button out of sight or under a fixed bar.
test.each([100, 130])(
  'on a small phone, with type at %i percent, the next step stands in sight on every trip screen',
  async type => {
    const page = await openPhone()
    await page.setViewportSize({ width: 360, height: 740 })
    // Holds for the document that is open now; a full page load would drop the style. Both
    // spellings are given, for engines that know only one of them.
    await page.addStyleTag({ content: `html { text-size-adjust: ${type}%; -webkit-text-size-adjust: ${type}%; }` })
    const { button, tab } = by(page)
    /** Nothing lies over it, no edge cuts it off. */
    const inSight = (target: Locator) =>
      expect
        .poll(
          () =>
            target
              .first()
              .evaluate(element => {
                // Runs inside the browser, so it can use nothing from the test around it. When it
                // throws, the catch below turns that into false and the poll asks again, for at
                // most 10 seconds.
                const { left, right, top, bottom } = element.getBoundingClientRect()
                // Probes two opposite corners, 4 pixels inside the edges. In a window 740 high, a
                // button from 700 to 748 is probed at 744, where elementFromPoint gives null, and
                // contains(null) is false. A hit on a child, such as an icon in the button, still
                // counts.
                return [
                  [left + 4, top + 4],
                  [right - 4, bottom - 4],
                ].every(([x, y]) => element.contains(document.elementFromPoint(x, y)))
              })
              .catch(() => false),
          { message: `${target}`, timeout: 10_000 },
        )
        .toBe(true)
    // Without exact, Playwright takes any name that contains the text, whatever its case: 'VÀO'
    // would also find 'VÀO ĐIỂM'.
    const named = (name: string) => page.getByRole('button', { name, exact: true })

    // Above the keyboard.
    await page.setViewportSize({ width: 360, height: 400 })
    // Nothing has been filled in, so the press brings up a message. Only once that stands there is
    // the button measured, since the message may have moved it.
    await button('ĐĂNG NHẬP')
    await page.getByText('Cần nhập tài khoản').waitFor()
    await inSight(named('ĐĂNG NHẬP'))
    await page.setViewportSize({ width: 360, height: 740 })

    await signIn(page, 'driver')
    await inSight(named('NHẬN LỆNH'))
    await tab('Đã nhận')
    await inSight(named('CHI TIẾT'))
    await button('CHI TIẾT')
    // On an accepted trip, while another one runs, the button in the place of the next step says
    // just that.
    await inSight(named('Có chuyến đang chạy'))
    await button('Quay lại')
    await tab('Đang chạy')
    // The running trip shows its next step as the bold words of the current step, not as a button,
    // so the mark of that step is looked up.
    await inSight(page.locator('[aria-current=step] b'))
    await openNextStop(page)
    await inSight(named('VÀO'))
  },
)

test('whoever sees little or uses no finger can put the stops of a trip in order', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'sortsrunning')
  await tab('Đang chạy')
  await button('Công cụ của chuyến')
  await walk(page, {
    'the order of the stops': async () => {
      await button('Sắp xếp thứ tự điểm giao')
      await text('Ngày dự kiến giao hàng')
    },
  })
})

test('whoever sees little or uses no finger can close the orders of a stop one by one', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  // Looks only in the footer of the main part, so that a button of the same name elsewhere on the
  // screen does not make the click ambiguous.
  const back = () => page.locator('main footer').getByRole('button', { name: 'Quay lại' }).click()
  await signIn(page, 'surveyed')
  await tab('Đang chạy')
  await openNextStop(page)
  await walk(page, {
    'the stop': () => text('Giao hàng tại'),
    'orders to deliver': async () => {
      await button('Xác nhận giao hàng')
      await text('Tổng đơn đã thực hiện')
    },
    'an order to put off': async () => {
      await back()
      await button('Giao hàng sau')
      await button('Hẹn giao lại')
      await page.getByText('Hẹn giao khác ngày').click()
      await text('22:00')
    },
    'an order to cancel': async () => {
      // Two screens were entered on the way to the new date, 'Giao hàng sau' and 'Hẹn giao lại',
      // so it takes two steps back to reach the stop.
      await back()
      await back()
      await button('Hủy giao')
      // The same name is pressed twice: first on the stop, then on the notice. Waiting for the
      // notice in between keeps the second press from landing on the first button again.
      await text('Chú ý:')
      await button('Hủy giao')
      await text('Lý do hủy')
    },
  })
})

test('whoever sees little or uses no finger can tell which goods are on board', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'parcels')
  await tab('Đang chạy')
  await walk(page, {
    'goods with codes': async () => {
      await page.locator('.card b').first().click()
      await button('QUÉT HÀNG HÓA')
      await text('Tổng kiện:')
    },
    'the end of a code': async () => {
      await button('Hoàn tất bằng tay')
      await button('Đồng ý')
      await text('Xác nhận mã barcode')
    },
  })
})

test('whoever sees little or uses no finger can follow the post, and scan its bags', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'postal')
  await walk(page, {
    'postal trips': async () => {
      await button('Theo dõi chuyến bưu chính')
      await text('THU-3BC')
    },
    'their filter': () => button('BỘ LỌC'),
    'the stops of one': async () => {
      await button('Đóng')
      await button(/THU-500/)
      await text('Chưa đến điểm')
    },
    'its bags': () => button('SCAN BD10'),
  })
})

test('whoever sees little or uses no finger can advance cash', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'advance')
  await walk(page, {
    'the trip': async () => {
      await tab('Đang chạy')
      await text('Thông Tin Vận Chuyển')
    },
    'a pick-up': async () => {
      await openNextStop(page)
      await text('Danh Sách Đơn Hàng')
    },
    'an advance': async () => {
      await button('VÀO ĐIỂM')
      await button('Đồng ý')
      await text('TIỀN THỰC NỘP')
    },
  })
})

test('whoever sees little or uses no finger can confirm deliveries one by one', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'byorder')
  await walk(page, {
    'a delivery': async () => {
      await tab('Đang chạy')
      await openNextStop(page)
      await text('Liên hệ giao hàng')
    },
    'a later delivery': async () => {
      await button('Hẹn Giao')
      await text('Ngày hẹn giao')
    },
    'its goods': async () => {
      await button('Bỏ Qua')
      await tab('Hàng hoá')
      await text('Đang chờ duyệt')
    },
    'a request': async () => {
      await button('Hủy giao')
      await text('Lý do hủy')
    },
    'a request that waits': async () => {
      await button('Bỏ Qua')
      // The words that the goods screen merely showed are pressed here, to open the request behind
      // them.
      await button('Đang chờ duyệt')
      await text('Đề nghị đã gửi')
    },
    'its papers': async () => {
      await button('Bỏ Qua')
      await tab('Upload')
      await text('1. Phiếu giao hàng')
    },
    'a question for papers': async () => {
      // Stops at the notice; no file is chosen, so nothing has to be answered by a file dialog.
      await button('Upload File')
      await text('Lưu ý:')
    },
  })
})
