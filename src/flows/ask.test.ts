/*
 * Plays the user against the questions of `./ask`. A test mounts a PopupHost, calls a question
 * without awaiting it, taps through the popup and only then awaits the promise, which would
 * otherwise never settle. A refused answer puts a message over the question, so OK has to be
 * tapped before the test can go on with the same popup.
 */
import { fireEvent, screen, waitFor } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { createApp, reactive } from 'vue'
import PopupHost from '@/shell/PopupHost.vue'
import { askNumber, askReason, askText, chooseRow, chooseRows } from './ask'

const stands = [
  { ID: 1, Name: 'Dĩ An' },
  { ID: 2, Name: 'Cát Lái' },
  { ID: 3, Name: 'Đồng Nai' },
]
const reasons = [
  { ID: 1, Name: 'Xe hỏng', IsNoteRequired: false },
  { ID: 2, Name: 'Lý do khác', IsNoteRequired: true },
]

function open() {
  createApp(PopupHost).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()
  // Finds the button by waiting for it, since a popup is not on the page at once when the question
  // is called.
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))
  const tick = async (name: string) => user.click(await screen.findByRole('option', { name }))
  return { user, tap, tick }
}

test('a row is chosen by a tap, or ticked for the button', async () => {
  const { tap, tick } = open()
  const lines = (row: (typeof stands)[0]) => [row.Name]
  const atOnce = chooseRow({ title: 'Bãi xe', rows: stands, lines })
  await tick('Cát Lái')
  expect(await atOnce).toBe(stands[1])

  const closed = chooseRow({ title: 'Bãi xe', rows: stands, lines })
  await tap('Đóng')
  expect(await closed).toBeUndefined()

  // With `agree` a tap only marks a row. The list takes one row at most, so ticking the third
  // moves the mark away from the first, and the third is the answer.
  const ticked = chooseRow({ rows: stands, lines, agree: 'Chọn bãi', none: 'Vui lòng chọn bãi xe trước' })
  await tap('Chọn bãi')
  await screen.findByText('Vui lòng chọn bãi xe trước')
  await tap('OK')
  await tick('Dĩ An')
  await tick('Đồng Nai')
  await tap('Chọn bãi')
  expect(await ticked).toBe(stands[2])

  // `closes` turns the refusal into an end: `tellNone` answers undefined instead of false, so the
  // question closes without an answer while its message still appears.
  const none = chooseRow({
    rows: [],
    lines,
    agree: 'Đồng ý',
    none: { text: 'Vui lòng chọn ít nhất một bãi xe', as: 'question', closes: true },
  })
  await tap('Đồng ý')
  expect(await none).toBeUndefined()
  await screen.findByText('Vui lòng chọn ít nhất một bãi xe')
})

test('a list that still moves while it closes causes no error', async () => {
  const { tick } = open()
  const chosen = chooseRow({ title: 'Bãi xe', rows: stands, lines: row => [row.Name] })
  const list = await screen.findByRole('listbox')
  await tick('Cát Lái')
  await chosen
  await waitFor(() => expect(screen.queryByRole('listbox')).toBeNull())
  // An exception in a listener doesn't reach the caller of `fireEvent`; it arrives as an error
  // event on the window, so the test listens there.
  const failed = vi.fn((event: Event) => event.preventDefault())
  addEventListener('error', failed)
  // The element was fetched while the list was open, so it can still be scrolled after it has left
  // the page.
  fireEvent.scroll(list)
  removeEventListener('error', failed)
  expect(failed).not.toHaveBeenCalled()
})

