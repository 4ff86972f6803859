/*
 * Lets two users meet over the same shift: one has a step open on the screen while the other's
 * change is written straight into the server's data. Each entry gives the screen, how the step
 * begins, the change made meanwhile and the sending, then the messages expected and, where the
 * step may go through, the action posted. The sales staff's entries share `minutes`, the driver's
 * prepare a shift of their own. They exercise the fresh read in `act`, which decides between
 * refusing, telling and posting.
 */
import { screen, waitFor } from '@testing-library/dom'
import { shiftStatus, type ItemRental } from '@/records/rental'
import { renewScreen } from '@/services/unsent'
import { shiftsOf } from '../../../server/data/rental-shifts'
import type { Tenant } from '../../../server/tenant'
import type { Hand } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'
import { inTurn, testMeetings } from '../../../tests/two-users'

const newest = (site: Tenant) => site.data(shiftsOf).at(-1)!.record
const running: Partial<ItemRental> = { StatusID: shiftStatus.running, DOStart: 15, Note5: 'Đi đường vòng' }
const prepare = (site: Tenant) => void Object.assign(newest(site), running)

/** All of the day is behind the driver but its end. */
const evening = {
  ETDRequest: '2027-01-01T01:00:00Z',
  ETARequest: '2027-01-01T09:00:00Z',
  ETA: '2027-01-01T10:00:00Z',
  CUSDriverID: 7002,
  DateStart: null,
  DateEnd: null,
  IsMobileTruckRentalTripConstraintPODComplete: false,
}

const enterMinutes = async ({ type }: Hand, text: string) =>
  type(await waitFor(() => document.querySelector<HTMLElement>('[role=dialog] input')!), text)
/** The sales staff correct the minutes of overtime. */
const minutes = {
  open: () => openApp('rental_sale_vehicle', { as: 'vendor', prepare }),
  async begin(hand: Hand) {
    await hand.tap('Sửa')
    await enterMinutes(hand, '25')
  },
  send: ['Đồng ý'],
}
const isChanged = 'Trạng thái chuyến vừa được thay đổi, vui lòng kiểm tra lại.'

