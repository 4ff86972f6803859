/*
 * Drives the list popup as a user would and compares the rows shown with the answer that
 * `scanList` gives. `open` mounts the popup host and starts a list with the saved row 1, and each
 * test overrides only the options it is about. Scans are mocked, so a test queues a text and then
 * taps the button. Codes pass through `read`, whose rows, message or undefined decide what happens
 * to the list and to the field.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import PopupHost from '@/shell/PopupHost.vue'
import { scanCode } from './scan-code'
import { scanList, type ReadCode, type ScanList } from './scan-list'

vi.mock('./scan-code', () => ({ scanCode: vi.fn() }))

interface Bag {
  Code: string
  isSaved?: boolean
}

/**
 * Shows two of the outcomes a reader can have: a message refuses the text, and rows are added. A
 * text with commas gives several rows at once.
 */
const read: ReadCode<Bag> = (text, rows) => {
  if (!/^\d/.test(text)) return 'Mã phải bắt đầu là chữ số.'
  // Compares the whole text only, so '3,22,4' passes although 22 is listed; the list itself then
  // drops the 22.
  if (rows.some(({ Code }) => Code === text)) return 'Mã đã được quét.'
  return text.split(',').map(Code => ({ Code }))
}

async function open(how: Partial<ScanList<Bag>>) {
  createApp(PopupHost).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()
  const answer = scanList<Bag>({
    title: 'Danh sách túi',
    column: 'MÃ TÚI',
    rows: [{ Code: '1', isSaved: true }],
    scans: [{ caption: 'SCAN', kind: 'lines', read }],
    typed: { placeholder: 'Nhập tay', read },
    ...how,
  })
  await screen.findByText('Danh sách túi')
  /** The top layer comes last. */
  const tap = (name: string) => user.click(screen.getAllByRole('button', { name }).at(-1)!)
  // The promise is wrapped in an object, since returning it alone would make `await open()` wait
  // until the list is closed.
  return { user, answer, tap, field: screen.getByPlaceholderText<HTMLInputElement>('Nhập tay') }
}
/**
 * The first row holds the headings, and the code is in the second cell of each other row.
 */
const codes = () =>
  screen
    .getAllByRole('row')
    .slice(1)
    .map(row => within(row).getAllByRole('cell')[1].textContent.trim())

test('codes gather one by one; a wrong one says why, and a scan that read nothing says nothing', async () => {
  // Truthy only from four rows on: the first attempt below has two and leaves the popup open, the
  // second has four and closes it.
  const { user, answer, tap, field } = await open({ confirm: rows => rows.length > 3 })
  const scan = async (code?: string) => {
    vi.mocked(scanCode).mockResolvedValueOnce(code)
    await tap('SCAN')
  }
  await scan(' 22 ')
  await scan(undefined)
  // Had these blanks been read, they would be trimmed to '' and refused with a message for not
  // starting with a digit.
  await scan('  ')
  expect(codes()).toEqual(['1', '22'])
  await scan('A1')
  await screen.findByText('Mã phải bắt đầu là chữ số.')
  // A refused code stays in the field until its message is acknowledged; OK then empties it.
  expect(field.value).toBe('A1')
  await tap('OK')
  expect(field.value).toBe('')
  expect(codes()).toEqual(['1', '22'])

  // Codes that the list could not send stay in it.
  await tap('Xác nhận')
  expect(codes()).toEqual(['1', '22'])
  // One that is there already is left out.
  await user.type(field, '3,22,4{Enter}')
  expect(codes()).toEqual(['1', '22', '3', '4'])
  await tap('Xác nhận')
  expect((await answer)?.map(({ Code }) => Code)).toEqual(['1', '22', '3', '4'])
  expect(scanCode).toHaveBeenCalledWith({ kind: 'lines' })
})

