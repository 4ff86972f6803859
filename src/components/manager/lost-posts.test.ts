import { screen } from '@testing-library/dom'
import { siteContainerTrips } from '../../../server/data/container'
import { siteTrips } from '../../../server/data/distribution'
import { ratings } from '../../../server/data/managed-lists'
import { loadOn } from '../../../server/data/office-lines'
import { tripID } from '../../../server/data/trips'
import { waitingOrders } from '../../../server/data/waiting-orders'
import type { Tenant } from '../../../server/tenant'
import { driversTrips } from '../../../tests/delivery'
import { testLostPosts, type Hand, type LostPost } from '../../../tests/lost-posts'
import { openManaged } from '../../../tests/managed-trip'
import { openApp, type TestTenant } from '../../../tests/open-app'
import { testMeetings } from '../../../tests/two-users'

const firstTrip = (site: Tenant) => siteTrips(site).find(({ record }) => record.ID === 101_001)!.record
const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === 'mekong')!
const trip = (tenant: TestTenant) => siteTrips(siteOf(tenant)).find(({ record }) => record.ID === 101_001)!
const lines = (tenant: TestTenant) => trip(tenant).record.ListGroupProduct
const order = 'SO1010010'
/** An order with a single line waits for a trip under each of these numbers. */
const waiting = { 5: 'DH-103', 6: 'DH-106', 7: 'DH-110' } as Record<string, string>
const reasons = { 5: 'Thiếu chứng từ', 6: 'Vượt định mức', 7: 'Chi phí trùng' } as Record<string, string>
const tick = async ({ user }: Hand, value: string) => {
  for (const box of screen.queryAllByRole('checkbox', { checked: true })) await user.click(box)
  await user.click(await screen.findByRole('checkbox', { name: new RegExp(`^${waiting[value]}`) }))
}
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
    stored: tenant =>
      lines(tenant)
        .filter(({ OrderCode, QuantityPlan }) => OrderCode === order && QuantityPlan! < 10)
        .map(({ QuantityPlan }) => QuantityPlan)
        .sort(),
  },
  'an order that joins a trip': {
    open: () => openManaged('DI'),
    begin: async ({ user }) => user.click((await screen.findAllByRole('button', { name: 'Thêm đơn' }))[0]),
    fill: tick,
    send: [/^Thêm 1$/],
    giveUp: ['Quay lại'],
    stored: tenant =>
      lines(tenant).flatMap(({ OrderCode }) => Object.keys(waiting).filter(value => waiting[value] === OrderCode)),
    colleague(tenant) {
      const orders = siteOf(tenant).data(waitingOrders)
      const place = orders.findIndex(({ OrderCode }) => OrderCode === waiting[7])
      loadOn(trip(tenant), orders.splice(place, 1)[0])
    },
  },
  'a refused cost with its reason': {
    open: () => openApp('distribution_trouble_manager', { as: 'dispatcher', params: { id: tripID('PHI-CHANG') } }),
    async begin({ tap, user }) {
      const box = await screen.findByRole<HTMLInputElement>('checkbox', { name: /^Vá vỏ/ })
      if (!box.checked) await user.click(box)
      await tap('Từ chối', 'Đồng ý')
    },
    fill: async ({ user }, value) => user.click(await screen.findByRole('option', { name: reasons[value] })),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'legs')[0].record.ListTrouble!.flatMap(({ Note1 }) =>
        Object.keys(reasons).filter(value => reasons[value] === Note1),
      ),
    replaces: true,
  },
}
testLostPosts(posts)

/** His request does not arrive. */
const cut =
  (fill: (hand: Hand) => unknown, ...send: string[]) =>
  async (hand: Hand, tenant: TestTenant) => {
    await fill(hand)
    tenant.answer('writes', { fault: 'cut', times: 1 })
    await hand.tap(...send)
    await screen.findByText(/Mất kết nối/)
    await hand.tap('OK')
  }
const isUnclear = /^Không rõ nội dung gửi lần trước/

testMeetings({
  'a line that a colleague has cut down is not taken for a split one': {
    open: () => openManaged('DI'),
    begin: cut(async hand => {
      await openSplit(hand)
      await hand.type(screen.getByRole('textbox'), '5')
    }, 'Tách'),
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
    meanwhile(site) {
      const record = firstTrip(site)
      record.ListGroupProduct = record.ListGroupProduct.filter(line => line.LocationToName !== 'Cửa hàng Thanh Hà')
    },
    send: ['Lưu'],
    told: [isUnclear],
  },
  'the stars of a colleague are not taken for one’s own': {
    open: () => openApp('manager_distribution', { as: 'dispatcher', params: { statusId: 3 } }),
    begin: cut(async ({ user }) => {
      await user.click((await screen.findAllByRole('button', { name: 'ĐÁNH GIÁ' }))[0])
      await user.click(await screen.findByRole('radio', { name: '5 sao' }))
    }, 'Đồng ý'),
    meanwhile(site) {
      for (const { record } of siteTrips(site)) site.data(ratings).set(record.ID, { NumStar: 2 })
    },
    send: ['Đồng ý'],
    told: [isUnclear],
  },
  'a container that a colleague has added does not keep the next one away': {
    open: () => openApp('manager_container_detail_add_container', { as: 'dispatcher', params: { id: 9100 } }),
    begin: cut(async ({ user }) => user.click(await screen.findByRole('checkbox', { name: /SC701/ })), 'Kẹp', 'Đồng ý'),
    meanwhile: site =>
      void siteContainerTrips(site)
        .find(({ record }) => record.ID === 9100)!
        .record.ListContainer.push({ ID: 1, ContainerNo: 'TCLU1' }),
    send: ['Kẹp', 'Đồng ý'],
    told: [],
    posted: { ListOPSContainerID: [7_000_001] },
  },
})
