/*
 * Checks that a post whose answer gets lost is stored once, whatever the driver does next. An
 * entry of `posts` describes a form by its steps and button names, an entry of `ways` is a next
 * action, and `lose` brings the two together: it opens the form, fills in 5, lets one write fail,
 * acts, and returns the rows that the server then holds. One set of tests crosses the forms with
 * the ways for writes that did arrive, the other sends again what never arrived.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus as containerStatus } from '@/records/container'
import { stopStatus } from '@/records/distribution'
import { mgr } from '@/services/session/sign-in-client'
import { tapTimer } from '@/services/tap-timer'
import { returnsOf as takenInContainers } from '../../../../server/data/container-goods'
import { returnsOf } from '../../../../server/data/returns'
import { tripID } from '../../../../server/data/trips'
import { openContainerStop, runningContainer } from '../../../../tests/container'
import { driversTrips, runningTrip } from '../../../../tests/delivery'
import { openApp, type TestTenant } from '../../../../tests/open-app'
import { openStop } from '../../../../tests/open-stop'

type Opened = Awaited<ReturnType<typeof openApp>>
type Hand = ReturnType<typeof handOf>

function handOf({ user }: Opened) {
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) {
      // Nobody here is in the hurry that the timer is for.
      tapTimer.isTapped = false
      // A popup can repeat the name of a button on the screen below it; the last match in the
      // document is taken.
      await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    }
  }
  const type = async (field: HTMLElement, text: string) => {
    // Without clearing, a correction from 5 to 6 would end as 56.
    await user.clear(field)
    await user.type(field, text)
  }
  const choose = async (field: RegExp, row: string | RegExp) => {
    await tap(field)
    await user.click(await screen.findByRole('option', { name: row }))
  }
  return { user, tap, type, choose }
}

interface Post {
  open: () => Promise<Opened>
  /** From the list to an open form. */
  begin: (string | RegExp)[]
  /**
   * Runs before `lose` sets the fault, so it must not post anything itself: such a post would
   * arrive undisturbed.
   */
  fill: (hand: Hand, value: string) => Promise<unknown>
  /** Changes the entries, where that is not done in the form itself. */
  correct?: (hand: Hand, value: string) => Promise<unknown>
  /**
   * Tapped in turn. The last name also tells whether the form has closed: `ways` waits until no
   * button has it.
   */
  send: string[]
  giveUp: string[]
  /** The rows that the server has stored. */
  stored: (tenant: TestTenant) => unknown[]
  /**
   * Later entries change the row that has arrived. Without this the driver is only told that his first version is
   * stored.
   */
  amends?: boolean
  /** After closing the form it is still open whether the post has arrived. Without this the driver is told at once. */
  staysInDoubt?: boolean
}

/**
 * Looks up the tenant of the current session, so it works only after the app has been opened.
 */
const siteOf = ({ tenants }: TestTenant) => tenants.find(({ id }) => id === mgr.getTenantID())!
const quantity = async () => (await screen.findAllByLabelText('Sản lượng'))[0]
/** No double tap is as slow. */
const aMoment = () => new Promise(resolve => setTimeout(resolve, 450))
const notCoded = { IsMobileTruckOrderReturnNotEnterConfirmationCode: true }

const takenBack = (place: number): Pick<Post, 'open' | 'stored'> => ({
  // The stop's ID is the trip's ID times 100 plus its place, so places 2 and 5 are two stops of
  // one trip.
  open: () =>
    openApp('distribution_showStatusLocation', {
      as: 'returns',
      params: { ID: tripID('TRAHANG-1') * 100 + place },
      prepare: site => void Object.assign(runningTrip(site, 'returns').record, notCoded),
    }),
  stored: tenant => returnsOf(runningTrip(siteOf(tenant), 'returns')).map(({ Quantity }) => Quantity),
})