test('a code that was typed and not added is pointed at, and never confirmed by itself', async () => {
  const confirm = vi.fn(() => true)
  const { user, answer, tap, field } = await open({ confirm })
  // Without Enter the code was never read, so it isn't `refused`, and confirming stops without a
  // question.
  await user.type(field, '5')
  await tap('Xác nhận')
  expect(confirm).not.toHaveBeenCalled()
  await waitFor(() => expect(document.activeElement).toBe(field))
  // Goes to whatever has the focus, so it adds the code only because the field was focused again.
  await user.keyboard('{Enter}')
  await tap('Xác nhận')
  expect((await answer)?.map(({ Code }) => Code)).toEqual(['1', '5'])
})

test('a code that nobody knows stays for another try, and does not keep the others from being confirmed', async () => {
  // Undefined brings no message from the list, but the code is remembered as refused and stays in
  // the field.
  const search = vi.fn<ReadCode<Bag>>(async () => undefined)
  const { user, answer, tap, field } = await open({
    confirm: () => true,
    typed: { placeholder: 'Nhập tay', read: search },
  })
  // The text now equals the refused code, so confirming asks whether to go on without it, instead
  // of just stopping.
  await user.type(field, 'X{Enter}')
  await tap('Xác nhận')
  await screen.findByText('Mã X chưa được thêm. Bạn vẫn muốn tiếp tục?')
  await tap('Hủy')
  await waitFor(() => expect(document.activeElement).toBe(field))
  expect(field.value).toBe('X')
  await tap('Xác nhận')
  await tap('Đồng ý')
  expect((await answer)?.map(({ Code }) => Code)).toEqual(['1'])
})

test('a second tap within two seconds adds nothing, and asks nothing', async () => {
  const { user, tap, field } = await open({})
  await user.type(field, '5')
  await tap('Thêm')
  await tap('Thêm')
  expect(codes()).toEqual(['1', '5'])
  // The first tap emptied the field. If the second had read the empty text, the refusal and its OK
  // button would be here.
  expect(screen.queryByRole('button', { name: 'OK' })).toBeNull()
})

test('rows can be ticked, looked at and removed', async () => {
  const left = vi.fn()
  const { user, answer, tap } = await open({
    close: 'Đóng',
    left,
    pick: {
      caption: 'Đã lên xe',
      title: 'Túi trên xe',
      placeholder: 'Nhập mã',
      // Row 1 is listed already and 7 comes twice, so 6, 7 and 8 are offered.
      rows: () => ['1', '6', '7', '7', '8'].map(Code => ({ Code })),
      // Refuses 7 alone; 6 and 8 are still added, and the message follows.
      refusal: ({ Code }) => (Code === '7' ? 'Sai bưu cục' : undefined),
    },
    finished: { text: 'Đã lưu', is: ({ isSaved }) => !!isSaved },
    detail: ({ Code }) => (Code === '1' ? [['Số lượng', 12]] : undefined),
    remove: ({ Code }) => Code !== '6',
  })
  expect(screen.getAllByRole('img', { name: 'Đã lưu' })).toHaveLength(1)
  await tap('Chi tiết 1')
  await screen.findByText('12')
  // Closes the details, which lie above the list; the same caption closes the list itself at the
  // end.
  await tap('Đóng')
  await tap('Đã lên xe')
  const offered = await screen.findAllByRole('option')
  expect(offered.map(({ textContent }) => textContent)).toEqual(['6', '7', '8'])
  for (const option of offered) await user.click(option)
  await tap('Thêm')
  await screen.findByText('Sai bưu cục')
  await tap('OK')
  expect(codes()).toEqual(['1', '6', '8'])
  // `remove` answers false for 6, so that row stays, whereas 1 disappears.
  await tap('Xóa 6')
  await tap('Xóa 1')
  expect(codes()).toEqual(['6', '8'])
  await tap('Đóng')
  expect(await answer).toBeUndefined()
  // Gets the rows as they are on closing, without the removed 1, while the answer is undefined.
  expect(left).toHaveBeenCalledWith([{ Code: '6' }, { Code: '8' }])
})
