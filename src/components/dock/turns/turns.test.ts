/*
 * Follows a driver's dock turn through the app: its place in the queue, its cancelling and the
 * scan that leads into the dock. Guard and driver sign in one after the other on the same server,
 * so what one does shows in the other's list. The last tests need no app and call the rules for
 * statuses and rows directly.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { postedActions } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { scanner } from '@/device/scanner'
import { VEHICLE_STATUS } from '@/records/dock'
import type { RightsReply } from '@/records/user'
import { apiService } from '@/services/api/api.service'
import { goInRole } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { mgr } from '@/services/session/sign-in-client'
import { factsOf, type Host } from '../card-rows'
import { mayCancel, mayEnter, registrationRows } from './turn-card'

async function open(as: string) {
  const { tenant, user } = await openApp('distribution_dock_register_list', { as })
  const tap = async (...names: string[]) => {
    // Takes the last button of a name, so that one in a dialog added later wins over its namesake
    // in the list beneath.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  return { tenant, user, tap }
}
const said = (text: string | RegExp) => screen.findByText(text)

/** Somebody else looks at the same queue. */
async function signIn(name: string, state: 'dock-vehicle-gate-in' | 'distribution_dock_register_list') {
  // The order matters: the rights are asked for as the user who has just logged in, and must be
  // set before the move to a screen in his role.
  await mgr.auth4.login(name, 'demo')
  loginService.setInfo(await apiService.call<RightsReply>({ url: apiService.url.DOD.App_GetAuthorization }))
  goInRole(state)
}

test('a driver sees his turn move up as the guard lets others in, and then his own vehicle', async () => {
  const { user, tap } = await open('driver')
  await said('Chờ vào cổng')
  const plate = screen.getByRole('img', { name: 'Số xe' }).parentElement!.textContent!.trim()
  await tap('Xem lượt đang vào cổng')
  // Throws until the popup shows its number, which makes the `waitFor` around it try again.
  const called = () => Number(screen.getByText('STT').nextElementSibling!.textContent)
  const before = await waitFor(() => called())

  await signIn('guard', 'dock-vehicle-gate-in')
  // Waits until the text has left the guard's list, so that the next sign-in doesn't overtake the
  // post.
  const letIn = async (text: string | RegExp) => {
    const card = (await said(text)).closest<HTMLElement>('.card')!
    await user.click(within(card).getByRole('button', { name: 'Cho xe vào cổng' }))
    await tap('Đồng ý')
    await waitFor(() => expect(screen.queryByText(text)).toBeNull())
  }
  // Lets in the very turn that is being called, so the number called next must be higher.
  await letIn(`STT: ${before}`)

  await signIn('driver', 'distribution_dock_register_list')
  await tap('Xem lượt đang vào cổng')
  await waitFor(() => expect(called()).toBeGreaterThan(before))

  await signIn('guard', 'dock-vehicle-gate-in')
  // Now the driver's own vehicle. Its status is then neither of the two that `mayCancel` accepts,
  // so the cancel button has to go.
  await letIn(`XE: ${plate}`)
  await signIn('driver', 'distribution_dock_register_list')
  await said('Đã vào cổng')
  expect(screen.queryByRole('button', { name: 'Hủy đăng tài' })).toBeNull()
})

test('a turn that can’t be cancelled stays, and the driver reads why', async () => {
  const { tenant, user, tap } = await open('driver')
  // The post never reached the server. A text typed into the search meanwhile must not hide the turn from the second
  // try.
  tenant.answer('writes', { fault: 'cut', times: 1 })
  await tap('Hủy đăng tài', 'Đồng ý', 'OK')
  await user.type(screen.getByPlaceholderText('Nhập mã chuyến'), 'XYZ')
  // Applies to this operation alone and only once. The three tries are thus cut off, refused and
  // accepted, in that order.
  tenant.answer('Distribution_DockRegisterStock_ActionCancelByDriver', {
    fault: 'refused',
    text: 'Xe đã được gọi.',
    times: 1,
  })
  await tap('Hủy đăng tài', 'Đồng ý')
  await said('Xe đã được gọi.')
  expect(screen.queryByText('Đã hủy đăng tài !!!')).toBeNull()
  await tap('OK', 'Hủy đăng tài', 'Đồng ý')
  await said('Đã hủy đăng ký')
})

test('the code of the dock leads into it; a scan that was given up posts nothing', async () => {
  const { tenant, tap } = await open('docks')
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  // The first scan fails as one that the driver gave up; every later one reads 'Dock 4'.
  const scan = vi.spyOn(scanner, 'scan').mockRejectedValueOnce(new Error('scan canceled.')).mockResolvedValue('Dock 4')
  await tap('Scan QR vào dock')
  await waitFor(() => expect(scan).toHaveBeenCalledOnce())
  expect(postedActions(tenant)).toEqual([])
  await tap('Scan QR vào dock', 'Đồng ý')
  await said('Đang làm hàng')
  // An array must match in length too, so exactly two posts are allowed: the check of the code,
  // then the loading.
  expect(postedActions(tenant)).toMatchObject([
    { ActionType: 'checkDockQR', Barcode: 'Dock 4', OPSLocationID: expect.any(Number), CATLocationID: 501 },
    { ActionType: 'dockLoading', Barcode: 'Dock 4', Lat: null, Lng: null },
  ])
})

test('what may be done with a turn follows from its status', () => {
  const { REGISTRY, WAITING, GATE_IN, LOADING } = VEHICLE_STATUS
  // Keeps those of the four statuses at which the dock may be entered under the given settings.
  const may = (settings: object) =>
    [REGISTRY, WAITING, GATE_IN, LOADING].filter(StatusID => mayEnter({ StatusID } as never, settings))
  expect(may({})).toEqual([])
  expect(may({ IsDockMobileTruckScanQRDock: true })).toEqual([WAITING, GATE_IN])
  // This setting works without the other one, because `mayEnter` looks at it first and returns.
  expect(may({ IsDockMobileTruckScanQRDockStatusGateInOnly: true })).toEqual([GATE_IN])
  // 1031 is `putOff` in turn-card.ts, which doesn't export it.
  expect([REGISTRY, 1031, WAITING].map(StatusID => mayCancel({ StatusID } as never))).toEqual([true, true, false])
})

/**
 * The leading captions that no condition hides. 'Điểm xuất' and 'Điểm nhận' are unconditional too,
 * but optional rows come before them, so each case adds them itself.
 */
const always = 'STT, Ngày đăng tài, Số xe/Số cont, Tên tài xế, Mã chuyến'
test.each<[string, Partial<Host>, object, string]>([
  ['usually', {}, {}, `${always}, Điểm xuất, Điểm nhận`],
  [
    'with all that tenant and settings add',
    {
      tenant: { IsQIM: true },
      settings: { IsMobileShowInfoTimeslotMasterLocation: true, IsMobileShowInfoShipmentTypeNameMasterLocation: true },
    },
    { PriorityCode: 'UT1', DockName: '4' },
    `${always.replace('STT', 'STT, STT Ưu tiên')}, Luồng tài, Khung timeslot, Loại hình, Điểm xuất, Điểm nhận, Tên dock`,
  ],
])('where drivers only register, a turn says %s', (_, host, turn, labels) => {
  // The turn of the first case is empty, yet its rows are expected: a missing value doesn't drop a
  // row, only `shown` does.
  const facts = factsOf(registrationRows, turn as never, { tenant: {}, settings: {}, ...host })
  expect(facts.map(([label]) => label).join(', ')).toBe(labels)
})
