/*
 * Plays the office that decides about drivers' requests, against a test server whose data the
 * tests read and change directly. `open` starts the app on the list and hands out the server's own
 * record of one request, so that a test can compare what was posted with what was stored. Most
 * steps go through `tap`, which presses buttons by their captions in order. Covered are the way
 * from taking on to approval, a lost answer, a withdrawal, the filters and a request that is gone.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { requestsOf, type StopRequest } from '../../../../server/data/requests'
import { warehouses } from '../../../../server/data/places'
import { runningTrip } from '../../../../tests/delivery'
import { openApp, type OpenOptions } from '../../../../tests/open-app'
import { requestStatus } from '@/records/action-request'
import { cookiesService } from '@/services/storage/cookies.service'
import { top } from '@/services/navigation'

/** The requests that wait in the office, one of which `byorder` has sent. */
async function open(options: Partial<OpenOptions<'manage-action-request'>> = {}) {
  // Set inside `prepare`, so it has a value only once `openApp` has resolved.
  let request!: StopRequest
  const { tenant, user } = await openApp('manage-action-request', {
    as: 'treasurer',
    ...options,
    // Standing after `...options`, this replaces a `prepare` of the test, and so has to call it by
    // hand.
    prepare(site, server) {
      request = requestsOf(runningTrip(site, 'byorder'))[0]
      options.prepare?.(site, server)
    },
  })
  // Waits for each button before pressing it, and takes the last of several with the same caption.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  const posted = () =>
    tenant
      .calls('MONMonitor_ActionRequest_Action')
      .map(body => (body as { action: { Action: string; ListData: object[] } }).action)
  return { tenant, user, tap, posted, request }
}

test('the office takes a request on, changes the stock and allows it; a refusal keeps the choice', async () => {
  const { tenant, user, tap, posted, request } = await open()
  await tap('CHI TIẾT', 'Nhận xử lý')
  await screen.findByText('Đang xử lý')
  expect(screen.queryByRole('button', { name: 'Nhận xử lý' })).toBeNull()

  await tap(/^Kho trả về/)
  await user.click(await screen.findByRole('option', { name: warehouses[3].name }))
  // The question is closed without agreeing, so the only post so far is the one that took the
  // request on.
  await tap('Đồng ý', 'Đóng')
  expect(posted()).toHaveLength(1)
  await tap('Đồng ý')
  const question = await screen.findByRole('dialog', { name: 'Xác nhận' })
  expect(question.textContent).toContain(`Xác nhận đồng ý đề nghị [${request.Code}] ?`)
  // The refusal counts for one post only. Its text is looked for in a `b` element below, which
  // shows that the server's markup is kept.
  tenant.answer('MONMonitor_ActionRequest_Action', { fault: 'refused', times: 1, text: 'Chuyến <b>đang khóa</b>.' })
  await tap('Xác nhận')
  await screen.findByText('đang khóa', { selector: 'b' })
  await tap('Đóng')
  expect(screen.getByRole('button', { name: /^Kho trả về/ }).textContent).toContain(warehouses[3].name)

  // The same decision goes out again after the refusal, now with the warehouse that was chosen
  // before it.
  await tap('Đồng ý', 'Xác nhận')
  await screen.findByText('Đồng ý', { selector: 'header' })
  expect(posted().at(-1)).toMatchObject({
    Action: 'receiveApproved',
    ListData: [{ RequestID: request.ID, LocationReturnID: warehouses[3].id }],
  })
  expect(request).toMatchObject({ StatusID: requestStatus.approved, LocationReturnID: warehouses[3].id })
  expect(screen.queryByRole('button', { name: 'Từ chối' })).toBeNull()
})

