/*
 * Tests what happens to a manager's change when the request or its answer is lost on the way, and
 * he sends it again. The posts table describes changes for testLostPosts: how to open the screen,
 * fill it in, send or give up, and read from the server what was stored. The cases for
 * testMeetings first spoil one request with cut or lost, then let a colleague or a driver change
 * the same trip, and send again. The server's records are read and altered directly through the
 * helpers at the top, which rely on fixed trip IDs in the test data.
 */
import { screen } from '@testing-library/dom'
import { expect } from 'vitest'
import { siteContainerTrips } from '../../../server/data/container'
import { siteTrips } from '../../../server/data/distribution'
import { ratings } from '../../../server/data/managed-lists'
import { loadOn } from '../../../server/data/office-lines'
import { shops } from '../../../server/data/places'
import { tripID } from '../../../server/data/trips'
import { waitingOrders } from '../../../server/data/waiting-orders'
import type { Tenant } from '../../../server/tenant'
import { driversTrips } from '../../../tests/delivery'
import { testLostPosts, type Hand, type LostPost } from '../../../tests/lost-posts'
import { freeDriver, openManaged } from '../../../tests/managed-trip'
import { openApp, type TestTenant } from '../../../tests/open-app'
import { testMeetings } from '../../../tests/two-users'
import { tripStatus } from '@/records/distribution'

const firstTrip = (site: Tenant) => siteTrips(site).find(({ record }) => record.ID === 101_001)!.record
/**
 * A tenant holds several sites. The records that these tests read and change belong to the one
 * with the id 'mekong'.
 */
const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === 'mekong')!
const trip = (tenant: TestTenant) => siteTrips(siteOf(tenant)).find(({ record }) => record.ID === 101_001)!
/**
 * Looked up anew on each call, as a case may replace the whole array of lines.
 */
const lines = (tenant: TestTenant) => trip(tenant).record.ListGroupProduct
const containerTrip = (site: Tenant) => siteContainerTrips(site).find(({ record }) => record.ID === 9100)!.record
/**
 * Puts a container on the trip as if a colleague had added it. Without a number it gets an empty
 * one, like those in unnumbered. The void drops the new length that push returns.
 */
const addContainer = (site: Tenant, OrderCode: string, ContainerNo = '') =>
  void containerTrip(site).ListContainer.push({ ID: 1, ContainerNo, OrderCode })
const order = 'SO1010010'
/** An order with a single line waits for a trip under each of these numbers. */
const waiting = { 5: 'DH-103', 6: 'DH-106', 7: 'DH-110' } as Record<string, string>
/**
 * The numbers 5, 6 and 7 are the values the cases are filled with, and each table turns a value
 * into what is picked on its screen.
 */
const reasons = { 5: 'Thiếu chứng từ', 6: 'Vượt định mức', 7: 'Chi phí trùng' } as Record<string, string>
/** Containers that have no number yet. */
const unnumbered = { 5: 'SC700', 6: 'SC710', 7: 'SC720' } as Record<string, string>
/**
 * Clears earlier ticks first, since a second round may find the former choice still ticked and
 * would then send both.
 */
async function tickOnly({ user }: Hand, code: string) {
  for (const box of screen.queryAllByRole('checkbox', { checked: true })) await user.click(box)
  await user.click(await screen.findByRole('checkbox', { name: new RegExp(`^${code}`) }))
}
/**
 * The order can have several lines after a split, so the first of its edit buttons is taken.
 */
async function openSplit({ tap, user }: Hand) {
  await user.click((await screen.findAllByRole('button', { name: `Sửa ${order}` }))[0])
  await tap('Tách đơn')
}

