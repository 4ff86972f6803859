/*
 * Walks the screens of container drivers, guards, drivers at a dock, warehouse staff and
 * dispatchers, and has axe look at each one. Every test signs in with an account whose sample data
 * lead to the screens it needs, then gives `walk` a road of steps. A step taps its way on from
 * where the last one stopped, often by closing a popup first, and mostly ends by waiting for a
 * text that belongs to the new screen. Steps can therefore not be moved or left out without a look
 * at their neighbours. Where two roles take part, the second one gets a phone of its own.
 */
import { test } from 'vitest'
import { openNextStop, openPhone, signIn } from '../browser'
import { by, walk } from './walk'

test('whoever sees little or uses no finger can run a container trip', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'container')
  await walk(page, {
    'the running trip': async () => {
      await tab('Đang chạy')
      await text('Đang kế hoạch')
    },
    'a stop': async () => {
      await openNextStop(page)
      await text('LẤY RỖNG TẠI')
    },
    'another depot': async () => {
      await button('ĐỔI THÔNG TIN ĐIỂM')
      await text('Đổi nơi lấy container')
    },
    'a yard': async () => {
      // The popup of the step before is still open and has to be closed before the stop itself can
      // be left.
      await button('Hủy Bỏ')
      await button('Quay lại')
      await page.getByText('Về bãi xe').first().click()
      await text('VỀ BÃI XE')
    },
    'other yards': async () => {
      await button('Đổi bãi')
      await text('Bãi xe: ')
    },
    'a trip before its start': async () => {
      await button('Đóng')
      await button('Quay lại')
      await tab('Đã nhận')
      // `nth` counts from 0, so this opens the second trip on the list. The texts awaited next,
      // about entering a trailer's number, depend on that choice.
      await page.getByRole('button', { name: 'CHI TIẾT' }).nth(1).click()
      await text('NHẬP SỐ ROMOOC')
    },
    'its trailer': async () => {
      await button('NHẬP SỐ ROMOOC')
      await text('Chọn romooc')
    },
  })
})

test('whoever sees little or uses no finger can take a container, and watch over others in the yard', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'container')
  await walk(page, {
    'new container trips': () => text('NHẬN CONT'),
    'a container to take': async () => {
      await button('NHẬN CONT')
      await text('Bạn muốn nhận cont này?')
    },
    'completed container trips': async () => {
      // The question is dismissed and not accepted. It was opened only to be looked at, and it
      // would cover the menu.
      await button('HỦY')
      await button('Menu')
      await button('Chuyến đã chạy')
      // No text is awaited after this tap. `walk` waits for the overlay to go before it looks for
      // faults.
      await button('Xem thêm')
    },
    'new duties': async () => {
      await button('Menu')
      await button('Lệnh trực')
      await text('Kho trực: ')
    },
    'a duty': async () => {
      await page.getByRole('tab', { name: 'Đang trực' }).click()
      await text('Nhấn để nhập ghi chú')
    },
    'what was watched': async () => {
      // Only the start of the name is fixed, so whatever the button shows after these words does
      // not matter.
      await button(/^Danh sách container đã trực/)
      await text('Tổng 2 container đã trực')
    },
    'completed duties': async () => {
      await button('Đóng')
      await tab('Lịch sử')
      await text('Trực bởi: ')
    },
  })
})

test('whoever sees little or uses no finger can stand at the gate, and wait before it', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'guard')
  await walk(page, {
    'his work': () => text('Quản lý xe ra vào cổng'),
    'vehicles before the gate': async () => {
      await button('Quản lý xe ra vào cổng')
      await text('Cho xe vào cổng')
    },
    'vehicles in the yard': async () => {
      await tab('Đã vào cổng')
      await text('Duyệt cấp 1')
    },
    'a decision about a weight': async () => {
      await button(/^Duyệt cấp 2/)
      await text('Ngành hàng gây chênh lệch')
    },
    'earlier decisions': async () => {
      await button('Hủy bỏ')
      await button('Lịch sử duyệt')
      await text('Không có lịch sử duyệt.')
    },
    'all that have registered': async () => {
      await button('Đóng')
      await tab('Lịch sử')
      await text('TỪ NGÀY')
      await text('STT:')
    },
  })
  // A second phone shares no storage with the first, so the driver can sign in while the guard
  // stays signed in. `by` is bound to one page, which is why this road needs helpers of its own.
  const road = await openPhone()
  const driver = by(road)
  await signIn(road, 'driver')
  await walk(road, {
    'the turns of a driver': async () => {
      await driver.button('Menu')
      await driver.button('Danh sách lượt đăng tài')
      await driver.text('Hủy đăng tài')
    },
    'the one that is called': async () => {
      await driver.button('Xem lượt đang vào cổng')
      await driver.text('STT ưu tiên')
    },
  })
})

