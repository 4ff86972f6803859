/*
 * Lets a driver and the office work on the same trip at once. Each entry opens a stop, takes the
 * driver partway through a step, changes the tenant's record behind his back and then lets him
 * finish. It states which messages he is told and, where the step goes through, which action is
 * posted. The two tests at the end follow single cases by hand: a departure that completes the
 * trip, and a stop that is left while it is being read again. The changes are written straight
 * into the records that recordOf finds, so the open screen does not learn of them by itself.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { stopStatus, tripStatus, type DITOMaster } from '@/records/distribution'
import { goBack, goState, top } from '@/services/navigation'
import { pause, renewScreen } from '@/services/unsent'
import { sampleTrips, tripID } from '../../../../../server/data/trips'
import type { Tenant } from '../../../../../server/tenant'
import { answersHeard, driversTrips } from '../../../../../tests/delivery'
import { handOf, type Hand } from '../../../../../tests/lost-posts'
import { openStop } from '../../../../../tests/open-stop'
import { testMeetings } from '../../../../../tests/two-users'

/**
 * Expected where the office has changed the status of the stop itself. Changes to its goods are
 * announced by other texts, which the entries match by pattern.
 */
const changed = 'Trạng thái điểm vừa được thay đổi, vui lòng kiểm tra lại.'

/**
 * Looks up the driver in the sample trips by code, then finds the trip among those that the tenant
 * holds for him. Callers write to the result, so it has to be the tenant's own object and not a
 * copy. A code that is in neither place throws here.
 */
function recordOf(site: Tenant, code: string): DITOMaster {
  const { driver } = sampleTrips.find(trip => trip.code === code)!
  return driversTrips(site, driver).find(({ record }) => record.ID === tripID(code))!.record
}
/** The office gives up a stop, by its place in the trip. */
const cancels = (code: string, place: number) => (site: Tenant) =>
  (recordOf(site, code).ListLocation[place - 1].DITOLocationStatusID = stopStatus.cancelled)
/** The two forms in which a pick-up is given up. */
const choosePoint = ({ choose }: Hand) => choose('HỦY NHẬN HÀNG', /Đại lý Hồng Phúc/)
/**
 * Belongs to the second form, so choosePoint has to come first.
 */
const giveReason = ({ choose }: Hand) => choose('ĐỒNG Ý', 'Kho thiếu hàng')
/**
 * Handed to openStop so that the driver already stands at the stop. The entries that tap 'VÀO' do
 * without it, since there the arrival itself is at stake.
 */
const arrived = { stop: { DITOLocationStatusID: stopStatus.arrived } }

