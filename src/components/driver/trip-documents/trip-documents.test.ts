import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos, takePhoto } from '@/device/camera'
import { preparePhoto } from '@/services/photo/prepare-photo'
import { top } from '@/services/navigation'
import { openApp } from '../../../../tests/open-app'

vi.mock('@/services/photo/prepare-photo', async load => {
  const actual = await load<typeof import('@/services/photo/prepare-photo')>()
  return { ...actual, preparePhoto: vi.fn(actual.preparePhoto) }
})
beforeEach(() => {
  vi.mocked(takePhoto).mockReset().mockResolvedValue(undefined)
  vi.mocked(pickPhotos).mockResolvedValue([new File(['paper'], 'paper.jpg')])
})

async function open(settings = {}) {
  const { tenant, user } = await openApp('manage-payment-cod', {
    as: 'driver',
    prepare: (_, server) => server.answer('App_SYSSettingSystem', () => settings),
  })
  const card = async (code: string) => within((await screen.findByText(code)).closest('section')!)
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name }))[0])
  }
  const openDocuments = async (code: string) =>
    user.click((await card(code)).getByRole('button', { name: 'Chụp hình chứng từ' }))
  return { tenant, user, card, tap, openDocuments }
}

const without = /-023$/
const withThem = /-022$/

async function codeOf(pattern: RegExp) {
  return (await screen.findByText(pattern)).textContent!
}

test.each([
  [{ QualityImage: 1, MaxImageSize: 2 }, 20],
  [{ QualityImage: 60 }, 60],
])(
  'documents join a trip that has none, and are locked once the driver has gone back: %o',
  async (settings, quality) => {
    const { tenant, card, tap, openDocuments } = await open(settings)
    const code = await codeOf(without)
    expect((await card(code)).getByText('Chưa cập nhật')).toBeTruthy()
    await openDocuments(code)
    await tap('Chụp ảnh')
    await screen.findByText('Chụp hình không thành công.')
    await tap('OK', 'Tải ảnh')
    await screen.findByText('Upload chứng từ thành công, đang reload hình..')
    expect(vi.mocked(preparePhoto).mock.lastCall![1]).toEqual({ quality, whole: true })
    const [post] = tenant.calls('Distribution_ActionMasterFile') as { MasterID: number }[]
    expect(post).toEqual({
      ActionType: 'add',
      MasterID: 101023,
      VersionString: '20260831',
      item: expect.objectContaining({ FilePath: expect.any(String) }),
    })

    await tap('Quay lại')
    await (await card(code)).findByText('Đã cập nhật (1)')
    await openDocuments(code)
    await tap('Xóa ảnh')
    await screen.findByText('Chứng từ đã upload, không thể cập nhật!')
    await tap('OK', 'Tải ảnh')
    await screen.findByText('Chứng từ đã upload, không thể cập nhật!')
    expect(tenant.calls('Distribution_ActionMasterFile')).toHaveLength(1)
  },
)

test('trips are filtered by code and documents, and open at their stops', async () => {
  const { tenant, user, tap, card } = await open()
  const code = await codeOf(without)
  const [asked] = tenant.calls('Distribution_MasterList') as { dtfrom: string; dtto: string; TypeID: number }[]
  expect(asked.TypeID).toBe(6)
  expect(Date.parse(asked.dtto) - Date.parse(asked.dtfrom)).toBe(20 * 24 * 3_600_000)

  const filter = async (typed: string, status?: string) => {
    await tap(/BỘ LỌC/)
    const field = await screen.findByPlaceholderText('Nhập mã chuyến')
    await user.clear(field)
    await user.type(field, typed)
    if (status) await user.selectOptions(screen.getByRole('combobox'), status)
    await tap('Áp dụng')
  }
  await filter(' ')
  expect(screen.getByText(withThem)).toBeTruthy()
  await filter(code.toLowerCase())
  await screen.findByText('KHÔNG CÓ CHUYẾN')
  await filter(`${code} `, 'Chưa cập nhật')
  expect(screen.queryByText(withThem)).toBeNull()
  expect(screen.getByText(code)).toBeTruthy()
  await filter(code, 'Đã cập nhật')
  await screen.findByText('KHÔNG CÓ CHUYẾN')
  await tap('Bỏ lọc')
  expect(screen.getByText(withThem)).toBeTruthy()

  await user.click((await card(code)).getAllByRole('button', { name: /^Kho / })[0])
  await waitFor(() =>
    expect(top.value).toMatchObject({ state: 'distribution_ran_detail', params: { masterId: '101023' } }),
  )
})

test('a trip whose code the server sends as null does not hide the others', async () => {
  await openApp('manage-payment-cod', {
    as: 'driver',
    prepare: (_, server) =>
      server.alter<object[]>('Distribution_MasterList', ([first, ...trips]) => [{ ...first, Code: null }, ...trips]),
  })
  await screen.findByText(without)
})
