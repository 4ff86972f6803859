/*
 * Plays a driver who enters container and seal numbers at a stop, against a simulated server. A
 * test opens a stop or an accepted trip, works the page by its Vietnamese captions through the
 * helper `hand`, and then checks the screen and the posted `UpdateOrderCont` actions. Server
 * faults and edits by others are set up before the tap they should meet, so the order of steps
 * within a test matters.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import { stopStatus } from '@/records/container'
import { goState } from '@/services/navigation'
import { mgr } from '@/services/session/sign-in-client'
import { checkDigit } from '../../../../../server/container-actions/numbers'
import {
  openAccepted,
  openContainerStop,
  postedForContainers,
  runningContainer,
  type Change,
} from '../../../../../tests/container'

/**
 * The form refuses a driver's tap while the stop's status is not above `planned`, so tests that
 * open it by hand start from here.
 */
const arrived = { COTOLocationStatusID: stopStatus.arrived }
const field = (caption: string) => screen.findByLabelText<HTMLInputElement>(caption)
const enter = 'THÊM SỐ CONT/SEAL/SỐ TẤN'

const hand = ({ tenant, user }: Pick<Awaited<ReturnType<typeof openContainerStop>>, 'tenant' | 'user'>) => ({
  tenant,
  user,
  // Taps one after the other, waiting for each button to appear. Where several share a caption,
  // the last in the document is taken, which matters when a dialog repeats a caption of the page
  // behind it.
  async tap(...names: string[]) {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  },
  // Clears the field first: without that the text would be appended to a number already there.
  async type(caption: string, text: string) {
    await user.clear(await field(caption))
    await user.type(await field(caption), text)
  },
  // Other actions may be posted for the same containers, as on arrival, so only saves of numbers
  // are kept.
  posts: () =>
    postedForContainers(tenant).filter(({ ActionType }) => ActionType === 'UpdateOrderCont') as {
      ListContainer?: object[]
      IsSaveContNotValid?: boolean
    }[],
})
const open = async (change: Change) => hand(await openContainerStop(3, change))

test('a number against the international rule is saved when the driver is sure of it', async () => {
  // Shows why the number typed below is wrong: the check digit of CSQU305438 is 3, but the driver
  // enters 4 as the last digit.
  expect(['CSQU305438', 'TCLU470021'].map(checkDigit)).toEqual([3, 1])
  const { tap, type, posts } = await open({ stop: arrived })
  await tap(enter)
  await type('SỐ CONT', 'csqu3054384')
  await type('SỐ SEAL 3', 'vn 9')
  await tap('Lưu')
  await screen.findByText(/sai định dạng so với quy tắc quốc tế/)
  await tap('Hủy')
  // Declining the question makes the save return false, and the form stays open with the text as
  // it was typed.
  expect((await field('SỐ CONT')).value).toBe('csqu3054384')
  await tap('Lưu', 'Đồng ý')
  await screen.findByText('CSQU3054384')
  // Two taps on "Lưu" post false each, as the question was declined the first time. Only the
  // consent after the second repeats the save with true.
  expect(posts().map(({ IsSaveContNotValid }) => IsSaveContNotValid)).toEqual([false, false, true])
  const [sent] = posts()[2].ListContainer!
  // Capitals are for display only: the typed lower case is posted. `Booking` shows that the whole
  // container goes to the server, not just its numbers.
  expect(sent).toMatchObject({ ID: 91000, ContainerNo: 'csqu3054384', SealNo3: 'vn 9', Booking: 'BK91000' })
  // `lines` is added by the stop and is no part of the record, so `copiesOf` strips it.
  expect(sent).not.toHaveProperty('lines')
})

test('a number that the server refuses without a text is not taken for saved', async () => {
  const { tenant, tap, type } = await open({ stop: arrived })
  await tap(enter)
  await type('SỐ CONT', 'csqu3054384')
  // The reply has a code and no message. The question must come from the code alone, and declining
  // it must not count as a save.
  tenant.answer('Container_Action', () => ({ ErrorCode: 'ContNotValid' }))
  await tap('Lưu', 'Hủy')
  expect((await field('SỐ CONT')).value).toBe('csqu3054384')
})

