/*
 * Tests ratings in two ways. The table at the top mounts just the popup host and calls `askRating`
 * with a mocked `save`, so it checks which input gets through and what is handed on. The other
 * tests open the whole app against a test server, act through the screen, and judge by the calls
 * that the server has recorded. Both work through `star` and `finish`, which expect a popup with
 * the named group of stars. Faults and data for the start are set in `prepare`, before the page
 * asks for them.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { ownTrip } from '../../../../tests/customer-trip'
import { closed } from '../../../../tests/managed-trip'
import { openApp } from '../../../../tests/open-app'
import { customerRatings } from '../../../../server/data/customer-orders'
import { siteTrips } from '../../../../server/data/distribution'
import type { Request, Tenant } from '../../../../server/tenant'
import type { OrderTrip } from '@/records/customer-orders'
import { closeLayers } from '@/services/dialogs/layers'
import { goBack, top } from '@/services/navigation'
import PopupHost from '@/shell/PopupHost.vue'
import { askRating, type AskRating } from './ask-rating'

/**
 * Ratings by criteria go to `Customer_TOMaster_Action_Rating` instead, so calls counted under this
 * name are ratings with a remark.
 */
const rate = 'Customer_TOMaster_Action'
const remarks = [
  { ID: 1, Name: 'Giao đúng giờ' },
  { ID: 2, Name: 'Góp ý khác', IsNoteRequired: true },
]
/**
 * Three criteria without stars yet. `Given.criteria` follows their order, so [4, 5] leaves the
 * third one out.
 */
const ListReason = ['Đúng giờ', 'Thái độ', 'Nguyên vẹn'].map(Name => ({ Name, Rating: 0 }))
const user = userEvent.setup()
/**
 * Stars count from 1 while the radios count from 0: 4 stars click the radio at index 3.
 */
const star = (name: string, stars: number) =>
  user.click(within(screen.getByRole('radiogroup', { name })).getAllByRole('radio')[stars - 1])
const finish = async () => user.click(await screen.findByRole('button', { name: 'Hoàn tất' }))

/**
 * What the user enters in one row of the table. A field left out skips its step.
 */
interface Given {
  /**
   * Clicked after the criteria, so that it replaces the stars that they led to.
   */
  stars?: number
  criteria?: number[]
  remark?: string
  note?: string
}
// The last column decides the check: a text or pattern must appear on the screen, while an object
// must match what `save` gets. The limits are exclusive: with `refused: 2`, 2 stars fail. Criteria
// 4 and 5 with the third left out are expected as '3', which is 9 / 3; 3, 4 and 4 as '4', which is
// 11 / 3 rounded. Stars taken from criteria arrive as a string, stars clicked directly as a
// number.
test.each<[string, Partial<AskRating>, Given, string | object]>([
  ['no stars', { remarks }, {}, 'Vui lòng chọn số sao để đánh giá.'],
  ['few stars, demanded', { remarks, isForced: true, low: 2, refused: 2 }, { stars: 2 }, 'Vui lòng chọn nhận xét.'],
  [
    'few stars with a remark',
    { remarks, isForced: true, low: 2, refused: 2 },
    { stars: 2, remark: 'Giao đúng giờ' },
    'Đánh giá phải lớn hơn 2 sao.',
  ],
  [
    'few stars by criteria',
    { isForced: true, low: 2, refused: 2 },
    { criteria: [2, 2, 2] },
    'Đánh giá phải lớn hơn 2 sao.',
  ],
  [
    'a remark that wants a note',
    { remarks },
    { stars: 5, remark: 'Góp ý khác', note: '  ' },
    'Vui lòng nhập ghi chú thêm.',
  ],
  ['a criterion left out', {}, { criteria: [4, 5] }, /^Cần đánh giá ít nhất 1 sao cho tiêu chí/],
  ['the same with so few stars', { contents: 3 }, { criteria: [4, 5] }, 'Vui lòng đánh giá thêm các tiêu chí khác'],
  ['the same with enough', { contents: 2 }, { criteria: [4, 5] }, { stars: '3', reasonID: -1 }],
  ['halves', {}, { criteria: [3, 4, 4] }, { stars: '4' }],
  ['stars of its own', {}, { criteria: [3, 4, 4], stars: 5 }, { stars: 5 }],
  ['all', { remarks, low: 2 }, { stars: 1, remark: 'Góp ý khác', note: 'Tốt' }, { stars: 1, note: 'Tốt', reasonID: 2 }],
])('a rating with %s', async (_, how, given, outcome) => {
  const host = createApp(PopupHost)
  host.mount(document.body.appendChild(document.createElement('div')))
  const save = vi.fn<AskRating['save']>(async () => ({}))
  const link = { text: '', code: 'D1', open: () => {} }
  // Without remarks the record brings the criteria, so each row shows one of the two forms. `how`
  // is spread last and could replace any default. The promise is not awaited, because the popup
  // still needs the steps below.
  void askRating({ code: 'D1', record: how.remarks ? {} : { ListReason }, link, save, ...how })
  await screen.findByRole('dialog')
  for (const [i, stars] of (given.criteria ?? []).entries()) await star(ListReason[i].Name, stars)
  if (given.stars) await star('Đánh giá', given.stars)
  if (given.remark) {
    await user.click(screen.getByRole('button', { name: /^Chọn nhận xét/ }))
    await user.click(await screen.findByRole('option', { name: given.remark }))
  }
  // The blanks of the row with a required note are really typed, which shows that they don't count
  // as a note.
  if (given.note) await user.type(await screen.findByRole('textbox'), given.note)
  await finish()
  // The message is awaited first; only then does an uncalled `save` mean that the input was held
  // back. In the other case the list of calls must match in length too, so `save` runs exactly
  // once.
  if (typeof outcome === 'string' || outcome instanceof RegExp) {
    await screen.findByText(outcome)
    expect(save).not.toHaveBeenCalled()
  } else await vi.waitFor(() => expect(save.mock.calls).toMatchObject([[outcome, expect.any(Function)]]))
  // A refused row leaves its popup open, and the next row would find that dialog instead of its
  // own.
  closeLayers()
  host.unmount()
})

