/*
 * Checks the inbox: which screen a message opens, that a new one is first marked as read, how the
 * pages load, and how taps on the heading reveal the push token. Messages are built from one read
 * default, so a case names only what matters to it. The screen on top of the navigation tells
 * where a tap has led.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { top } from '@/services/navigation'
import { keepToken } from '@/shell/messages/push-token'
import type { Notification } from '@/records/notification'
import { openApp } from '../../../tests/open-app'

const CreatedDate = '2027-01-05T09:07:00'
const message = (fields: Partial<Notification>): Notification => ({
  ID: 1,
  Message: 'Tin',
  CreatedDate,
  MessageTypeID: 1,
  TypeID: 1,
  IsRead: true,
  ...fields,
})

/**
 * Only the first page has rows; an empty answer to the later ones ends the loading.
 */
const openList = (as: string, rows: Notification[]) =>
  openApp('notification', {
    as,
    prepare: (_, server) => server.answer('Mobile_Message_Driver', ({ body }) => (body.pageIndex === 1 ? rows : [])),
  })

// A row gives the role, the message, the screen that must open and its parameters. Without a
// screen the tap has to leave the inbox open. The same type 100 leads to different lists by
// TypeID, and a MasterID of 57 in Data arrives as the text '57'. Data that is empty or holds null
// must not stop the tap.
test.each<[string, Partial<Notification>, string | undefined, object?]>([
  ['driver', { MessageTypeID: 97 }, 'distribution_accept'],
  ['driver', { MessageTypeID: 100 }, 'list_ran_di'],
  ['everyone', { MessageTypeID: 100, TypeID: 2 }, 'list_ran'],
  ['container', { MessageTypeID: 111, TypeID: 2 }, 'container_status'],
  ['driver', { MessageTypeID: 110 }, undefined],
  ['driver', { MessageTypeID: 4, TypeID: 0 }, undefined],
  ['driver', { MessageTypeID: 40, TypeID: 0, Data: '{"MasterID":57}' }, 'driverFuelRequestDetail', { id: '57' }],
  ['driver', { MessageTypeID: 40, TypeID: undefined, Data: '' }, 'driverFuelHistory'],
  ['driver', { MessageTypeID: 42, TypeID: 0, Data: 'null' }, 'driverFleetRequest'],
])('%s taps %o', async (as, fields, state, params = {}) => {
  const { tenant, user } = await openList(as, [message(fields)])
  await user.click(await screen.findByRole('button', { name: /^Tin09:07 05\/01\/2027$/ }))
  expect(top.value).toMatchObject({ state: state ?? 'notification', params })
  // These messages are read already, so opening one must not mark it again.
  expect(tenant.calls('App_ReadNotify')).toEqual([])
})

test('a new message is marked read before it opens; when that fails it stays new', async () => {
  const { tenant, user } = await openList('driver', [message({ ID: 7, IsRead: false, MessageTypeID: 98 })])
  const tap = async () => user.click(await screen.findByRole('button', { name: /^Tin/ }))
  // The call itself succeeds here; the Error inside its answer is what must count as a failure.
  tenant.answer('App_ReadNotify', () => ({ Error: 'Thông báo đã thu hồi' }))
  await tap()
  await screen.findByText('Thông báo đã thu hồi')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  expect(top.value?.state).toBe('notification')

  tenant.answer('App_ReadNotify', () => undefined)
  await tap()
  await vi.waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  // The same ID goes out twice, because the failed attempt left the message new and the second tap
  // had to ask again.
  expect(tenant.calls('App_ReadNotify')).toEqual([{ messageID: 7 }, { messageID: 7 }])
})

test('the whole inbox loads page by page; seven taps on its heading show the push token', async () => {
  const { tenant, user } = await openApp('notification', { as: 'driver' })
  await vi.waitFor(() => expect(screen.getAllByRole('listitem')).toHaveLength(34))
  // The fifth page is empty, so the list is read once more.
  await vi.waitFor(() => expect(tenant.calls('Mobile_Message_Driver')).toHaveLength(6))
  // Four pages of ten hold the 34 messages. The last request covers them in one go, with a page
  // size of 4 × 10 = 40.
  expect(tenant.calls('Mobile_Message_Driver').slice(4)).toEqual([
    { pageIndex: 5, pageSize: 10, TypeFilter: 1 },
    { pageIndex: 1, pageSize: 40, TypeFilter: 1 },
  ])

  // Time also moves on by itself, since the waiting queries would hang on a clock that stands
  // still.
  vi.useFakeTimers({ shouldAdvanceTime: true })
  keepToken('token-of-this-phone')
  // The five seconds after the taps let the counter run out before the next round.
  const taps = async (count: number) => {
    for (let i = 0; i < count; i++) await user.click(screen.getByRole('heading', { name: /^THÔNG BÁO/ }))
    await vi.advanceTimersByTimeAsync(5000)
  }
  // Six taps are one too few and are forgotten after the wait, so the next round needs its full
  // seven.
  await taps(6)
  await screen.findByText('Reset 0 click')
  await vi.advanceTimersByTimeAsync(1000)
  await taps(7)
  expect(await screen.findByRole('textbox', { name: 'FCM Token' })).toHaveProperty('value', 'token-of-this-phone')
})
