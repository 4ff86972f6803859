/*
 * Checks the side menu through the opened app: which entries a user finds, where each leads and
 * with which rights, and what the entries without a screen of their own do. openMenu starts the
 * app on one fixed screen in a given role and returns helpers that open the menu and tap an entry.
 * The results are read from the visit on top, the session, the cookies and the calls that reached
 * the test server.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickPhotos } from '@/device/camera'
import { cookiesService } from '@/services/storage/cookies.service'
import { loginService } from '@/services/session/login.service'
import { goInRole, goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { openApp, type OpenOptions } from '../../../tests/open-app'
import { log } from '@/app/log'
import { logTaps } from './menu'

// The picture in the last test is a file that holds just 'x', so its preparation is left out and
// the blob goes on unchanged.
vi.mock('@/services/photo/prepare-photo', () => ({ preparePhoto: async (photo: Blob) => photo }))

// The count lives in the module and would otherwise carry over from one test to the next.
beforeEach(() => void (logTaps.countActiveLog = 0))

async function openMenu(as: string, prepare?: OpenOptions<'assembling_order_searching'>['prepare']) {
  const { tenant, user } = await openApp('assembling_order_searching', { as, prepare })
  // Taps the menu button anew at each call and limits the search to the navigation, so that equal
  // words on the screen behind are not found.
  const open = async () => {
    await user.click(await screen.findByRole('button', { name: 'Menu' }))
    return within(await screen.findByRole('navigation'))
  }
  const choose = async (entry: string) => user.click(await (await open()).findByText(entry))
  return { tenant, user, open, choose }
}

const entries = async (menu: Awaited<ReturnType<Awaited<ReturnType<typeof openMenu>>['open']>>) =>
  (await menu.findAllByRole('listitem')).map(({ textContent }) => textContent)

/**
 * Stands at the end of every expected list below, in the order of the screen.
 */
const forAll = ['Chat', 'Liên hệ', 'Hướng dẫn sử dụng', 'Quy định, chính sách', 'English', 'Đổi mật khẩu', 'Đăng xuất']

test.each([
  ['customer', ['Báo cáo công nợ BB/PL', 'Theo dõi công nợ đi đường']],
  ['guard', ['Đăng tài', 'Quản lý Dock', 'Quản lý xe ra vào cổng']],
  ['warehouse', ['Danh sách chuyến rỗng', 'Kiểm tra hàng chuyến']],
  [
    'container',
    [
      'Chuyến đã chạy',
      'Bảng chấm công',
      'KPI',
      'Lương và thưởng',
      'Thông báo chung',
      'Quản lí đổ dầu',
      'Theo dõi dầu',
      'Yêu cầu đội xe',
      'Lệnh trực',
      'Quét thử mã vạch',
    ],
  ],
])('%s finds the entries of the rights held, and no others', async (as, own) => {
  const { open } = await openMenu(as)
  const menu = await open()
  // The whole list is compared in order, so an entry too many fails as surely as a missing one.
  await waitFor(async () => expect(await entries(menu)).toEqual(['Trang chính', 'Thông báo', ...own, ...forAll]))
})

const rights = (...codes: string[]) => (codes.length ? [{ Code: 'MobileDockVehicle', ListAction: codes }] : [])

// Where two rights compete, the less preferred one is listed first, so the result must come from
// the order in the code and not from that of the list. In the case without a gate right the entry
// is shown, but the tap leaves the first screen in place.
test.each([
  [
    'gate-in first',
    'Quản lý xe ra vào cổng',
    rights('ViewVehicleDockHistory', 'ViewVehicleGateIn'),
    'dock-vehicle-gate-in',
  ],
  [
    'gate-out before history',
    'Quản lý xe ra vào cổng',
    rights('ViewVehicleDockHistory', 'ViewVehicleGateOut'),
    'dock-vehicle-gate-out',
  ],
  ['no gate right: nothing', 'Quản lý xe ra vào cổng', [{ Code: 'MobileDockVehicle' }], 'assembling_order_searching'],
  [
    'in-house before vendor',
    'Đăng tài',
    [{ Code: 'MobileDock', ListAction: ['ViewVendorDriver', 'ViewInHouseDriver'] }],
    'dock-manage-home',
  ],
  ['one kind of driver', 'Chuyến đã chạy', [{ Code: 'MobileDriverContainer' }], 'list_ran_co'],
  [
    'both kinds of driver',
    'Chuyến đã chạy',
    [{ Code: 'MobileDriverContainer' }, { Code: 'MobileDriverTruck' }],
    'list_ran',
  ],
])('an entry leads by the rights: %s', async (_, entry, functions, state) => {
  // Only the list of functions is replaced. The flags by which the menu shows and opens its
  // entries have to follow from it through setInfo.
  const { choose } = await openMenu('guard', () =>
    loginService.setInfo({ ...session.userInfo, ListFunction: functions }),
  )
  await choose(entry)
  expect(top.value?.state).toBe(state)
})