test('trips that have to be rated come one after another, each once, and only their own page leads around them', async () => {
  const { tenant } = await openApp('customer_order_list', { as: 'ratings' })
  // The whole text of the dialog, which includes the trip's code, so two trips never give the same
  // text.
  const name = async () => (await screen.findByRole('dialog', { name: /^Đánh giá chất lượng/ })).textContent!
  const first = await name()
  // Going back must not get the user around a demanded rating: the same trip is still asked for.
  goBack()
  expect(await name()).toBe(first)
  await star('Đánh giá', 4)
  // The rating reaches the server but its answer doesn't come back, so the user is told of a
  // failure and tries again.
  tenant.answer(rate, { fault: 'lost', times: 1 })
  await finish()
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  await finish()
  await waitFor(async () => expect(await name()).not.toBe(first))
  // One call after two attempts: before posting again, the rating is looked up on the server and
  // found to be made.
  expect(tenant.calls(rate)).toMatchObject([
    { action: { ActionType: 'rateMasterTruck', DistributionItem: { NumStar: 4, RateNote: '', ReasonRatingID: -1 } } },
  ])
  // The next trip's popup is left through the link with the trip's code. That page must open
  // without the popup above it.
  const dialog = within(await screen.findByRole('dialog'))
  await user.click(dialog.getByRole('button', { name: /^D/ }))
  await waitFor(() => expect(top.value?.state).toBe('customer_truck_master_detail'))
  await closed()
})

test.each(['customer_order_list', 'customer_distribution_list'] as const)(
  'a trip that a colleague has rated meanwhile holds up nobody on %s',
  async state => {
    // Handed out by `prepare`, so that the test can change the server's data while the app is
    // running.
    let site!: Tenant
    await openApp(state, { as: 'ratings', prepare: own => void (site = own) })
    const name = async () => (await screen.findByRole('heading', { name: /^Đánh giá chất lượng/ })).textContent!
    const first = await name()
    const trip = siteTrips(site).find(({ record }) => first.endsWith(record.Code))!
    // Written straight into the server's data after the popup has opened, so the app still takes
    // the trip for unrated.
    customerRatings(site).set(trip.record.ID, { Rating: 5 })
    await star('Đánh giá', 4)
    await finish()
    await screen.findByText('Chuyến đã được đánh giá.')
    await user.click(screen.getByRole('button', { name: 'OK' }))
    // After the refusal `saveWith` reads the rating again, finds the trip rated and closes the
    // popup, which makes way for the next trip.
    await waitFor(async () => expect(await name()).not.toBe(first))
  },
)

test('whoever has opened a trip before the settings came is asked for no rating there', async () => {
  await openApp('customer_distribution_list', {
    as: 'ratings',
    // Holds back the first answer with the settings for 1.5 seconds, long enough to open a trip
    // before it comes.
    prepare: (_, server) => server.answer('App_SYSSettingSystem', { fault: 'late', seconds: 1.5, times: 1 }),
  })
  await user.click((await screen.findAllByRole('button', { name: 'CHI TIẾT' }))[0])
  await screen.findByText(/^Mã chuyến - /)
  // This wait begins after the settings were asked for, so they have arrived when it ends. Without
  // it, a missing dialog would prove nothing.
  await new Promise(resolve => setTimeout(resolve, 1500))
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a trip is rated from the list, and shows its stars there', async () => {
  const { tenant } = await openApp('customer_distribution_list', {
    as: 'customer',
    prepare(site, server) {
      const { ID, Code } = ownTrip(site, 'completed')
      // One row, and an empty second page that ends the list. `NumStar` is 0 until a rating has
      // been posted and 5 from then on, so the stars appear only if the list is loaded again after
      // the rating.
      server.answer('Customer_List_Distribution', ({ body }: Request<{ filter: { PageIndex: number } }>) =>
        body.filter.PageIndex > 1
          ? []
          : [{ ID, Code, IsCanRating: true, MinScore: 1, NumStar: server.calls(rate).length && 5 }],
      )
    },
  })
  await user.click(await screen.findByRole('button', { name: 'ĐÁNH GIÁ' }))
  await screen.findByRole('dialog')
  await star('Đánh giá', 5)
  await finish()
  await closed()
  await screen.findByRole('img', { name: '5 sao' })
  // The note can be changed; the stars stay.
  await user.click(screen.getByRole('button', { name: 'ĐÁNH GIÁ' }))
  const dialog = within(await screen.findByRole('dialog'))
  // `getAllByRole` throws if there are no radios, so `every` can't pass on an empty list.
  expect(dialog.getAllByRole<HTMLButtonElement>('radio').every(({ disabled }) => disabled)).toBe(true)
  await user.type(dialog.getByRole('textbox'), 'Cảm ơn')
  await finish()
  await closed()
  // The second post repeats the 5 stars beside the new note, although they could not be clicked
  // any more.
  expect(tenant.calls(rate).at(-1)).toMatchObject({
    action: { DistributionItem: { NumStar: 5, RateNote: 'Cảm ơn' } },
  })
})