// Twice: what the office has taken away stays refused as long as the form is open.
testMeetings({
  'a delivery that the office has cancelled is not put off': {
    open: () => openStop('HONG-GIAO', 2, arrived),
    async begin({ tap, choose }) {
      // The reason is chosen before the office cancels, and only the confirming tap is left for
      // afterwards.
      await tap('HẸN GIAO')
      await choose('Hẹn giao sau (khác chuyến)', 'Khách vắng mặt')
    },
    meanwhile: cancels('HONG-GIAO', 2),
    send: ['Xác nhận hẹn giao'],
    told: [changed, changed],
  },
  'goods that the office adds are not cancelled unseen': {
    open: () => openStop('HONG-GIAO', 2, arrived),
    begin: ({ choose }) => choose('HỦY GIAO HÀNG', 'Khách từ chối nhận'),
    meanwhile(site) {
      const { ListGroupProduct, ListLocation } = recordOf(site, 'HONG-GIAO')
      // Places count from 1 and the array from 0, so stop 2 is ListLocation[1]. Its first goods
      // line serves as the pattern for the new one.
      const line = ListGroupProduct.find(({ CATLocationToID }) => CATLocationToID === ListLocation[1].LocationID)!
      // The copy differs from its pattern in nothing but the ID, which is how it can count as an
      // added line.
      ListGroupProduct.push({ ...line, ID: 1 })
    },
    send: ({ tap }) => tap('Lưu', 'Đồng ý'),
    told: [/^Hàng hóa vừa được thay đổi.* · Mới thêm$/s],
    posted: { action: { ActionType: 'locationcancel' } },
  },
  'goods that the office has sent here from a later stop are not taken away again': {
    open: () => openStop('HONG-GIAO', 2, arrived),
    // Nothing is begun here. Waiting for this text makes sure that the screen shows the stop as it
    // was before the change.
    begin: () => screen.findByText('Đã đến điểm'),
    meanwhile(site) {
      const { ListGroupProduct, ListLocation } = recordOf(site, 'HONG-GIAO')
      // Skips the first location: here is stop 2, the one that is open, and next is stop 3.
      const [, here, next] = ListLocation
      const line = ListGroupProduct.find(({ CATLocationToID }) => CATLocationToID === next.LocationID)!
      // A line names its destination by location, by name and by stop, so the three fields move
      // together. The line keeps its ID, yet the driver reads 'Mới thêm', because it is new at
      // this stop.
      Object.assign(line, {
        CATLocationToID: here.LocationID,
        LocationToName: here.LocationName,
        OPSLocationID: here.ID,
      })
    },
    send: ({ tap }) => tap('RA', 'Đồng ý'),
    told: [/^Hàng hóa vừa được thay đổi.* · Mới thêm$/s],
    posted: { action: { ActionType: 'locationleave' } },
  },
  'the rest of a stop is given up, though the office has cancelled one of its orders': {
    open: () => openStop('HONG-GIAO', 2, arrived),
    begin: ({ choose }) => choose('HỦY GIAO HÀNG', 'Khách từ chối nhận'),
    // Marks a single line and leaves the others alone, so there is still something to cancel and
    // the action is expected to be posted.
    meanwhile: site => (recordOf(site, 'HONG-GIAO').ListGroupProduct[0].IsCancelDelivery = true),
    send: ({ tap }) => tap('Lưu', 'Đồng ý'),
    told: [/^Hàng hóa vừa được thay đổi.* · Đã hủy$/s],
    posted: { action: { ActionType: 'locationcancel' } },
  },
  'the same at a pick-up, from which the office has taken an order': {
    open: () => openStop('HONG-NHAN', 1, arrived),
    async begin(hand) {
      await choosePoint(hand)
      await giveReason(hand)
    },
    meanwhile(site) {
      const { ListGroupProduct: lines } = recordOf(site, 'HONG-NHAN')
      // The sample trip must have a line for this place. With -1 the splice below would take away
      // the last line instead.
      const place = lines.findIndex(({ LocationToName }) => LocationToName === 'Đại lý Hồng Phúc')
      // The copy is made before the original goes, and it is added at the end so that place still
      // points to the original. With place 0 of three lines, the copy lands at index 3, index 0 is
      // removed, and three remain.
      lines.push({ ...lines[place], ID: 1, OrderID: 1 })
      lines.splice(place, 1)
    },
    send: ({ tap }) => tap('Lưu', 'Đồng ý'),
    told: [/^Hàng hóa vừa được thay đổi.* · Không còn trong chuyến/s],
    posted: { action: { ActionType: 'locationcancelgetbylocationto' } },
  },
  'goods for a chosen place are not cancelled again, once the office has cancelled them all': {
    open: () => openStop('HONG-NHAN', 1, arrived),
    async begin(hand) {
      await choosePoint(hand)
      await giveReason(hand)
    },
    meanwhile(site) {
      // Lines that were cancelled before stay so, and lines for other places are not cancelled.
      // Nothing is left to cancel for the chosen place, so this entry expects two refusals and no
      // posted action.
      for (const line of recordOf(site, 'HONG-NHAN').ListGroupProduct)
        line.IsCancelDelivery ||= line.LocationToName === 'Đại lý Hồng Phúc'
    },
    send: ({ tap }) => tap('Lưu', 'Đồng ý'),
    told: [/ · Đã hủy$/, / · Đã hủy$/],
  },
  'a pick-up that the office has cancelled is not cancelled again': {
    open: () => openStop('HONG-NHAN', 1, arrived),
    async begin(hand) {
      // Both forms are filled in before the office cancels, so only saving remains.
      await choosePoint(hand)
      await giveReason(hand)
    },
    meanwhile: cancels('HONG-NHAN', 1),
    send: ({ tap }) => tap('Lưu', 'Đồng ý'),
    told: [changed, changed],
  },
  'the same if he sees the news behind the first of two forms': {
    open: () => openStop('HONG-NHAN', 1, arrived),
    begin: choosePoint,
    meanwhile: cancels('HONG-NHAN', 1),
    // Here the change reaches the screen between the two forms. The driver can still fill in the
    // second one, and saving is what gets refused.
    async send(hand) {
      await renewScreen()
      await giveReason(hand)
      await hand.tap('Lưu', 'Đồng ý')
    },
    told: [changed],
  },
  'goods that the stock releases while the driver waits are checked at his next try': {
    // The goods start with ConfirmStatusID 0, which makes the first try to leave end in a request
    // to wait.
    open: () => openStop('SO-1', 1, { lines: { ConfirmStatusID: 0 }, stop: { ScheduleRun: 1 } }),
    // The first try has to be turned down and its message closed, or the next try would not start
    // from the stop itself.
    async begin({ tap }) {
      await tap('RA', 'OK')
      await screen.findByText('Vui lòng chờ checker xác nhận bàn giao.')
      await tap('OK')
    },
    // Sets all lines from 0 to 1. No message is expected about this change; the next try simply
    // gets as far as the confirmation.
    meanwhile: site => recordOf(site, 'SO-1').ListGroupProduct.forEach(line => (line.ConfirmStatusID = 1)),
    send: ['RA', 'OK', 'Xác nhận nhận hàng', 'Đồng ý'],
    told: [],
    posted: { action: { ActionType: 'confirmCheckSO' } },
  },
  'a pick-up that the warehouse releases while the driver waits is left at his next try': {
    // With status 2 the driver may not leave yet; the office's change to 3 is what lets him go.
    open: () => openStop('TIEN-PICK', 1, { stop: { DriverConfirmPickStatusID: 2 } }),
    async begin({ tap }) {
      await tap('RA')
      await screen.findByText('Kho chưa thực hiện xác nhận xuất hàng, không thể rời điểm.')
      await tap('OK')
    },
    meanwhile: site => (recordOf(site, 'TIEN-PICK').ListLocation[0].DriverConfirmPickStatusID = 3),
    send: ['RA', 'Đồng ý'],
    told: [],
    posted: { action: { ActionType: 'locationleave' } },
  },
  'goods that the dispatcher lets stay on board while the driver waits are handed over at his next try': {
    // The status is spread in again because this entry needs a further field in stop. Both have to
    // be in the one object for the driver to stand at a hub where he has arrived.
    open: () =>
      openStop('TIEN-7PK', 2, {
        stop: { ...arrived.stop, IsLocationHub: true },
        lines: { StatusKeepInVehicleConfirmID: 1 },
      }),
    // Approval is still at 1, so the first handover is turned down.
    async begin({ tap }) {
      await tap('Xác nhận giao hàng')
      await screen.findByText('Vui lòng chờ điều phối phê duyệt hẹn giao trước.')
      await tap('OK')
    },
    meanwhile: site =>
      recordOf(site, 'TIEN-7PK').ListGroupProduct.forEach(line => (line.StatusKeepInVehicleConfirmID = 3)),
    send: ['Xác nhận giao hàng', 'Đồng ý'],
    told: [],
    posted: { action: { ActionType: 'locationleave' } },
  },
  'what the office adds to them meanwhile is not handed over unseen': {
    open: () =>
      openStop('TIEN-7PK', 2, {
        stop: { ...arrived.stop, IsLocationHub: true },
        lines: { StatusKeepInVehicleConfirmID: 1 },
      }),
    begin: () => screen.findByText('Đã đến điểm'),
    meanwhile(site) {
      const { ListGroupProduct: lines } = recordOf(site, 'TIEN-7PK')
      // Approval comes before the copy, so the added line carries status 3 as well. What the
      // driver is told is then about the line being new and not about a missing approval.
      for (const line of lines) line.StatusKeepInVehicleConfirmID = 3
      lines.push({ ...lines[0], ID: 1 })
    },
    send: ({ tap }) => tap('Xác nhận giao hàng', 'Đồng ý'),
    told: [/^Hàng hóa vừa được thay đổi.* · Mới thêm$/s],
    posted: { action: { ActionType: 'locationleave' } },
  },
  'a stop that the office has cancelled is not arrived at, though the news came while he was asked': {
    open: () => openStop('IT-1', 2),
    begin: ({ tap }) => tap('VÀO'),
    meanwhile: cancels('IT-1', 2),
    // The question from 'VÀO' is still open while the screen is renewed. Agreeing to it afterwards
    // must not post an arrival.
    async send({ tap }) {
      await renewScreen()
      await tap('Đồng ý')
    },
    told: [changed],
  },
  'an arrival at a stop that was left is undone, since nobody has changed anything': {
    open: () =>
      openStop('IT-1', 2, {
        trip: { IsMobileAllowUndoComeIn: true },
        stop: { DITOLocationStatusID: stopStatus.left, IsDockRegisterCancel: true },
      }),
    begin: ({ tap }) => tap('VÀO'),
    // The counterpart to the refusals above: the stop was already left when it was opened, and a
    // status that has not changed since brings no message.
    meanwhile: () => {},
    send: ['Đồng ý'],
    told: [],
    posted: { action: { ActionType: 'locationComeUndo' } },
  },
})

