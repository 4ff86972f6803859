/*
 * Walks through the app on a phone as different users and lets axe-core judge the screens and
 * popups on the way. A test signs in and hands `walk` a road of named steps; `walk` opens them in
 * turn, asks `faults` about each and expects empty lists at the end. The steps share one page, so
 * each begins where the one before has stopped, and most close the last popup first. One test
 * leaves axe-core aside and checks that the next button stays in sight on a small screen.
 */
import { readdirSync, readFileSync } from 'node:fs'
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { address, openPhone, signIn } from './browser'
import { runningTrip } from './phone-of'

/**
 * Read once as text, because it has to run inside the browser's page and not here.
 */
const axe = readFileSync(`${import.meta.dirname}/../node_modules/axe-core/axe.min.js`, 'utf8')

/**
 * The part of axe-core's result that a message needs: the rule that was broken and, for each
 * element that breaks it, the element's selector and what is wrong with it.
 */
interface Finding {
  id: string
  nodes: { target: string[]; failureSummary: string }[]
}

/** Faults that keep somebody from reading or using the screen: small contrasts, controls without a name … */
async function faults(page: Page): Promise<string[]> {
  // A screen that has just opened still fades in, which falsifies its colours.
  await page.waitForFunction(() =>
    document.getAnimations().every(({ effect }) => effect?.getTiming().iterations === Infinity),
  )
  // Defines `axe` in the page. It is done for each screen, because a step may have loaded a new
  // document, which would have lost it.
  await page.evaluate(axe)
  // Given as text, since `axe` is unknown to TypeScript here. The promise that it returns is
  // awaited in the page, and the cast is the only promise about the result's shape.
  const { violations } = (await page.evaluate('axe.run()')) as { violations: Finding[] }
  // One message for each element, not for each rule: a rule broken by three elements and another
  // broken by one give four messages.
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ target, failureSummary }) => `${id}: ${target.join(' ')} ${failureSummary}`),
  )
}

/** Walks through screens and popups. A new screen joins the road of its role with one line. */
async function walk(page: Page, road: Record<string, () => Promise<unknown>>) {
  // Faults are gathered, not thrown, so one run shows those of the whole road. A step that cannot
  // be opened still ends the walk, since the later ones start from it.
  const found: Record<string, string[]> = {}
  // The steps run in the order in which they are written, which objects keep for names like these.
  // A name that is a whole number would move to the front.
  for (const [name, open] of Object.entries(road)) {
    await open()
    found[name] = await faults(page)
  }
  // Each name is expected with an empty list, so a failure shows at which screen the fault stands
  // and what it is.
  expect(found).toEqual(Object.fromEntries(Object.keys(road).map(name => [name, []])))
}

/**
 * Short forms for the steps, bound to one page. A text matches any part of a name and ignores
 * upper and lower case, so 'Thông báo' also fits 'Thông báo chung'; where that would hit the wrong
 * element, the tests use an anchored expression or `exact`.
 */
const by = (page: Page) => ({
  // Takes the first match in the document. That is why popups are closed before going on: a button
  // of the same name further up would be tapped instead.
  button: (name: string | RegExp) => page.getByRole('button', { name }).first().click(),
  // Without `first()`, so it fails if two tabs fit the name.
  tab: (name: string) => page.getByRole('tab', { name }).click(),
  // Waits until the text is visible. It usually ends a step, so that the new screen is judged and
  // not the one that is about to go.
  text: (text: string | RegExp) => page.getByText(text).first().waitFor(),
})

// The longest road of a driver: from the sign-in through new, accepted, running and completed
// trips. The sign-in screen comes first, as it cannot be reached once somebody is signed in.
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
      // Leaves the reason without giving it, so the trip is not refused and the account's trips
      // stay as they were.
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
      // The tab shows before its pictures do. Waiting for one of them brings their buttons into
      // the check.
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
      // The stop that is due next is marked for screen readers as the current step, and the tests
      // find it by the same mark.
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

