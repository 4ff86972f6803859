/*
 * Leads office accounts through finding, steering, changing and building trips, and through the
 * papers of a forwarder. The dispatcher's tests start from a home screen that parts delivery from
 * container trips, and a walk that needs both returns there before it takes the other branch.
 * Screens are given to walk as a map and build on one another, so an entry has to undo popups and
 * filters before it moves on. One test searches out a certain trip before its walk begins, because
 * all the edits that follow need an order on it.
 */
import { expect, test } from 'vitest'
import { openPhone, signIn } from '../browser'
import { runningTrip } from '../phone-of'
import { by, walk } from './walk'

test('whoever sees little or uses no finger can find trips, rate them and approve their costs', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'dispatcher')
  await walk(page, {
    'a manager’s home': async () => {
      await button('GIÁM SÁT TẢI')
      await text('Đơn hàng')
    },
    'trips at a glance': async () => {
      await button('Chuyến')
      // The screen is there before its chart; a path inside the drawing shows that the data has
      // been drawn.
      await page.locator('.ground svg path').first().waitFor()
    },
    'a column that was tapped': () => page.locator('.ground').first().click(),
    'its charts': async () => {
      await button('BỘ LỌC')
      await button(/^Biểu đồ/)
    },
    'delivery trips': async () => {
      await button('Hủy Bỏ')
      await button('Quay lại')
      await tab('Danh sách chuyến')
      await text('CHI TIẾT')
    },
    'their filters': () => button('BỘ LỌC'),
    'a status': async () => {
      await button(/^Trạng thái chuyến/)
      await page.getByRole('option', { name: 'Đã hoàn tất' }).click()
    },
    'delivered trips': async () => {
      // The status was only chosen in the step before. It takes effect here, and the button for a
      // rating is then awaited among completed trips.
      await button('Áp dụng')
      await text('ĐÁNH GIÁ')
    },
    'a rating of one': () => button('ĐÁNH GIÁ'),
    'its extra costs': async () => {
      await button('Đóng')
      await button(/^Phí phát sinh/)
      await page.getByRole('checkbox').first().click()
    },
    'one of them': () => button('Xem chi tiết'),
    'container trips': async () => {
      // Undoes the way in: the popup of the cost, then the two screens behind it. The last stretch
      // to the home screen goes through the browser's history, and only there can container trips
      // be chosen.
      await button('Đồng ý')
      await button('Quay lại')
      await button('Quay lại')
      await page.goBack()
      await button('GIÁM SÁT CONTAINER')
      await tab('Danh sách chuyến')
      await text('ĐANG CHẠY')
    },
  })
})

test('whoever sees little or uses no finger can steer a trip', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'dispatcher')
  await walk(page, {
    'a running delivery trip': async () => {
      await button('GIÁM SÁT TẢI')
      await tab('Danh sách chuyến')
      await button('CHI TIẾT')
      await text('Thao tác')
    },
    'what can be done with it': () => button('Thao tác'),
    'a planned container trip': async () => {
      await button('Đóng')
      await button('Quay lại')
      await button('Quay lại')
      await page.goBack()
      await button('GIÁM SÁT CONTAINER')
      await tab('Danh sách chuyến')
      // Takes a trip that still waits for transport, as the steps that follow change its vendor
      // and look at how it can be ended.
      await page
        .locator('.card', { hasText: 'CHỜ VẬN CHUYỂN' })
        .first()
        .getByRole('button', { name: 'CHI TIẾT' })
        .click()
      await text('Thao tác')
    },
    'another vendor': async () => {
      await button('Đổi nhà xe')
      await page.getByRole('dialog').waitFor()
    },
    'its end': async () => {
      await button('Hủy Bỏ')
      await button('Thao tác')
      // Fixed at both ends, so a longer name that begins with these words, such as 'Hoàn thành
      // chuyến', is not taken.
      await button(/^Hoàn thành$/)
      await text('Lý do hoàn thành')
    },
  })
})

