/*
 * Tests the driver's pay screen: which days it asks for, which figures it shows, and how it deals
 * with pay by the month. The tenant first answers with fees; if these are filtered by schedule,
 * the months are loaded as well and the fees are asked for again with the chosen one. The chosen
 * days are shared with the lists behind the figures through the time filter of apiService. Late
 * and failing answers show that neither old figures nor stray days are left behind.
 */
import { screen } from '@testing-library/dom'
import { afterEach, expect, test, vi } from 'vitest'
import { openApp } from '../../../../tests/open-app'
import type { DriverFee } from '@/records/earnings'
import { apiService } from '@/services/api/api.service'
import { goBack, goState, top } from '@/services/navigation'

// The time zone is stubbed for one test and must not reach the next.
afterEach(() => vi.unstubAllEnvs())

const FeeByTrips = [{ FeeName: 'Lương chuyến', ApprovedFee: 900_000, UnapprovedFee: 0, PendingFee: 40_000 }]
const button = (name: string | RegExp) => screen.findByRole('button', { name })

test('each day is asked for as the driver reads it, early in the morning too', async () => {
  // Still the day before in UTC.
  vi.stubEnv('TZ', 'Asia/Ho_Chi_Minh')
  // 23:00 UTC on 9 March is 06:00 on 10 March in this zone. Only Date is faked, so that waiting in
  // the tests still works.
  vi.useFakeTimers({ now: new Date('2027-03-09T23:00:00Z'), toFake: ['Date'] })
  const { tenant, user } = await openApp('driverSalary', {
    as: 'driver',
    prepare: (_, server) =>
      server.answer('Mobile_Driver_Fee', (): DriverFee => ({
        ViewName: 'Thu nhập',
        TotalFee: 1_234_567,
        FeeByTrips,
        FeeByReceiptRepairs: [
          { FeeName: 'Sửa chữa', ApprovedFee: 5, UnapprovedFee: 6000, TotalPendingReceipt: 2, PendingFee: 7000 },
          { FeeName: 'Hàng thứ hai' },
        ],
        FeeByReceiptMaterials: null,
        IsHaveCOTOMasterData: false,
        IsHaveDITOMasterData: true,
      })),
  })
  await screen.findByText('1,234,567')
  expect(top.value!.title).toBe('Thu nhập')
  // Both ends are noon in local time: 05:00 UTC is 12:00 there. The days are thus 5 to 12 March,
  // and noon keeps the same date in UTC.
  expect(tenant.calls('Mobile_Driver_Fee')).toEqual([
    { dtfrom: '2027-03-05T05:00:00.000Z', dtto: '2027-03-12T05:00:00.000Z' },
  ])
  const shown = screen.getByRole('main').textContent
  for (const part of ['Chưa xử lý:40,000', 'Không được duyệt:6,000', 'Có 2 phiếu chưa xử lý7,000'])
    expect(shown).toContain(part)
  // A row without amounts, a group that is null and an unapproved sum of zero are left out.
  expect(shown).not.toMatch(/Hàng thứ hai|Chi phí nhiên liệu|Không được duyệt:0/)

  await user.click(await button('Xem chuyến đã chạy'))
  expect(top.value).toMatchObject({ state: 'driverSalaryDetail', params: { TabIndex: '1' } })
  // The trip list asks for the same days but counts from local midnight, so 5 March begins at
  // 17:00 UTC on 4 March.
  await vi.waitFor(() =>
    expect(tenant.calls('Mobile_Driver_DITOMasterSalary')).toEqual([
      { dtfrom: '2027-03-04T17:00:00.000Z', dtto: '2027-03-11T17:00:00.000Z' },
    ]),
  )
})

