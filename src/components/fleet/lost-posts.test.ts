/*
 * Runs one shared set of tests, `testLostPosts`, over five forms, each described by an entry of
 * `posts`. An entry opens a screen, fills and corrects the form through the `Hand` it is given,
 * and names the buttons that send it or give it up. Its `stored` then reads the test server's own
 * data instead of the screen, so what was really filed can be compared with what was typed. The
 * helpers find that data through the tenant that is signed in, so they work only once the app is
 * open.
 */
import { screen, waitFor } from '@testing-library/dom'
import type { RegistryReceipt } from '@/records/fleet-requests'
import type { StateName } from '@/app/states'
import { layers } from '@/services/dialogs/layers'
import { goState } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { mgr } from '@/services/session/sign-in-client'
import { receiptsOf, type Receipt, type ReceiptKind } from '../../../server/data/receipts'
import { tenants } from '../../../server/data/tenants'
import { createTenant, type Tenant } from '../../../server/tenant'
import { testLostPosts, type Hand, type LostPost } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'

Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === mgr.getTenantID())!
/** What has been filed since the app was opened. */
const filed = (tenant: TestTenant, kind: ReceiptKind, valueOf: (receipt: Receipt) => unknown) => {
  // New receipts are told from the samples by position: a fresh copy of the same tenant gives the
  // number of samples, and what lies beyond it is new. With 10 samples and 11 receipts,
  // `slice(10)` leaves one. This holds only while receipts are appended and no sample is deleted.
  const site = siteOf(tenant)
  const samples = receiptsOf(createTenant(tenants.find(({ id }) => id === site.id)!)).length
  return receiptsOf(site)
    .slice(samples)
    .filter(receipt => receipt.kind === kind)
    .map(valueOf)
}
/** The driver files another request on his second phone, for the same vehicle. */
function fileAnother(tenant: TestTenant, kind: ReceiptKind, change: (receipt: Receipt) => void) {
  const all = receiptsOf(siteOf(tenant))
  // The newest receipt of the kind is copied, which is the request just filed if it reached the
  // server, and otherwise a sample. The deep clone keeps `change` from altering the original.
  const copy = structuredClone(all.findLast(receipt => receipt.kind === kind && receipt.driver.userName !== 'little')!)
  Object.assign(copy.item, { ID: all.at(-1)!.item.ID + 1, DateReceipt: new Date().toISOString() })
  change(copy)
  all.push(copy)
}

/** A form on a screen of its own, which stays open with the new request. */
async function openForm(state: StateName) {
  // `waitFor` repeats only on a throw or a rejected promise, so an open layer has to reject. With
  // no layers the callback gives 0, which ends the wait.
  await waitFor(() => layers.length && Promise.reject(new Error('busy')))
  // The cast only satisfies the types, with one state standing for all of them; the state passed
  // in is the one opened. An ID of -1 asks for a new record.
  goState(state as 'driverFuelRequestDetail', { id: -1 })
}
const field = (hint: string) => screen.findByPlaceholderText(hint)

