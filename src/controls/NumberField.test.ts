import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { createApp, h, reactive, watch } from 'vue'
import NumberField from './NumberField.vue'

test('the field shows what its host makes of a typed number', async () => {
  const line = reactive({ quantity: 10 as number | null | undefined })
  watch(() => line.quantity, quantity => void (Number(quantity) > 50 && (line.quantity = 10)))
  const render = () => h(NumberField, { 'modelValue': line.quantity, 'onUpdate:modelValue': value => void (line.quantity = value) })
  createApp({ render }).mount(document.body.appendChild(document.createElement('div')))
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.type(field, '.0')
  expect(field.value).toBe('10.0')
  await userEvent.type(field, '{Backspace}{Backspace}5')
  expect([field.value, line.quantity]).toEqual(['10', 10])
})