test('what was typed stays until the server has it, and never shows before', async () => {
  const { tenant, tap, type } = await open({ stop: arrived })
  await tap(enter)
  await type('SỐ SEAL 2', 'VN2')
  // `times: 1` limits the fault to the next post, so the second round meets its own fault and not
  // the first one's.
  for (const fault of ['refused', 'cut'] as const) {
    tenant.answer('Container_Action', { fault, times: 1 })
    await tap('Lưu', 'OK')
    expect((await field('SỐ SEAL 2')).value).toBe('VN2')
  }
  await tap('Hủy bỏ')
  // The text lived only in the form's copies, so closing the form without a save leaves no trace
  // of it on the page.
  expect(screen.queryByText('VN2')).toBeNull()
})

test('what was entered elsewhere since the form was opened stays, or is told', async () => {
  const { tenant, tap, type, posts } = await open({ stop: arrived })
  // This is the server's own record. Changing it below acts like an edit by somebody else while
  // the form is open.
  const [container] = runningContainer(tenant.tenants.find(({ id }) => id === mgr.getTenantID())!).record.ListContainer
  await tap(enter)
  await type('SỐ SEAL 2', 'VN2')
  // The two fields take different paths: the untouched container number is taken over silently,
  // while the seal clashes with the typed VN2 and has to be told.
  Object.assign(container, { ContainerNo: 'CSQU3054383', SealNo2: 'OLD' })
  await tap('Lưu')
  await screen.findByText(/^Số cont\/seal vừa được thay đổi.*SỐ SEAL 2: OLD$/s)
  // The news comes before the post, so the driver can still decide whether his VN2 should replace
  // OLD.
  expect(posts()).toEqual([])
  // A corrected number goes over his own one, whose answer was lost, without a word.
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  // The first OK closes the news. The next save posts VN2, since news is told only once; its
  // answer is lost, and the last OK closes that error.
  await tap('OK', 'Lưu', 'OK')
  await type('SỐ SEAL 2', 'VN3')
  await tap('Lưu')
  await screen.findByText('VN3')
  const sent = (SealNo2: string) => ({ ListContainer: [{ ContainerNo: 'CSQU3054383', SealNo2 }] })
  // Both posts carry the other person's container number. Had the form sent its old copy, that
  // number would have been wiped out.
  expect(posts()).toMatchObject([sent('VN2'), sent('VN3')])
})

test('a save whose answer comes late is not undone by the next one', async () => {
  const { tenant, tap, type, posts } = await open({ stop: arrived })
  await tap(enter)
  await type('SỐ SEAL 1', 'NEW1')
  tenant.answer('Container_Action', { fault: 'late', seconds: 0.5, times: 1 })
  // Closes the form while the first save is still under way and opens a new one, whose copies do
  // not have NEW1 yet.
  await tap('Lưu', 'Hủy bỏ', enter)
  await type('SỐ SEAL 2', 'NEW2')
  // The open form follows the trip: the untouched seal 1 fills in once the late save has arrived,
  // and the typed seal 2 stays.
  await waitFor(async () => expect((await field('SỐ SEAL 1')).value).toBe('NEW1'))
  await tap('Lưu')
  // A save sends whole containers, so an outdated seal 1 in this post would undo NEW1.
  await waitFor(() => expect(posts()[1]).toMatchObject({ ListContainer: [{ SealNo1: 'NEW1', SealNo2: 'NEW2' }] }))
})