test('a decision whose answer was lost reaches the server once', async () => {
  const { tenant, tap, posted, request } = await open()
  await tap('CHI TIẾT')
  // The decision takes effect on the server although its answer never arrives: the stored status
  // is `refused` after a single post.
  tenant.answer('MONMonitor_ActionRequest_Action', { fault: 'lost', times: 1 })
  await tap('Từ chối', 'Xác nhận', 'OK')
  await screen.findByText('Từ chối', { selector: 'header' })
  expect(posted()).toHaveLength(1)
  expect(request.StatusID).toBe(requestStatus.refused)
})

test('a request that its driver has withdrawn is not allowed any more', async () => {
  const { tap, posted, request } = await open()
  await tap('CHI TIẾT', 'Đồng ý')
  // The status changes on the server while the question is open. `decide` loads the request after
  // the question, so it notices and posts nothing.
  request.StatusID = requestStatus.withdrawn
  await tap('Xác nhận')
  await screen.findByText('Trạng thái đề nghị vừa được thay đổi, vui lòng kiểm tra lại.')
  await screen.findByText('Tài xế hủy')
  expect(posted()).toEqual([])
})

test('requests are found by filters that the phone keeps, and a typed text adds no condition', async () => {
  // The stored value is an object and not a list; the first search must go out with an empty list
  // of warehouses all the same.
  cookiesService.put('distributionComponent', 'popupdataLocationReturn', { ID: 1 })
  const { tenant, user, tap } = await open()
  const asked = () => tenant.calls('MONMonitor_ActionRequest_List').at(-1)
  await screen.findByText('Đang chờ')
  expect(asked()).toMatchObject({
    filter: { ListStatusID: [], ListLocationReturnID: [], ListTypeOfRequestID: [] },
    request: { page: expect.any(Number), pageSize: 10, filter: 'RequestCode~contains~' },
  })
  await user.selectOptions(screen.getByLabelText('Tìm theo'), 'Tên tài xế')
  await user.type(screen.getByPlaceholderText('Nhập tên tài xế'), 'Trần~or~StatusID~eq~20{Enter}')
  // The tildes that separate the parts of a condition are taken out of the typed text, so
  // `Trần~or~StatusID~eq~20` is searched as the plain name `TrầnorStatusIDeq20`.
  await expect.poll(asked).toMatchObject({ request: { filter: 'DriverName1~contains~TrầnorStatusIDeq20' } })

  await tap(/BỘ LỌC/, 'Kho (0)')
  await user.click(await screen.findByRole('option', { name: warehouses[1].name }))
  await tap('Áp dụng', /BỘ LỌC/, 'Loại hình đề nghị (0)')
  const kinds = within(await screen.findByRole('dialog')).getAllByRole('option')
  expect(kinds.map(({ textContent }) => textContent).slice(-3)).toEqual([
    'Thu hồi khác đơn',
    'Chỉnh sửa chuyến vượt số lần cho phép',
    'Cho phép xác nhận OTP giao hàng khi sản lượng giao ít hơn sản lượng chở',
  ])
  // The second kind has the ID 22, which must turn up both in the next search and in the stored
  // filter.
  await user.click(kinds[1])
  await tap('Áp dụng')
  await expect.poll(asked).toMatchObject({
    filter: { ListLocationReturnID: [warehouses[1].id], ListTypeOfRequestID: [22] },
  })
  expect(cookiesService.get('distributionComponent', 'popupdataTypeOfActionRequest')).toEqual([22])
})

test('a request that is not there any more is said to be gone', async () => {
  const { tap } = await open({
    // Only the detail is answered with nothing; the list still shows the request, so it can be
    // opened.
    prepare: (_, server) => server.answer('MONMonitor_ActionRequest_Detail', () => undefined),
  })
  await tap('CHI TIẾT')
  await screen.findByText('Không tìm thấy chuyến!')
  await tap('OK')
  // The detail page stays open after the message, but offers no decision.
  expect(top.value!.state).toBe('manage-action-request-detail')
  expect(screen.queryByRole('button', { name: 'Đồng ý' })).toBeNull()
})
