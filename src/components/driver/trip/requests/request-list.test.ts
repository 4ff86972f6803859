/*
 * Drives the screen of requests to the dispatcher through the running app, against a simulated
 * server whose answers a test can replace, alter or break. Each test opens the screen for one
 * stop; those that withdraw requests then compare the messages and cards with the posts that the
 * server has received. Delivery trips come first, then container trips, whose rows are taken from
 * `ofContainer`. The faults are set after the list has loaded, so that they strike between the
 * driver's first look and his confirmation.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { requestStatus, type ActionRequest } from '@/records/action-request'
import { tripID } from '../../../../../server/data/trips'
import { answersHeard, postedActions } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

const DITOMasterID = tripID('TRAHANG-1')
/** Its last delivery, about which there are requests. */
const stopID = DITOMasterID * 100 + 6

const cards = () => [...document.querySelectorAll<HTMLElement>('.card')]
/**
 * If no card holds the code this is undefined in spite of its type, and the test fails where the
 * card is read.
 */
const cardOf = (code: string) => cards().find(card => card.textContent!.includes(code))!

test('a driver sees what he asked for at a stop, and takes one request back', async () => {
  const { tenant, user } = await openApp('distribution_action_request_list_data', {
    as: 'returns',
    params: { currentLocationID: stopID },
  })
  // Waiting for the buttons also waits for the list, so the cards can be read at once afterwards.
  const [waiting] = await screen.findAllByRole('button', { name: /^Hủy đề nghị DN/ })
  expect(cards()[0].textContent).toMatch(/^Mã: DN\d+Loại đề nghị: Huỷ giaoĐơn hàng: SO\d+ Trạng thái: Đang chờ$/)
  expect(tenant.calls('Distribution_ActionRequest_List')).toMatchObject([
    { DITOMasterID, OPSLocationID: stopID, CATLocationID: expect.any(Number) },
  ])
  const otherOrder = cards().find(card => card.textContent!.includes('Thu hồi khác đơn'))!
  // This request names no order, so the status follows the empty caption directly.
  expect(otherOrder.textContent).toMatch(/Đơn hàng: +Trạng thái/)
  // Row 0 is the header, so row 1 holds the first goods.
  expect(within(otherOrder).getAllByRole('row')[1].textContent).toMatch(/^1\. Kho Tân Tạo.*5$/)

  // Closing the question must post nothing. The same button then has to open it a second time.
  await user.click(waiting)
  await screen.findByText(/^Bạn muốn huỷ đề nghị DN\d+01 \?$/)
  await user.click(screen.getByRole('button', { name: 'Đóng' }))
  expect(postedActions(tenant)).toEqual([])
  await user.click(waiting)
  await user.click(await screen.findByRole('button', { name: 'Hủy đề nghị' }))
  await screen.findByText('Đề nghị đã bị hủy')
  // The array has to match in length too, so this also proves that just one post was made.
  expect(postedActions(tenant)).toMatchObject([
    { ActionType: 'cancelActionRequest', DITOMasterID, OPSLocationID: stopID, ID: expect.any(Number) },
  ])
  expect(cards()[0].textContent).toContain('Tài xế hủy')
})

test('a request whose order has moved to another stop is listed there, and can be taken back even so', async () => {
  const { tenant, user } = await openApp('distribution_action_request_list_data', {
    as: 'returns',
    params: { currentLocationID: stopID },
  })
  await user.click((await screen.findAllByRole('button', { name: /^Hủy đề nghị DN/ }))[0])
  // From here on the list no longer names the request. An ID without a row counts as still open,
  // so the withdrawal has to be posted all the same.
  tenant.answer('Distribution_ActionRequest_List', () => [])
  await user.click(await screen.findByRole('button', { name: 'Hủy đề nghị' }))
  await screen.findByText('Đề nghị đã bị hủy')
  expect(postedActions(tenant)).toHaveLength(1)
})

