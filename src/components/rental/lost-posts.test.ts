/*
 * Describes two posts of the rental screens for the shared tests of lost answers: an arrival with
 * its odometer and the confirmation of a finished shift. Each entry tells how to reach the
 * question, fill it, send it and give it up, and reads back from the server's records what has
 * been stored.
 */
import { screen, waitFor } from '@testing-library/dom'
import { shiftStatus } from '@/records/rental'
import { shiftsOf } from '../../../server/data/rental-shifts'
import type { Tenant } from '../../../server/tenant'
import { testLostPosts, type LostPost } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'

const shiftsAt = (site: Tenant) => site.data(shiftsOf).map(({ record }) => record)
const dialogField = () => waitFor(() => document.querySelector<HTMLElement>('[role=dialog] :is(textarea, input)')!)

const posts: Record<string, LostPost> = {
  'an arrival with its odometer': {
    open: () =>
      openApp('rental_sale_location', {
        as: 'vendor',
        prepare: site => void (shiftsAt(site).at(-1)!.StatusID = shiftStatus.running),
      }),
    begin: ['ĐẾN'],
    fill: async ({ type }, value) => type(await dialogField(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy Bỏ'],
    // Points without a figure drop out: KM values of null and 7 give [7].
    stored: ({ tenants: [site] }) =>
      shiftsAt(site)
        .at(-1)!
        .ListLocation!.flatMap(({ KM }) => KM ?? []),
    replaces: true,
    amends: true,
    // Plays somebody else who records the arrival at the last point first, with a figure of his
    // own.
    colleague: ({ tenants: [site] }) =>
      Object.assign(shiftsAt(site).at(-1)!.ListLocation!.at(-1)!, { DateCome: new Date().toISOString(), KM: 7 }),
  },
  'the confirmed end of a shift': {
    open: async () => {
      const opened = await openApp('rental_sale_vehicle', {
        as: 'vendor',
        prepare: site => shiftsAt(site).forEach(shift => (shift.StatusID = shiftStatus.completed)),
      })
      await opened.user.click(await screen.findByRole('tab', { name: 'ĐÃ CHẠY' }))
      return opened
    },
    begin: ['XÁC NHẬN'],
    fill: async ({ type }, value) => type(await dialogField(), value),
    send: ['Đồng ý'],
    giveUp: ['Hủy Bỏ'],
    // Only notes of a single digit count, so longer notes in the test data do not disturb the
    // comparison. Sorting makes the order of the shifts irrelevant.
    stored: ({ tenants: [site] }) =>
      shiftsAt(site)
        .flatMap(({ Note4 }) => (/^\d$/.test(Note4 ?? '') ? Note4! : []))
        .sort(),
  },
}

testLostPosts(posts)
