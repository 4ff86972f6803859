/*
 * Checks which periods `useDateWindow` accepts, where it takes them from and where it hands them
 * on. Each test sets the clock to 14:00 on 15 January 2027, sets days through `shown`, and
 * compares them with `from` and `to`, the accepted period. The windows of a test follow each other
 * like lists that a user opens in turn, so their order matters: one may begin with what an earlier
 * one left.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { apiService } from '@/services/api/api.service'
import { cookiesService } from '@/services/storage/cookies.service'
import { openVault } from '@/services/storage/vault'
import { mount } from '../../../tests/open-app'
import { useDateWindow } from './use-date-window'

const on = (day: number, hour = 0) => new Date(2027, 0, day, hour)

test('a refused day stays in its field and out of every request; an accepted period goes along to the next list', async () => {
  // Just `Date` is faked: the waiting in `findByText` and `waitFor` needs real timers.
  vi.useFakeTimers({ now: on(15, 14), toFake: ['Date'] })
  const user = mount()
  const changed = vi.fn()
  const first = useDateWindow({ start: [-1, 1], limit: { days: 30 }, changed })
  expect([first.from, first.to]).toEqual([on(14), on(16)])

  first.shown.from = on(20)
  await screen.findByText('Vui lòng chọn [Từ ngày] không lớn hơn [Đến ngày]')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  expect([first.shown.from, first.from]).toEqual([on(20), on(14)])
  first.shown.from = on(1)
  // One minute past the limit: 30 days after midnight of 1 January is midnight of the 31st, which
  // is still accepted below.
  first.shown.to = new Date(2027, 0, 31, 0, 1)
  await screen.findByText('Vui lòng chỉ chọn trong khoảng thời gian 30 ngày')
  expect(first.to).toEqual(on(16))
  first.shown.to = on(31)
  expect(changed).toHaveBeenCalledTimes(2)

  const next = useDateWindow({ start: [-7, 1], changed })
  expect([next.from, next.to]).toEqual([on(1), on(31)])
  const atNoon = useDateWindow({ start: [-5, 2], noon: true, changed })
  expect([atNoon.from, atNoon.to]).toEqual([on(1, 12), on(31, 12)])
  atNoon.shown.from = on(2)
  // Noon of 2 January was handed on; a list without `noon` cuts it back to midnight.
  expect(useDateWindow({ start: [-7, 1], changed }).from).toEqual(on(2))
  const own = useDateWindow({ start: [0, 0], shared: 'write', changed })
  expect([own.from, own.to]).toEqual([on(15), on(15)])
})

test('a period may go back to its start, and outlast a restart for one screen', async () => {
  vi.useFakeTimers({ now: on(15, 14), toFake: ['Date'] })
  await openVault()
  const user = mount()
  const rental = useDateWindow({
    start: [-7, 1],
    shared: 'none',
    ordered: false,
    limit: { days: 30, text: 'Quá dài', resets: true },
    changed: () => {},
  })
  rental.shown.from = on(31)
  expect(rental.from).toEqual(on(31))
  rental.shown.from = new Date(2026, 0, 1)
  await screen.findByText('Quá dài')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await vi.waitFor(() => expect([rental.shown.from, rental.from, rental.to]).toEqual([on(8), on(8), on(16)]))
  expect(apiService.getTimeFilter()).toEqual({ startTime: undefined, endTime: undefined })

  const start = () => [on(1), on(15, 14)] as [Date, Date]
  useDateWindow({ start, shared: { owner: 'reportComponent' }, changed: () => {} }).shown.to = on(10, 14)
  // Both days are stored though one was chosen, so the next window takes neither from `start`.
  expect(['dateStart', 'dateEnd'].map(key => cookiesService.get('reportComponent', key))).toEqual([
    on(1).toISOString(),
    on(10, 14).toISOString(),
  ])
  expect(useDateWindow({ start, shared: { owner: 'reportComponent' }, changed: () => {} }).to).toEqual(on(10, 14))
})
