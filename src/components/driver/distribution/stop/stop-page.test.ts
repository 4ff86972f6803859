/*
 * Drives the pages of a stop through the whole app as a driver would, by clicking buttons and
 * waiting for texts, and then checks what reached the test server. Most cases go through openStop,
 * which changes the running trip, one of its stops or the general settings before the page opens.
 * The last two open other pages directly. Because the pages load and answer asynchronously, each
 * step waits for a text or button of the new state before the next one relies on it.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, tripStatus, type DITOLocation, type DITOMaster } from '@/records/distribution'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { settings } from '../../../../../server/operations/general/general'
import type { Tenant } from '../../../../../server/tenant'
import { postedActions, runningTrip } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

/** The first delivery of the trip that `driver` runs; both pick-ups are behind him. */
const ID = 10100103

/**
 * Fields to lay over the prepared data; whatever is left out keeps the value that the test
 * server's data already has.
 */
interface Change {
  trip?: Partial<DITOMaster>
  stop?: Partial<DITOLocation>
  settings?: SysSetting
}

/**
 * Opens the page of the stop ID within the running trip, with the given changes applied.
 */
function openStop(change: Change = {}) {
  function prepare(tenant: Tenant) {
    const { record } = runningTrip(tenant)
    apiService.setIDDITOMaster(record.ID)
    Object.assign(record, change.trip)
    // The stop must belong to the running trip: if ID were not in its list, find would give
    // undefined and Object.assign would throw. An absent change is harmless, since Object.assign
    // skips undefined sources.
    Object.assign(
      record.ListLocation.find(stop => stop.ID === ID)!,
      change.stop,
    )
    Object.assign(tenant.data(settings), change.settings)
  }
  return openApp('distribution_showStatusLocation', { as: 'driver', params: { ID }, prepare })
}

/**
 * Looks only at the page's title, because the same words may also stand elsewhere on the page.
 */
const isHere = (title: string) => screen.findByText(title, { selector: 'header h1' })

test('a driver arrives, sees what he delivers, and leaves for the board', async () => {
  const { tenant, user } = await openStop()
  await user.click(await screen.findByRole('button', { name: 'VÀO' }))
  await user.click(await screen.findByText('Đồng ý'))
  await screen.findByText('Đã đến điểm')
  expect(screen.getByRole('button', { name: 'VÀO' })).toHaveProperty('disabled', true)
  expect(tenant.calls('Distribution_ActionRequest_List')[0]).toMatchObject({ DITOMasterID: 101001, OPSLocationID: ID })

  await user.click(screen.getByRole('button', { name: 'RA' }))
  await user.click(await screen.findByText('Đồng ý'))
  await screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao')
  // For arrays toMatchObject also compares the length, so exactly these two actions may be posted,
  // in this order. Two of the five stops count as complete because both pick-ups are done.
  expect(postedActions(tenant)).toMatchObject([
    {
      ActionType: 'locationcome',
      OPSLocationID: ID,
      StandID: 0,
      DataLogCheckBug: { TotalLocation: 5, TotalLocationComplete: 2 },
    },
    { ActionType: 'locationleave' },
  ])
})

test('the call stands above all lists, and what takes the delivery away behind all other buttons', async () => {
  await openStop({ stop: { OTPRun: 1 } })
  const call = await screen.findByRole('button', { name: /^GỌI ĐIỆN/ })
  // compareDocumentPosition returns a bit mask, so & picks out the one bit that says the element
  // comes after the call button. A result of 0 is falsy and fails the check for that table.
  const follows = (element: Element) => call.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_FOLLOWING
  expect(screen.getAllByRole('table').every(follows)).toBe(true)
  // Reads the children in document order, so the comparison covers the sequence of the buttons as
  // well as their presence.
  const buttons = [...document.querySelector('.buttons')!.children].map(({ textContent }) => textContent!.trim())
  expect(buttons).toEqual(['XÁC NHẬN COD', 'HẸN GIAO', 'NHẬP MÃ XÁC NHẬN GIAO HÀNG', 'HỦY GIAO HÀNG'])
})

test('an arrival is taken back by the button that made it', async () => {
  // The stop starts out as arrived, so pressing VÀO asks whether to undo the arrival and posts
  // locationComeUndo instead of locationcome.
  const { tenant, user } = await openStop({
    trip: { IsMobileAllowUndoComeIn: true },
    stop: { DITOLocationStatusID: stopStatus.arrived, IsDockRegisterCancel: true },
  })
  await user.click(await screen.findByRole('button', { name: 'VÀO' }))
  await screen.findByText('Bạn có chắc muốn hoàn tác vào điểm?')
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText('Chưa đến điểm')
  expect(postedActions(tenant)).toMatchObject([{ ActionType: 'locationComeUndo' }])
})

const checksSerials = { IsMobileTruckDriverApplySerialManagement_WhenLocationCome: true }

