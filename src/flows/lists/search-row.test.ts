/*
 * Types into the search row, changes its kind of search and searches twice, once by Enter and once
 * by the button. The test plays the parent: it holds kind and text, passes them down and writes
 * each update back.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { createApp, h, reactive } from 'vue'
import { expect, test } from 'vitest'
import SearchRow from './SearchRow.vue'

test('another kind of search empties the text and waits; Enter and the sign search', async () => {
  const kinds = [
    { ID: 1, Name: 'Mã chuyến', placeholder: 'Nhập mã chuyến' },
    { ID: 2, Name: 'Số xe', placeholder: 'Nhập số xe' },
  ]
  const state = reactive({ kind: 1, text: '' })
  const searches: string[] = []
  const row = () =>
    h(SearchRow<(typeof kinds)[number]>, {
      kinds,
      kind: state.kind,
      text: state.text,
      'onUpdate:kind': kind => (state.kind = kind!),
      'onUpdate:text': text => (state.text = text),
      // Logs what the parent holds at that moment, so a search that came before its text was
      // passed up would show here.
      onSearch: () => searches.push(`${state.kind} ${state.text}`),
    })
  createApp({ render: row }).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()

  await user.type(screen.getByPlaceholderText('Nhập mã chuyến'), 'DI2612{Enter}')
  await user.selectOptions(screen.getByRole('combobox'), 'Số xe')
  expect(state).toEqual({ kind: 2, text: '' })
  await user.type(screen.getByPlaceholderText('Nhập số xe'), '51C')
  await user.click(screen.getByRole('button', { name: 'Tìm' }))
  expect(searches).toEqual(['1 DI2612', '2 51C'])
})
