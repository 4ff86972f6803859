/*
 * Checks which addresses count as pictures, and under which name and type a paper reaches the
 * phone's viewer. The fake download returns a path that ends in the chosen name, so the call of
 * viewFile shows the result of both steps.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { downloadTo, viewFile } from '@/device/files'
import { platform } from '@/device/platform'
import { openApp } from '../../../tests/open-app'
import { isImgLink, openDocument } from './open-document'

vi.mock('@/device/files', async original => ({
  ...(await original<object>()),
  downloadTo: vi.fn(async (_, __, name) => `file:///own/${name}`),
  viewFile: vi.fn(),
}))

test.each([
  ['https://files.example/a.JPG?size=2', true],
  ['http://files.example/a.png', true],
  ['https://files.example/a.pdf?name=b.jpg', false],
  ['file:///a.jpg', false],
  [undefined, false],
])('%s is a picture: %s', (address, picture) => expect(isImgLink(address)).toBe(picture))

test('a paper opens on the phone under its own name, whatever path the server writes', async () => {
  await openApp('KPI', { as: 'driver' })
  vi.spyOn(platform, 'native').mockReturnValue(true)
  // Only the part after the last slash is kept, so the server's name can't lead into another
  // folder.
  await openDocument('https://files.example/1', '../../databases/Hợp đồng.PDF')
  expect(viewFile).toHaveBeenLastCalledWith('file:///own/Hợp đồng.PDF', 'application/pdf')
  // Neither "Sơ đồ kho.dwg" nor the address's "2" has a known type, so the name stays and the type
  // is empty.
  await openDocument('https://files.example/2', 'Sơ đồ kho.dwg')
  expect(viewFile).toHaveBeenLastCalledWith('file:///own/Sơ đồ kho.dwg', '')
  // Without an ending the phone would find no viewer.
  await openDocument('https://files.example/3/a1.pdf?v=2', 'Giấy phép lái xe')
  expect(viewFile).toHaveBeenLastCalledWith('file:///own/Giấy phép lái xe.pdf', 'application/pdf')
  // A default value replaces undefined but not null, so null gets as far as the naming, which
  // falls back on "a1.pdf".
  await openDocument('https://files.example/3/a1.pdf', null!)
  expect(viewFile).toHaveBeenLastCalledWith('file:///own/a1.pdf', 'application/pdf')
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // From here on each download fails, so this case has to come last.
  vi.mocked(downloadTo).mockRejectedValue(new Error('404'))
  void openDocument('https://files.example/1', 'a.pdf')
  await screen.findByText('Không thể mở file')
})