// Runs twice, with type at its normal size and at 130 percent, since larger type makes the page
// longer and pushes buttons down. There is no `walk` here: it matters where the buttons lie, not
// what axe-core says.
test.each([100, 130])(
  'on a small phone, with type at %i percent, the next step stands in sight on every trip screen',
  async type => {
    const page = await openPhone()
    await page.setViewportSize({ width: 360, height: 740 })
    // Enlarges the type as a phone's own setting would, without touching the layout's other
    // measures. The style belongs to the document and would be lost with a reload.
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
                // Looks at two opposite corners, four pixels inside so that rounded edges do no
                // harm. A button from 700 to 748 on a screen 740 high fails: its lower point lies
                // at 744, where `elementFromPoint` finds null. A cover over either corner fails
                // too, because the element there is not part of the button.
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
    // Exact, because a longer name that merely contains the words could belong to another button.
    const named = (name: string) => page.getByRole('button', { name, exact: true })

    // Above the keyboard.
    await page.setViewportSize({ width: 360, height: 400 })
    // Tapped with empty fields, so that the message about the missing account appears and takes
    // room. The button must still be in sight on the 400 pixels that the keyboard leaves.
    await button('ĐĂNG NHẬP')
    await page.getByText('Cần nhập tài khoản').waitFor()
    await inSight(named('ĐĂNG NHẬP'))
    // Back to the full height before signing in, since the checks that follow are meant for a
    // screen without a keyboard.
    await page.setViewportSize({ width: 360, height: 740 })

    await signIn(page, 'driver')
    await inSight(named('NHẬN LỆNH'))
    await tab('Đã nhận')
    await inSight(named('CHI TIẾT'))
    await button('CHI TIẾT')
    await inSight(named('Có chuyến đang chạy'))
    await button('Quay lại')
    await tab('Đang chạy')
    // On the board it is the name of the current stop that has to be seen, as it leads to the next
    // step.
    await inSight(page.locator('[aria-current=step] b'))
    await page.locator('[aria-current=step] button').first().click()
    await inSight(named('VÀO'))
  },
)

// The way to the tools lies outside the road, so only the screen for sorting is judged here. The
// account has a running trip whose stops can be sorted.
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

// Goes through the three answers for an order: delivered, put off, cancelled. None is completed;
// each step goes back to the stop before it chooses the next.
test('whoever sees little or uses no finger can close the orders of a stop one by one', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  // Takes the button in the footer, as `button('Quay lại')` would take the first of that name on
  // the page.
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
      // The first button only leads to the orders; this one opens the form for a new appointment,
      // and the tap after it chooses another day.
      await button('Hẹn giao lại')
      await page.getByText('Hẹn giao khác ngày').click()
      await text('22:00')
    },
    'an order to cancel': async () => {
      // Two steps back: out of the form for a later delivery, and then from the orders to the
      // stop.
      await back()
      await back()
      await button('Hủy giao')
      await text('Chú ý:')
      // The same name a second time: the first tap leads to the notice, this one goes on to the
      // reason.
      await button('Hủy giao')
      await text('Lý do hủy')
    },
  })
})

// Covers the scanning of goods, and the popup that ends a code by hand when it cannot be scanned.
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
      // A question stands between the tap and the popup for the code. Without this answer the text
      // below would not come.
      await button('Đồng ý')
      await text('Xác nhận mã barcode')
    },
  })
})

// Starts with goods that move to another vehicle, then goes through the completed trips: their
// costs, toll fees and rating, and at last the timesheet.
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
      // The same words as on the entry that opened the list of vehicles, but now they lead from a
      // vehicle to its goods.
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
      // Ignores upper and lower case and takes any place in the name, since an expression, unlike
      // a text, is otherwise strict about case.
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

// Uses the account of a container driver, for whom the menu has salary, fuel and KPI. The messages
// come last, because two popups lie over each other there.
test('whoever sees little or uses no finger can read what he earns, and what the office tells him', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'container')
  await walk(page, {
    'the salary': async () => {
      await button('Menu')
      // Anchored, so that only a name that begins with the word fits, and not one that has it
      // further back.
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
      // The fuel shows only for a chosen period, so the first one offered is taken, whatever its
      // dates are.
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
      // Exact, because the name must not be taken from a button with more words. The step then
      // waits for the picture itself, whose alternative text is part of the check.
      await page.getByRole('button', { name: 'Hình đính kèm', exact: true }).first().click()
      await page.getByAltText('Hình 1').waitFor()
    },
    'the own messages': async () => {
      // The pictures lie over the messages and have to be closed first. Both popups have a button
      // of the same name, so each is looked up inside its own dialog.
      for (const popup of ['Hình đính kèm', 'Thông báo'])
        await page.getByRole('dialog', { name: popup }).getByRole('button', { name: 'Đóng' }).click()
      await tab('Cá nhân')
      await text('giấy khám sức khỏe')
    },
  })
})

