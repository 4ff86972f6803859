/*
 * Checks that `downloadTo` answers a `file:` address for both forms of path that the plug-in may
 * give.
 */
import { Filesystem } from '@capacitor/filesystem'
import { expect, test, vi } from 'vitest'
import { downloadTo, folders } from './files'

vi.mock('@capacitor/filesystem', async original => ({ ...(await original()), Filesystem: { downloadFile: vi.fn() } }))

// A bare path is encoded between its slashes, so "%" becomes "%25". An address stays as it is:
// encoding "%2520" again would name another file.
test.each([
  ['/storage/Download/Hàng 50% #2.pdf', 'file:///storage/Download/H%C3%A0ng%2050%25%20%232.pdf'],
  ['file:///documents/a%2520b.pdf', 'file:///documents/a%2520b.pdf'],
])('a file that was saved as %s has the address %s', async (path, address) => {
  vi.mocked(Filesystem.downloadFile).mockResolvedValue({ path })
  expect(await downloadTo(folders.downloads, 'https://files.example/1', 'a.pdf')).toBe(address)
})
