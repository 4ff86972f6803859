/*
 * Tests the driver's message list: its two tabs, the loading of further pages, and messages that
 * must be marked as read before they open. The tenant's answers are set before the app starts, so
 * that one page can be held back and one request can fail. The rows are compared as plain text.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { Notification } from '@/records/notification'
import { openApp } from '../../../tests/open-app'

const message = (ID: number, fields: Partial<Notification> = {}): Notification => ({
  ID,
  Message: `Tin ${ID}`,
  CreatedDate: '2027-01-05T09:07:00',
  MessageTypeID: 0,
  ...fields,
})
/**
 * The texts of a row run together: message 1 with its date reads 'Tin 105/01/2027 09:07', message
 * 101 reads 'Tin 10105/01/2027 09:07'.
 */
const rows = () => screen.queryAllByRole('listitem').map(row => row.textContent)

test('a slow page of all messages never shows among the own ones', async () => {
  let arrive = () => {}
  // Takes the resolve function out of the promise, so that the test decides when the held page
  // arrives.
  const late = new Promise<void>(resolve => (arrive = resolve))
  const { tenant, user } = await openApp('driverMessage', {
    as: 'driver',
    prepare: (_, server) =>
      server.answer('Mobile_Message_Driver', async ({ body: { TypeFilter, pageIndex } }) => {
        // Holds back the tab of all messages from its second page on. The own messages are
        // answered at once, and pages after the second are empty, which ends the loading.
        if (TypeFilter === 1 && pageIndex > 1) await late
        const own = message(100 + pageIndex, { TypeDriverID: 2 })
        return pageIndex > 2 ? [] : TypeFilter === 1 ? [message(pageIndex), own] : [own]
      }),
  })
  await vi.waitFor(() => expect(rows()).toEqual(['Tin 105/01/2027 09:07', 'Tin 10105/01/2027 09:07Cá nhân']))
  // The held page must have been asked for before the tab changes, or there would be no late
  // answer to keep out.
  await vi.waitFor(() => expect(tenant.calls('Mobile_Message_Driver')).toHaveLength(2))
  await user.click(screen.getByRole('tab', { name: 'Cá nhân' }))
  await vi.waitFor(() => expect(rows()).toEqual(['Tin 10105/01/2027 09:07', 'Tin 10205/01/2027 09:07']))
  arrive()
  // Leaves out the two calls of the first tab. The own tab starts again at page 1 and stops after
  // the empty page 3.
  await vi.waitFor(() =>
    expect(tenant.calls('Mobile_Message_Driver').slice(2, 5)).toEqual(
      [1, 2, 3].map(pageIndex => ({ pageIndex, pageSize: 10, TypeFilter: 2 })),
    ),
  )
  expect(rows()).toHaveLength(2)
})

test('what must be read is marked before it opens; its pictures open with it', async () => {
  const { tenant, user } = await openApp('driverMessage', {
    as: 'driver',
    prepare: (_, server) => {
      const must = message(7, { Message: '<b>Cấm</b> tải<script>1</script>', IsMustRead: true, ListFileID: '4,5' })
      server.answer('Mobile_Message_Driver', ({ body }) =>
        body.pageIndex === 1 ? [must, message(8, { Message: null })] : [],
      )
      server.answer('Mobile_Message_Driver_File', () => [])
      // Marking fails once, so the first attempt must leave the message closed and new, while the
      // second goes through.
      server.answer('App_ReadNotify', { fault: 500, times: 1 })
    },
  })
  await vi.waitFor(() => expect(rows()[0]).toBe('Cấm tải05/01/2027 09:07mới'))
  const pictures = screen.getByRole('button', { name: 'Hình đính kèm' })
  await user.click(pictures)
  await screen.findByText('Không thể xem được thông báo, vui lòng thử lại sau.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  expect(rows()[0]).toContain('mới')

  await user.click(pictures)
  await screen.findByText('Không có hình ảnh nào')
  const opened = screen.getByRole('dialog', { name: 'Thông báo' })
  // The bold element survives in the opened message, while the row in the list shows only its
  // text.
  await vi.waitFor(() => expect(opened.querySelector('b')?.textContent).toBe('Cấm'))
  expect(rows()[0]).not.toContain('mới')
  expect(tenant.calls('Mobile_Message_Driver_File')).toEqual([{ ListFileID: '4,5' }])
  // Closes the dialogs from the last in the document to the first.
  for (const close of screen.getAllByRole('button', { name: 'Đóng' }).reverse()) await user.click(close)

  await user.click(screen.getByRole('button', { name: /^05/ }))
  await screen.findByRole('dialog', { name: 'Thông báo' })
  // Both calls belong to message 7, the failed one and its repetition. Message 8 has no text and
  // need not be read, so opening it marks nothing.
  expect(tenant.calls('App_ReadNotify')).toEqual([{ messageID: 7 }, { messageID: 7 }])
})