// Signs in as a customer and reads the reports: the charts, what is owed with its filters, and
// goods on the road. The form for a new password is only opened.
test('whoever sees little or uses no finger can read the customer’s reports', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  await signIn(page, 'customer')
  await walk(page, {
    'orders at a glance': () => page.locator('.ground svg path').first().waitFor(),
    'where the moving ones are': () => button('(i) Chi tiết'),
    'what is owed': async () => {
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

// The customer's view of trips: the list, its order, one trip with its papers and its route.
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
      // Chooses an order by tapping its text, which also leads back to the list, where the next
      // tap finds a trip.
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
      // The map itself holds little text, so the button for a refresh tells that the tab is ready.
      await page.getByRole('button', { name: 'Làm mới' }).waitFor()
    },
  })
})

// The same customer, now with orders in place of trips. The filter is left without a choice, so
// the first order of the full list is opened.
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
      await button('Hủy bỏ')
      await button('CHI TIẾT')
      await text('ĐÁNH GIÁ')
    },
  })
})

// Needs an account with a trip that waits for its rating, since the question for it opens by
// itself over the list.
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
      // Only names that begin with a plain capital D fit. The 'Đ' of a button like 'Đóng' is
      // another letter and does not.
      await page.getByRole('dialog').getByRole('button', { name: /^D/ }).click()
      // Anchored at the start only, so the tab is still found if something follows the words.
      await page.getByRole('tab', { name: /^HÀNG TRẢ VỀ/ }).click()
    },
    'crates to send back': async () => {
      await button('Tạo đơn')
      await text('Danh sách hàng trả về')
    },
    'how many': async () => {
      await button('Thêm hàng hóa')
      // The name may go on after the size; its beginning is enough to tell these crates from
      // others.
      await page.getByRole('option', { name: /^Két nhựa 24/ }).click()
      await button('Tiếp theo')
      await text('Nhập số lượng')
    },
    'what is chosen': async () => {
      await page.getByRole('textbox', { name: 'Số lượng *' }).fill('3')
      // Looked up in the dialog, so that a button for saving on the page behind it is not tapped
      // instead.
      await page.getByRole('dialog', { name: 'Nhập số lượng' }).getByRole('button', { name: 'Lưu' }).click()
      // The count is of kinds of goods, not of pieces: three crates of one kind show as 1.
      await text('Hàng hóa trả về: 1')
    },
  })
})

// Follows a dispatcher from his home through charts, filters, a rating and extra costs, and then
// to the container side. What one step chooses in the filter decides which trips the next one
// finds.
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
      // The charts are drawn after the screen opens, so the first path stands for their arrival.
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
      // Limits the list to completed trips, because the step after next needs a trip that can be
      // rated.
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
      // Ticks a cost, so that the check also sees how the screen looks with something chosen.
      await page.getByRole('checkbox').first().click()
    },
    'one of them': () => button('Xem chi tiết'),
    'container trips': async () => {
      await button('Đồng ý')
      await button('Quay lại')
      await button('Quay lại')
      // The last step out of the delivery side is made with the browser's history, after which the
      // home offers the container side.
      await page.goBack()
      await button('GIÁM SÁT CONTAINER')
      await tab('Danh sách chuyến')
      await text('ĐANG CHẠY')
    },
  })
})

// Opens what a dispatcher can do with a running and with a planned trip, but sends nothing: each
// popup is closed before the next one.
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
      // The list mixes trips of several states. The first card with this status is a planned one,
      // and its own button is tapped, not the first on the page.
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
      // Anchored at both ends: a longer name that contains these words would otherwise fit as
      // well.
      await button(/^Hoàn thành$/)
      await text('Lý do hoàn thành')
    },
  })
})

