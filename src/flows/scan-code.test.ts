/*
 * Follows `scanCode` through its three sources, the phone's scanner, the front camera's popup and
 * a photo. In every case the caller gets either a text or undefined. Decoding is mocked for the
 * whole file, while each test sets the scanner's answers and taps through the dialogs.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { pickPhotos } from '@/device/camera'
import { scanner } from '@/device/scanner'
import { readCode } from '@/services/code/read-code'
import { mount } from '../../tests/open-app'
import { scanCode } from './scan-code'

vi.mock('@/services/code/read-code', () => ({
  readCode: vi.fn(async () => 'DI2612-001'),
  openCodeReader: () => ({ close() {} }),
}))

test("the phone's scanner answers a text; a scan that was left, failed or found nothing is none", async () => {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  const scan = vi.spyOn(scanner, 'scan')
  scan.mockResolvedValueOnce('DI2612-001')
  expect(await scanCode({ kind: 'square' })).toBe('DI2612-001')
  expect(scan).toHaveBeenCalledWith('square')
  // An empty text fails the `trim` check and becomes undefined, like a scan that was cancelled.
  scan.mockResolvedValueOnce('')
  expect(await scanCode()).toBeUndefined()
  scan.mockRejectedValueOnce(new Error('scan canceled.'))
  expect(await scanCode()).toBeUndefined()
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a machine that looks at its user reads with the camera at its front', async () => {
  // Ready, yet unused: `front` makes `isReady` false before `ready` is asked, so the popup opens.
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  const picture = vi.spyOn(scanner, 'picture').mockRejectedValue(new Error('No camera'))
  const user = mount()
  // Not awaited yet, because it settles only once the popup is closed below.
  const left = scanCode({ front: true })
  await screen.findByText('Không mở được máy ảnh.')
  expect(picture).toHaveBeenCalledWith('user')
  await user.click(screen.getByRole('button', { name: 'Hủy' }))
  expect(await left).toBeUndefined()
})

test('a sheet offers a photo instead, and a photo without a code says so', async () => {
  const user = mount()
  const choose = async (name: string) => user.click(await screen.findByRole('button', { name }))

  const left = scanCode({ photo: true })
  await choose('Hủy')
  expect(await left).toBeUndefined()
  // Must stand before the second scan, which does pick a photo.
  expect(pickPhotos).not.toHaveBeenCalled()

  const read = scanCode({ photo: true })
  await choose('Chọn ảnh từ thư viện')
  expect(await read).toBe('DI2612-001')

  // The error's own title and message go into an alert that nobody awaits, so the answer arrives
  // while it is still open.
  vi.mocked(readCode).mockRejectedValueOnce({ title: 'Debug — decode failed', message: 'Attempts=19' })
  const unread = scanCode({ photo: true })
  await choose('Chọn ảnh từ thư viện')
  expect(await unread).toBeUndefined()
  await screen.findByText('Attempts=19')
})
