/*
 * Opens the select field's list, ticks entries and checks what reaches `onSelect` and
 * `lstSelected`. Ticks are provisional until 'Áp dụng' is tapped, and 'Hủy bỏ' discards them; with
 * `isCloseWhenSelected`, choosing an entry reports it at once. `show` returns the reactive
 * options, so a test can change them after mounting, even while the list is open.
 */
import { screen } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { createApp, h, reactive } from 'vue'
import PopupHost from '@/shell/PopupHost.vue'
import type { SelectOptions } from './select'
import SelectField from './SelectField.vue'

interface Depot {
  ID: number | string
  Name: string
}

const depots: Depot[] = [
  { ID: 5, Name: 'Kho Đông' },
  { ID: 6, Name: 'Kho Tây' },
  { ID: 7, Name: 'Kho Nam' },
]

function show(how: Partial<SelectOptions<Depot>>) {
  const onSelect = vi.fn()
  const options = reactive<SelectOptions<Depot>>({
    title: 'Kho',
    dataTextField: 'Name',
    dataValueField: 'ID',
    data: depots,
    lstSelected: [],
    onSelect,
    ...how,
  })
  const page = () => [h(SelectField<Depot>, { options }), h(PopupHost)]
  createApp({ render: page }).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))
  const tick = async (...names: string[]) => {
    for (const name of names) await user.click(await screen.findByRole('option', { name }))
  }
  const ticked = () => screen.getAllByRole('option', { selected: true }).map(option => option.textContent?.trim())
  // The field is rendered before `PopupHost`, so the first button in the document is the field's
  // own.
  return { options, onSelect, openList: () => user.click(screen.getAllByRole('button')[0]), tap, tick, ticked }
}

test('one entry: a second tap moves the mark, a tap on the chosen one takes it away', async () => {
  // The chosen ID is the text '5' while the list has the number 5: the entry must be found ticked
  // all the same.
  const { options, onSelect, openList, tap, tick, ticked } = show({ lstSelected: [{ ID: '5', Name: 'Kho Đông' }] })
  await openList()
  expect(ticked()).toEqual(['Kho Đông'])
  await tick('Kho Tây')
  expect(ticked()).toEqual(['Kho Tây'])
  await tap('Áp dụng')
  // The host gets the entry from `data`, with its numeric ID.
  expect(onSelect).toHaveBeenLastCalledWith([depots[1]])
  await openList()
  await tick('Kho Tây')
  await tap('Áp dụng')
  expect(onSelect).toHaveBeenLastCalledWith([])
  expect(options.lstSelected).toEqual([])
})

test('several entries: what was ticked and then dropped is nowhere', async () => {
  const { options, onSelect, openList, tap, tick } = show({ isMultiSelect: true })
  await openList()
  // The second tap on 'Kho Tây' takes its tick away again, which leaves the first and third
  // depots.
  await tick('Kho Đông', 'Kho Tây', 'Kho Nam', 'Kho Tây')
  await tap('Áp dụng')
  expect(onSelect).toHaveBeenCalledExactlyOnceWith([depots[0], depots[2]])
  await openList()
  await tick('Kho Tây')
  await tap('Hủy bỏ')
  // The tick set after reopening is dropped with 'Hủy bỏ': the earlier choice stands, and
  // `onSelect` is not called again.
  expect(options.lstSelected).toEqual([depots[0], depots[2]])
  expect(onSelect).toHaveBeenCalledOnce()
})

test('a tap that closes the list reports only what it chooses', async () => {
  const { onSelect, openList, tick } = show({ isCloseWhenSelected: true, lstSelected: [depots[0]] })
  await openList()
  // This tap takes the mark off the chosen entry. It is not reported, and the list stays open, as
  // the next tick needs no reopening.
  await tick('Kho Đông')
  expect(onSelect).not.toHaveBeenCalled()
  await tick('Kho Nam')
  expect(onSelect).toHaveBeenCalledExactlyOnceWith([depots[2]])
  expect(screen.queryByRole('listbox')).toBeNull()
})

test('the host may keep the list closed, and fill it while it is open', async () => {
  const { options, openList } = show({ mayOpen: () => false })
  await openList()
  options.mayOpen = undefined
  options.isDisabled = true
  await openList()
  // Covers both attempts: the first was stopped by `mayOpen`, the second by `isDisabled`.
  expect(screen.queryByRole('listbox')).toBeNull()
  options.isDisabled = false
  options.data = []
  let fail = () => {}
  // `fail` resolves the promise, despite its name. It does nothing until the list has called
  // `refill`, so it may be called only after opening.
  options.refill = () => new Promise<void>(resolve => (fail = resolve))
  await openList()
  await screen.findByRole('listbox')
  // While the refill is pending, an empty list must not yet claim that there is no data.
  expect(screen.queryByText('Không có dữ liệu')).toBeNull()
  fail()
  await screen.findByText('Không có dữ liệu')
  // Entries that arrive after the refill has ended still appear in the open list.
  options.data = depots
  expect(await screen.findAllByRole('option')).toHaveLength(3)
})
