/*
 * Types into the number field key by key and checks both its text and the number its host
 * receives. The cases cover a host that corrects the value, edits around grouping commas, and
 * commas that may mean thousands or decimals. Where a grouped number is ambiguous, the field asks
 * on leaving, which is why `show` also mounts `PopupHost`.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { createApp, h, reactive, watch } from 'vue'
import PopupHost from '@/shell/PopupHost.vue'
import NumberField from './NumberField.vue'

function show(line: { quantity: number | null | undefined }, grouped = false, most?: number) {
  const render = () =>
    h(NumberField, {
      grouped,
      most,
      modelValue: line.quantity,
      'onUpdate:modelValue': value => void (line.quantity = value),
    })
  createApp({ render: () => [render(), h(PopupHost)] }).mount(document.body.appendChild(document.createElement('div')))
  return screen.getByRole<HTMLInputElement>('textbox')
}

test('the field shows what its host makes of a typed number', async () => {
  const line = reactive({ quantity: 10 as number | null | undefined })
  watch(
    () => line.quantity,
    quantity => void (Number(quantity) > 50 && (line.quantity = 10)),
  )
  const field = show(line)
  // "10.0" equals the stored 10, yet the typed text has to stay, or nobody could type a decimal
  // such as 10.05.
  await userEvent.type(field, '.0')
  expect(field.value).toBe('10.0')
  // Two backspaces leave "10", and the 5 makes it 105. The watcher sets that back to 10, and the
  // field must follow.
  await userEvent.type(field, '{Backspace}{Backspace}5')
  expect([field.value, line.quantity]).toEqual(['10', 10])
})

test('a deleted comma takes the digit beyond it along', async () => {
  const field = show(reactive({ quantity: 12_345 }), true)
  // In "12,345" the caret is behind the comma. Removing the comma alone would only bring it back
  // by regrouping, so the 2 goes as well.
  await userEvent.type(field, '{Backspace}', { initialSelectionStart: 3 })
  expect(field.value).toBe('1,345')
  // The same forwards: in "1,345" the 3 goes with the comma.
  await userEvent.type(field, '{Delete}', { initialSelectionStart: 1 })
  expect(field.value).toBe('145')
})

test('who taps beside a figure types another one', async () => {
  const field = show(reactive({ quantity: 80 }))
  // The caret is put before the 8, where plain insertion would give "9580".
  field.setSelectionRange(0, 0)
  field.focus()
  await userEvent.keyboard('95')
  expect(field.value).toBe('95')
})

test('a quantity shows its plain value when the field is left', async () => {
  const line = reactive({ quantity: 0 })
  const field = show(line)
  // The comma serves as a decimal point, and the last zero stays until the field is left.
  await userEvent.type(field, '12,50')
  expect(field.value).toBe('12.50')
  await userEvent.tab()
  expect([field.value, line.quantity]).toEqual(['12.5', 12.5])
})

test.each([
  ['24,350,', 24.35],
  ['0,125,', 0.125],
  ['1,234,5', 1234.5],
])('a slip on the comma key multiplies nothing: "%s"', async (typed, value) => {
  const line = reactive({ quantity: 0 })
  const field = show(line)
  // A further comma shows that the number was not meant as thousands: "24,350," is 24.35, not
  // 24,350.
  await userEvent.type(field, typed)
  await userEvent.tab()
  expect([field.value, line.quantity]).toEqual([String(value), value])
})

test.each([
  ['11,500', '11 nghìn 500', '11,500', 11_500],
  ['11,500,', '11 nghìn 500', '11,500', 11_500],
  ['11,500', '11.5', '11.5', 11.5],
  ['1,250,500', '1 triệu 250 nghìn 500', '1,250,500', 1_250_500],
  ['1,000,000', '1 triệu', '1,000,000', 1_000_000],
])('who types "%s" on a keypad without a point, and means %s, gets it', async (typed, meant, shown, value) => {
  const line = reactive({ quantity: 0 })
  const field = show(line, true, 2_000_000)
  await userEvent.type(field, typed)
  await userEvent.tab()
  // The button's caption has no-break spaces, so the plain ones from the table are replaced before
  // the search.
  await userEvent.click(await screen.findByRole('button', { name: meant.replaceAll(' ', '\u00a0') }))
  await expect.poll(() => [field.value, line.quantity]).toEqual([shown, value])
  // He is not asked again about what he sees.
  await userEvent.click(field)
  await userEvent.tab()
  expect(screen.queryByRole('dialog')).toBeNull()
})