test('of several requests that are taken back, one that the dispatcher has just decided stays and is read again', async () => {
  const { tenant, user } = await openApp('distribution_action_request_list_data', {
    as: 'returns',
    params: { currentLocationID: stopID },
  })
  // Counted before anything is withdrawn, as the buttons disappear with the requests.
  const open = (await screen.findAllByRole('button', { name: /^Hủy đề nghị DN/ })).length
  // Only the first post is refused; the others go through.
  tenant.answer('Distribution_Action', { fault: 'refused', times: 1, text: 'Đề nghị đã được <b>duyệt</b>.' })
  await user.click(screen.getByRole('button', { name: 'Hủy tất cả đề nghị' }))
  await user.click(await screen.findByRole('button', { name: 'Hủy đề nghị' }))
  // The server's text is shown with its markup, so the word stands in a bold element of its own.
  await screen.findByText('duyệt', { selector: 'b' })
  await user.click(screen.getByRole('button', { name: 'Đóng' }))
  await expect.poll(() => screen.queryAllByRole('button', { name: /^Hủy đề nghị DN/ }).length).toBe(1)
  // The refused post is counted as well: one refusal must not keep the other requests from being
  // sent.
  expect(postedActions(tenant)).toHaveLength(open)
  expect(screen.queryByText('Tất cả đề nghị đã bị hủy')).toBeNull()
})

// The list is either unreadable or shows every request as refused. In both cases nothing may be
// posted, and several requests must not lead to several messages.
test.each([
  ['cut', /Mất kết nối/],
  ['decided', /^Trạng thái đề nghị vừa được thay đổi/],
])('of several requests that can not go back, since the list is %s, the driver hears once', async (fault, text) => {
  const { tenant, user } = await openApp('distribution_action_request_list_data', {
    as: 'returns',
    params: { currentLocationID: stopID },
  })
  await user.click(await screen.findByRole('button', { name: 'Hủy tất cả đề nghị' }))
  // The line is cut only now, after the list was shown and the question opened, so the reading
  // before the withdrawal is the first to fail.
  if (fault === 'cut') tenant.answer('all', { fault, times: Infinity })
  else
    tenant.alter<ActionRequest[]>('Distribution_ActionRequest_List', rows =>
      rows.map(row => ({ ...row, StatusID: requestStatus.refused })),
    )
  await user.click(await screen.findByRole('button', { name: 'Hủy đề nghị' }))
  await screen.findByText(text)
  // A second message could still arrive with a late answer, so all answers are awaited before the
  // messages are counted. Their failures are expected here.
  await answersHeard().catch(() => {})
  expect(screen.getAllByText(text)).toHaveLength(1)
  expect(postedActions(tenant)).toEqual([])
})

test.each(['lost', 'cut'] as const)('all requests go back after one whose answer was %s', async fault => {
  const { tenant, user } = await openApp('distribution_action_request_list_data', {
    as: 'returns',
    params: { currentLocationID: stopID },
  })
  // Waits for a button of exactly this name and presses the last one in the document if there are
  // several.
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  const [one, ...others] = await screen.findAllByRole('button', { name: /^Hủy đề nghị DN/ })
  await user.click(one)
  tenant.answer('Distribution_Action', { fault, times: 1 })
  // The list can't be read either, and still shows it.
  tenant.answer('Distribution_ActionRequest_List', { fault: 'cut', every: 2, times: 1 })
  await tap('Hủy đề nghị')
  await tap('OK')
  await tap('Hủy tất cả đề nghị')
  await tap('Hủy đề nghị')
  await expect.poll(() => screen.queryAllByRole('button', { name: /^Hủy đề nghị DN/ }).length).toBe(0)
  // With a lost answer the first request is already withdrawn on the server, so the second round
  // leaves it out: one post plus the others. With a cut line it is still open and goes again,
  // which makes two posts plus the others.
  expect(postedActions(tenant)).toHaveLength(others.length + (fault === 'lost' ? 1 : 2))
})

/**
 * The rows cover the gaps a card must bear: a kind without a name, goods without a quantity, and
 * null for orders or goods. Requests 7 and 8 can still be withdrawn, while 9 is already decided.
 */
