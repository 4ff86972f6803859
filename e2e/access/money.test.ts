/*
 * Leads drivers, and those who deal with them in the office, through costs, salary, fuel,
 * requests, cash and rented trucks. Walk gets a map of screens, and an entry first closes or
 * leaves what the one before it opened, then goes on by the menu or a button. Two tests open a
 * second phone and sign in with another account, to see the same business from the other side.
 * They run one walk after the other, each with helpers bound to its own page. Most forms are left
 * again before they are sent, while the shift of a truck is really started.
 */
import { test } from 'vitest'
import { openPhone, signIn } from '../browser'
import { by, walk } from './walk'

test('whoever sees little or uses no finger gets back what he paid on the road', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'costs')
  await tab('Đang chạy')
  await walk(page, {
    'vehicles that take over goods': async () => {
      await button('Công cụ của chuyến')
      await button('Chuyển hàng')
      await text('51C-884.12')
    },
    'the goods': async () => {
      // Pressed a second time, now on the list of vehicles: the first press, among the tools of
      // the trip, only led there.
      await button('Chuyển hàng')
      await text('Mã nhận hàng')
    },
    costs: async () => {
      // Leaves the transfer without carrying it out, then the trip itself, because the menu is
      // reached from the list.
      await button('Hủy Bỏ')
      await button('Quay lại')
      await button('Menu')
      await button('Chuyến đã chạy')
      // Opens the card first, as the costs are reached from its unfolded part.
      await button('Xem thêm')
      await button('Chi phí phát sinh')
      await text('Tổng phí tài xế nhập')
    },
    'one of them': () => button('Xem chi tiết'),
    'toll fees': async () => {
      await button('Đóng')
      await button('Quay lại')
      // Pressed without another 'Xem thêm', so the card has to offer this button after the return
      // to the list.
      await button('Xem phí trạm')
      await text('Số lượng vé:')
    },
    'a rating': async () => {
      await button('Quay lại')
      // Ignores case and may stand anywhere in the name: 'Đánh giá chuyến' fits as well as 'ĐÁNH
      // GIÁ CHUYẾN'.
      await button(/đánh giá chuyến/i)
      await text('Đánh giá khác:')
    },
    'the timesheet': async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Bảng chấm công')
      await text('Hôm nay')
    },
  })
})

test('whoever sees little or uses no finger can read what he earns, and what the office tells him', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'container')
  await walk(page, {
    'the salary': async () => {
      await button('Menu')
      await button(/^Lương/)
      await text('CHI TIẾT TỪNG CHI PHÍ')
    },
    'its trips': async () => {
      await button('Xem chuyến đã chạy')
      await text('Lương chuyến:')
    },
    'the fuel': async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Theo dõi dầu')
      // Only the start of the name is fixed, so the period that is chosen may follow it. The
      // figures are awaited after an option has been picked.
      await button(/^Kỳ tính phí/)
      await page.getByRole('option').first().click()
      await text('Số lít dầu định mức:')
    },
    'the KPI': async () => {
      await button('Menu')
      await button('KPI')
      await text('KPI Tài Xế Tháng')
    },
    'the office’s messages': async () => {
      await button('Menu')
      await button('Thông báo chung')
      await text('mới')
    },
    'their pictures': async () => {
      // Several messages may have pictures, so the first is taken; exact leaves out longer names
      // that merely contain these words.
      await page.getByRole('button', { name: 'Hình đính kèm', exact: true }).first().click()
      await page.getByAltText('Hình 1').waitFor()
    },
    'the own messages': async () => {
      // Two popups are open, each with its own 'Đóng', so the button is looked up by the name of
      // its popup. The pictures go first, then the message under them; the tab can be reached only
      // after both are gone.
      for (const popup of ['Hình đính kèm', 'Thông báo'])
        await page.getByRole('dialog', { name: popup }).getByRole('button', { name: 'Đóng' }).click()
      await tab('Cá nhân')
      await text('giấy khám sức khỏe')
    },
  })
})