const posts: Record<string, LostPost> = {
  'a part that is split off': {
    open: () => openManaged('DI'),
    begin: openSplit,
    fill: ({ type }, value) => type(screen.getByRole('textbox'), value),
    send: ['Tách'],
    giveUp: ['Đóng'],
    // Only quantities below 10 count as parts split off, which the single-digit values are. They
    // are sorted, as the order of the lines does not matter here.
    stored: tenant =>
      lines(tenant)
        .filter(({ OrderCode, QuantityPlan }) => OrderCode === order && QuantityPlan! < 10)
        .map(({ QuantityPlan }) => QuantityPlan)
        .sort(),
  },
  'an order that joins a trip': {
    open: () => openManaged('DI'),
    begin: async ({ user }) => user.click((await screen.findAllByRole('button', { name: 'Thêm đơn' }))[0]),
    fill: (hand, value) => tickOnly(hand, waiting[value]),
    send: [/^Thêm 1$/],
    giveUp: ['Quay lại'],
    // Turns the order codes on the trip back into the values that chose them, so the result can be
    // compared with what was filled in. Other orders on the trip yield nothing.
    stored: tenant =>
      lines(tenant).flatMap(({ OrderCode }) => Object.keys(waiting).filter(value => waiting[value] === OrderCode)),
    // The colleague takes the order of value 7 out of the waiting ones and loads it on the trip,
    // so it is never in both places. It must still be waiting when this runs.
    colleague(tenant) {
      const orders = siteOf(tenant).data(waitingOrders)
      const place = orders.findIndex(({ OrderCode }) => OrderCode === waiting[7])
      loadOn(trip(tenant), orders.splice(place, 1)[0])
    },
  },
  'a container without a number that joins a trip': {
    open: () => openManaged('CO'),
    async begin({ tap }) {
      // A message from an earlier success may still be open and has to be closed before the menu
      // can be used.
      if (screen.queryByText('Thao tác thành công !!!')) await tap('OK')
      await tap('Thao tác', 'Thêm cont/chặng')
    },
    fill: (hand, value) => tickOnly(hand, unnumbered[value]),
    send: ['Kẹp', 'Đồng ý'],
    giveUp: ['Quay lại'],
    stored: tenant =>
      containerTrip(siteOf(tenant)).ListContainer.flatMap(({ OrderCode }) =>
        Object.keys(unnumbered).filter(value => unnumbered[value] === OrderCode),
      ),
    // The colleague adds the very container that value 7 stands for, so the trip holds it without
    // the user's doing.
    colleague: tenant => addContainer(siteOf(tenant), unnumbered[7]),
  },
  'a refused cost with its reason': {
    open: () => openApp('distribution_trouble_manager', { as: 'dispatcher', params: { id: tripID('PHI-CHANG') } }),
    async begin({ tap, user }) {
      const box = await screen.findByRole<HTMLInputElement>('checkbox', { name: /^Vá vỏ/ })
      // Clicks only if the box is not ticked yet. On a repeated begin a second click would take
      // the tick off.
      if (!box.checked) await user.click(box)
      await tap('Từ chối', 'Đồng ý')
    },
    fill: async ({ user }, value) => user.click(await screen.findByRole('option', { name: reasons[value] })),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ'],
    // The reason is kept in Note1 of the cost. A cost has a single one, so a later reason takes
    // the place of the earlier, which replaces announces.
    stored: tenant =>
      driversTrips(siteOf(tenant), 'legs')[0].record.ListTrouble!.flatMap(({ Note1 }) =>
        Object.keys(reasons).filter(value => reasons[value] === Note1),
      ),
    replaces: true,
  },
}
testLostPosts(posts)

/** His request does not arrive, or the answer does not. */
const spoilt =
  (fault: 'cut' | 'lost') =>
  (fill: (hand: Hand) => unknown, ...send: string[]) =>
  async (hand: Hand, tenant: TestTenant) => {
    // The form is filled before the fault is set, so that only the sending is hit. With times at 1
    // the next write goes through again.
    await fill(hand)
    tenant.answer('writes', { fault, times: 1 })
    await hand.tap(...send)
    await screen.findByText(/Mất kết nối/)
    await hand.tap('OK')
  }
const [cut, lost] = (['cut', 'lost'] as const).map(spoilt)
/**
 * The message that the content of the last sending is unclear. Cases expect it where the server's
 * record has changed in a way that the lost request might have caused.
 */
const isUnclear = /^Không rõ nội dung gửi lần trước/