test('a trip of which nothing could be read is rated under its number', async () => {
  const { tenant } = await openApp('customer_distribution_list', {
    as: 'ratings',
    // The earlier rating can't be read, so the popup starts from an empty record. The trip's ID
    // must then come from the filter, as the record has none.
    prepare: (_, server) => server.answer('Customer_Order_Master_Rating', { fault: 500, times: 1 }),
  })
  await screen.findByRole('dialog', { name: /^Đánh giá chất lượng/ })
  await star('Đánh giá', 5)
  await finish()
  await vi.waitFor(() => expect(tenant.calls('Customer_TOMaster_Action_Rating')).toHaveLength(1))
  // The filter of the failed reading tells which trip was meant, so the test needs no ID of its
  // own.
  const [{ filter }] = tenant.calls('Customer_Order_Master_Rating') as { filter: object }[]
  expect(tenant.calls('Customer_TOMaster_Action_Rating')).toMatchObject([{ action: { ...filter, Rating: 5 } }])
})

test('the trips of an order say how they were rated, and by which kind of trip they are', async () => {
  // In the order of the buttons below: one to be rated, one rated already, one closed. The first
  // letter of the code chooses the action: C gives `rateMasterCont`, D gives `rateMasterTruck`.
  const rows: Partial<OrderTrip>[] = [
    { TOMasterID: 1, TOMasterCode: 'C1', RatingStatusID: 1 },
    { TOMasterID: 2, TOMasterCode: 'D2', RatingStatusID: 2, Rating: 3 },
    { TOMasterID: 3, TOMasterCode: 'D3', RatingStatusID: 0 },
  ]
  const { tenant } = await openApp('customer_order_detail', {
    as: 'customer',
    params: { id: 7, OrderCode: 'SO7', TypeStatus: 4 },
    prepare(_, server) {
      // Without the setting for criteria the popup asks for a remark. `CustomerRating: 3` is the
      // limit that the stars must exceed.
      server.answer('App_SYSSettingSystem', () => ({ IsMobileCustomerRate: true, CustomerRating: 3 }))
      server.answer('Customer_List_Order_Master', () => rows.map(row => ({ TypeOfCheckStatus: 3, OrderID: 7, ...row })))
      // The same record answers for each trip. Whether a trip counts as rated depends on its row,
      // so the first one can still be rated.
      server.answer('Customer_Order_Master_Rating', () => ({ Rating: 3, RatingNote: 'Hơi trễ' }))
      server.answer(rate, () => ({}))
    },
  })
  const [open, rated, closedTrip] = await screen.findAllByRole<HTMLButtonElement>('button', { name: 'ĐÁNH GIÁ' })
  expect(closedTrip.disabled).toBe(true)
  await user.click(rated)
  const dialog = within(await screen.findByRole('dialog'))
  expect(dialog.getByRole<HTMLTextAreaElement>('textbox')).toMatchObject({ value: 'Hơi trễ', disabled: true })
  expect(dialog.queryByRole('button', { name: 'Hoàn tất' })).toBeNull()
  await user.click(dialog.getByRole('button', { name: 'Đóng' }))
  // The old dialog must be gone, or the next `findByRole` could return it.
  await closed()

  await user.click(open)
  await screen.findByRole('dialog')
  await star('Đánh giá', 3)
  await finish()
  await screen.findByText('Đánh giá phải lớn hơn 3 sao.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await star('Đánh giá', 4)
  await finish()
  await closed()
  // The attempt with 3 stars stopped in the popup, so the one call has 4.
  expect(tenant.calls(rate)).toMatchObject([
    { action: { ActionType: 'rateMasterCont', TOMasterID: 1, DistributionItem: { OrderCode: 'SO7', NumStar: 4 } } },
  ])
  // The second load shows that the page fetches its trips again after a rating.
  await vi.waitFor(() => expect(tenant.calls('Customer_List_Order_Master')).toHaveLength(2))
})
