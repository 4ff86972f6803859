/*
 * Plays out what happens when a called vehicle changes its status while a manager is sending it to
 * another dock. Both meetings share the steps in `changing` and differ in the status set in
 * between, and so in the messages and the post expected.
 */
import { screen } from '@testing-library/dom'
import { turnsOf } from '../../../server/data/dock-turns'
import type { Tenant } from '../../../server/tenant'
import type { Hand } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'
import { testMeetings, type Meeting } from '../../../tests/two-users'
import { VEHICLE_STATUS } from '@/records/dock'

const { WAITING, LOADING, LOADING_COMPLETE } = VEHICLE_STATUS

/** The dock's manager has called a vehicle, and is about to send it to another dock. */
const changing: Pick<Meeting, 'open' | 'begin' | 'send'> = {
  open: () =>
    openApp('manager-dock-schedule-operation-detail', {
      as: 'guard',
      params: { dockID: 5013, dockName: 'Dock 3', cusLocationID: 501, dockLocationID: 501 },
      prepare(site) {
        // Clears Dock 3 before turn 20 is put there, so that 'Đổi dock' can only mean this
        // vehicle.
        for (const turn of site.data(turnsOf)) if (turn.dock === 'Dock 3') turn.dock = 'Dock 6'
        Object.assign(site.data(turnsOf)[20], { status: WAITING, dock: 'Dock 3' })
      },
    }),
  begin: ({ tap }) => tap('Đổi dock'),
  send: async ({ user }: Hand) => user.click(await screen.findByRole('option', { name: 'Dock 2' })),
}
/**
 * Changes the same turn 20 that `prepare` has placed, straight in the server's data.
 */
const stands = (status: number) => (site: Tenant) => void (site.data(turnsOf)[20].status = status)
/**
 * Expected twice in the second meeting, because each tap must be answered anew.
 */
const told = 'Trạng thái xe vừa được thay đổi, vui lòng kiểm tra lại.'

testMeetings({
  'a called vehicle that has come into the dock meanwhile is sent to another one': {
    ...changing,
    meanwhile: stands(LOADING),
    told: [],
    posted: { action: { ActionType: 'VehicleChangeDock', DockID: 5013, DockChangeID: 5012 } },
  },
  'a called vehicle that has left the dock meanwhile is sent nowhere, however often the manager taps': {
    ...changing,
    meanwhile: stands(LOADING_COMPLETE),
    told: [told, told],
  },
})
