/*
 * Runs printPage once through the browser's dialog and twice through the phone's plug-in, both
 * mocked. The mocks check the page while it is being printed, because printPage removes it before
 * settling.
 */
import { expect, test, vi } from 'vitest'
import { printPage } from './paper'
import { platform } from './platform'

const phone = vi.hoisted(() => ({ printWebView: vi.fn() }))
vi.mock('@capgo/capacitor-printer', () => ({ Printer: phone }))
HTMLImageElement.prototype.decode = async () => {}

/** Traces of the print in the page while the dialog is open. */
const page = () => document.querySelector('body > .printed')
const sheet = () => Object.assign(document.createElement('p'), { textContent: 'Số tài: 57' })

test('a browser and a phone print the same page by itself, and nothing of it stays', async () => {
  // The style element's text comes first and spans several lines, so the pattern needs the s flag
  // to reach the sheet.
  const dialog = vi.fn(() => expect(page()!.textContent).toMatch(/size: 148mm 105mm.*Số tài: 57/s))
  vi.stubGlobal('print', dialog)
  const printed = printPage(sheet(), 'A6 landscape')
  await vi.waitFor(() => expect(dialog).toHaveBeenCalled())
  expect(page()).not.toBeNull()
  dispatchEvent(new Event('afterprint'))
  await printed
  expect(page()).toBeNull()

  vi.spyOn(platform, 'native').mockReturnValue(true)
  phone.printWebView.mockImplementationOnce(async () => expect(page()!.textContent).toContain('Số tài: 57'))
  await printPage(sheet())
  phone.printWebView.mockRejectedValueOnce(new Error('No printer'))
  await expect(printPage(sheet())).rejects.toThrow('No printer')
  // The page goes even after a failed print, and the one dialog call is from the browser's turn.
  expect([page(), dialog.mock.calls.length]).toEqual([null, 1])
})