test('whoever sees little or uses no finger can change what a trip carries', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  // Expects the trip with no popup over it, opens the choices of an order line and takes one. The
  // last wait looks inside the dialog, so the same words elsewhere on the page do not end it
  // early.
  const edit = async (entry: string) => {
    await button(/^Sửa SO/)
    await button(entry)
    await page.getByRole('dialog').getByText(entry).waitFor()
  }
  await signIn(page, 'dispatcher')
  await button('GIÁM SÁT TẢI')
  await tab('Danh sách chuyến')
  await text('CHI TIẾT')
  await page.getByPlaceholder('Nhập mã chuyến').fill(runningTrip())
  await page.keyboard.press('Enter')
  // A count does not wait by itself, so it is asked again until the search has left one trip.
  // Pressing earlier could open a trip from the list before the search.
  await expect.poll(() => page.getByRole('button', { name: 'CHI TIẾT' }).count()).toBe(1)
  await button('CHI TIẾT')
  await walk(page, {
    'an order line': () => button(/^Sửa SO/),
    'its quantities': async () => {
      await button('Đóng')
      await edit('Chỉnh sửa sản lượng')
    },
    'its points': async () => {
      await button('Hủy Bỏ')
      await edit('Đổi thông tin điểm')
    },
    'a part of it': async () => {
      await button('Hủy Bỏ')
      await edit('Tách đơn')
    },
    'goods set down': async () => {
      await button('Đóng')
      await button('Rã hàng')
      await text('Chọn các điểm giao')
    },
    'orders to add': async () => {
      await button('Hủy Bỏ')
      await button('Thêm đơn')
      // Unlike a click, check leaves a ticked box ticked, and fails if the box does not end up
      // ticked.
      await page.getByRole('checkbox').first().check()
    },
    'the trip on the map': async () => {
      await button('Quay lại')
      await tab('LỘ TRÌNH')
      await page.locator('.plate').waitFor()
    },
    'containers to add': async () => {
      await button('Quay lại')
      await button('Quay lại')
      await page.goBack()
      await button('GIÁM SÁT CONTAINER')
      await tab('Danh sách chuyến')
      await button('CHI TIẾT')
      await button('Thao tác')
      await button('Thêm cont/chặng')
      // Ticks a container but adds nothing: the walk ends before the choice is sent.
      await page.getByRole('checkbox').first().check()
    },
  })
})

test('whoever sees little or uses no finger can clear papers, and build trips', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'forwarder')
  await walk(page, {
    tasks: () => text('DV-5202'),
    'the papers of one': async () => {
      await button('DV-5202')
      await text('Thiếu giấy chứng nhận xuất xứ')
    },
    'a status': () => button('Đang thực hiện'),
    'a warning': async () => {
      await page.getByRole('option', { name: 'Cảnh báo' }).click()
      await button('Đồng ý')
      await text('Ghi chú cảnh báo')
    },
    containers: async () => {
      // Drops the warning before its note is written, then turns to another paper.
      await button('Hủy Bỏ')
      await button(/^Kiểm dịch thực vật/)
      await text(/^SHGU/)
    },
    'the costs of a paper': async () => {
      await button('Đóng')
      await button('CPPS')
      // The empty list is what is expected: this paper must have no extra costs in the data, or
      // the wait fails.
      await text('Không có dữ liệu')
    },
    'a cost': () => button('Thêm phí phát sinh'),
  })
  const desk = await openPhone()
  const office = by(desk)
  await signIn(desk, 'vendor')
  await walk(desk, {
    'kinds of trips': async () => {
      await office.button('Tạo chuyến nhà thầu')
      await office.text('Tạo chuyến Shuttle')
    },
    'a trip': async () => {
      await office.button('Tạo chuyến Shuttle')
      await office.text('Điểm xuất phát')
    },
    'its goods': async () => {
      await office.button('Thêm hàng')
      // Filling the field does not search yet; that takes the button after it.
      await desk.getByRole('searchbox').fill('DH-100')
      await office.button('Tìm')
      await office.text('DH-100')
    },
    'the trip with its goods': async () => {
      await office.button('Đồng ý')
      // The same code is awaited a second time, now on the trip and no longer in the search.
      await office.text('DH-100')
    },
    'built trips': async () => {
      // Leaves the trip unfinished and looks at those built earlier.
      await office.button('Quay lại')
      await office.button('Lịch sử chuyến')
      await office.text('LỘ TRÌNH')
    },
  })
})