const ofContainer: ActionRequest[] = [
  {
    ID: 7,
    Code: 'DN7',
    TypeOfRequestID: 92,
    StatusID: 15,
    ListOrderCode: ['SO1'],
    ContainerNo: 'TCLU1',
    ListGroupProduct: [{ ProductName: 'Gạo' }],
  },
  {
    ID: 8,
    Code: 'DN8',
    TypeOfRequestID: 89,
    StatusID: 10,
    ListOrderCode: null,
    ListGroupProduct: [{ ProductName: 'Gạo', ProductCode: 'G', QuantityReturn: 1250, QuantityBBGN: 3 }],
  },
  { ID: 9, Code: 'DN9', TypeOfRequestID: 90, StatusID: 20, ListGroupProduct: null },
]

test('a container trip’s requests name their container, and go back together', async () => {
  const { tenant, user } = await openApp('container_action_request_list_data', {
    as: 'container',
    params: { currentLocationID: 5 },
    prepare: (_, server) => server.answer('Container_ActionRequest_List', () => ofContainer),
  })
  await screen.findByText('DN7')
  // Kind 92 has no name at container trips, so its caption stays empty. The kind also stands
  // before the code here, the other way round than at a delivery trip.
  expect(cardOf('DN7').textContent).toBe('Loại đề nghị: Mã: DN7Đơn hàng: SO1Số container: TCLU1 Trạng thái: Đang xử lý')
  // The table shows the product's name and not its code G, and the returned 1,250 and not the
  // delivered 3.
  expect(
    within(cardOf('DN8'))
      .getAllByRole('row')
      .map(row => row.textContent),
  ).toEqual(['Điểm trả hàngHàng hóaĐơn vị bánSản lượng trả về', '1. Gạo1,250'])
  expect(within(cardOf('DN9')).queryByRole('table')).toBeNull()
  expect(tenant.calls('Container_ActionRequest_List')).toMatchObject([
    { request: { COTOMasterID: 9100, OPSLocationID: 5 } },
  ])

  tenant.answer('Container_Action', () => ({}))
  await user.click(screen.getByRole('button', { name: 'Hủy tất cả đề nghị' }))
  await user.click(await screen.findByRole('button', { name: 'Hủy đề nghị' }))
  await screen.findByText('Tất cả đề nghị đã bị hủy')
  const action = {
    ActionType: 'cancelActionRequest',
    COTOMasterID: 9100,
    ListID: [7, 8],
    Version: expect.any(String),
    VersionString: expect.any(String),
  }
  // One post carries both IDs, where a delivery trip would send one for each request. Request 9
  // must not be among them.
  expect(tenant.calls('Container_Action')).toEqual([{ action }])
})

test('the driver does not read that all have gone back if the dispatcher has decided about one', async () => {
  // The simulated server reads this variable at each call, so assigning it later changes the next
  // answer.
  let rows = ofContainer
  const { tenant, user } = await openApp('container_action_request_list_data', {
    as: 'container',
    params: { currentLocationID: 5 },
    prepare: (_, server) => server.answer('Container_ActionRequest_List', () => rows),
  })
  tenant.answer('Container_Action', () => ({}))
  await user.click(await screen.findByRole('button', { name: 'Hủy tất cả đề nghị' }))
  // Request 7 is approved while the driver is still looking at the question.
  rows = rows.map(row => (row.ID === 7 ? { ...row, StatusID: requestStatus.approved } : row))
  await user.click(await screen.findByRole('button', { name: 'Hủy đề nghị' }))
  // The second one is request 9, which was approved from the start. Seeing both proves that the
  // list was read again.
  await expect.poll(() => screen.queryAllByText('Đồng ý')).toHaveLength(2)
  expect(tenant.calls('Container_Action')).toMatchObject([{ action: { ListID: [8] } }])
  expect(screen.queryByText('Tất cả đề nghị đã bị hủy')).toBeNull()
})

// Stop 5 is not on this driver's trip, so loading fails before any requests are asked for.
test('a stop of another trip has no requests to show', async () => {
  await openApp('distribution_action_request_list_data', { as: 'returns', params: { currentLocationID: 5 } })
  await screen.findByText('Lỗi: "Không tìm thấy chuyến!"')
})