test('whoever sees little or uses no finger can ask the fleet for money, and grant it', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'everyone')
  await walk(page, {
    'requests to the fleet': async () => {
      await button('Menu')
      await button('Yêu cầu đội xe')
      await text('Loại phiếu')
    },
    'photos of a request': async () => {
      await button('Hình ảnh')
      await text('Mã phiếu: ')
    },
    'a request': async () => {
      await button('Quay lại')
      // Cards of other kinds have a 'CHI TIẾT' too. The text narrows the search to repairs, and
      // the first is taken because there may be several.
      await page
        .locator('.card', { hasText: 'Yêu cầu sửa chữa' })
        .getByRole('button', { name: 'CHI TIẾT' })
        .first()
        .click()
      await text('Nội dung sửa chữa')
    },
    'fuel that was asked for': async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Quản lí đổ dầu')
      await button('YÊU CẦU ĐỔ DẦU')
      await text('Ngày lập phiếu')
    },
    'fuel to ask for': async () => {
      await button('Tạo phiếu dầu')
      await text('Chứng từ')
    },
    'fuel to fill': async () => {
      await button('Quay lại')
      // No first() here: the click fails unless exactly one card is approved. The text is matched
      // as a part and without regard to case, so a card that says 'Đã duyệt yêu cầu' would count
      // as well.
      const approved = page.locator('.card', { hasText: 'Đã duyệt' })
      await approved.getByRole('button', { name: 'CHI TIẾT' }).click()
      await text('Số lượng được duyệt: ')
    },
    'fuel that was filled': async () => {
      // One step back leaves the request, the other the list of requests, to the screen where the
      // history is chosen.
      await button('Quay lại')
      await button('Quay lại')
      await button('LỊCH SỬ ĐỔ DẦU')
      await text('Ngày đổ')
    },
    'receipts of all drivers': async () => {
      await button('Menu')
      await button('Duyệt phiếu')
      await button('Nhiên liệu')
      await tab('Tất cả')
      await text('Đã thực hiện')
    },
    'a reason': async () => {
      await button('Từ chối')
      await text('Vui lòng nhập lý do:')
    },
  })
})

test('whoever sees little or uses no finger can account for inspections, repairs and devices', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  // Needs the list of requests to be open, and leaves the form of the chosen kind open. Whoever
  // calls it has to close popups and go back to the list first.
  const begin = async (kind: string) => {
    await button('Tạo yêu cầu')
    await page.getByRole('option', { name: kind }).click()
    await button('Lưu')
  }
  await signIn(page, 'yelvo')
  await walk(page, {
    'an inspection': async () => {
      await button('Menu')
      await button('Yêu cầu đội xe')
      // Both texts have to stand on the same card: an inspection that still waits, or another kind
      // of request that is approved, is passed over.
      const approved = page.locator('.card', { hasText: 'Yêu cầu đăng kiểm' }).filter({ hasText: 'Đã duyệt yêu cầu' })
      await approved.getByRole('button', { name: 'CHI TIẾT' }).click()
      await text('Danh sách chi phí và thời hạn của phí')
    },
    'one of its fees': async () => {
      await button('Chi tiết Phí đăng kiểm')
      await text('Chi tiết chi phí')
    },
    'a repair on the road': async () => {
      // The popup with the fee and then the request are left, so that begin finds the list with
      // 'Tạo yêu cầu'.
      await button('Đóng')
      await button('Quay lại')
      await begin('Phiếu sửa chữa phát sinh')
      await text('Chứng từ')
    },
    'its costs': async () => {
      await button('+ Thêm chi phí')
      await page.getByRole('option', { name: 'Cứu hộ' }).click()
      await button('Tiếp tục')
      await text('Số tiền')
    },
    devices: async () => {
      // Closes the cost without saving it; the form of the repair is still open behind it and is
      // left next.
      await page.getByRole('dialog').getByRole('button', { name: 'Đóng' }).click()
      await button('Quay lại')
      const asked = page.locator('.card', { hasText: 'Đề nghị cấp thiết bị' })
      await asked.getByRole('button', { name: 'CHI TIẾT' }).first().click()
      await text('KM ban đầu')
    },
    'a device': async () => {
      // Already inside the request, so this opens one of its devices, not another request.
      await button('CHI TIẾT')
      await text('Chi tiết thiết bị')
    },
  })
})