test('whoever sees little or uses no finger can register at a dock, and call others to it', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'guard')
  await walk(page, {
    'the form for own drivers': async () => {
      await button('Đăng tài')
      await text('MÃ CHUYẾN')
    },
    'the form for others': async () => {
      await tab('TÀI XẾ NGOÀI')
      await text('SỐ BẰNG LÁI')
    },
    'the code for their phones': async () => {
      await button('Dùng QRCode để đăng tài')
      await text('Ngày đăng tài:')
    },
    'vehicles that wait': async () => {
      // The popup with the code is closed first, since the menu lies beneath it.
      await button('Hủy')
      await button('Menu')
      await button('Quản lý Dock')
      await text('Trọng tải xe nhà')
    },
    docks: async () => {
      await tab('Quản lý Dock')
      await text('Xe đang gọi')
    },
    'one dock': async () => {
      await button('Chi tiết')
      await page.getByRole('button', { name: 'Xe ra dock' }).waitFor()
    },
    'vehicles to choose from': () => button('Chọn thủ công'),
  })
  const road = await openPhone()
  const driver = by(road)
  await signIn(road, 'registering')
  await walk(road, {
    'trips that go together': async () => {
      await driver.tab('Đang chạy')
      await driver.text('Kho Bình Dương 2')
      // The filter can match a card as well as a button inside it. `last` goes by the order in the
      // document, where a nested button comes after its card, so the innermost match of the last
      // trip is clicked.
      await road.locator('.card, button').filter({ hasText: 'Đã đến điểm' }).last().click()
      await driver.button('ĐĂNG KÝ TÀI')
      // The question names the number of trips, so this step passes only if the app has found 2
      // that can register together.
      await driver.text(/kết hợp đăng tài cho 2 chuyến/)
    },
    'a ticket': async () => {
      await driver.button('Kết hợp')
      await driver.text('THÔNG TIN PHIẾU')
    },
    'its print': () => driver.button('IN PHIẾU'),
  })
})

test('whoever sees little or uses no finger can check what is on a truck, and load an empty one', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  // `fill` leaves the focus in the field, so the Enter that follows goes to that field and sends
  // the code off.
  const enter = (hint: string, code: string) =>
    page
      .getByPlaceholder(hint)
      .fill(code)
      .then(() => page.keyboard.press('Enter'))
  await signIn(page, 'warehouse')
  await walk(page, {
    'trips to check': async () => {
      await button('Kiểm tra hàng chuyến')
      await text('KHO-CHO')
    },
    'one of them': async () => {
      await enter('Nhập mã chuyến', 'KHO-40')
      await text('Chưa kiểm')
    },
    'its orders': async () => {
      // The order's code is read from the screen and not fixed here. The pattern takes texts that
      // are a code and nothing else, such as SO12, and the first of them is used.
      // `allTextContents` does not wait, so the rows must be there already: the step before has
      // waited for them.
      const [code] = await page.getByText(/^SO\d+$/).allTextContents()
      await button('Kiểm tra đơn hàng')
      await enter('Nhập mã đơn hàng', code)
      // The code has to turn up in a cell of the table: the typed text in the field alone would
      // not do.
      await page.getByRole('cell', { name: code }).waitFor()
    },
    'checked orders': async () => {
      await button('Đồng ý')
      await text(/Đã kiểm lúc/)
    },
    'goods that may leave': async () => {
      await button('Xuất hàng')
      await text('Vị trí hàng')
    },
    'empty trips': async () => {
      await button('Hủy bỏ')
      await button('Quay lại')
      await button('Menu')
      await button('Danh sách chuyến rỗng')
      await text('KHO-RONG-1')
    },
    'orders for one': async () => {
      await page.getByRole('button', { name: /KHO-RONG-1/ }).click()
      await button('Thêm đơn')
      await enter('Nhập mã đơn hàng', 'DH-105')
      await page.getByRole('cell', { name: 'DH-105' }).waitFor()
    },
    'an order on it': async () => {
      await button('Đồng ý')
      // A button to remove the order exists once the order is on the trip, so this also tells that
      // the choice was taken over.
      await page
        .getByRole('button', { name: /^Xóa DH-105/ })
        .first()
        .waitFor()
    },
  })
})

test('whoever sees little or uses no finger can check vehicles, their drivers and their trips', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'dispatcher')
  await walk(page, {
    'what can be checked': async () => {
      await button('Menu')
      await button('Kiểm tra GPS')
      await text('Phiên bản hiện tại: 1.9.8')
    },
    'vehicles that may run, and others': async () => {
      await button('KIỂM TRA GPS')
      await page.getByPlaceholder('Nhập số xe').fill('51C')
      await button('Tìm kiếm')
      await text('Không được chạy')
    },
    'where one is': async () => {
      await button('Được phép chạy')
      // The digit after the word makes the step wait until a time is really shown.
      await text(/ lúc \d/)
    },
    'what carriers have registered': async () => {
      // Two screens are open on top of the menu's page, the place of the vehicle and the search,
      // and each tap leaves one of them.
      await button('Quay lại')
      await button('Quay lại')
      await button('KIỂM DUYỆT')
      await text('CHỜ DUYỆT')
    },
    'all of it': async () => {
      await button('BỘ LỌC')
      // The 1 in the name says that one state is chosen when the list opens. With that filter
      // dropped, approved entries appear beside those that wait.
      await button('Theo trạng thái (1)')
      await button('Bỏ lọc')
      await text('ĐÃ DUYỆT')
    },
    drivers: () => tab('TÀI XẾ'),
    'vehicles with a trip': async () => {
      await button('Menu')
      await button('Kiểm tra chuyến')
      await page.getByPlaceholder('Nhập số xe').fill('51C')
      await button('Tìm kiếm')
      await text('Mã chuyến')
    },
    'a trip': async () => {
      // The first button inside a table cell opens a trip, whatever code the sample data give it.
      await page.locator('td button').first().click()
      await text('TBL')
    },
  })
})
