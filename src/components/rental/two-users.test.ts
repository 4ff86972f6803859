import { screen, waitFor } from '@testing-library/dom'
import { shiftStatus, type ItemRental } from '@/records/rental'
import { shiftsOf } from '../../../server/data/rental-shifts'
import type { Tenant } from '../../../server/tenant'
import type { Hand } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'
import { testMeetings } from '../../../tests/two-users'

const newest = (site: Tenant) => site.data(shiftsOf).at(-1)!.record
const running: Partial<ItemRental> = { StatusID: shiftStatus.running, DOStart: 15, Note5: 'Đi đường vòng' }
const prepare = (site: Tenant) => void Object.assign(newest(site), running)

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
    meanwhile: site => void (newest(site).DOStart = 20),
    told: [/^Chuyến vừa được thay đổi.* N\/g đầu ngày: 20 phút$/],
    posted: { action: { ActionType: 'editDO', Item: { DOStart: 25 } } },
  },
  'minutes that are taken back after a lost answer are as before': {
    ...minutes,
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
    meanwhile: site => Object.assign(newest(site), { StatusID: shiftStatus.completed, DOEnd: 45 }),
    told: [],
    posted: { action: { ActionType: 'editDO', Item: { DOStart: 25, DOEnd: 45 } } },
  },
  'minutes of a shift that a colleague has approved stay, however often one tries': {
    ...minutes,
    meanwhile: site => void (newest(site).StatusID = shiftStatus.approved),
    told: [isChanged, isChanged],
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
    meanwhile: site => void (newest(site).Note5 = 'Kẹt xe'),
    send: ['Lưu'],
    told: [],
    posted: { action: { ActionType: 'editNote5', Item: { Note5: 'Kẹt xe' } } },
  },
})