test('missing serial numbers warn before an arrival', async () => {
  // Only a warning: after Tiếp tục the usual question about the arrival still follows.
  const { user } = await openStop({ trip: checksSerials, stop: { IsMissingSerial: true } })
  await user.click(await screen.findByRole('button', { name: 'VÀO' }))
  await user.click(await screen.findByText('Tiếp tục'))
  await screen.findByText('Xác nhận đến điểm?')
})

test('serial numbers that only the warehouse can add end the arrival', async () => {
  const { tenant, user } = await openStop({
    trip: checksSerials,
    stop: { IsMissingSerial: true, IsMissingSerialKVW: true },
  })
  await user.click(await screen.findByRole('button', { name: 'VÀO' }))
  await screen.findByText('Không thể vào điểm')
  await user.click(screen.getByText('OK'))
  // Closing the message must not post an arrival, so the list has to be empty.
  expect(postedActions(tenant)).toEqual([])
})

test('a call to the contact of an order is noted on the server', async () => {
  const { tenant, user } = await openStop({
    settings: { IsMobileTruckShowOrderGroup: true, IsMobileTruckShowOrderGroupContact: true },
  })
  await user.click(await screen.findByText(/^SĐT: 0908/))
  const call = {
    ActionType: 'callSalesman',
    OPSLocationID: ID,
    CATLocationID: expect.any(Number),
    InputString: expect.stringMatching(/^0908/),
    Lat: null,
  }
  // The click brings up no text to wait for, so the check is repeated until the action has been
  // posted.
  await waitFor(() => expect(postedActions(tenant)).toMatchObject([call]))
  // toMatchObject ignores additional fields, so the absence of this one needs a check of its own.
  expect(postedActions(tenant)[0]).not.toHaveProperty('OPSLocationDate')
})

test('the driver chooses whom he calls among those who placed the orders', async () => {
  const { user } = await openStop({
    settings: { IsMobileTruckShowOrderGroupContact: true },
    trip: { IsMobileUsingContactOrder: true },
    stop: { ListContact: [{ ContactName: 'Chị Tư' }, { ContactName: 'Anh Ba', ContactTelNo: '0901' }] },
  })
  // The first contact, Chị Tư, has no number, hence this text until Anh Ba is chosen and his 0901
  // becomes the button.
  await screen.findByText('Không có SĐT')
  await user.click(screen.getByRole('button', { name: /Nhân viên bán hàng/ }))
  await user.click(await screen.findByRole('option', { name: /Anh Ba/ }))
  await screen.findByRole('button', { name: '0901' })
})

test('a trip that has ended meanwhile gives way to the accepted ones, with its rating', async () => {
  // The trip is already completed when the stop opens, so the app has to leave the page by itself;
  // no click is made here.
  await openStop({
    trip: { StatusOfDITOMasterID: tripStatus.completed },
    settings: { IsMobileAllowDriverRatingTripComplete: true },
  })
  await isHere('Đã nhận lệnh')
  await screen.findByText(/đã hoàn thành$/)
  expect(apiService.getRunning()).toBe(false)
})

test('an unread message of the fleet comes before the stop', async () => {
  const { user } = await openStop({ trip: { IsMobileConstraintReadNotifyFromFleet: true } })
  await screen.findByText('Có tin nhắn chưa đọc từ đội xe')
  expect(screen.queryByText('Đại lý Minh Phát')).toBeNull()
  await user.click(screen.getByText('OK'))
  // Waits until the title is no longer that of the running trip, without fixing which page comes
  // next.
  await waitFor(() => expect(document.querySelector('header h1')?.textContent).not.toBe('Chuyến đang chạy'))
})

test('a stop of a trip that is over shows neither its state nor the notes and the foot of a running one', async () => {
  await openApp('distribution_ran_detail', { as: 'driver', params: { ID: 10102202, masterId: 101022 } })
  await screen.findByText('Giao hàng tại')
  // Comparing the whole array checks both that there are exactly two such buttons and that each is
  // disabled.
  expect(
    screen.getAllByRole('button', { name: /^(VÀO|RA)$/ }).map(button => (button as HTMLButtonElement).disabled),
  ).toEqual([true, true])
  // queryByText gives null for a missing text, where getByText would throw. The wait for 'Giao
  // hàng tại' above keeps this from passing on a page that is still empty.
  for (const text of ['XEM PHÍ TRẠM', 'Người liên hệ', /Trạng thái/]) expect(screen.queryByText(text)).toBeNull()
})

test('a trip is started from its detail, unless another one runs', async () => {
  // Pausing the running trip clears the way for starting 101021. void discards the value of the
  // assignment, so the function returns nothing.
  const pause = (tenant: Tenant) => void (runningTrip(tenant).state = 'paused')
  const { user } = await openApp('distribution_detail', { as: 'driver', params: { masterId: 101021 }, prepare: pause })
  await user.click(await screen.findByText('BẮT ĐẦU'))
  await screen.findByPlaceholderText('Nhập tên điểm nhận, điểm giao')
  expect(apiService.getIDDITOMaster()).toBe(101021)
})