testMeetings({
  'a line that a colleague has cut down is not taken for a split one': {
    open: () => openManaged('DI'),
    begin: cut(async hand => {
      await openSplit(hand)
      await hand.type(screen.getByRole('textbox'), '5')
    }, 'Tách'),
    // The line loses 2 of its planned quantity, while the user wanted to split off 5. A smaller
    // line alone must not pass for his split.
    meanwhile: site => void (firstTrip(site).ListGroupProduct[0].QuantityPlan! -= 2),
    send: ['Tách'],
    told: [isUnclear],
  },
  'goods that a colleague has taken off are not taken for goods at a yard': {
    open: () => openManaged('DI'),
    begin: cut(async ({ user, tap, choose }) => {
      await user.click(screen.getAllByRole('button', { name: 'Rã hàng' })[0])
      await choose(/^Chọn bãi xe/, 'Bãi xe Bến Lức')
      await choose(/^Chọn các điểm/, 'Cửa hàng Thanh Hà')
      await tap('Áp dụng')
    }, 'Lưu'),
    // The goods for the chosen shop vanish from the trip, as they might have done had the user's
    // unloading arrived.
    meanwhile(site) {
      const record = firstTrip(site)
      record.ListGroupProduct = record.ListGroupProduct.filter(line => line.LocationToName !== 'Cửa hàng Thanh Hà')
    },
    send: ['Lưu'],
    told: [isUnclear],
  },
  'quantities are saved once more though the driver has set out meanwhile': {
    open: () => openManaged('DI', { state: 'planned', prepare: freeDriver }),
    begin: cut(async ({ user, tap, type }) => {
      await user.click((await screen.findAllByRole('button', { name: /^Sửa / }))[0])
      await tap('Chỉnh sửa sản lượng')
      await type(await screen.findByLabelText('SL chở'), '8')
      // Leaves the field, so that the typed quantity is taken over before it is saved.
      await user.tab()
    }, 'Lưu'),
    // The trip was only planned when the user began. Its new status has nothing to do with
    // quantities, so the 8 must be sent again without a question.
    meanwhile: site =>
      void (siteTrips(site).find(({ record }) => record.ID === 101_003)!.record.StatusOfDITOMasterID =
        tripStatus.running),
    send: ['Lưu'],
    told: [],
    posted: { data: { ActionType: 'saveGroup', ObjGroupProduct: { QuantityTranfer: 8 } } },
  },
  'the stars of a colleague are not taken for one’s own': {
    open: () => openApp('manager_distribution', { as: 'dispatcher', params: { statusId: 3 } }),
    begin: cut(async ({ user }) => {
      await user.click((await screen.findAllByRole('button', { name: 'ĐÁNH GIÁ' }))[0])
      await user.click(await screen.findByRole('radio', { name: '5 sao' }))
    }, 'Đồng ý'),
    // Gives two stars to every trip, so the one that the user is rating is among them whichever it
    // is. He chose five.
    meanwhile(site) {
      for (const { record } of siteTrips(site)) site.data(ratings).set(record.ID, { NumStar: 2 })
    },
    send: ['Đồng ý'],
    told: [isUnclear],
  },
  'a note that is corrected after a lost answer is nobody else’s': {
    open: () => openManaged('CO'),
    begin: lost(async ({ tap, type }) => {
      await tap('Thao tác', 'Thêm ghi chú chuyến')
      await type(await screen.findByRole('textbox'), 'Vào cổng số 3')
    }, 'Lưu'),
    // Nobody else acts here. The first note did reach the server, so what is found there is the
    // user's own.
    meanwhile: () => {},
    // The text differs from the one sent before, so it must go out as a new change and not be
    // taken for done.
    send: async ({ tap, type }) => {
      await type(screen.getByRole('textbox'), 'Vào cổng số 4')
      await tap('Lưu')
    },
    told: [],
    posted: { action: { ContainerItem: { Note: 'Vào cổng số 4' } } },
  },
  'nor is a place that is chosen once more': {
    open: () => openManaged('DI'),
    begin: lost(async ({ tap, user, choose }) => {
      await user.click((await screen.findAllByRole('button', { name: `Sửa ${order}` }))[0])
      await tap('Đổi thông tin điểm')
      await choose(/^Đối tác nhận/, shops[1].name)
    }, 'Lưu'),
    meanwhile: () => {},
    // The second choice must win: the request carries the id of shops[2], although shops[1] was
    // stored by the lost try.
    send: async ({ tap, choose }) => {
      await choose(/^Đối tác nhận/, shops[2].name)
      await tap('Lưu')
    },
    told: [],
    posted: { request: { CatLocationFromID: shops[2].id } },
  },
  'nor is a truck that is chosen once more after a lost answer': {
    open: () => openManaged('DI', { state: 'planned' }),
    begin: lost(({ tap, choose }) => tap('Đổi xe').then(() => choose(/^Số xe/, '51C-684.96')), 'Lưu', 'Hủy'),
    meanwhile: () => {},
    // Another truck than in the first try. The request names it by its id 687 and not by the
    // plate.
    send: async ({ tap, choose }) => {
      await choose(/^Số xe/, '51C-687.99')
      await tap('Lưu', 'Hủy')
    },
    told: [],
    posted: { action: { DistributionItem: { VehicleID: 687 } } },
  },
  'a container that a colleague has added does not keep that of a loose order away': {
    open: () => openManaged('CO'),
    // Only the operation that adds the container is cut, by its name. The helper cut does not fit,
    // as it hits the next write of whatever kind and waits for the message about the connection,
    // while a different one appears here.
    async begin({ tap, user }, tenant) {
      await tap('Thao tác', 'Thêm cont/chặng')
      await user.click(await screen.findByRole('tab', { name: 'Đơn hàng lẻ' }))
      await user.click(await screen.findByRole('checkbox', { name: /^DH-100/ }))
      tenant.answer('Manager_Container_AddContainer_Action', { fault: 'cut', times: 1 })
      await tap('Kẹp', 'Đồng ý')
      await screen.findByText('Lỗi tạo container LTL')
      await tap('OK')
    },
    // The colleague's container has another order, DH-101, but the number of one already on the
    // trip. The user's DH-100 must still be merged, with exactly one container in the request.
    meanwhile: site => addContainer(site, 'DH-101', containerTrip(site).ListContainer[0].ContainerNo),
    send: ['Kẹp', 'Đồng ý'],
    told: [],
    posted: { IsMergeCont: true, ListOPSContainerID: [expect.any(Number)] },
  },
})
