/*
 * Runs downloadFile in the opened app while the device's file functions are replaced by fakes that
 * write each use into one shared list. A case names the facilities that must fail, and then
 * compares the list with the expected uses, so both the fallbacks and their order are checked. The
 * messages are looked for on the screen, as the user would see them. List and failures are shared
 * by all cases and must be emptied before each.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { platform, type Platform } from '@/device/platform'
import { dialogService } from '../dialogs/dialog.service'
import { downloadFile } from './download'

/** Uses of the phone's facilities. Those that a case lists as missing fail. */
const { used, missing, facility } = vi.hoisted(() => {
  const used: string[] = []
  const missing = new Set<string>()
  const facility =
    (name: string) =>
    async (...what: unknown[]) => {
      // Written down before the failure below, so an attempt that fails is listed too. An object,
      // such as a browser's blob, counts as an empty text.
      used.push([name, ...what.map(one => (typeof one === 'object' ? '' : one))].join(' ').trim())
      if (missing.has(name)) throw new Error(name)
      return 'file:///saved'
    }
  return { used, missing, facility }
})
vi.mock('@/device/files', () => ({
  folders: { downloads: 'downloads', documents: 'documents', temporary: 'temporary' },
  saveToAlbum: facility('album'),
  // The folder becomes the facility's name, so a case can let "documents" fail while "temporary"
  // still works.
  downloadTo: (folder: string, ...what: string[]) => facility(folder)(...what),
  viewFile: facility('view'),
  shareFile: facility('share'),
  saveInBrowser: facility('browser'),
}))

// The fakes hold on to this very array and set, so they are emptied, not replaced.
beforeEach(() => {
  used.length = 0
  missing.clear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

const [photo, paper] = ['https://a.example/ảnh 1.JPG', 'https://a.example/p/a b.pdf']
/**
 * The form in which downloadFile passes addresses on: "ảnh 1.JPG" becomes "%E1%BA%A3nh%201.JPG".
 */
const [photoURL, paperURL] = [photo, paper].map(address => new URL(address).href)
const done = 'Download file thành công!'

test.each<[string, Platform, string, string[], string[], string]>([
  ['a photo', 'android', photo, [], [`album PLX ${photoURL}`], 'Download hình thành công!'],
  [
    'a photo without its album',
    'android',
    photo,
    ['album'],
    [`album PLX ${photoURL}`, `downloads ${photoURL} %E1%BA%A3nh%201.JPG`],
    done,
  ],
  ['a paper', 'android', paper, [], [`downloads ${paperURL} a%20b.pdf`], done],
  [
    'a paper that does not come',
    'android',
    paper,
    ['downloads'],
    [`downloads ${paperURL} a%20b.pdf`],
    'Download file thất bại!',
  ],
  ['a paper', 'ios', paper, [], [`documents ${paperURL} a%20b.pdf`, 'view file:///saved'], done],
  [
    'a paper without a viewer',
    'ios',
    paper,
    ['documents', 'view'],
    [
      `documents ${paperURL} a%20b.pdf`,
      `temporary ${paperURL} a%20b.pdf`,
      'view file:///saved',
      'share file:///saved Downloaded File File: a%20b.pdf',
    ],
    'File đã được chia sẻ thành công!',
  ],
])('%s on %s', async (_, name, address, absent, uses, said) => {
  await openApp('KPI', { as: 'driver' })
  vi.spyOn(platform, 'name').mockReturnValue(name)
  vi.spyOn(platform, 'native').mockReturnValue(true)
  absent.forEach(facility => missing.add(facility))
  dialogService.popup({ title: 'Ảnh' })
  // Not awaited yet, because the progress popup is in sight only while the download runs.
  const finished = downloadFile(address)
  await screen.findByRole('dialog', { name: 'Đang download file về' })
  await finished
  await screen.findByText(said)
  expect(used).toEqual(uses)
  // Only its own popup has closed.
  await waitFor(() => expect(screen.getAllByRole('dialog')).toEqual([screen.getByRole('dialog', { name: 'Ảnh' })]))
})

test('on iOS the user is told where a file is that nothing opens', async () => {
  await openApp('KPI', { as: 'driver' })
  vi.spyOn(platform, 'name').mockReturnValue('ios')
  vi.spyOn(platform, 'native').mockReturnValue(true)
  missing.add('view').add('share')
  // Not awaited: after the toast and a pause of one second, the download goes on waiting for the
  // alert that is looked for below.
  void downloadFile(paper)
  await screen.findByText(done)
  await screen.findByText(
    'File "a%20b.pdf" đã được lưu vào thiết bị. Bạn có thể tìm thấy file trong ứng dụng Files của iOS.',
  )
})

test('a browser saves the file under its readable name, and what is not there is told', async () => {
  await openApp('KPI', { as: 'driver' })
  // The "%" before ".p" is no valid code. It is sent as "%25", and decoding the name gives "%"
  // back.
  await downloadFile('/dev/files/sample/biên bản 100%.pdf')
  // Two spaces, since the blob between them is written as an empty text.
  expect(used).toEqual(['browser  biên bản 100%.pdf'])
  await downloadFile('/dev/files/mekong/none.pdf')
  await screen.findByText('Download file thất bại!')
})
