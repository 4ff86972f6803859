/*
 * Drives the rental screens against a test server whose answers have been cut down, and checks
 * what the app posts all the same. Each row pairs a title with a scenario, which prepares shifts
 * in the server's data, replaces or trims the answer for a single shift, clicks through the
 * dialogs and compares the recorded actions. The sales staff's scenario corrects an ended shift,
 * the driver's two bring a running one to its end. What the single answer lacks has to come from
 * the list or from the shift that the screen holds.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { shiftStatus, type ItemRental } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { goState } from '@/services/navigation'
import { shiftsOf } from '../../../server/data/rental-shifts'
import { operations } from '../../../server/operations/index'
import { handOf } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'

/**
 * `toMatchObject` also compares the length of an array, so a second action of the same side makes
 * an expectation of one fail.
 */
const posts = (tenant: TestTenant, side: 'Driver' | 'Sale') =>
  (tenant.calls(`Mobile_${side}_VehicleRental_Action`) as { action: { ActionType: string; Item: ItemRental } }[]).map(
    ({ action }) => action,
  )
const typeMinutes = async ({ type }: ReturnType<typeof handOf>, text: string) =>
  type(await waitFor(() => document.querySelector<HTMLElement>('[role=dialog] input')!), text)

/** Other companies' servers answer no more than they have to. */
test.each<[string, () => Promise<void>]>([
  [
    'the sales staff correct an ended shift, though the server answers only the running one by itself',
    async () => {
      const { tenant, user } = await openApp('rental_sale_vehicle', {
        as: 'vendor',
        prepare(site, server) {
          const [past, running] = site.data(shiftsOf).slice(-2)
          past.record.StatusID = shiftStatus.completed
          running.record.StatusID = shiftStatus.running
          const item = 'Mobile_Sale_VehicleRental_Item'
          // Whatever ID is asked for, the operation sees null and answers the running shift. The
          // ended one can then be had from the list alone.
          server.answer(item, request => operations[item]!({ ...request, body: { ID: null } }))
        },
      })
      const hand = handOf({ user })
      const past = tenant.tenants[0].data(shiftsOf).at(-2)!.record
      await user.click(await screen.findByRole('tab', { name: 'ĐÃ CHẠY' }))
      const card = (await screen.findByText(past.Code!)).closest('.card')!
      await user.click([...card.querySelectorAll('button')].find(({ textContent }) => textContent === 'Sửa')!)
      await typeMinutes(hand, '25')
      await hand.tap('Đồng ý')
      // The ID tells the two prepared shifts apart: a post built from the single answer would
      // carry that of the running one.
      await waitFor(() => expect(posts(tenant, 'Sale')).toMatchObject([{ Item: { ID: past.ID, DOStart: 25 } }]))
    },
  ],
  [
    'a shift ends with its dinner break, which only the plan has',
    async () => {
      const item = 'Mobile_Driver_VehicleRental_Item'
      const evening = {
        ETDRequest: '2027-01-01T01:00:00Z',
        ETARequest: '2027-01-01T09:00:00Z',
        ETA: '2027-01-01T10:00:00Z',
      }
      const { tenant, user } = await openApp('rental_driver_vehicle', {
        as: 'driver',
        prepare(site, server) {
          const { record } = site.data(shiftsOf).at(-1)!
          Object.assign(record, { StatusID: shiftStatus.running, ...evening, DateStart: null, DateEnd: null })
          Object.assign(record, { IsMobileTruckRentalTripConstraintPODComplete: false })
          // The reply loses its dinner times even after they are recorded, so `withDinner` has to
          // fill them in from the shift the screen holds.
          server.alter<ItemRental>(item, reply => ({ ...reply, DateStart: null, DateEnd: null }))
        },
      })
      const { tap } = handOf({ user })
      await tap('Đi ăn tối', 'Thời gian bắt đầu', 'Đồng ý')
      await waitFor(() => expect(screen.getByRole('dialog').textContent).toMatch(/\d\d:\d\d/))
      await tap('Thời gian kết thúc', 'Đồng ý')
      await screen.findByText('Công tác qua đêm')
      await tap('Đồng ý')
      await screen.findByText('Số KM kết thúc')
      await tap('Đồng ý')
      // A null fails here, so both times must have survived the trimmed reply.
      const dinner = { DateStart: expect.any(String) as string, DateEnd: expect.any(String) as string }
      await waitFor(() => expect(posts(tenant, 'Driver')).toMatchObject([{ ActionType: 'complete', Item: dinner }]))
    },
  ],
  [
    'a shift that has ended over a lost answer is found, though the driver looks at another month',
    async () => {
      const { tenant, user } = await openApp('rental_driver_vehicle', {
        as: 'driver',
        prepare(site, server) {
          const { record } = site.data(shiftsOf).at(-1)!
          const evening = {
            ETD: new Date().toISOString(),
            ETARequest: '2027-01-01T09:00:00Z',
            ETA: '2027-01-01T10:00:00Z',
          }
          Object.assign(record, { StatusID: shiftStatus.running, ...evening, DateStart: null, DateEnd: null })
          Object.assign(record, { IsMobileTruckRentalTripConstraintPODComplete: false })
          const item = 'Mobile_Driver_VehicleRental_Item'
          server.answer(item, request => operations[item]!({ ...request, body: { ID: null } }))
        },
      })
      // Months count from 0, so this is May 2026. `find` must not search that period for the
      // running shift but the days around its ETD.
      apiService.setTimeFilter(new Date(2026, 4, 1), new Date(2026, 4, 31))
      goState('rental_driver_vehicle')
      const { tap } = handOf({ user })
      await tap('Giờ kết thúc làm việc', 'Đồng ý')
      await screen.findByText('Công tác qua đêm')
      await tap('Đồng ý')
      await screen.findByText('Số KM kết thúc')
      // Set just before the final step, so that the one fault isn't spent on an earlier write.
      tenant.answer('writes', { fault: 'lost', times: 1 })
      await tap('Đồng ý', 'OK', 'Đồng ý')
      await screen.findByRole('button', { name: 'BẮT ĐẦU CHUYẾN' })
      await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
      // The second attempt has to find the shift already ended and take that for its answer; a
      // repeated post would make two.
      expect(posts(tenant, 'Driver')).toHaveLength(1)
    },
  ],
])('%s', (_, work) => work())