test('the language changes at once and for the next start', async () => {
  const { choose, open } = await openMenu('guard')
  await choose('English')
  await (await open()).findByText('Log out')
  expect(cookiesService.get('indexController', 'languageUseIndex')).toBe('eng')
})

test('guide, contact and chat open, or say what is missing', async () => {
  const { choose, tenant, user } = await openMenu(
    'customer',
    () => void Object.assign(session.userInfo, { UserGuideCustomerFile: '' }),
  )
  const ok = () => user.click(screen.getByRole('button', { name: 'OK' }))
  await choose('Hướng dẫn sử dụng')
  await screen.findByText('Chưa thiết lập hướng dẫn sử dụng!')
  await ok()

  // The terms are not allowed in this reply, so the entry must lead to 'contact' and not to
  // 'contact_terms'.
  tenant.answer('SYSTermCondition_ContactContentAndTermsConditions', () => ({
    IsAllowViewContactInformation: true,
    ContactContent: '028',
  }))
  await choose('Liên hệ')
  await waitFor(() => expect([top.value?.state, session.contact.ContactContent]).toEqual(['contact', '028']))

  await choose('Chat')
  await waitFor(() => expect([top.value?.state, session.weavyUserInfo?.id]).toEqual(['chat_list', 1]))
})

test('after a report with rights of its own, the other entries go on with those of the last tile', async () => {
  const { choose } = await openMenu('everyone', () =>
    loginService.setInfo({
      ...session.userInfo,
      ListFunction: [
        ...session.userInfo.ListFunction,
        { Code: 'MobilePackageDebit', ListAction: ['ViewPackageDebit'] },
      ],
    }),
  )
  goInRole('list_ran_di')
  // Taken while the tile's rights are in force, for comparison after the report has replaced them
  // with its own.
  const { rights } = session
  await choose('Báo cáo công nợ BB/PL')
  expect(session.rights).toEqual(['ViewPackageDebit'])
  goState('main')
  await choose('KPI')
  expect([top.value?.state, session.rights]).toEqual(['KPI', rights])
})

test('whoever does not sign out after all finds the screen as it was', async () => {
  const { choose, user } = await openMenu('guard')
  const visit = top.value
  await choose('Đăng xuất')
  await user.click(await screen.findByRole('button', { name: 'Hủy' }))
  // Compared by identity: a second visit to the same screen would not pass.
  expect(top.value).toBe(visit)
})

test('seven taps on the version show the log, as plain text; the eighth hides it', async () => {
  log('<b>first</b>')
  const { open, user } = await openMenu('guard')
  const menu = await open()
  const version = await menu.findByRole('button', { name: /Phiên bản/ })
  // The seventh tap brings the entry and the eighth sets the count back to 0, so the seven taps
  // further down start afresh.
  for (let i = 0; i < 8; i++) await user.click(version)
  expect(menu.queryByText('Nhật ký ứng dụng')).toBeNull()
  for (let i = 0; i < 7; i++) await user.click(version)
  await user.click(menu.getByText('Nhật ký ứng dụng'))
  // The tags themselves must be found as text. Taken as markup, they would not appear in it.
  await screen.findByText(/<b>first<\/b>/)
})

test('a new picture shows as soon as it is stored; what keeps it from being taken is said', async () => {
  // The first attempt fails while picking, the second hands over a file.
  vi.mocked(pickPhotos)
    .mockRejectedValueOnce(new Error('No access'))
    .mockResolvedValue([new File(['x'], 'me.jpg')])
  const { open, tenant, user } = await openMenu('guard')
  const change = async () => {
    await user.click(await (await open()).findByRole('button', { name: 'Đổi ảnh đại diện' }))
    await user.click(await screen.findByRole('button', { name: 'Chọn hình ảnh từ máy' }))
  }
  await change()
  await screen.findByText('Tải hình lên không thành công')
  await user.click(screen.getByRole('button', { name: 'OK' }))

  tenant.answer('Mobile_ChangeDriverAvatar', () => ({ Error: 'Ảnh không hợp lệ' }))
  await change()
  await screen.findByText('Ảnh không hợp lệ')
  const { avatar, isHasAvatar } = session.userInfo
  // The server refused the change, yet the session already has the new picture, because it is set
  // before the report is sent.
  expect([avatar, isHasAvatar]).toEqual([expect.stringMatching(/img-\d\.jpg$/), true])
  // Exactly one call: the attempt that failed while picking never got as far as the server.
  expect(tenant.calls('Mobile_ChangeDriverAvatar')).toMatchObject([{ ActionType: 'add', item: { FilePath: avatar } }])
})