// The trip is found by its code and opened before the walk, since the changes to its orders are
// what is judged here.
test('whoever sees little or uses no finger can change what a trip carries', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  // Opens the menu of the first order line and chooses an entry. It waits for the entry's words in
  // a dialog, as the popup that follows repeats them. The caller has to close the last popup
  // first.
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
  // Until the search has answered, the old list still stands there with several such buttons, and
  // the next tap could open another trip. One button left means that the list is filtered.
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
      // `check()` leaves a ticked box ticked, while a click would turn it around.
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
      await page.getByRole('checkbox').first().check()
    },
  })
})

// From the list of postal trips to the bags of one. The filter is opened in between and closed
// without a choice.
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
      // The code may stand anywhere in the button's name, which holds more about the trip than
      // that.
      await button(/THU-500/)
      await text('Chưa đến điểm')
    },
    'its bags': () => button('SCAN BD10'),
  })
})

// Judges the controls on their playground pages, away from any screen of the app, and afterwards
// the popups that ask a question. The second walk only starts when the first has found nothing.
test('whoever sees little or uses no finger can use the controls on their own', async () => {
  const page = await openPhone()
  // Makes a step for `walk` out of a page's name, which is why it answers a function and does
  // nothing itself.
  const open = (name: string) => async () => {
    // Going from one `#` address to another does not load the page again, so open popups would
    // remain. An empty page in between makes each start fresh.
    await page.goto('about:blank')
    await page.goto(`${address}playground.html#${name}`)
    await page.getByRole('button').first().waitFor()
  }
  // Read from the folder, so a new page is judged without a change here: 'photos.page.vue' becomes
  // 'photos', which is also its address after the `#`.
  const names = readdirSync(`${import.meta.dirname}/../src/playground`)
    .filter(file => file.endsWith('.page.vue'))
    .map(file => file.replace('.page.vue', ''))
  await walk(page, Object.fromEntries(names.map(name => [name, open(name)])))
  // The names of the buttons that open these questions. They must match the playground's letter
  // for letter, since the tap below is exact.
  const questions = ['askText', 'askNumber', 'askReason', 'chooseRow, with a button', 'chooseRows', 'chooseAction']
  await walk(
    page,
    Object.fromEntries(
      questions.map(name => [
        name,
        async () => {
          // `open` answers a step, and the second pair of brackets runs it. Each question thus
          // starts on a fresh page, with no other dialog in the way.
          await open('select')()
          await page.getByRole('button', { name, exact: true }).click()
          await page.getByRole('dialog').waitFor()
        },
      ]),
    ),
  )
})

// The stops of a container trip: taking an empty container, changing the depot, and returning to
// the yard. It ends with a trip that has not started and still lacks a trailer.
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
      // Takes the second trip of the list, as this is the one that asks for a trailer.
      await page.getByRole('button', { name: 'CHI TIẾT' }).nth(1).click()
      await text('NHẬP SỐ ROMOOC')
    },
    'its trailer': async () => {
      await button('NHẬP SỐ ROMOOC')
      await text('Chọn romooc')
    },
  })
})

// Follows a container from the offer to the completed trips, then the duties in a yard: new,
// current and past. The offer is declined, so it stays open.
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
      // The name starts with these words and may go on, for example with a count.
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

// Reaches the cash form on the way a driver does, because it only appears when he enters a
// pick-up.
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
      // Entering has to be confirmed first; the form for the cash comes after the answer.
      await button('Đồng ý')
      await text('TIỀN THỰC NỘP')
    },
  })
})

