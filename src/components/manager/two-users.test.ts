/*
 * Describes meetings of two users on one record: an entry opens a page, may start some input
 * there, lets `meanwhile` change the server's data as a colleague or driver would, and then sends
 * the step. `told` lists the messages that should follow, in order, and `posted` the part of the
 * request that should go out. The helpers above the list write straight into the tenant's records,
 * so an open page keeps its old copy until it reads again. An entry must therefore change the same
 * trip that its `open` shows.
 */
import { screen } from '@testing-library/dom'
import { vi } from 'vitest'
import { siteContainerTrips } from '../../../server/data/container'
import { siteTrips } from '../../../server/data/distribution'
import { deliverAt } from '../../../server/data/office-lines'
import { trailerFields, vehicleFields } from '../../../server/data/office-trips'
import { shops } from '../../../server/data/places'
import { tripID } from '../../../server/data/trips'
import type { Tenant } from '../../../server/tenant'
import { driversTrips } from '../../../tests/delivery'
import type { Hand } from '../../../tests/lost-posts'
import { freeDriver, openManaged } from '../../../tests/managed-trip'
import { openApp } from '../../../tests/open-app'
import { testMeetings } from '../../../tests/two-users'
import { tripStatus as containerStatus } from '@/records/container'
import { costStatus } from '@/records/costs'
import { stopStatus, tripStatus } from '@/records/distribution'
import { lineStatus } from '@/records/goods-lines'
import { renewScreen } from '@/services/unsent'

/**
 * Entries that open with `planned` change `next` or container trip 9105; those that open without
 * it change `running` or container trip 9100. Mixing them up would alter a trip that is not on the
 * screen.
 */
const [running, next] = [101_001, 101_003]
const trip = (site: Tenant, id = running) => siteTrips(site).find(({ record }) => record.ID === id)!
const container = (site: Tenant) => siteContainerTrips(site).find(({ record }) => record.ID === 9105)!.record
const planned = { state: 'planned', prepare: freeDriver } as const

/**
 * Polls until no element with the role `status` is left; `queryByRole` answers null instead of
 * throwing, so absence ends the wait.
 */
const idle = () => vi.waitUntil(() => !screen.queryByRole('status'))
/** Opens the sheet of the first goods line, and chooses from it. */
const onLine =
  (...entries: string[]) =>
  async ({ tap, user }: Hand) => {
    // The pattern ends in a space, so a button named just "Sửa" does not match. The first match
    // belongs to the goods line that `line` changes.
    await user.click((await screen.findAllByRole('button', { name: /^Sửa / }))[0])
    await tap(...entries)
  }
const line = (site: Tenant) => trip(site).record.ListGroupProduct[0]
/**
 * The last figure is what remains of the first after the second: 20 carried and 7 delivered leave
 * 13 to return.
 */
const figures = (QuantityTranfer: number, QuantityBBGN: number, QuantityReturn: number) => ({
  ...{ QuantityTranfer, QuantityBBGN, QuantityReturn },
})
/**
 * Leaves the split popup open with 5 typed in, which is the `Value` that the split entries expect
 * in their posts.
 */
async function openSplit(hand: Hand) {
  await onLine('Tách đơn')(hand)
  await hand.type(screen.getByRole('textbox'), '5')
}
/**
 * The noun tells which record was found changed: the trip by default, else the stop ("điểm") or
 * the goods line ("đơn hàng").
 */
const isChanged = (what = 'chuyến') => `Trạng thái ${what} vừa được thay đổi, vui lòng kiểm tra lại.`

const begins = {
  DI: (site: Tenant) => void (trip(site, next).record.StatusOfDITOMasterID = tripStatus.running),
  CO: (site: Tenant) => void (container(site).StatusOfCOTOMasterID = containerStatus.running),
}
const givesTruck = (site: Tenant) => Object.assign(trip(site, next).record, vehicleFields(684))
/**
 * Anchored at both ends, so the message must name this change and no further one.
 */