test('whoever sees little or uses no finger can hand in cash, and count what drivers advance', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'collects')
  await walk(page, {
    'collected orders': async () => {
      await button('Menu')
      await button('Đơn hàng COD')
      await text('Chỉnh sửa')
    },
    'one of them': () => button('Chỉnh sửa'),
    'orders to pack': async () => {
      await button('Quay lại')
      await button('Thêm đơn vào gói')
      await text('Tất cả')
    },
    packages: async () => {
      await tab('GÓI ĐƠN HÀNG')
      await text('Mới tạo')
    },
    'a package': async () => {
      await button('Thông tin gói')
      await text('Người tạo')
    },
    'more orders for it': async () => {
      await button('Thêm đơn vào gói')
      // Counting starts at 0, so this is the second checkbox: one alone on the screen would not
      // do.
      await page.getByRole('checkbox').nth(1).waitFor()
    },
  })
  // A second phone with its own helpers, so the names bound above go on meaning the first one. A
  // new map may also use 'one of them' again, which within a single map would overwrite the
  // earlier entry.
  const desk = await openPhone()
  const office = by(desk)
  await signIn(desk, 'treasurer')
  await walk(desk, {
    'cash advances': async () => {
      await office.button('Menu')
      await office.button('Quản lý COD')
      await office.text('CHI TIẾT')
    },
    'one of them': async () => {
      await office.button('CHI TIẾT')
      await office.text('Hạn mức COD')
    },
    requests: async () => {
      await office.button('Quay lại')
      await office.button('Menu')
      await office.button('Quản lý đề nghị phê duyệt')
      await office.text('CHI TIẾT')
    },
    'a request': async () => {
      await office.button('CHI TIẾT')
      await office.text('Kho trả về')
    },
  })
})

test('whoever sees little or uses no finger can run the shift of a rented truck, and confirm it', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'driver')
  await walk(page, {
    'the start of a shift': async () => {
      await button('Menu')
      await button('Chuyến thuê xe')
      await text('BẮT ĐẦU CHUYẾN')
    },
    'its odometer': async () => {
      await button('BẮT ĐẦU CHUYẾN')
      await text('Số KM bắt đầu')
    },
    'who uses the truck': async () => {
      // Has to start listening before the press and must not be awaited yet: awaited here, it
      // would wait for a dialog that only the next line opens; started later, it could miss it.
      const chooser = page.waitForEvent('filechooser')
      await button('Đồng ý')
      // The path is taken from the folder of this test, so it leads to e2e/pictures/side.jpg
      // wherever the run was started.
      await (await chooser).setFiles(`${import.meta.dirname}/../pictures/side.jpg`)
      await text('Lê Hoàng Phúc')
    },
    'the shift': async () => {
      // Choosing the user, confirming and agreeing are three separate steps; the shift appears
      // only after the last.
      await page.getByText('Lê Hoàng Phúc').click()
      await button('Xác nhận')
      await button('Đồng ý')
      await text('Đi ăn tối')
    },
    'its note': () => button('Sửa'),
    'earlier shifts': async () => {
      // Drops the note unsaved, since its popup stands before the tabs.
      await button('Hủy bỏ')
      await tab('ĐÃ CHẠY')
      await text('Đã xác nhận')
    },
  })
  const desk = await openPhone()
  const office = by(desk)
  await signIn(desk, 'vendor')
  await walk(desk, {
    'the shift that runs': async () => {
      await office.button('Quản lý chuyến')
      await office.text('XÁC NHẬN')
    },
    'its confirmation': () => office.button('XÁC NHẬN'),
    'whether the driver was late': async () => {
      await office.button('Đồng ý')
      await office.text('Bạn có muốn xác nhận tài xế đi trễ không?')
    },
    'shifts that are over': async () => {
      // Answers the question about lateness with no, which ends the confirmation and frees the
      // tabs.
      await office.button('Không')
      await office.tab('ĐÃ CHẠY')
      await office.text('Đã xác nhận')
    },
  })
})