// Everything up to the stop happens before the walk, so that only the popup of an order and its
// second tab are judged.
test('whoever sees little or uses no finger can say what he has received', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'receives')
  await tab('Đang chạy')
  await page.locator('[aria-current=step] button').first().click()
  await walk(page, {
    'an order': async () => {
      // Any order code that begins with SO and has '-2' after it: 'SO5000-2' fits, and 'SO5000-1'
      // does not.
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

// For an account that settles each delivery by itself: putting it off, asking to cancel it, and
// handing in its papers. Each popup is skipped, so the delivery stays open for the next step.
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
      // The same words were awaited as a text two steps earlier. Here they are a button, which
      // shows the request that waits.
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

// One account that sees both sides: the requests of a driver for repairs and fuel, and the list
// where they are granted or refused.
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
      // The list holds several kinds of requests. The card is chosen by its words, so the order of
      // the list does not matter.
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
      const approved = page.locator('.card', { hasText: 'Đã duyệt' })
      // There is no `first()`, so exactly one approved request is expected: a second one would
      // make this tap fail.
      await approved.getByRole('button', { name: 'CHI TIẾT' }).click()
      await text('Số lượng được duyệt: ')
    },
    'fuel that was filled': async () => {
      await button('Quay lại')
      await button('Quay lại')
      await button('LỊCH SỬ ĐỔ DẦU')
      await text('Ngày đổ')
    },
    'receipts of all drivers': async () => {
      await button('Menu')
      await button('Duyệt phiếu')
      await button('Nhiên liệu')
      // Shows the receipts in all states, as the done ones, for which the next line waits, may not
      // be among those shown first.
      await tab('Tất cả')
      await text('Đã thực hiện')
    },
    'a reason': async () => {
      await button('Từ chối')
      await text('Vui lòng nhập lý do:')
    },
  })
})

// Goes through the requests that need an account of what was spent: an inspection with its fees, a
// repair with a new cost, and devices.
test('whoever sees little or uses no finger can account for inspections, repairs and devices', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  // Starts a new request of the given kind: opens the choice, takes the kind and confirms it. The
  // list of requests must be on the screen.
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
      // Both filters have to fit the same card, so this is an inspection that has been approved,
      // not just one of the two.
      const approved = page.locator('.card', { hasText: 'Yêu cầu đăng kiểm' }).filter({ hasText: 'Đã duyệt yêu cầu' })
      await approved.getByRole('button', { name: 'CHI TIẾT' }).click()
      await text('Danh sách chi phí và thời hạn của phí')
    },
    'one of its fees': async () => {
      await button('Chi tiết Phí đăng kiểm')
      await text('Chi tiết chi phí')
    },
    'a repair on the road': async () => {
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
      // The choice is abandoned in the dialog itself, because the page behind it could have a
      // button of the same name.
      await page.getByRole('dialog').getByRole('button', { name: 'Đóng' }).click()
      await button('Quay lại')
      const asked = page.locator('.card', { hasText: 'Đề nghị cấp thiết bị' })
      await asked.getByRole('button', { name: 'CHI TIẾT' }).first().click()
      await text('KM ban đầu')
    },
    'a device': async () => {
      await button('CHI TIẾT')
      await text('Chi tiết thiết bị')
    },
  })
})

// Cash seen from two sides, on two phones: the driver who collects it and packs orders, and the
// treasurer who checks advances and requests.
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
      // The second box shows that orders are listed; a first one alone could be there without
      // them.
      await page.getByRole('checkbox').nth(1).waitFor()
    },
  })
  // Another phone for another account, so nobody has to sign out. It is only opened when the
  // driver's walk has found nothing.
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

// Starts a real shift, with a photo of the odometer and the name of whoever uses the truck. The
// vendor's part then looks at running and finished shifts.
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
      // The app opens the file chooser as soon as the question is answered, so the wait for it has
      // to begin before that tap.
      const chooser = page.waitForEvent('filechooser')
      await button('Đồng ý')
      await (await chooser).setFiles(`${import.meta.dirname}/pictures/side.jpg`)
      await text('Lê Hoàng Phúc')
    },
    'the shift': async () => {
      await page.getByText('Lê Hoàng Phúc').click()
      await button('Xác nhận')
      // A last question stands before the start. Only after this answer does the running shift
      // appear, with its choices for breaks.
      await button('Đồng ý')
      await text('Đi ăn tối')
    },
    'its note': () => button('Sửa'),
    'earlier shifts': async () => {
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
      await office.button('Menu')
      await office.button('Quản lý chuyến')
      await office.text('XÁC NHẬN')
    },
    'its confirmation': () => office.button('XÁC NHẬN'),
    'whether the driver was late': async () => {
      await office.button('Đồng ý')
      await office.text('Bạn có muốn xác nhận tài xế đi trễ không?')
    },
    'shifts that are over': async () => {
      // The question about lateness is answered with no, which also closes it, so the tabs can be
      // reached again.
      await office.button('Không')
      await office.tab('ĐÃ CHẠY')
      await office.text('Đã xác nhận')
    },
  })
})