const isGiven = (what: string, name: string) =>
  new RegExp(`^Chuyến vừa được thay đổi, vui lòng kiểm tra lại: ${what} · ${name}$`)
/** Saves the popup once its lists have come, and answers the question that follows. */
const saveChoices =
  (answer: string) =>
  async ({ tap }: Hand) => {
    // `getByRole` throws if the button is missing, and `waitUntil` does not retry after an error,
    // so the popup has to be open already.
    await vi.waitUntil(
      () => !screen.getByRole<HTMLButtonElement>('button', { name: 'Lưu' }).matches('[class*=loading]'),
    )
    await tap('Lưu', answer)
  }
/**
 * `at` also counts from the end: 0 is the first stop and -1 the last.
 */
const leaves = (place: number) => (site: Tenant) =>
  void (trip(site).record.ListLocation.at(place)!.DITOLocationStatusID = stopStatus.left)
const costs = () => openApp('distribution_trouble_manager', { as: 'dispatcher', params: { id: tripID('PHI-CHANG') } })
const approve = (site: Tenant) =>
  void (driversTrips(site, 'legs')[0].record.ListTrouble![1].TroubleCostStatusID = costStatus.approved)

testMeetings({
  'a cancelled delivery trip is not started': {
    open: () => openManaged('DI', planned),
    // The trip's status number stays as it was. The cancellation is seen because `stateOf` in
    // `useManagedTrip` joins the status with whether `StatusCanceledID` is 1.
    meanwhile: site => Object.assign(trip(site, next).record, { StatusCanceledID: 1 }),
    send: ['Bắt đầu chuyến (xe rời kho)', 'Đồng ý'],
    told: [isChanged()],
  },
  'a cancelled container trip is not started': {
    open: () => openManaged('CO', planned),
    meanwhile: site => Object.assign(container(site), { StatusCanceledID: 1 }),
    send: ['Bắt đầu chuyến', 'Đồng ý'],
    told: [isChanged()],
  },
  'a trip that a colleague has taken back goes no further back': {
    open: () => openManaged('DI'),
    // A step back is a change of status too: the state no longer equals the one the page has seen,
    // so `current()` answers undefined.
    meanwhile: site => void (trip(site).record.StatusOfDITOMasterID = tripStatus.planned),
    send: ['Hủy hoàn thành chuyến', 'Đồng ý'],
    told: [isChanged()],
  },
  'a trip that its driver has completed is not completed again, however often one tries': {
    open: () => openManaged('CO'),
    async begin({ tap, user }) {
      await tap('Thao tác', 'Hoàn thành')
      await user.click(await screen.findByRole('option', { name: 'Tài xế quên thao tác' }))
    },
    // Two messages are expected because `current()` remembers the new status after the first try.
    // On the second try the states are equal, and it is `isOffered` that has to hold the step
    // back.
    meanwhile: site =>
      void (siteContainerTrips(site).find(({ record }) => record.ID === 9100)!.record.StatusOfCOTOMasterID =
        containerStatus.completed),
    send: ['Hoàn thành'],
    told: [isChanged(), isChanged()],
  },
  'a stop that the driver has left is not cancelled': {
    // The trip's own status does not change here, so the message has to come from comparing the
    // stop.
    open: () => openManaged('DI'),
    meanwhile: leaves(-1),
    send: ['Hủy điểm', 'Đồng ý'],
    told: [isChanged('điểm')],
  },
  'the goods of a stop that the driver has left are not counted again': {
    open: () =>
      openManaged('DI', {
        // Puts the first stop at arrived beforehand, so that `leaves(0)` really changes its status
        // while the popup is open.
        prepare: site =>
          Object.assign(trip(site).record.ListLocation[0], { DITOLocationStatusID: stopStatus.arrived, IsStock: true }),
      }),
    begin: ({ tap }) => tap('Xác nhận nhận hàng'),
    meanwhile: leaves(0),
    send: ['Lưu'],
    told: [isChanged('điểm')],
  },
  'a delivery trip that has started keeps its vendor': {
    open: () => openManaged('DI', planned),
    // Waits for the popup to finish loading, so that it holds the state from before the trip
    // began.
    begin: async ({ tap }) => tap('Đổi xe').then(idle),
    meanwhile: begins.DI,
    send: ['Lưu', 'Đồng ý'],
    told: [isChanged()],
  },
  'a container trip that has started keeps its vendor': {
    open: () => openManaged('CO', planned),
    begin: async ({ tap }) => tap('Đổi nhà xe').then(idle),
    meanwhile: begins.CO,
    send: ['Lưu', 'Đồng ý'],
    told: [isChanged()],
  },
  'the truck that a colleague has given to a trip is not put back with its vendor': {
    open: () => openManaged('DI', planned),
    // The popup has read the trip without the colleague's truck. The post must still carry 684,
    // taken from the newest record, or saving the vendor would undo his choice. Answering "Hủy" to
    // the question does not stop the post.
    begin: async ({ tap }) => tap('Đổi xe').then(idle),
    meanwhile: givesTruck,
    send: saveChoices('Hủy'),
    told: [isGiven('Số xe', '51C-684.96')],
    posted: { action: { ActionType: 'changeVendor', DistributionItem: { VehicleID: 684 } } },
  },
  'the trailer that a colleague has given to a trip is not put back with its vendor': {
    open: () => openManaged('CO', planned),
    begin: async ({ tap }) => tap('Đổi nhà xe').then(idle),
    // The same rule for trailers: `RomoocID` 905 has to reach the post although the popup was
    // opened before it was set.
    meanwhile: site => Object.assign(container(site), trailerFields(905)),
    send: saveChoices('Đồng ý'),
    told: [isGiven('Romooc', '51R-142.32')],
    posted: { ActionType: 'vendorNew', RomoocID: 905 },
  },
  'whoever chooses a driver learns first that a colleague has changed the truck': {
    open: () => openManaged('DI', planned),
    meanwhile: givesTruck,
    // The choice concerns the driver, yet the changed truck is told first; after that the driver's
    // change goes out.
    send: ({ choose }) => idle().then(() => choose(/^Tài xế/, 'Ngô Bích Liên')),
    told: [isGiven('Số xe', '51C-684.96')],
    posted: { data: { ActionType: 'changeDriver', TypeOfDriverChange: 'main' } },
  },
  'a trip that a colleague has given to another vendor gets no truck of the former one': {
    open: () => openManaged('DI', planned),
    // Once he has been told, the page does not load again.
    begin(_, tenant) {
      // Counts readings from here on. The second gets a promise that never settles, so that
      // reading stays pending; the others are answered as usual.
      let readings = 0
      tenant.alter('Manager_Item_Distribution', trip => (++readings === 2 ? new Promise(() => {}) : trip))
    },
    // This truck brings its vendor with it, so the one message names both: the vendor, then "Số xe
    // · 51C-683.95".
    meanwhile: site => Object.assign(trip(site, next).record, vehicleFields(683)),
    send: ({ choose }) => choose(/^Số xe/, '51C-684.96'),
    told: [isGiven('Nhà xe', 'Vận tải Sông Hậu Số xe · 51C-683.95'), isChanged()],
  },
  'a time that a colleague has changed as well is not replaced unread': {
    open: () => openManaged('DI', planned),
    async begin({ tap }, tenant) {
      await tap(/^Dự kiến đến/, '5', 'Đồng ý')
      // He goes on before the page has been read again.
      tenant.answer('Manager_Item_Distribution', { fault: 'late', seconds: 0.1 })
    },
    // The text has no offset and so stands for local time, which the message shows unchanged as
    // 01/03/2027 08:00.
    meanwhile: site => void (trip(site, next).record.ETA = '2027-03-01T08:00:00'),
    send: ['Lưu thời gian'],
    told: [/^Thời gian vừa được thay đổi.*: Dự kiến đến · 01\/03\/2027 08:00$/],
    posted: { data: { ActionType: 'updateMasterTime' } },
  },
  'nor if the page has been read again, which still shows the own time': {
    open: () => openManaged('DI', planned),
    begin: ({ tap }) => tap(/^Dự kiến đến/, '5', 'Đồng ý'),
    meanwhile: site => void (trip(site, next).record.ETA = '2027-03-01T08:00:00'),
    // Renewing first gives the page the colleague's time while the own unsaved one stays on show.
    // The conflict must still be told at saving, so a fresh record alone does not count as having
    // been read by the user.
    send: ({ tap }) => renewScreen().then(() => tap('Lưu thời gian')),
    told: [/^Thời gian vừa được thay đổi.*: Dự kiến đến · 01\/03\/2027 08:00$/],
    posted: { data: { ActionType: 'updateMasterTime' } },
  },
  'a container trip that has started keeps its tractor': {
    open: () => openManaged('CO', planned),
    meanwhile: begins.CO,
    send: ({ choose }) => choose(/^Đầu kéo/, /^51C-679/),
    told: [isChanged()],
  },
  'a delivery trip that has started still gets another driver': {
    open: () => openManaged('DI', planned),
    meanwhile: begins.DI,
    // Counterpart to the tractor: the started trip does not block this change, so no message comes
    // and the post goes out for `next`.
    send: ({ choose }) => choose(/^Phụ lái/, 'Ngô Bích Liên'),
    told: [],
    posted: { data: { ActionType: 'changeDriver', MasterID: next, TypeOfDriverChange: 'ex' } },
  },
  'a delivered quantity goes with what a colleague has loaded, and the rest comes back': {
    open: () =>
      openManaged('DI', {
        // Starts with 10 loaded and 10 delivered, below the plan of 30, which leaves room for the
        // colleague to load more.
        prepare: site => Object.assign(line(site), { Quantity: 10, QuantityPlan: 30, ...figures(10, 10, 0) }),
      }),
    async begin(hand) {
      await onLine('Chỉnh sửa sản lượng')(hand)
      await hand.type(await screen.findByLabelText('SL giao'), '7')
    },
    // The user typed 7 while 10 were loaded. With the colleague's 20, the post must say 20
    // carried, 7 delivered and 13 returned; the stale load would have given 3.
    meanwhile: site => Object.assign(line(site), figures(20, 20, 0)),
    send: ['Lưu'],
    told: [/SL chở 20 · SL giao 20$/],
    posted: { data: { ObjGroupProduct: figures(20, 7, 13) } },
  },
  'a line that its driver has delivered stays on the trip': {
    open: () => openManaged('DI'),
    // The sheet is opened from the page's old copy, which still offers the removal; the delivered
    // status is found when it is sent.
    meanwhile: site => void (line(site).DITOGroupProductStatusID = lineStatus.delivered),
    send: onLine('Xóa đơn'),
    told: [isChanged('đơn hàng')],
  },
  'a line whose plan a colleague has changed is split once that was told': {
    open: () => openManaged('DI'),
    begin: openSplit,
    // The plan falls from 70 to 68, as the message says. It is told once, and then the split of 5
    // goes out.
    meanwhile: site => void (line(site).QuantityPlan! -= 2),
    send: ['Tách'],
    told: [/^Đơn hàng vừa được thay đổi.* · SL kế hoạch 68 Thùng$/],
    posted: { data: { ActionType: 'splitGroup', ObjOrderGroupSplit: { Value: 5 } } },
  },
  'a line is split though the driver has counted what he carries': {
    open: () => openManaged('DI'),
    begin: openSplit,
    // Changes the carried quantity instead of the plan. A split does not depend on it, so nothing
    // is told.
    meanwhile: site => void (line(site).QuantityTranfer! -= 2),
    send: ['Tách'],
    told: [],
    posted: { data: { ActionType: 'splitGroup', ObjOrderGroupSplit: { Value: 5 } } },
  },
  'the load of a cancelled trip stays as it is, however often one tries': {
    open: () => openManaged('DI'),
    begin: openSplit,
    // The cancellation is on the trip, not on the line, but the message speaks of the line. It
    // comes again on the second try, when the new state is no longer news.
    meanwhile: site => Object.assign(trip(site).record, { StatusCanceledID: 1 }),
    send: ['Tách'],
    told: [isChanged('đơn hàng'), isChanged('đơn hàng')],
  },
  'the quantities of a cancelled trip stay as they are, however often one tries': {
    open: () => openManaged('DI'),
    begin: onLine('Chỉnh sửa sản lượng'),
    meanwhile: site => Object.assign(trip(site).record, { StatusCanceledID: 1 }),
    send: ['Lưu'],
    told: [isChanged(), isChanged()],
  },
  'a line that a colleague sends elsewhere goes there, though its pick-up is changed': {
    open: () => openManaged('DI'),
    async begin(hand) {
      await onLine('Đổi thông tin điểm')(hand)
      await hand.choose(/^Đối tác nhận/, shops[1].name)
      await idle()
    },
    // The two changes touch different ends of the line, so the post joins them: the pick-up from
    // the user, `shops[1]`, and the delivery from the colleague, `shops[5]`.
    meanwhile: site => deliverAt(trip(site), line(site), shops[5].id),
    send: ['Lưu'],
    told: [new RegExp(`^Thông tin điểm vừa được thay đổi.*Điểm giao · ${shops[5].name}$`)],
    posted: { request: { CatLocationFromID: shops[1].id, CatLocationToID: shops[5].id } },
  },
  'a note that a colleague has written is not replaced unread': {
    open: () => openManaged('CO'),
    async begin({ tap, type }) {
      await tap('Thao tác', 'Thêm ghi chú chuyến')
      await type(await screen.findByRole('textbox'), 'Vào cổng số 3')
    },
    // Looks up 9100 itself, since `container` finds 9105. The user's note still replaces this one,
    // but only after he was shown its text.
    meanwhile: site =>
      void (siteContainerTrips(site).find(({ record }) => record.ID === 9100)!.record.Note = 'Cổng số 3 đã đóng'),
    send: ['Lưu'],
    told: [/^Ghi chú vừa được thay đổi.*: Cổng số 3 đã đóng$/],
    posted: { action: { ContainerItem: { Note: 'Vào cổng số 3' } } },
  },
  'a cost that a colleague has approved is not refused, however often one tries': {
    open: costs,
    // Gets as far as the reason for the refusal before the approval comes. The first try then
    // tells of the change, and the second is turned down because the cost is approved.
    async begin({ tap, user }) {
      await user.click(await screen.findByRole('checkbox', { name: /^Vá vỏ/ }))
      await tap('Từ chối', 'Đồng ý')
      await user.click(await screen.findByRole('option', { name: 'Vượt định mức' }))
    },
    meanwhile: approve,
    send: ['Lưu'],
    told: [/^Chi phí vừa được thay đổi/, 'Không thể từ chối chi phí đã duyệt'],
  },
  'an approved cost is not changed': {
    open: costs,
    // An edit meets the same two stages as a refusal: first the news of the change, then the rule
    // that an approved cost stays.
    async begin({ tap, user, type }) {
      await user.click(await screen.findByRole('checkbox', { name: /^Vá vỏ/ }))
      await tap('Sửa')
      await type(await screen.findByLabelText('Số tiền'), '180000')
    },
    meanwhile: approve,
    send: ['Lưu'],
    told: [/^Chi phí vừa được thay đổi/, /^Chi phí đã duyệt/],
  },
})
