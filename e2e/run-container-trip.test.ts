/*
 * Drives a container trip to its end and then a second one from its start, through helpers that
 * build on each other. `visit` is `arrive` and `leave` for each stop in turn, and `finish` adds
 * the dialogs of the port and the yards. The stops have to be named in the order of the trip,
 * since `arrive` opens whichever comes next and then waits for the given heading.
 */
import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { openNextStop, openPhone, signIn, toast } from './browser'

const isHere = (page: Page, title: string) => page.locator('header h1', { hasText: title }).waitFor()
/**
 * Answers the dialog that holds the given text, be it a question with 'Đồng ý' or a notice with
 * 'OK'.
 */
const agree = (page: Page, question: string) =>
  page
    .getByRole('dialog')
    .filter({ hasText: question })
    .getByRole('button', { name: /^(Đồng ý|OK)$/ })
    .click()

async function read(page: Page, odometer: string, km: number) {
  await page.getByRole('dialog').filter({ hasText: odometer }).getByRole('textbox').fill(String(km))
  await agree(page, odometer)
}

/** Opens the next stop of the board, and takes its first step. */
async function arrive(page: Page, what: string, question = 'Xác nhận đến điểm?', step = 'VÀO') {
  await openNextStop(page)
  await page.getByText(what, { exact: true }).waitFor()
  await page.getByRole('button', { name: step, exact: true }).click()
  await agree(page, question)
}

async function leave(page: Page) {
  await page.getByText('Đã đến', { exact: true }).waitFor()
  await page.getByRole('button', { name: 'RA', exact: true }).click()
  await agree(page, 'Xác nhận rời điểm?')
  // The board marks a current stop again, so the next `arrive` can start from there.
  await page.locator('[aria-current=step]').waitFor()
}

async function visit(page: Page, ...stops: string[]) {
  for (const what of stops) {
    await arrive(page, what)
    await leave(page)
  }
}

/** From the port on, where the container stays; the trailer stays at the yard, and there the trip ends. */
async function finish(page: Page, km: number) {
  // Dropping the container brings three dialogs in a row: the question, a notice that the reading
  // is missing, and the field for it.
  await arrive(page, 'GIAO HÀNG TẠI', 'Đồng ý hạ cont?')
  await agree(page, 'Vui lòng nhập số KM kết thúc trước khi kết thúc chuyến.')
  await read(page, 'Nhập số KM kết thúc', km)
  await leave(page)
  await visit(page, 'VỀ BÃI ROMOOC')
  // No `leave` follows here, because arriving at this yard completes the trip.
  await arrive(page, 'VỀ BÃI XE', 'Xác nhận về bãi?', 'VỀ BÃI')
  await toast(page, 'Đã hoàn thành chuyến !!!')
  await isHere(page, 'Đã nhận lệnh')
}

test('a container driver ends one trip, and starts the next with the odometer that the server wants first', async () => {
  const page = await openPhone()
  await signIn(page, 'container')
  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await visit(page, 'LẤY RỖNG TẠI', 'LẤY HÀNG TẠI')
  await finish(page, 128_500)

  await page.getByRole('button', { name: 'CHI TIẾT' }).first().click()
  await page.getByRole('button', { name: 'BẮT ĐẦU' }).click()
  await agree(page, 'Vui lòng nhập số KM bắt đầu.')
  // The readings rise through the test: 128500 at the end of the first trip, 128510 here, 128600
  // at the end.
  await read(page, 'Nhập số KM bắt đầu', 128_510)
  await isHere(page, 'Chuyến đang chạy')
  await visit(page, 'BẮT ĐẦU TẠI', 'LẤY ROMOOC TẠI', 'LẤY RỖNG TẠI', 'LẤY HÀNG TẠI')
  await finish(page, 128_600)

  await page.getByRole('tab', { name: 'Đang chạy' }).click()
  await toast(page, 'Chưa có chuyến nào đang chạy !!!')
  await page.getByRole('button', { name: 'CHI TIẾT' }).first().waitFor()
})
