/*
 * Lets a driver and the office work on two phones at once, where each answer given at the desk
 * must turn up in the cab. One test is about cash that the office counts differently, the other
 * about a cancellation that it allows. The driver's page stays open throughout, and he goes back
 * to see what has changed.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleAccounts } from '../server/data/accounts'
import { openNextStop, openPhone, signIn, tapper } from './browser'
import { choosePicture } from './camera'

/**
 * Binds the helpers to one phone, so that the tests read as what the driver and the office do in
 * turn.
 */
const by = (page: Page) => ({
  tap: tapper(page),
  see: (text: string | RegExp) => page.getByText(text).first().waitFor(),
  openNext: () => openNextStop(page),
})

test('a driver advances cash, the office counts less, and his board shows what was counted', async () => {
  const [cab, desk] = await Promise.all([openPhone(), openPhone()])
  const [driver, office] = [by(cab), by(desk)]
  await signIn(cab, 'advance')
  await cab.getByRole('tab', { name: 'Đang chạy' }).click()
  await driver.openNext()
  await driver.tap('VÀO ĐIỂM', 'Đồng ý')
  await cab.getByLabel('TIỀN THỰC NỘP').fill('2500000')
  await cab.getByText('Tiền mặt').click()
  await driver.tap('Xác Nhận Nộp COD')
  await choosePicture(cab, () => cab.getByText('Chọn hình ảnh chứng từ', { exact: true }).click(), 'side.jpg')
  // The photo has to be attached before the advance is completed.
  await cab.getByRole('button', { name: 'Xem hình' }).waitFor()
  await driver.tap('Hoàn thành', 'OK')
  await driver.see('Vui lòng chờ điều phối Phê duyệt...')

  await signIn(desk, 'treasurer')
  await office.tap('Menu', 'Quản lý COD')
  await desk.locator('.card', { hasText: 'Tài xế đã ứng' }).getByRole('button').click()
  await desk.getByRole('button', { name: 'Xem hình' }).waitFor()
  await office.tap('Xác nhận tiền ứng')
  // Less than the 2,500,000 handed in: the board must later show 2,000,000, the office's figure
  // and not the driver's.
  await desk.getByLabel('Số tiền xác nhận').fill('2000000')
  await office.tap('Xác nhận')
  // Anchored, so that the earlier label 'Tài xế đã ứng' cannot pass for the confirmed state.
  await office.see(/^Đã ứng$/)

  await driver.tap('Quay lại')
  await driver.see('COD đã tạm ứng (VNĐ): 2,000,000')
})

test('a driver asks to cancel a delivery, and the office allows it', async () => {
  const [cab, desk] = await Promise.all([openPhone(), openPhone()])
  const [driver, office] = [by(cab), by(desk)]
  const order = cab.locator('.card').first()
  // Used twice: to send the request, and to open the stop again after the answer.
  const toGoods = async () => {
    await driver.openNext()
    await cab.getByRole('tab', { name: 'Hàng hoá' }).click()
  }
  await signIn(cab, 'asksoffice')
  await cab.getByRole('tab', { name: 'Đang chạy' }).click()
  await toGoods()
  await driver.tap('Hủy giao')
  await cab.getByRole('checkbox').first().click()
  await driver.tap(/^Lý do/)
  await cab.getByRole('option', { name: 'Khách từ chối nhận' }).click()
  await driver.tap('GỬI ĐỀ NGHỊ', 'Đồng ý')
  await order.getByText('Đang chờ duyệt').waitFor()

  await signIn(desk, 'treasurer')
  await office.tap('Menu', 'Quản lý đề nghị phê duyệt')
  // The office's card shows the driver's name, not his account, so the name is looked up in the
  // sample data, last name first.
  const { lastName, firstName } = sampleAccounts().find(({ userName }) => userName === 'asksoffice')!
  await desk
    .locator('.card', { hasText: `${lastName} ${firstName}` })
    .getByRole('button', { name: 'CHI TIẾT' })
    .click()
  await office.see('Khách từ chối nhận')
  await office.tap('Đồng ý', 'Xác nhận')
  await desk.locator('header', { hasText: 'Đồng ý' }).waitFor()

  await driver.tap('Quay lại')
  await toGoods()
  await order.getByText('Huỷ giao').waitFor()
  // The waiting mark has to go as well; the new state beside the old one would not do.
  await expect.poll(() => order.getByText('Đang chờ duyệt').count()).toBe(0)
})
