/*
 * Runs the label printing through its real popups, with the printer module replaced by mocks. One
 * test goes the browser's way, where the picture's address is handed to printInBrowser; the other
 * goes the phone's way, where a printer is chosen and connected first. Both start with open() and
 * then tap buttons by their names, so the order of the taps follows the popups as they come up.
 */
import { screen, waitFor } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { connectPrinter, findPrinters, printInBrowser, type Printer } from '@/device/printer'
import { platform } from '@/device/platform'
import type { DITOGroupProduct } from '@/records/goods-lines'
import PopupHost from '@/shell/PopupHost.vue'
import { actionPrintBarcode } from './print-labels'

vi.mock('@/device/printer', () => ({
  findPrinters: vi.fn(),
  connectPrinter: vi.fn(),
  printInBrowser: vi.fn(async () => {}),
}))

const lines = Array.from({ length: 12 }, (_, i) => ({
  ID: i,
  DNCode: `DN${i}`,
  UserDefine4: 'Gạo <b>ST25</b>',
  Price: 125_000,
  Ton: 1.5,
  UserDefine33: 'Chị Hoa',
  UserDefine2: '0908',
  ORDLocationToAddress: '1 Hòa Bình',
})) as unknown as DITOGroupProduct[]

/**
 * The action isn't awaited, as it may wait for the driver's taps. `tap` takes the last button of a
 * name, since popups opened later come later in the page.
 */
function open() {
  createApp(PopupHost).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()
  void actionPrintBarcode({ lines })
  return { tap: async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!) }
}

beforeEach(() => {
  // Pictures count as decoded at once, without a real rendering.
  HTMLImageElement.prototype.decode = async () => {}
})

test('a browser prints a label by its own dialog', async () => {
  const { tap } = open()
  const labels = () => screen.getAllByRole<HTMLImageElement>('img', { name: /Chị Hoa/ })
  // Labels are drawn ten at a time, so twelve show that a second load has followed.
  await waitFor(() => expect(labels()).toHaveLength(12))
  expect(labels()[0].alt).toContain('Tên: Gạo <b>ST25</b>\nGiá: 187,500 VNĐ\nTên: Chị Hoa\nSĐT: 0908\nĐC: 1 Hòa Bình\n')
  await tap('IN')
  const picture = decodeURIComponent(vi.mocked(printInBrowser).mock.lastCall![0])
  expect(picture).toContain('Gạo &lt;b&gt;ST25')
  // The last IN button is that of the twelfth label, whose ID is 11.
  expect(picture).toContain('DN11')
})

test('a phone prints on the printer that the driver chooses; what fails leaves him where he is', async () => {
  vi.spyOn(platform, 'native').mockReturnValue(true)
  const printer = { print: vi.fn(async () => {}), close: vi.fn() }
  vi.mocked(findPrinters).mockImplementation(async tell => {
    for (const deviceId of ['A', 'B']) tell({ deviceId, name: `In ${deviceId}` } as Printer)
    return async () => {}
  })
  // The first connection fails and the later ones succeed, so the chooser has to stay open for a
  // second "Chọn".
  vi.mocked(connectPrinter).mockRejectedValueOnce(new Error('Máy in đang tắt')).mockResolvedValue(printer)

  const { tap } = open()
  expect((await screen.findByRole('option', { selected: true })).textContent).toBe('In A')
  await tap('Chọn')
  await screen.findByText('Máy in đang tắt')
  await tap('OK')
  await tap('Chọn')
  printer.print.mockRejectedValueOnce(new Error('Hết giấy'))
  await tap('IN')
  await screen.findByText('In thất bại')
  await screen.findByText('Hết giấy')
  await tap('OK')
  await tap('IN')
  await screen.findByText('In thành công')
  await tap('OK')
  // Neither the failed print nor the good one ends the connection; closing the popup does.
  expect(printer.close).not.toHaveBeenCalled()
  await tap('Đóng')
  expect(printer.close).toHaveBeenCalled()
})
