/*
 * Uploads several photos in the opened app against a test tenant, from the question to the user up
 * to the request that the tenant records. An upload that asks is started without `await`, because
 * its promise settles only after the test has tapped the buttons.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { Refusal } from '../../../server/tenant'
import { openApp } from '../../../tests/open-app'
import { uploadPhotos } from './upload-photo'

const photos = ['first', 'second', 'third'].map(name => new File([name], `${name}.jpg`))
const heic = new File(['\0\0\0\x18ftypheic a photo'], 'fourth.heic')

async function open() {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  return { tenant, tap: async (name: string) => user.click(await screen.findByRole('button', { name })) }
}

test('several photos go up with one request, and a lost connection leaves them all chosen', async () => {
  const { tenant, tap } = await open()
  tenant.answer('App_UploadFiles', () => {
    // The answer removes itself before it refuses, so only the first request fails.
    tenant.instead.delete('App_UploadFiles')
    throw new Refusal(500, { ErrorMessage: 'Hết dung lượng' })
  })
  const stored = uploadPhotos(photos, { quality: 100 })
  await screen.findByText('Bạn có chắc muốn upload các hình đã chọn?')
  await tap('Xác nhận')
  await screen.findByText(/Hết dung lượng/)
  await tap('OK')
  // The second confirmation answers the question before the new try, which sends the same form
  // without preparing the photos again.
  await tap('Xác nhận')
  expect(await stored).toHaveLength(3)
  const form = tenant.calls('App_UploadFiles').at(-1) as FormData
  expect(
    await Promise.all(form.getAll('file').map(async part => [(part as File).name, await (part as File).text()])),
  ).toEqual([
    ['image.jpg', 'first'],
    ['image.jpg', 'second'],
    ['image.jpg', 'third'],
  ])
})

test('nothing goes up that was declined, nor beside a file that is no picture', async () => {
  const { tenant, tap } = await open()
  expect(await uploadPhotos([], { quality: 100 })).toEqual([])
  const declined = uploadPhotos(photos, { quality: 100, limit: 2 })
  // The question names a count only because the rule has a limit.
  await screen.findByText('Bạn có chắc muốn upload 3 hình đã xử lý?')
  await tap('Hủy')
  expect(await declined).toEqual([])
  // The HEIC file comes last: the others are already prepared when it rejects, yet the user is not
  // even asked.
  await expect(uploadPhotos([...photos, heic], { quality: 100 })).rejects.toMatchObject({
    ErrorMessage: 'Không thể chuyển đổi ảnh HEIC sang JPEG. Vui lòng chọn ảnh khác hoặc chụp ảnh mới.',
  })
  expect(tenant.calls('App_UploadFiles')).toEqual([])
})