const posts: Record<string, LostPost> = {
  'a request for a repair': {
    open: () => openApp('driverFleetRequest', { as: 'driver' }),
    async fill({ type }, value) {
      // No photo is demanded.
      loginService.userInfo.isHasFleetPODRequest = false
      await openForm('driverFleetRequestRepair')
      // The form refuses an empty repair text, so a fixed one is typed. The note alone carries the
      // value that `stored` reads back.
      await type(await field('Nhập nội dung sửa chữa'), 'Vá lốp')
      await type(await field('Nhập ghi chú'), value)
    },
    correct: async ({ type }, value) => type(await field('Nhập ghi chú'), value),
    send: ['XÁC NHẬN'],
    giveUp: ['Quay lại'],
    stored: tenant => filed(tenant, 'TypeOfReceiptRepairSmall', ({ item }) => item.Note),
    amends: true,
    colleague: tenant => fileAnother(tenant, 'TypeOfReceiptRepairSmall', ({ item }) => (item.Note = '7')),
  },
  'a request for fuel': {
    open: () => openApp('driverFuelRequest', { as: 'driver' }),
    async fill({ type }, value) {
      await openForm('driverFuelRequestDetail')
      await type(await field('Nhập số lượng'), value)
    },
    correct: async ({ type }, value) => type(await field('Nhập số lượng'), value),
    send: ['Tạo phiếu'],
    giveUp: ['Quay lại'],
    stored: tenant => filed(tenant, 'fuel', ({ fuel }) => fuel!.QuantityRequest),
    amends: true,
    // The quantity is a number in the stored receipt, while the note of a repair is a text, hence
    // 7 here and '7' there.
    colleague: tenant => fileAnother(tenant, 'fuel', ({ fuel }) => (fuel!.QuantityRequest = 7)),
  },
  'a request for devices': {
    open: () => openApp('driverFleetRequest', { as: 'yelvo' }),
    async fill({ tap, choose, type }, value) {
      await openForm('driverFleetRequestDelivery')
      await type(await field('Nhập ghi chú'), value)
      await tap('Thêm thiết bị')
      await choose(/^Loại thiết bị/, 'Dụng cụ chằng buộc')
      await choose(/^Thiết bị/, 'Bạt phủ')
      await choose(/^Tình trạng/, 'Mới')
      for (const hint of ['Nhập số KM ban đầu', 'Nhập số KM hiện tại']) await type(await field(hint), '0')
      // This adds the device to the form only; the request itself goes out with the button in
      // `send`.
      await tap('THÊM MỚI')
    },
    correct: async ({ type }, value) => type(await field('Nhập ghi chú'), value),
    send: ['XÁC NHẬN'],
    giveUp: ['Quay lại'],
    stored: tenant => filed(tenant, 'TypeOfReceiptTransferSuggest', ({ item }) => item.Note),
    amends: true,
  },
  'a cost of an inspection': {
    // The ID comes from a fresh copy of the tenant, whose samples have the same numbers as those
    // of the opened app.
    open: () => openApp('driverFleetRequestRegistry', { as: 'yelvo', params: { id: approved().item.ID } }),
    begin: ['+ Thêm chi phí'],
    async fill(hand, value) {
      // If the road fee is already on the screen, the other kind is taken, so a second filling
      // doesn't repeat the first.
      await hand.choose(/^Chọn phí/, screen.queryByText('Phí đường bộ') ? 'Phí khác' : 'Phí đường bộ')
      // The 15th of next year lies in the future on whatever day the test runs.
      await hand.tap(/^Ngày hết hạn/, 'Năm sau', '15', 'Đồng ý')
      await enterPrice(hand, value)
    },
    correct: (hand, value) => enterPrice(hand, value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant => pricesIn(siteOf(tenant)),
    amends: true,
  },
  'a refusal with its reason': {
    open: () => openApp('manager_fuel_request_list_data', { as: 'dispatcher', params: { viewType: 3 } }),
    begin: ['Từ chối'],
    fill: async ({ type }, value) => type(await screen.findByRole('textbox', { name: /^Từ chối/ }), value),
    send: ['Xác nhận'],
    giveUp: ['Quay lại'],
    // A refusal changes an existing receipt and adds none, so `filed` would miss it. Only reasons
    // of a single digit count: '4' is kept, while a sample's reason in words is dropped.
    stored: tenant => receiptsOf(siteOf(tenant)).flatMap(({ reason = '' }) => (/^\d$/.test(reason) ? [reason] : [])),
  },
}

const isApproved = ({ kind, state }: Receipt) => kind === 'TypeOfReceiptRegistry' && state === 'requestApproved'
const approved = (site = createTenant(tenants.find(({ id }) => id === 'yelvo')!)) => receiptsOf(site).find(isApproved)!
/**
 * The first cost belongs to the sample and is skipped; the rest were added in the test.
 */
const pricesIn = (site: Tenant) => (approved(site).item as RegistryReceipt).ListCost!.slice(1).map(({ Price }) => Price)
const enterPrice = async ({ type }: Hand, value: string) =>
  type((await screen.findAllByLabelText(/^Số tiền \*/)).at(-1)!, value)

testLostPosts(posts)