// Two sides of a gate: the guard with the vehicles before it, in the yard and in the past, and a
// driver who looks up his turns.
test('whoever sees little or uses no finger can stand at the gate, and wait before it', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'guard')
  await walk(page, {
    'vehicles before the gate': async () => {
      await button('Menu')
      await button('Quản lý xe ra vào cổng')
      await text('Cho xe vào cổng')
    },
    'vehicles in the yard': async () => {
      await tab('Đã vào cổng')
      await text('Duyệt cấp 1')
    },
    'a decision about a weight': async () => {
      // A vehicle may need two approvals. The second level is opened here, while the text before
      // it only shows that the list has come.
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
      // The filter's date is there before the list is. This second text belongs to an entry, so
      // the check sees the list filled.
      await text('STT:')
    },
  })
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

// Registers at a dock from several sides: the guard's forms, the list of docks, and a driver whose
// two trips can share one ticket.
test('whoever sees little or uses no finger can register at a dock, and call others to it', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'guard')
  await walk(page, {
    'the form for own drivers': async () => {
      await button('Menu')
      await button('Đăng tài')
      await text('MÃ CHUYẾN')
    },
    'the form for others': async () => {
      await tab('TÀI XẾ NGOÀI')
      await text('SỐ BẰNG LÁI')
    },
    'the code for their phones': async () => {
      // The code opens from the form for outside drivers, so this step depends on the tab chosen
      // just before.
      await button('Dùng QRCode để đăng tài')
      await text('Ngày đăng tài:')
    },
    'vehicles that wait': async () => {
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
      // The selector finds cards as well as buttons with these words, and a card comes before the
      // buttons inside it. The last match is therefore the innermost or lowest one.
      await road.locator('.card, button').filter({ hasText: 'Đã đến điểm' }).last().click()
      await driver.button('ĐĂNG KÝ TÀI')
      // The number is part of what is tested: the account must have two trips that may go
      // together.
      await driver.text(/kết hợp đăng tài cho 2 chuyến/)
    },
    'a ticket': async () => {
      await driver.button('Kết hợp')
      await driver.text('THÔNG TIN PHIẾU')
    },
    'its print': () => driver.button('IN PHIẾU'),
  })
})

// First checks the orders of a loaded trip until its goods may leave, then puts an order on an
// empty one. Each step needs what was confirmed in the one before.
test('whoever sees little or uses no finger can check what is on a truck, and load an empty one', async () => {
  const page = await openPhone()
  const { button, text } = by(page)
  // Types a code into the field with this hint and presses Enter, as a scanner would. The field
  // keeps the focus after `fill`, so the key reaches it.
  const enter = (hint: string, code: string) =>
    page
      .getByPlaceholder(hint)
      .fill(code)
      .then(() => page.keyboard.press('Enter'))
  await signIn(page, 'warehouse')
  await walk(page, {
    'trips to check': async () => {
      await button('Menu')
      await button('Kiểm tra hàng chuyến')
      await text('KHO-CHO')
    },
    'one of them': async () => {
      await enter('Nhập mã chuyến', 'KHO-40')
      await text('Chưa kiểm')
    },
    'its orders': async () => {
      // The code is read from the screen, so it need not be known here. `allTextContents` does not
      // wait, and it finds the orders only because the step before has waited for the trip.
      const [code] = await page.getByText(/^SO\d+$/).allTextContents()
      await button('Kiểm tra đơn hàng')
      await enter('Nhập mã đơn hàng', code)
      // The cell, not just any text: the code already stood on the page before, and only the
      // table's row shows that it was accepted.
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
      // Once the order is on the trip it can be removed again, so the button for that proves that
      // it was saved.
      await page
        .getByRole('button', { name: /^Xóa DH-105/ })
        .first()
        .waitFor()
    },
  })
})

