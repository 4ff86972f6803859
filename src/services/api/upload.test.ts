/*
 * Uploads pictures through `apiService` in the opened app and checks three sides of it: the form
 * and headers that the tenant server logs, the dialogs on the screen, and the value or reason with
 * which the promise settles. Each test opens the app anew as a driver; some then replace the
 * server's answer or clear its sessions before they send. One picture and a batch take different
 * paths, so both are tried where they should agree.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { Refusal } from '../../../server/tenant'
import { openApp } from '../../../tests/open-app'
import { apiService } from './api.service'
import { dialogService, alreadyTold } from '../dialogs/dialog.service'
import { loginService } from '../session/login.service'
import { session } from '../session/session'

const { App_UploadFile, App_UploadFiles } = apiService.url.DOD
const photo = new File(['a photo'], 'IMG_0001.png', { type: 'image/png' })
/**
 * Bytes 4 to 8 read "ftyp", by which `sendable` knows such a photo; the file's name plays no part.
 * What follows is no real picture, so the conversion fails.
 */
const heic = new File(['\0\0\0\x18ftypheic a photo'], 'IMG_0002.heic')

function formOf(...files: File[]) {
  const data = new FormData()
  for (const file of files) data.append('file', file, file.name)
  return data
}

test('a picture is stored under the name and type that the server goes by, and served again', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  const record = await apiService.file({ url: App_UploadFile, file: photo, params: { type: '2' } })
  // The file was IMG_0001.png: `transfer` sends each single picture as img.jpg.
  expect(record).toMatchObject({ FileName: 'img', FileExt: '.jpg' })
  const { body, headers } = tenant.tenants[0].log.at(-1)!
  expect((body as FormData).get('type')).toBe('2')
  const sent = Object.fromEntries(headers)
  expect(sent).toMatchObject({
    k: sent.authorization,
    d: expect.stringContaining('/dev/tenants/mekong'),
    'accept-language': 'vi-VN',
  })
  // A single picture goes without the rights; only a batch takes its headers from `tenantHeaders`.
  expect(sent).not.toHaveProperty('listactioncode')
  // Only the label has become JPEG. The bytes are the same, since a file without "ftyp" is not
  // converted.
  const stored = await fetch(record.FilePath)
  expect([stored.headers.get('Content-Type'), await stored.text()]).toEqual(['image/jpeg', 'a photo'])
})

test('the progress shows until the server has the picture, whatever closes the popups', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  // The server's answer hangs on this promise, so the upload stays under way until the test calls
  // `answer`.
  let answer: (record: object) => void
  const record = new Promise(resolve => (answer = resolve))
  tenant.answer('App_UploadFile', () => record)
  const sent = apiService.file({ url: App_UploadFile, file: photo })
  const progress = await screen.findByRole('dialog', { name: 'Đang upload hình ảnh lên' })
  await waitFor(() => expect(progress.textContent).toContain('50%'))
  dialogService.closeAllPopup()
  // The popup is opened as `fixed`: it outlasts the closing of all popups and offers no button.
  expect(screen.getByRole('dialog').querySelector('button')).toBeNull()
  answer!({ FilePath: 'https://files.example/img.jpg' })
  await sent
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
})

const failed = 'Upload file thất bại!'

// Each row holds the end of the test's name, what the server does, and the message expected. The
// reason of the server comes first, then `Error`, then the general text. The last row succeeds by
// its status, but its body is a string and not a record.
test.each<[string, () => unknown, string]>([
  [
    'the reason of the server',
    () => {
      throw new Refusal(500, { ErrorMessage: 'Hết dung lượng' })
    },
    'Hết dung lượng',
  ],
  [
    'its own words where the server has none',
    () => {
      throw new Refusal(500, 'oops')
    },
    failed,
  ],
  ['the reason of a reply that refuses', () => ({ Error: 'Chuyến đã khóa' }), 'Chuyến đã khóa'],
  ['a text of its own when no record came back', () => '<html>', 'Parse upload response error'],
])('a failed upload rejects with %s', async (_, answer, ErrorMessage) => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  tenant.answer('App_UploadFile', answer)
  await expect(apiService.file({ url: App_UploadFile, file: photo })).rejects.toMatchObject({ ErrorMessage })
  await waitFor(() => expect([screen.queryByRole('dialog'), screen.queryByRole('status')]).toEqual([null, null]))
})

test("a HEIC picture that can't be converted is refused before anything is sent", async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { tenant } = await openApp('KPI', { as: 'driver' })
  await expect(apiService.file({ url: App_UploadFile, file: heic })).rejects.toMatchObject({
    ErrorMessage: expect.stringContaining('định dạng HEIC không được hỗ trợ'),
  })
  // The conversion comes before the popup and the request, so its failure leaves no call behind.
  expect(tenant.calls('App_UploadFile')).toEqual([])
})

test('several files go in one form with the rights of the function', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  session.rights = ['ActEdit', 'ActDel']
  const records = await apiService.multiFile({
    url: App_UploadFiles,
    data: formOf(photo, new File(['b'], 'signature.png', { type: 'image/png' })),
  })
  // Unlike a single picture, the files of a batch keep their own names.
  expect(records.map(({ FileName, FileExt }) => FileName + FileExt)).toEqual(['IMG_0001.png', 'signature.png'])
  expect(tenant.tenants[0].log.at(-1)!.headers.get('ListActionCode')).toBe('ActEdit,ActDel')
  await expect(apiService.multiFile({ url: App_UploadFiles, data: formOf() })).rejects.toMatchObject({
    ErrorMessage: 'Không có file để tải lên.',
  })
})

test.each([
  ['one picture', () => apiService.file({ url: App_UploadFile, file: photo })],
  ['a batch', () => apiService.multiFile({ url: App_UploadFiles, data: formOf(photo) })],
])('a session that expired under %s ends, and its account stays remembered', async (_, send) => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  loginService.setAccountInfo()
  tenant.sessions.clear()
  // The promise rejects while the alert is still open, as `replyFrom` does not wait for it. The
  // session ends only after OK, hence the click before the sign-in screen is awaited.
  await expect(send()).rejects.toBe(alreadyTold)
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await screen.findByRole('button', { name: 'ĐĂNG NHẬP' })
  expect(loginService.accounts()).toHaveLength(1)
})