test('who leaves the last stop that is still open has completed his trip, also if the office has closed the others', async () => {
  // The tenant is kept for changing records and answers; the rest of what was opened is what
  // handOf needs.
  const { tenant, ...opened } = await openStop('HONG-GIAO', 2, arrived)
  const { tap } = handOf(opened)
  await tap('RA')
  // Several tenants exist, and the one with calls in its log is the one that this driver uses.
  const trip = recordOf(
    tenant.tenants.find(({ log }) => log.length)!,
    'HONG-GIAO',
  )
  // Closes the stops after the second while the question about leaving is already open, so the
  // screen still believes that they are to come.
  for (const stop of trip.ListLocation.slice(2)) stop.DITOLocationStatusID = stopStatus.left
  // The trip is read before the departure, and after it.
  tenant.answer('Distribution_Item', { fault: 'lost', every: 2, times: 1 })
  await tap('Đồng ý')
  await screen.findByText('Đã hoàn thành chuyến !!!')
  await answersHeard()
  await waitFor(() => expect(top.value?.state).toBe('distribution_accept'))
  // Reads the record that was fetched before the departure, which shows that the completion has
  // reached the tenant's data and not just the screen.
  expect(trip.StatusOfDITOMasterID).toBe(tripStatus.completed)
})

test('who goes back while a stop is read again is not followed by its message', async () => {
  const { tenant, ...opened } = await openStop('TIEN-PICK', 1)
  const { tap, type } = handOf(opened)
  // A stop's ID is its trip's ID times 100 plus its place: the first stop of a trip 7 would be
  // 701.
  const stop = { ID: tripID('TIEN-PICK') * 100 + 1 }
  // Visited first so that going back from the stop leads to this screen, where the trip's tools
  // are.
  goState('distribution_status')
  await screen.findByRole('button', { name: 'Công cụ của chuyến' })
  goState('distribution_showStatusLocation', stop)
  await screen.findByRole('button', { name: 'RA' })
  await answersHeard()
  // Slows only the next reading of the trip, which the tap on 'RA' sets off. The driver goes back
  // while it is under way.
  tenant.answer('Distribution_Item', { fault: 'late', seconds: 1, times: 1 })
  await tap('RA')
  goBack()
  await tap('Công cụ của chuyến', 'Ghi chú chuyến', 'Sửa')
  await type(await screen.findByRole('textbox'), 'Giao cửa sau')
  // Longer than the delay of one second, so the late answer has arrived by the time the text box
  // is looked at. The note must still be there as typed.
  await pause(1200)
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Giao cửa sau')
})