const posts: Record<string, Post> = {
  'goods taken back': {
    ...takenBack(2),
    begin: ['HÀNG LẤY VỀ', 'Thêm hàng lấy về'],
    fill: async ({ type }, value) => type(await quantity(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy bỏ'],
  },
  'goods of another order': {
    ...takenBack(5),
    begin: ['THU HỒI KHÁC ĐƠN', 'Thêm hàng lấy về'],
    async fill({ tap, type }, value) {
      await type(await quantity(), value)
      await tap('Đồng ý')
      // 'Đồng ý' only takes over the line; 'Lưu' posts it later. The pause keeps that next tap
      // from passing for a double tap.
      await aMoment()
    },
    async correct({ tap, type }, value) {
      await tap('Chỉnh sửa')
      await type(await quantity(), value)
      await tap('Đồng ý')
      await aMoment()
    },
    send: ['Lưu'],
    giveUp: ['Đóng'],
  },
  'goods taken back from a container': {
    open: () =>
      openContainerStop(5, {
        trip: { IsMobileContShowGroupReturn: true },
        stop: { COTOLocationStatusID: containerStatus.arrived },
      }),
    begin: ['HÀNG LẤY VỀ', /Thêm hàng lấy về/],
    fill: async ({ type }, value) => type(await quantity(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant => takenInContainers(runningContainer(siteOf(tenant))).map(({ Quantity }) => Quantity),
  },
  'a list of bags': {
    open: () =>
      openStop('THU-3BC', 1, {
        trip: { TypeOfTransportModeID: 2 },
        stop: { DITOLocationStatusID: stopStatus.arrived },
      }),
    begin: ['SẢN LƯỢNG ĐA PHƯƠNG THỨC', 'TẠO BD10'],
    async fill({ choose, type, user }, value) {
      await choose(/Mã bưu cục nhận/, '850000')
      await type(screen.getByPlaceholderText('Nhập số lượng'), value)
      await user.click(screen.getByRole('radio', { name: 'BD10 hàng nhập' }))
    },
    correct: ({ type }, value) => type(screen.getByPlaceholderText('Nhập số lượng'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    // The list may not exist before the first bag is stored, and a write that never arrived has to
    // read as an empty list.
    stored: tenant => driversTrips(siteOf(tenant), 'bags')[0].record.ListBD10DPT?.map(bag => bag.QuantityPackage) ?? [],
    staysInDoubt: true,
  },
  'a toll fee': {
    open: () =>
      openApp('distribution_station', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        // Fees that the trips already have would appear beside the 5 and spoil the exact
        // comparison.
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListStation = [])),
      }),
    begin: ['Thêm phí trạm'],
    fill: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhấn vào để nhập'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListStation?.map(fee => fee.Price) ?? []),
    amends: true,
  },
  'an extra cost': {
    open: () =>
      openApp('distribution_trouble', {
        as: 'costs',
        params: { ID: tripID('PHI-1') },
        prepare: site => driversTrips(site, 'costs').forEach(({ record }) => (record.ListTrouble = [])),
      }),
    begin: ['Thêm phí phát sinh'],
    async fill({ choose, type }, value) {
      await choose(/^Chọn loại phí/, 'Bốc xếp')
      await type(await screen.findByPlaceholderText('Nhập phí'), value)
    },
    correct: async ({ type }, value) => type(await screen.findByPlaceholderText('Nhập phí'), value),
    send: ['Lưu'],
    giveUp: ['Đóng'],
    stored: tenant =>
      driversTrips(siteOf(tenant), 'costs').flatMap(({ record }) => record.ListTrouble?.map(({ Cost }) => Cost) ?? []),
    amends: true,
  },
}

const told = 'Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.'

/** The driver's next action, and whether the first try has reached the server by then. */
const ways: Record<string, (post: Post, hand: Hand) => Promise<unknown>> = {
  async 'sent again'({ send }, { tap }) {
    await tap(...send)
    await waitFor(() => expect(screen.queryByRole('button', { name: send.at(-1) })).toBeNull())
  },
  // A form that is still open is corrected by filling it in again. With `amends` the stored 5
  // becomes 6 and the form closes; otherwise the 5 stays and the driver is told so.
  async corrected({ fill, correct = fill, send, amends }, hand) {
    await correct(hand, '6')
    await hand.tap(...send)
    if (!amends) await screen.findByText(told)
    else await waitFor(() => expect(screen.queryByRole('button', { name: send.at(-1) })).toBeNull())
  },
  // If the driver is told on closing, the way ends there. Otherwise he opens the form again and
  // enters the same 5, which must not become a second row.
  async 'begun anew'(post, hand) {
    await hand.tap(...post.giveUp)
    if (!post.staysInDoubt) return screen.findByText(told)
    await hand.tap(post.begin.at(-1)!)
    await post.fill(hand, '5')
    return ways['sent again'](post, hand)
  },
}

async function lose(post: Post, fault: 'lost' | 'cut', way: string) {
  const opened = await post.open()
  const hand = handOf(opened)
  await hand.tap(...post.begin)
  await post.fill(hand, '5')
  // Applies to one write, so the next try gets through.
  opened.tenant.answer('writes', { fault, times: 1 })
  await hand.tap(...post.send)
  await screen.findByText(/Mất kết nối/)
  // 'lost' means that the row is stored although the driver sees an error, 'cut' that nothing has
  // arrived. This is checked before the next action, which would hide the difference.
  expect(post.stored(opened.tenant)).toEqual(fault === 'lost' ? [5] : [])
  await hand.tap('OK')
  await ways[way](post, hand)
  return post.stored(opened.tenant)
}

// Six forms times three ways make 18 tests. A duplicate would show as [5, 5]; 6 is expected only
// for a corrected toll fee or extra cost.
test.each(Object.keys(posts).flatMap(name => Object.keys(ways).map(way => [name, way] as const)))(
  '%s, %s after a lost answer: the server has it once',
  async (name, way) =>
    expect(await lose(posts[name], 'lost', way)).toEqual([way === 'corrected' && posts[name].amends ? 6 : 5]),
)

// The counterpart: recognising repeated posts must not swallow one that the server has never seen.
test.each(Object.keys(posts))('%s that never arrived goes out again', async name =>
  expect(await lose(posts[name], 'cut', 'sent again')).toEqual([5]),
)