test('whoever is paid by the month sees the latest one, and no figures but those of the month that he reads', async () => {
  // The months get the IDs 90 and 89. Their texts are written with and without spaces around the
  // dash, and the days have to be read from either form.
  const periods = ['03/2027 (26/02 - 25/03)', '01/2027 (26/12-25/01)'].map((Text, i) => ({ Text, ValueInt: 90 - i }))
  // Makes the figure tell which month was asked for: 90 gives 90,000 and 89 gives 89,000, while a
  // request without a month gives 1.
  const total = (scheduleId = 0) => (scheduleId ? scheduleId * 1000 : 1)
  const answer = ({ body }: { body: { scheduleId?: number } }): DriverFee => ({
    IsFilterBySchedule: true,
    TotalFee: total(body.scheduleId),
    FeeByTrips,
  })
  const { tenant, user } = await openApp('driverSalary', {
    as: 'driver',
    prepare: (_, server) => {
      server.answer('Mobile_Driver_Fee', answer)
      server.answer('App_Schedule_List', () => periods)
    },
  })
  const noon = (year: number, month: number, day: number) => new Date(year, month - 1, day, 12)
  const choose = async (name: string) => {
    await user.click(await button(/^Kỳ tính phí/))
    await user.click(await screen.findByRole('option', { name }))
  }
  await screen.findByText('90,000')
  expect(tenant.calls('App_Schedule_List')).toEqual([{ isMain: true }])
  // The first call is made before the months are known; the second follows with the latest month
  // and the days taken from its text.
  expect(tenant.calls('Mobile_Driver_Fee')).toMatchObject([
    {},
    { scheduleId: 90, dtfrom: noon(2027, 2, 26).toISOString(), dtto: noon(2027, 3, 25).toISOString() },
  ])

  // The newly chosen month fails to load. The figure of the month before has to go, as it would
  // otherwise stand under the wrong name.
  tenant.answer('Mobile_Driver_Fee', { fault: 500, times: 1 })
  await choose(periods[1].Text)
  await user.click(await button('OK'))
  expect(screen.queryByText('90,000')).toBeNull()
  // Restores the normal answer, so that loading again brings the figure of the month that was
  // chosen, not of the latest one.
  tenant.answer('Mobile_Driver_Fee', answer)
  await user.click(await button('Tải lại'))
  await screen.findByText('89,000')

  // The lists behind the figures are about the same days, and lead back to them.
  await user.click(await button('Xem chuyến đã chạy'))
  // The next screen may have loaded already, and counts days from midnight.
  const days = Object.values(apiService.getTimeFilter()).map(date => date?.toDateString())
  // The period named 01/2027 begins on 26/12, which lies in the year before. Only the dates are
  // compared, as the hour depends on the screen that set them.
  expect(days).toEqual([noon(2026, 12, 26), noon(2027, 1, 25)].map(date => date.toDateString()))
  goBack()
  await screen.findByText('89,000')
  // Coming back keeps the chosen month and does not fall back to the latest.
  expect(await button(/^Kỳ tính phí/)).toHaveProperty('textContent', expect.stringContaining(periods[1].Text))
})

test('a month that arrives late changes no days for whoever has gone elsewhere', async () => {
  const { tenant } = await openApp('driverSalary', {
    as: 'container',
    prepare: (_, server) => server.answer('App_Schedule_List', { fault: 'late', seconds: 0.1 }),
  })
  // The request for the months must be under way before the driver leaves, or nothing could arrive
  // late.
  await vi.waitFor(() => expect(tenant.calls('App_Schedule_List')).toHaveLength(1))
  goState('KPI')
  // As late as the months, and asked for after them.
  await apiService.call({ url: apiService.url.DOD.App_Schedule_List, data: {} })
  // The months that came late led to no second request for fees, and they left the time filter
  // unset.
  expect(tenant.calls('Mobile_Driver_Fee')).toHaveLength(1)
  expect(apiService.getTimeFilter().startTime).toBeUndefined()
})

test('pay that has come shows, also if the months fail; they are asked for again when one is to be chosen', async () => {
  const { user } = await openApp('driverSalary', {
    as: 'driver',
    prepare: (_, server) => {
      server.answer('Mobile_Driver_Fee', (): DriverFee => ({ IsFilterBySchedule: true, TotalFee: 70_000, FeeByTrips }))
      // The months fail once only, so opening the choice can load them on a second request.
      server.answer('App_Schedule_List', { fault: 500, times: 1 })
    },
  })
  await screen.findByText('70,000')
  await user.click(await button('OK'))
  await user.click(await button(/^Kỳ tính phí/))
  expect((await screen.findAllByRole('option')).length).toBeGreaterThan(0)
  // Throws if the pay has disappeared, so the failure and the repeated request must both leave it
  // standing.
  screen.getByText('70,000')
})
