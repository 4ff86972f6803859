import { readdirSync, readFileSync } from 'node:fs'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { address, openPhone, signIn } from './browser'

const axe = readFileSync(`${import.meta.dirname}/../node_modules/axe-core/axe.min.js`, 'utf8')

interface Finding {
  id: string
  nodes: { target: string[]; failureSummary: string }[]
}

/** What keeps somebody from reading or using what is in sight: small contrasts, controls without a name … */
async function faults(page: Page): Promise<string[]> {
  // What has just opened still fades in, and no colour is its own until then.
  await page.waitForFunction(() =>
    document.getAnimations().every(({ effect }) => effect?.getTiming().iterations === Infinity),
  )
  await page.evaluate(axe)
  const { violations } = (await page.evaluate('axe.run()')) as { violations: Finding[] }
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary}`),
  )
}

/** Walks through screens and popups. A new screen joins the road of its role with one line. */
async function walk(page: Page, road: Record<string, () => Promise<unknown>>) {
  const found: Record<string, string[]> = {}
  for (const [name, open] of Object.entries(road)) {
    await open()
    found[name] = await faults(page)
  }
  expect(found).toEqual(Object.fromEntries(Object.keys(road).map(name => [name, []])))
}

const by = (page: Page) => ({
  button: (name: string | RegExp) => page.getByRole('button', { name }).first().click(),
  tab: (name: string) => page.getByRole('tab', { name }).click(),
  text: (text: string | RegExp) => page.getByText(text).first().waitFor(),
})

test('whoever sees little or uses no finger can sign in and drive', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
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
      await page.locator('[aria-current=step] button').first().click()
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

test.each([100, 130])(
  'on a small phone, with type at %i percent, the next step stands in sight on every trip screen',
  async type => {
    const page = await openPhone()
    await page.setViewportSize({ width: 360, height: 740 })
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
                const { left, right, top, bottom } = element.getBoundingClientRect()
                return [
                  [left + 4, top + 4],
                  [right - 4, bottom - 4],
                ].every(([x, y]) => element.contains(document.elementFromPoint(x, y)))
              })
              .catch(() => false),
          { message: `${target}`, timeout: 10_000 },
        )
        .toBe(true)
    const named = (name: string) => page.getByRole('button', { name, exact: true })

    // Above the keyboard.
    await page.setViewportSize({ width: 360, height: 400 })
    await button('ĐĂNG NHẬP')
    await page.getByText('Cần nhập tài khoản').waitFor()
    await inSight(named('ĐĂNG NHẬP'))
    await page.setViewportSize({ width: 360, height: 740 })

    await signIn(page, 'driver')
    await inSight(named('NHẬN LỆNH'))
    await tab('Đã nhận')
    await inSight(named('CHI TIẾT'))
    await button('CHI TIẾT')
    await inSight(named('Có chuyến đang chạy'))
    await button('Quay lại')
    await tab('Đang chạy')
    await inSight(page.locator('[aria-current=step] b'))
    await page.locator('[aria-current=step] button').first().click()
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
  const back = () => page.locator('main footer').getByRole('button', { name: 'Quay lại' }).click()
  await signIn(page, 'surveyed')
  await tab('Đang chạy')
  await page.locator('[aria-current=step] button').first().click()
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
      await back()
      await back()
      await button('Hủy giao')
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
      await button('Chuyển hàng')
      await text('Mã nhận hàng')
    },
    costs: async () => {
      await button('Hủy Bỏ')
      await button('Quay lại')
      await button('Menu')
      await button('Chuyến đã chạy')
      await button('Xem thêm')
      await button('Chi phí phát sinh')
      await text('Tổng phí tài xế nhập')
    },
    'one of them': () => button('Xem chi tiết'),
    'toll fees': async () => {
      await button('Đóng')
      await button('Quay lại')
      await button('Xem phí trạm')
      await text('Số lượng vé:')
    },
    'a rating': async () => {
      await button('Quay lại')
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
      await page.getByRole('button', { name: 'Hình đính kèm', exact: true }).first().click()
      await page.getByAltText('Hình 1').waitFor()
    },
    'the own messages': async () => {
      await button('Đóng')
      await button('Đóng')
      await tab('Cá nhân')
      await text('giấy khám sức khỏe')
    },
  })
})

test('whoever sees little or uses no finger can read the customer’s reports', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'customer')
  await walk(page, {
    'what is owed': async () => {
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

test('whoever sees little or uses no finger can find trips, rate them and approve their costs', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'dispatcher')
  await walk(page, {
    'a manager’s home': async () => {
      await button('GIÁM SÁT TẢI')
      await text('Đơn hàng')
    },
    'delivery trips': async () => {
      await tab('Danh sách chuyến')
      await text('CHI TIẾT')
    },
    'their filters': () => button('BỘ LỌC'),
    'a status': async () => {
      await button(/^Trạng thái chuyến/)
      await page.getByRole('option', { name: 'Đã hoàn tất' }).click()
    },
    'delivered trips': async () => {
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

test('whoever sees little or uses no finger can follow the post, and scan its bags', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'postal')
  await walk(page, {
    'postal trips': async () => {
      await button('Menu')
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

test('whoever sees little or uses no finger can use the controls on their own', async () => {
  const page = await openPhone()
  const open = (name: string) => async () => {
    await page.goto('about:blank')
    await page.goto(`${address}playground.html#${name}`)
    await page.getByRole('button').first().waitFor()
  }
  const names = readdirSync(`${import.meta.dirname}/../src/playground`)
    .filter(file => file.endsWith('.page.vue'))
    .map(file => file.replace('.page.vue', ''))
  await walk(page, Object.fromEntries(names.map(name => [name, open(name)])))
  const questions = ['askText', 'askNumber', 'askReason', 'chooseRow, with a button', 'chooseRows', 'chooseAction']
  await walk(
    page,
    Object.fromEntries(
      questions.map(name => [
        name,
        async () => {
          await open('select')()
          await page.getByRole('button', { name, exact: true }).click()
          await page.getByRole('dialog').waitFor()
        },
      ]),
    ),
  )
})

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
      await page.locator('[aria-current=step] button').first().click()
      await text('LẤY RỖNG TẠI')
    },
    'another depot': async () => {
      await button('ĐỔI THÔNG TIN ĐIỂM')
      await text('Đổi nơi lấy container')
    },
    'a yard': async () => {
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
      await button('HỦY')
      await button('Menu')
      await button('Chuyến đã chạy')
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
      await page.locator('[aria-current=step] button').first().click()
      await text('Danh Sách Đơn Hàng')
    },
    'an advance': async () => {
      await button('VÀO ĐIỂM')
      await button('Đồng ý')
      await text('TIỀN THỰC NỘP')
    },
  })
})

test('whoever sees little or uses no finger can say what he has received', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'receives')
  await tab('Đang chạy')
  await page.locator('[aria-current=step] button').first().click()
  await walk(page, {
    'an order': async () => {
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

test('whoever sees little or uses no finger can confirm deliveries one by one', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'byorder')
  await walk(page, {
    'a delivery': async () => {
      await tab('Đang chạy')
      await page.locator('[aria-current=step] button').first().click()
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
      await button('Đang chờ duyệt')
      await text('Đề nghị đã gửi')
    },
    'its papers': async () => {
      await button('Bỏ Qua')
      await tab('Upload')
      await text('1. Phiếu giao hàng')
    },
    'a question for papers': async () => {
      await button('Upload File')
      await text('Lưu ý:')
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
      await page
        .locator('.card', { hasText: 'Yêu cầu sửa chữa' })
        .getByRole('button', { name: 'CHI TIẾT' })
        .first()
        .click()
      await text('Nội dung sửa chữa')
    },
    'receipts of all drivers': async () => {
      await button('Quay lại')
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
