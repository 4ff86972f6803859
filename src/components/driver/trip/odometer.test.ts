/*
 * Checks the limits of the odometer questions through the real dialog: a reading at the limit is
 * refused and nothing is posted, and the next higher one is posted and reloads the trip once. The
 * sessions are built by hand, while the app is opened only to supply the dialogs and the server.
 * `reload` is shared by all rows and has to be cleared before each.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import { postedActions } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { inputKMEnd, inputKmLeave } from './odometer'
import type { AtStop } from './stop/stop-session'

const reload = vi.fn(async () => {})

/**
 * Builds a session with just the stop, the trip and `reload`; the cast hides that the rest is
 * absent. The second stop holds the reading 500, so at the first stop 500 is refused and 501
 * accepted.
 */
function at(stop: Partial<DITOLocation>, trip: Partial<DITOMaster> = {}): AtStop {
  const here = {
    ID: 11,
    LocationID: 1,
    LocationName: 'Kho',
    LocationType: 2,
    SortOrder: 1,
    DITOLocationStatusID: 223,
    ...stop,
  }
  const later = { ...here, ID: 12, KMLeave: 500 }
  return { stop: here, trip: { ID: 101001, ListLocation: [here, later], ...trip }, reload } as unknown as AtStop
}

const aboveStart = 'Số KM cần lớn hơn 0 và lớn hơn số KM bắt đầu'
/**
 * With this type a stop in status 222 still gets the question. The last test uses the same status
 * without it and is turned away.
 */
const returnStand = { DITOLocationStatusID: 222, TypeOfTOLocationID: 666 }

test.each([
  [
    'the end, from the start reading on',
    inputKMEnd,
    at({}, { KMStart: 100 }),
    '100',
    '101',
    { ActionType: 'inputkmend', KMEnd: 101 },
    aboveStart,
  ],
  [
    'the end, without a start reading',
    inputKMEnd,
    at({}),
    '0',
    '1',
    { ActionType: 'inputkmend', KMEnd: 1 },
    aboveStart,
  ],
  [
    'a stop',
    inputKmLeave,
    at({}),
    '0',
    '501',
    { ActionType: 'inputkmleave', OPSLocationID: 11, KMLeave: 501 },
    'Số KM cần lớn hơn 0',
  ],
  [
    'a stand not yet reached, from a later stop’s reading on',
    inputKmLeave,
    at(returnStand),
    '500',
    '501',
    { ActionType: 'inputkmleave', KMLeave: 501 },
    'Số KM cần lớn hơn số KM chặng trước',
  ],
])('at %s, a reading has to be higher', async (_, ask, session, low, high, action, refusal) => {
  reload.mockClear()
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  tenant.answer('Distribution_Action', () => ({}))
  // Not awaited yet: the promise settles only once the dialog has been answered below.
  const done = ask(session)
  const field = await screen.findByRole('textbox')
  await user.clear(field)
  await user.type(field, low)
  await user.click(screen.getByText('Đồng ý'))
  await screen.findByText(refusal)
  await user.click(screen.getByText('OK'))
  expect(postedActions(tenant)).toEqual([])
  // The refusal leaves the question open, so the same field is used again.
  await user.clear(field)
  await user.type(field, high)
  await user.click(screen.getByText('Đồng ý'))
  await done
  expect(postedActions(tenant)).toEqual([expect.objectContaining(action)])
  expect(reload).toHaveBeenCalledOnce()
})

test('a stop has no reading before it is reached', async () => {
  await openApp('KPI', { as: 'driver' })
  void inputKmLeave(at({ DITOLocationStatusID: 222 }))
  await screen.findByText('Cần tới điểm mới thực hiện được thao tác này.')
  expect(screen.queryByRole('textbox')).toBeNull()
})