test('numbers are read from photos; one that did not go up is sent again', async () => {
  const { tenant, tap } = await open({ stop: arrived })
  await tap(enter)
  // No photo was taken, so the scan ends before anything is uploaded.
  vi.mocked(takePhoto).mockResolvedValueOnce(undefined)
  await tap('Chụp SỐ CONT')
  expect(tenant.calls('App_UploadFileContOrSeal')).toEqual([])

  tenant.answer('App_UploadFileContOrSeal', { fault: 500, times: 1 })
  // Forgets the call above, so that the count below covers this scan alone.
  vi.mocked(takePhoto).mockClear()
  await tap('Chụp SỐ CONT', 'OK')
  tenant.answer('App_UploadFileContOrSeal', () => 'CSQU3054383')
  await tap('Xác nhận')
  await waitFor(async () => expect((await field('SỐ CONT')).value).toBe('CSQU3054383'))
  // The second upload reuses the photo already taken; the driver need not take another.
  expect(takePhoto).toHaveBeenCalledOnce()

  // The server found no number. That is no error, and the field must keep what it had.
  tenant.answer('App_UploadFileContOrSeal', () => undefined)
  await tap('Chụp SỐ SEAL 1')
  // Three uploads by now: the failed one, its repeat, and the seal.
  await waitFor(() => expect(tenant.calls('App_UploadFileContOrSeal')).toHaveLength(3))
  expect((await field('SỐ SEAL 1')).value).toBe('VN637000')
  expect(tenant.calls('App_UploadFileContOrSeal').map(form => (form as FormData).get('type'))).toEqual([
    'container',
    'container',
    'seal',
  ])

  // What a gateway says is no number.
  tenant.answer('App_UploadFileContOrSeal', () => new Response('<html>'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await tap('Chụp SỐ SEAL 1')
  await screen.findByText(/Không xác định/)
  expect((await field('SỐ SEAL 1')).value).toBe('VN637000')
})

test.each<[string, Change, string]>([
  ['without containers', { trip: { ListContainer: [] }, stop: arrived }, 'Không tìm thấy cont ở điểm này!'],
  ['before the arrival', {}, 'Cần tới điểm mới thực hiện được thao tác này!!!'],
])('%s there is nothing to enter', async (_, change, text) => {
  // The rows meet the two refusals of `inputInfomation`, which looks for containers first and for
  // the status second.
  const { tap } = await open(change)
  await tap(enter)
  await screen.findByText(text)
})

test('an arrival that lacks the number gets it', async () => {
  const { tap, type, posts } = await open({
    trip: { ListContainer: [{ ID: 1, IsContSwapped: true }] },
    stop: { IsBreakRomooc: true },
    settings: { IsMobileContConstraintContainerNoEndTrip: true },
  })
  // The entry button is not tapped here: the arrival itself opens the form, and goes on once the
  // numbers are saved.
  await tap('VÀO', 'Đồng ý', 'OK')
  await type('SỐ CONT', 'CSQU3054383')
  await tap('Lưu')
  await screen.findByText('CSQU3054383')
  expect(posts()).toHaveLength(1)
})

test('where the driver may not change them, he sees them', async () => {
  const { tap } = await open({ trip: { IsMobileContNotAllowInputContainerInfo: true }, stop: arrived })
  await tap('XEM SỐ CONT/SEAL/SỐ TẤN')
  await screen.findByText('Xem số Cont/Seal')
  // A locked form has neither input fields nor a save button, only one to close it.
  expect([screen.queryByRole('textbox'), screen.queryByText('Lưu')]).toEqual([null, null])
})

test('before the start all containers of a trip are numbered', async () => {
  const { tenant, user, masterID } = await openAccepted(1, {
    settings: { IsContConstraintInputContainerNoWhenStartTrip: true },
  })
  goState('container_detail', { masterID })
  // There is no container stop yet, so `hand` gets the tenant and user of the accepted trip
  // instead.
  const { tap, type, posts } = hand({ tenant, user })
  await tap('THÊM SỐ CONT/SEAL/SỐ TẤN')
  await type('SỐ SEAL 2', 'VN2')
  await tap('Lưu')
  await screen.findByText('VN2')
  expect(posts()).toHaveLength(1)
})
