/*
 * Runs `performEKYC` in an opened app whose uploads and server answers are faked. The road under
 * test is photo, upload, face check, signature: a failure at one step must show its message,
 * answer undefined and keep the later steps from running. The calls recorded by the tenant prove
 * how far a run came.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import { platform } from '@/device/platform'
import { scanner } from '@/device/scanner'
import { apiService } from '@/services/api/api.service'
import { openApp } from '../../tests/open-app'
import { performEKYC } from './face-check'

vi.mock('@/services/photo/prepare-photo', async original => ({
  ...(await original()),
  // Photos pass through unchanged; the rest of the module stays real.
  preparePhoto: async (photo: Blob) => photo,
}))

/**
 * One detail that may be signed, one without the permission, and a document with no details at
 * all: the signing request must carry only detail 71 and an empty list for document 8.
 */
const epods = [
  { ID: 7, Details: [{ ID: 71, AllowSign: true }, { ID: 72 }] },
  { ID: 8, Details: null },
]

async function open() {
  const { tenant, user } = await openApp('KPI', { as: 'everyone' })
  vi.spyOn(apiService, 'file').mockResolvedValue({
    FileName: 'img',
    FileExt: '.jpg',
    FilePath: 'https://files.example/img.jpg',
  })
  const start = (more = {}) =>
    performEKYC({ masterId: 5, epods, actionUrl: apiService.url.DOD.DistributionEPODDI_Action, ...more })
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))
  return { tenant, start, tap }
}

test('a refused face is photographed again, and the documents are signed once it is accepted', async () => {
  const { tenant, start, tap } = await open()
  // Counts down with each check: 2 and 1 are refused, 0 gives an empty message and is accepted.
  // Hence two retries and three checks.
  let refusals = 2
  tenant.answer('DistributionEPODDI_EKYCCheck', () => ({ ErrorMessage: refusals-- > 0 ? 'Không thấy khuôn mặt' : '' }))
  const signed = start({ eventOfEsign: 0 })
  for (let i = 0; i < 2; i++) {
    await tap('Thử lại')
    await tap('Chụp ảnh')
  }
  expect(await signed).toBeTruthy()
  await screen.findByText('Ký điện tử thành công !!!')
  const checks = tenant.calls('DistributionEPODDI_EKYCCheck')
  expect(checks).toHaveLength(3)
  expect(checks[0]).toEqual({
    request: { FilePath: 'https://files.example/img.jpg', MasterID: 5, EPODIds: [7, 8], EventOfEsign: 0 },
  })
  expect(tenant.calls('DistributionEPODDI_Action')).toEqual([
    {
      request: {
        MasterID: 5,
        Action: 1,
        EPODs: [
          { ID: 7, Details: [{ ID: 71 }] },
          { ID: 8, Details: [] },
        ],
        EventOfEsign: 0,
      },
    },
  ])
})

test('nothing is signed without a face, and each road says why', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { tenant, start, tap } = await open()
  // Starts a new run each time, waits for part of the message, dismisses it and expects no
  // signature.
  const unsigned = async (text: string, button = 'OK', more = {}) => {
    const signed = start(more)
    await screen.findByText(text, { exact: false })
    await tap(button)
    expect(await signed).toBeUndefined()
  }
  // The `Once` fakes serve a single run, so each following case gets past this step again and
  // fails further along.
  vi.mocked(takePhoto).mockResolvedValueOnce(undefined)
  await unsigned('Bạn đã hủy chụp ảnh EKYC.')
  vi.mocked(takePhoto).mockRejectedValueOnce(new Error('no lens'))
  await unsigned('Chụp hình EKYC không thành công. Lỗi: no lens')
  vi.mocked(apiService.file).mockRejectedValueOnce({ ErrorMessage: 'full' })
  await unsigned('Không thể upload hình ảnh EKYC.')
  // An upload that succeeds but names no path counts as failed.
  vi.mocked(apiService.file).mockResolvedValueOnce({ FileName: 'img', FileExt: '.jpg', FilePath: '' })
  await unsigned('Không thể upload hình ảnh EKYC.')
  // An answer without `ErrorMessage` is no acceptance, while an empty string or null is one.
  tenant.answer('DistributionEPODDI_EKYCCheck', () => ({}))
  await unsigned('Không thể xác thực EKYC.')
  tenant.answer('DistributionEPODDI_EKYCCheck', () => ({ ErrorMessage: 'Không thấy khuôn mặt' }))
  await unsigned('Không thấy khuôn mặt', 'Hủy')
  // Has to stand before the last case, which does reach the signing call and is refused there.
  expect(tenant.calls('DistributionEPODDI_Action')).toEqual([])

  tenant.answer('DistributionEPODDI_EKYCCheck', () => ({ ErrorMessage: null }))
  tenant.answer('DistributionEPODDI_Action', () => ({ Error: 'Chứng từ đã được ký.' }))
  await unsigned('Chứng từ đã được ký.')
  expect(screen.queryByText(/Đang ký|thành công/)).toBeNull()
})

test('an Android phone shows the picture of its front camera in the app, and lets go of it', async () => {
  const { start, tap } = await open()
  vi.spyOn(platform, 'name').mockReturnValue('android')
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  // Forgets the calls of earlier tests, since the last line expects none.
  vi.mocked(takePhoto).mockClear()
  const stop = vi.fn()
  // A stream reduced to one track, whose `stop` shows that the camera was released after the user
  // cancelled.
  const picture = vi
    .spyOn(scanner, 'picture')
    .mockResolvedValue({ getTracks: () => [{ stop }] } as unknown as MediaStream)
  const signed = start()
  await screen.findByRole('button', { name: 'Chụp ảnh' })
  await tap('Hủy')
  await screen.findByText('Bạn đã hủy chụp ảnh EKYC.', { exact: false })
  await tap('OK')
  expect(await signed).toBeUndefined()
  expect(picture).toHaveBeenCalledWith('user')
  expect(stop).toHaveBeenCalled()
  expect(takePhoto).not.toHaveBeenCalled()
})