testMeetings({
  'minutes that the driver has changed meanwhile are told once, then replaced': {
    ...minutes,
    // 20 is neither the 15 seen nor the 25 entered, so `act` tells it and remembers it in `told`.
    // At the next attempt it is known, and 25 replaces it without another message.
    meanwhile: site => void (newest(site).DOStart = 20),
    told: [/^Chuyến vừa được thay đổi.* N\/g đầu ngày: 20 phút$/],
    posted: { action: { ActionType: 'editDO', Item: { DOStart: 25 } } },
  },
  'minutes that are taken back after a lost answer are as before': {
    ...minutes,
    // The post whose answer is lost has put 25 on the server. Taking it back enters 15, which
    // equals the value first seen, but counts as an entry because the field was sent before.
    // Otherwise 25 would stay.
    async begin(hand, tenant) {
      await minutes.begin(hand)
      tenant.answer('writes', { fault: 'lost', times: 1 })
      await hand.tap('Đồng ý', 'OK')
      await enterMinutes(hand, '15')
    },
    meanwhile: site => void (newest(site).DOEnd = 45),
    told: [],
    posted: { action: { ActionType: 'editDO', Item: { DOStart: 15, DOEnd: 45 } } },
  },
  'minutes are corrected although the driver has ended his shift meanwhile': {
    ...minutes,
    // An ended shift may still be corrected, unlike an approved one. `DOEnd` wasn't entered, so
    // the 45 just read goes out.
    meanwhile: site => Object.assign(newest(site), { StatusID: shiftStatus.completed, DOEnd: 45 }),
    told: [],
    posted: { action: { ActionType: 'editDO', Item: { DOStart: 25, DOEnd: 45 } } },
  },
  'minutes of a shift that a colleague has approved stay, however often one tries': {
    ...minutes,
    meanwhile: site => void (newest(site).StatusID = shiftStatus.approved),
    told: [isChanged, isChanged],
  },
  'minutes that a colleague has changed go back to what they were if the user wants it so': {
    ...minutes,
    meanwhile: site => void (newest(site).DOStart = 20),
    send: inTurn(
      ({ tap }) => tap('Đồng ý'),
      async hand => {
        // 15 is again the value first seen. The first attempt with 25 makes it count as an entry,
        // so it overwrites the 20.
        await enterMinutes(hand, '15')
        await hand.tap('Đồng ý')
      },
    ),
    told: [/ N\/g đầu ngày: 20 phút$/],
    posted: { action: { ActionType: 'editDO', Item: { DOStart: 15 } } },
  },
  'minutes of an approved shift stay, even if the screen still shows their button': {
    open: minutes.open,
    begin: () => screen.findByRole('button', { name: 'Sửa' }),
    meanwhile: site => void (newest(site).StatusID = shiftStatus.approved),
    // The form opens after the approval, but `now` gives it the status that the screen had
    // offered. `act` thus sees a shift that was waiting and no longer is, and refuses.
    async send(hand) {
      await minutes.begin(hand)
      await hand.tap('Đồng ý')
    },
    told: [isChanged],
  },
  'a time that is there by the time the driver agrees is not recorded again': {
    open: () =>
      openApp('rental_driver_vehicle', {
        as: 'driver',
        prepare: site => void Object.assign(newest(site), running, { ETDRequest: null }),
      }),
    begin: ({ tap }) => tap('Giờ xuất phát'),
    meanwhile: site => void (newest(site).ETDRequest = new Date().toISOString()),
    async send({ tap }) {
      // Even with the new time loaded behind it, the open question belongs to the shift as seen
      // before and must be refused.
      await renewScreen()
      await tap('Đồng ý')
    },
    told: [isChanged],
  },
  'a shift that has ended meanwhile gets no more times': {
    open: () =>
      openApp('rental_driver_vehicle', {
        as: 'driver',
        prepare: site => void Object.assign(newest(site), running, { ETDRequest: null }),
      }),
    begin: ({ tap }) => tap('Giờ xuất phát'),
    // The screen isn't renewed here, so the change comes to light when `act` reads the shift
    // again.
    meanwhile: site => void (newest(site).StatusID = shiftStatus.approved),
    send: ['Đồng ý'],
    told: [isChanged],
  },
  'a shift that ends while its driver is asked whether to end it is not ended again': {
    open: () =>
      openApp('rental_driver_vehicle', {
        as: 'driver',
        prepare: site => void Object.assign(newest(site), running, evening),
      }),
    async begin({ tap }) {
      await tap('Giờ kết thúc làm việc')
      await screen.findByText('Bạn có muốn hoàn tất chuyến?')
    },
    meanwhile: site => void (newest(site).StatusID = shiftStatus.completed),
    async send({ tap }) {
      await renewScreen()
      await tap('Đồng ý')
      await screen.findByText('Công tác qua đêm')
      await tap('Đồng ý')
      await screen.findByText('Số KM kết thúc')
      await tap('Đồng ý')
    },
    told: [isChanged],
  },
  'a note that the driver only looks at stays as somebody else has written it': {
    open: () =>
      openApp('rental_driver_vehicle', {
        as: 'driver',
        prepare: site => void Object.assign(newest(site), running, { Note5: null }),
      }),
    async begin({ tap }) {
      await tap('Sửa')
      await screen.findByRole('textbox')
    },
    // The empty note was left as seen, so it is no entry: `act` sends 'Kẹt xe' from the fresh
    // record instead of blanking it.
    meanwhile: site => void (newest(site).Note5 = 'Kẹt xe'),
    send: ['Lưu'],
    told: [],
    posted: { action: { ActionType: 'editNote5', Item: { Note5: 'Kẹt xe' } } },
  },
})