// The tools with which a dispatcher checks others: whether vehicles may run, what carriers have
// registered, and which trip a vehicle has.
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
      // Part of a number plate is enough, and it is meant to find several vehicles: the steps need
      // one that may run and one that may not.
      await page.getByPlaceholder('Nhập số xe').fill('51C')
      await button('Tìm kiếm')
      await text('Không được chạy')
    },
    'where one is': async () => {
      await button('Được phép chạy')
      // The time of the position, whatever it is: the word for 'at' with a digit after it.
      await text(/ lúc \d/)
    },
    'what carriers have registered': async () => {
      await button('Quay lại')
      await button('Quay lại')
      await button('KIỂM DUYỆT')
      await text('CHỜ DUYỆT')
    },
    'all of it': async () => {
      await button('BỘ LỌC')
      // One status is chosen from the start, as the number says. Removing it brings the approved
      // entries into the list.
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
      // The trips are buttons in a table, and the first one is opened, whatever its code is.
      await page.locator('td button').first().click()
      await text('TBL')
    },
  })
})

// Collects the remaining entries of the menu in one road, with an account that has them all:
// installations, papers of cash trips, conversations, contact and terms.
test('whoever sees little or uses no finger can use the other tools of the menu', async () => {
  const page = await openPhone()
  const { button, tab, text } = by(page)
  await signIn(page, 'everyone')
  await walk(page, {
    'what is put up or taken down': async () => {
      await button('Menu')
      await button('Lắp đặt/Tháo dỡ')
      await text('Hãy nhập mã đơn hàng')
    },
    'an order': async () => {
      await page.getByPlaceholder('Nhập mã đơn hàng').fill('LD100')
      await button('Tìm kiếm')
      await text('Chưa lắp đặt')
    },
    'the papers of cash trips': async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Quản lý thanh toán COD')
      await text('Tổng COD đã thu:')
    },
    'their filter': () => button('BỘ LỌC'),
    'the papers of one': async () => {
      await button('Đóng')
      await button('Chụp hình chứng từ')
      await text('Vui lòng cập nhật hình ảnh chứng từ')
    },
    conversations: async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Chat')
      await text('Trần Quốc Bảo')
    },
    'a new one': () => button('New conversation'),
    'what was said': async () => {
      await button('Đóng')
      await button('Trần Quốc Bảo')
      // A conversation with a picture in it, so that its alternative text is judged along with the
      // words.
      await page.getByAltText('Hình đính kèm').waitFor()
    },
    contact: async () => {
      await button('Quay lại')
      await button('Menu')
      await button('Liên hệ')
      await text('Điều phối')
    },
    terms: () => tab('Điều khoản và Điều kiện'),
  })
})

// First the forwarder's papers with their status, containers and costs, then a vendor who builds a
// trip on a second phone.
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
      // The warning asks for a note before it is saved. The next step leaves that note empty and
      // cancels, so the paper keeps its status.
      await button('Đồng ý')
      await text('Ghi chú cảnh báo')
    },
    containers: async () => {
      await button('Hủy Bỏ')
      await button(/^Kiểm dịch thực vật/)
      // Container numbers are matched by their first letters, as the digits after them do not
      // matter here.
      await text(/^SHGU/)
    },
    'the costs of a paper': async () => {
      await button('Đóng')
      await button('CPPS')
      // This paper has no costs yet, so the empty list is judged, and the form for a new cost
      // after it.
      await text('Không có dữ liệu')
    },
    'a cost': () => button('Thêm phí phát sinh'),
  })
  const desk = await openPhone()
  const office = by(desk)
  await signIn(desk, 'vendor')
  await walk(desk, {
    'kinds of trips': async () => {
      await office.button('Menu')
      await office.button('Tạo chuyến nhà thầu')
      await office.text('Tạo chuyến Shuttle')
    },
    'a trip': async () => {
      await office.button('Tạo chuyến Shuttle')
      await office.text('Điểm xuất phát')
    },
    'its goods': async () => {
      await office.button('Thêm hàng')
      // A search narrows the goods to those that the next two steps look for by their code.
      await desk.getByRole('searchbox').fill('DH-100')
      await office.button('Tìm')
      await office.text('DH-100')
    },
    'the trip with its goods': async () => {
      await office.button('Đồng ý')
      // The same code again, but now on the trip itself: the dialog has closed and its choice has
      // been taken over.
      await office.text('DH-100')
    },
    'built trips': async () => {
      await office.button('Quay lại')
      await office.button('Lịch sử chuyến')
      await office.text('LỘ TRÌNH')
    },
  })
})
