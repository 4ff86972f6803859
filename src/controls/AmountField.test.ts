/*
 * Mounts the amount field on a ref and checks that the shown text and the stored number agree
 * after typing, leaving, clearing and pasting. The display groups digits with commas, whichever
 * marks or currency signs came in. An emptied field stores null, not 0.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { createApp, h, ref } from 'vue'
import AmountField from './AmountField.vue'

/**
 * The ref both feeds the field and takes its updates. `getByRole` throws if it finds several
 * textboxes, so no earlier field may still be in the document.
 */
function show(start: number | null) {
  const amount = ref<number | null | undefined>(start)
  const render = () =>
    h(AmountField, { modelValue: amount.value, 'onUpdate:modelValue': value => void (amount.value = value) })
  createApp({ render }).mount(document.body.appendChild(document.createElement('div')))
  return { amount, field: screen.getByRole<HTMLInputElement>('textbox') }
}

/** Each text stands for the same amount, whether it is typed or pasted. */
test.each<[text: string, shown: string, amount: number | null]>([
  ['950000', '950,000', 950_000],
  ['950,000', '950,000', 950_000],
  ['950.000', '950,000', 950_000],
  ['950 000', '950,000', 950_000],
  ['1.250.000 đ', '1,250,000', 1_250_000],
  ['1,250,000 VND', '1,250,000', 1_250_000],
  ['₫950,000', '950,000', 950_000],
  ['-5,000', '5,000', 5_000],
  ['0', '0', 0],
  ['đ', '', null],
])('"%s" is %s', async (text, shown, expected) => {
  const { amount, field } = show(null)
  await userEvent.type(field, text)
  expect([field.value, amount.value]).toEqual([shown, expected])
  await userEvent.tab()
  expect([field.value, amount.value]).toEqual([shown, expected])

  await userEvent.clear(field)
  expect(amount.value).toBeNull()
  await userEvent.paste(text)
  expect([field.value, amount.value]).toEqual([shown, expected])
})

test('a price list has decimals, which are pasted with the amount; a mark in its midst changes nothing', async () => {
  const { amount, field } = show(0)
  await userEvent.click(field)
  // The two decimals must be recognised: merely dropping all marks would give 125,000,000.
  await userEvent.paste('1.250.000,00 đ')
  expect([field.value, amount.value]).toEqual(['1,250,000', 1_250_000])
  // The caret stands after "1,", where a point could otherwise cut the amount down to 1.
  await userEvent.type(field, '.', { initialSelectionStart: 2 })
  expect([field.value, amount.value]).toEqual(['1,250,000', 1_250_000])
})

test('an amount below 0 that is stored is not shown as another one', () => {
  // A typed minus is dropped, but a stored -5000 keeps its sign.
  expect(show(-5000).field.value).toBe('-5,000')
})