test('ticked rows are answered in the order of the list, those that the search hides included', async () => {
  const { user, tap, tick } = open()
  // The search for "dong" hides the first row, which was ticked from the start. It is still
  // answered, because the ticks are applied to all rows and not to the visible ones.
  const chosen = chooseRows({ rows: stands, text: row => row.Name, chosen: [stands[0]], search: 'Tìm bãi' })
  await user.type(await screen.findByPlaceholderText('Tìm bãi'), 'dong')
  expect(screen.getAllByRole('option')).toHaveLength(1)
  await tick('Đồng Nai')
  await tap('Áp dụng')
  expect(await chosen).toEqual([stands[0], stands[2]])

  // All three rows are ticked, yet this button answers an empty list, which callers can tell from
  // undefined, the sign of no answer.
  const cleared = chooseRows({ rows: stands, text: row => row.Name, chosen: stands, clear: 'Không chọn' })
  await tap('Không chọn')
  expect(await cleared).toEqual([])
})

test('a reason may demand a note; the catalogue may come late', async () => {
  const { user, tap, tick } = open()
  // The question opens with this list empty and keeps the same array, so the rows pushed later
  // appear in the open popup.
  const catalogue = reactive<typeof reasons>([])
  const answer = askReason({
    reasons: catalogue,
    missing: 'Vui lòng chọn lý do.',
    noteMissing: 'Vui lòng nhập ghi chú thêm.',
    agree: 'Lưu',
  })
  await tap('Lưu')
  await screen.findByText('Vui lòng chọn lý do.')
  await tap('OK')
  catalogue.push(...reasons)
  await tick('Lý do khác')
  await tap('Lưu')
  await screen.findByText('Vui lòng nhập ghi chú thêm.')
  await tap('OK')
  await user.type(screen.getByRole('textbox'), 'Kẹt phà')
  await tap('Lưu')
  expect(await answer).toEqual({ ReasonID: 2, ReasonNote: 'Kẹt phà' })
})

test('what was typed stays until the server has accepted it, and only waits for it', async () => {
  const { user, tap } = open()
  let refuse!: () => void
  // The first save hangs until `refuse` resolves it with undefined, which keeps the question open;
  // the second answers an object, which counts as accepted and closes it.
  const save = vi
    .fn<(text: string) => Promise<object | undefined>>()
    .mockReturnValueOnce(new Promise(resolve => (refuse = () => resolve(undefined))))
    .mockResolvedValueOnce({})
  const answer = askText({ title: 'Ghi chú', label: 'Ghi chú', missing: 'Vui lòng nhập ghi chú.', save })
  await tap('Đồng ý')
  await screen.findByText('Vui lòng nhập ghi chú.')
  await tap('OK')
  const field = screen.getByRole('textbox', { name: 'Ghi chú' })
  await user.type(field, 'Kẹt xe')
  await tap('Đồng ý')
  const waits = () => !!field.closest('[inert=true]')
  await waitFor(() => expect(waits()).toBe(true))
  // Only the form is locked during the save; the user can still back out.
  expect(screen.getByRole('button', { name: 'Hủy bỏ' }).closest('[inert=true]')).toBeNull()
  refuse()
  await waitFor(() => expect(waits()).toBe(false))
  expect(field).toHaveProperty('value', 'Kẹt xe')
  await tap('Đồng ý')
  expect(await answer).toBe('Kẹt xe')
  // Two calls for three taps: the empty text failed the check, which runs before anything is
  // saved.
  expect(save.mock.calls).toEqual([['Kẹt xe'], ['Kẹt xe']])
})

test('a number is checked before it is answered', async () => {
  const { user, tap } = open()
  const answer = askNumber({
    title: 'Nhập số KM bắt đầu',
    // The field starts at 0, and 0 > 0 is false, so the first tap is refused.
    check: value => (value > 0 ? undefined : 'Số KM cần lớn hơn 0'),
  })
  await tap('Đồng ý')
  await screen.findByText('Số KM cần lớn hơn 0')
  await tap('OK')
  // The typed comma is taken as the decimal mark: 125000,5 shows as 125,000.5 and is answered as
  // the number 125000.5.
  await user.type(screen.getByRole('textbox'), '125000,5')
  expect(screen.getByRole('textbox')).toHaveProperty('value', '125,000.5')
  await tap('Đồng ý')
  expect(await answer).toBe(125000.5)
})
