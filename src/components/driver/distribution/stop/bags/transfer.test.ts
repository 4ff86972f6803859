/*
 * Plays a postal driver at his board in an opened app and checks both what he reads and what is
 * posted for the tenant. A test may first alter the running trip through `openBoard`, then works
 * with the helpers it returns, which all act on that one app and tenant. The paths covered are
 * connecting two trips, handing bags over, taking bags in, giving a connection up, and leaving a
 * stop out. Answers that are refused or lost are set just before the tap they are meant for, since
 * each counts for one post.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { postedActions, runningTrip } from '../../../../../../tests/delivery'
import { openApp } from '../../../../../../tests/open-app'
import type { DITOMaster } from '@/records/distribution'
import { tapTimer } from '@/services/tap-timer'

/** A postal driver's board, and its transfers. */
async function openBoard(change?: (trip: DITOMaster) => unknown) {
  const { user, tenant } = await openApp('distribution_status', {
    as: 'mail',
    prepare: site => change?.(runningTrip(site, 'mail').record),
  })
  // Takes the last match because a dialog can repeat a name that the board behind it also has, as
  // with "Chuyển tải".
  const tap = async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  const say = async (text: string | RegExp) => {
    await screen.findByText(text)
    await tap('OK')
  }
  // An empty `text` leaves the field cleared, which is how the missing code is tried.
  async function enter(hint: string, text: string, button: string) {
    const field = await screen.findByPlaceholderText(hint)
    await user.clear(field)
    if (text) await user.type(field, text)
    // Tests tap faster than a person does, so the flag of the previous tap is cleared or this one
    // might not count.
    tapTimer.isTapped = false
    await tap(button)
  }
  async function transfer(name: 'Chuyển tải' | 'Nhận Chuyển tải') {
    await user.click(await screen.findByRole('button', { name: 'Chuyển tải' }))
    // Once this button is there the choice of direction is open, so the last "Chuyển tải" is the
    // one in the choice and not the one on the board.
    await screen.findByRole('button', { name: 'Nhận Chuyển tải' })
    await tap(name)
  }
  return {
    user,
    tenant,
    tap,
    say,
    transfer,
    connect: (code: string) => enter('Nhập tay mã kết nối', code, 'Kết nối'),
    add: (code: string) => enter('Nhập tay mã BD10', code, 'Thêm'),
    posted: () => postedActions(tenant),
  }
}

// Goes through the refusals in the order in which the checks are made, first those of the
// connection code and then those of the bag code, before the one transfer that succeeds.
test('two trips are connected, and bags go over to the other vehicle', async () => {
  const { user, tap, say, transfer, connect, add, posted } = await openBoard()
  await transfer('Chuyển tải')
  await screen.findByText('Thiết lập kết nối chuyến đối tác')
  await connect(' ')
  await say('Vui lòng nhập mã kết nối trước')
  // The case of the letters matters, while blanks around the code do not: " DITHU-2 " further down
  // is posted as "DITHU-2".
  await connect('diTHU-2')
  await say('Vui lòng nhập mã kết nối hợp lệ')
  await connect('DITHU-1 ')
  await say('Vui lòng nhập mã kết nối của chuyến đối tác')
  await connect('DITHU-9')
  await say('Kết nối không thành công, vui lòng kiểm tra đúng mã kết nối và thử lại!')
  await connect(' DITHU-2 ')

  await add('')
  await say('Vui lòng quét hoặc nhập tay mã BD10 trước.')
  // 17 digits are one short of the minimum of 18. The next code has exactly 18, so it passes the
  // length check and fails because no such bag is on board.
  await add('12345678901234567')
  await say('Mã BD10 không hợp lệ (Mã đang quét dài 17 ký tự). Mã phải dài 18-27 ký tự.')
  await add('123456789012345678')
  await say('Mã BD10 [123456789012345678] không có trên xe.')
  await tap('Xác nhận')
  await say('Vui lòng quét các BD10 cần chuyển tải trước.')
  await tap('DS BD10 lên')
  await user.click((await screen.findAllByRole('option'))[0])
  await tap('Thêm')
  await tap('Xác nhận')
  await screen.findByText('Bạn có chắc muốn chuyển tải 1 BD10?')
  await tap('Đồng ý')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const common = { DITOMasterID: expect.any(Number), VersionString: '20260831' }
  // Just the last two posts are compared, as the attempts before them may have posted something as
  // well.
  expect(posted().slice(-2)).toEqual([
    {
      ...common,
      ActionType: 'setConnectBD10',
      ActionNote: 'Thiết lập kết nối 2 bên giữa chuyến chuyển tải & nhận chuyển tải',
      InputString: 'unload',
      InputString1: 'DITHU-2',
    },
    {
      ...common,
      ActionType: 'confirmScanBD10Unload',
      ActionNote: 'Xác nhận chuyển tải',
      Lat: null,
      Lng: null,
      ListString1: ['70100070101026070001'],
    },
  ])
})

