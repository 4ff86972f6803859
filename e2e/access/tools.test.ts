/*
 * Runs axe over the controls of the playground, and over the tools that an account reaches through
 * the menu. Each test hands `walk` a road of named steps. `walk` takes them in order on one page,
 * waits after each until nothing is loading, and keeps the faults it finds under the name of the
 * step. On the road through the menu each step starts from the screen or popup that the one before
 * has left open, so their order matters.
 */
import { readdirSync } from 'node:fs'
import { test } from 'vitest'
import { address, openPhone, signIn } from '../browser'
import { by, walk } from './walk'

test('whoever sees little or uses no finger can use the controls on their own', async () => {
  const page = await openPhone()
  const open = (name: string) => async () => {
    // Addresses that differ only after the # belong to one document, and going from one to the
    // next would not load it again. The blank page in between forces a fresh start.
    await page.goto('about:blank')
    await page.goto(`${address}playground.html#${name}`)
    await page.getByRole('button').first().waitFor()
  }
  // A new `.page.vue` file joins the road by itself: `select.page.vue` becomes the step `select`
  // and opens `#select`.
  const names = readdirSync(`${import.meta.dirname}/../../src/playground`)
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
          // Loading the page anew removes the dialog of the question before, which nobody has
          // answered.
          await open('select')()
          await page.getByRole('button', { name, exact: true }).click()
          await page.getByRole('dialog').waitFor()
        },
      ]),
    ),
  )
})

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