// The two codes differ in digits seven to twelve: 701020 is the office whose stop gets status 226
// here and is refused, 701030 is still ahead and is accepted.
test('bags come over when they are for a post office that is still ahead; a refusal keeps them listed', async () => {
  const { tap, say, transfer, add, tenant, posted } = await openBoard(trip => {
    trip.ParentID = 5
    trip.ListLocation.find(({ LocationCode }) => LocationCode === '701020')!.DITOLocationStatusID = 226
  })
  await transfer('Nhận Chuyển tải')
  await add('701000701020260701')
  await say('Mã BD10 [701000701020260701] không thuộc các BC giao trên đường thư.')
  await add('701000701030260701')
  // The fault holds for one post, so the next confirmation meets a server that answers again.
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1, text: 'Chuyến đối tác đã đóng.' })
  await tap('Xác nhận')
  await tap('Đồng ý')
  await say('Chuyến đối tác đã đóng.')
  expect(screen.getByText('701000701030260701')).toBeTruthy()
  // They have come over with the answer that is lost.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Xác nhận')
  await tap('Đồng ý')
  await say('Lỗi: "Mất kết nối Internet !!!"')
  // The third confirmation finds the bags already on board in the trip and ends well without
  // posting again.
  await tap('Xác nhận')
  await tap('Đồng ý')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Three confirmations make two posts: the refused one and the one whose answer was lost.
  expect(posted().map(({ ActionType }) => ActionType)).toEqual([
    'checkConnectBD10',
    'confirmScanBD10Load',
    'confirmScanBD10Load',
  ])
})

// The trip starts connected, with one bag transferred in round 1. As long as the connection
// stands, the driver cannot open his next stop.
test('once the other driver has taken the bags over, this one hands on more, or goes on to his stops', async () => {
  const { user, tap, say, transfer, connect, tenant } = await openBoard(trip => {
    trip.ParentID = 5
    Object.assign(trip.ListBD10![0], { StatusID: 3, SortOrder: 1 })
  })
  await tap(/Minh Phát/)
  await say(/Chuyến thư đang có kết nối/)
  // This is the record the tenant answers from, so changing it stands for what the other driver
  // does in the meantime.
  const { record } = runningTrip(
    tenant.tenants.find(({ id }) => id === 'buuchinh')!,
    'mail',
  )
  // With `SortOrder` 2 the transferred bag no longer counts as part of the current round, so the
  // list for scanning opens instead of the one that just shows what has gone over.
  Object.assign(record, { ParentID: 0, ListBD10: record.ListBD10!.map(bag => ({ ...bag, SortOrder: 2 })) })

  await transfer('Chuyển tải')
  await connect('DITHU-2')
  await tap('DS BD10 lên')
  const onBoard = await screen.findAllByRole('option')
  // The bag already transferred is not offered again, as the choice holds bags with the on-board
  // status alone.
  expect(onBoard).toHaveLength(5)
  await user.click(onBoard[0])
  for (const name of ['Thêm', 'Xác nhận', 'Đồng ý']) await tap(name)
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap(/Minh Phát/)
  await say(/Chuyến thư đang có kết nối/)
  // The second transfer has left the trips connected, so the stop opens only after the link is
  // cleared once more.
  record.ParentID = 0
  await tap(/Minh Phát/)
  await screen.findByText('Giao hàng tại')
})

test('a connection that is not needed any more is given up', async () => {
  const { tap, transfer, posted } = await openBoard(trip => (trip.ParentID = 5))
  await transfer('Chuyển tải')
  await tap('Hủy kết nối')
  await screen.findByText('Hủy kết nối thành công!')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(posted().at(-1)).toMatchObject({ ActionType: 'cancelConnectBD10', InputString: 'unload' })
})

// A `SortOrder` of null is read as 1, so this bag belongs to the current round and the list comes
// without a button to confirm.
test('bags that have gone over are all that there is to see', async () => {
  const { transfer } = await openBoard(trip => {
    trip.ParentID = 5
    Object.assign(trip.ListBD10![0], { StatusID: 3, SortOrder: null })
  })
  await transfer('Chuyển tải')
  await screen.findByText('DS BD10 đã xác nhận chuyển tải')
  expect(screen.queryByRole('button', { name: 'Xác nhận' })).toBeNull()
})

// Each row gives a name, a change to the trip, the texts met on the way, and the actions posted by
// the end. A connected trip is turned away before anything is posted, hence its empty list.
test.each<[string, (trip: DITOMaster) => unknown, string[], string[]]>([
  [
    'a stop is left out',
    () => {},
    ['Bỏ qua', 'Xác nhận BỎ QUA điểm này?', 'Đồng ý', 'Thao tác lại', 'Xác nhận thao tác lại điểm này?', 'Đồng ý'],
    ['cancelLocation', 'undoCancelLocation'],
  ],
  [
    'bags are missing there',
    trip => (trip.IsMobileWarningScanMissingBD10LeaveLocationDelivery = true),
    ['Bỏ qua', 'chưa được quét', 'OK'],
    ['checkScanBD10'],
  ],
  ['the trip is connected', trip => (trip.ParentID = 5), ['Bỏ qua', 'Chuyến thư đang có kết nối', 'OK'], []],
])('%s', async (_, change, road, expected) => {
  const { tap, posted } = await openBoard(change)
  await screen.findAllByText('Chưa đến điểm')
  // Every text has to appear, but it is tapped only if a button bears exactly that name, so
  // questions and messages are merely read.
  for (const text of road) {
    await waitFor(() => expect(document.body.textContent).toContain(text))
    if (screen.queryAllByRole('button', { name: text }).length) await tap(text)
  }
  await waitFor(() => expect(posted().map(({ ActionType }) => ActionType)).toEqual(expected))
})
