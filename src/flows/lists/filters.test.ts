/*
 * Drives the sheet of filters and its pickers through the page, as a user would, for a fetched
 * list of stocks and a fixed one of vendors. `show` builds both filters afresh for each test and
 * hands out the ref, the mocks and the filters themselves, so that a test can change them before
 * it opens the sheet. The stocks' choice is kept in a ref, the vendors' in the session, so the
 * tests look in both places.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { session } from '@/services/session/session'
import { mount } from '../../../tests/open-app'
import { openFilters, useFilters, type Filter } from './filters'

interface Stock {
  LocationID: number
  Name: string
}

const stocks: Stock[] = [
  { LocationID: 501, Name: 'Kho Bình Dương' },
  { LocationID: 502, Name: 'Kho Cát Lái' },
  { LocationID: 503, Name: 'Kho Trà Nóc' },
]

/** A list with a fetched filter and a fixed one. */
function show() {
  const user = mount()
  const tap = async (role: 'button' | 'option', name: string) => user.click(await screen.findByRole(role, { name }))
  const choice = ref([503])
  const apply = vi.fn()
  const fetched = vi.fn(async () => stocks)
  const byStock: Filter<Stock> = {
    entry: 'Kho',
    title: 'Lọc theo kho',
    rows: fetched,
    empty: 'Không có dữ liệu kho',
    id: row => row.LocationID,
    text: row => row.Name,
    choice,
    apply,
  }
  const byVendor: Filter<{ ID: number; Name: string }> = {
    entry: 'Nhà vận tải',
    title: 'Lọc',
    rows: [{ ID: 1, Name: 'Nam Tiến' }],
    text: row => row.Name,
    choice: 'Vendor',
    one: true,
    apply,
  }
  const open = async (entry: string) => {
    // Not awaited: it settles after the picker is closed, and the taps that close it come later.
    void openFilters([byStock, byVendor])
    await tap('button', entry)
  }
  return { user, tap, open, choice, apply, fetched, byStock, byVendor }
}

test('a filter applies its ticked rows in their order, those out of sight too, and closing it changes nothing', async () => {
  const { user, tap, open, choice, apply } = show()
  await open('Kho (1)')
  await tap('option', 'Kho Cát Lái')
  await tap('button', 'Đóng')
  expect(choice.value).toEqual([503])

  await open('Kho (1)')
  await tap('option', 'Kho Cát Lái')
  // The text without marks leaves the first stock in sight. 503 and 502 were ticked before 501,
  // yet the choice follows the order of `rows`.
  await user.type(screen.getByPlaceholderText('Nhập tìm kiếm'), 'binh')
  await tap('option', 'Kho Bình Dương')
  await tap('button', 'Áp dụng')
  expect(choice.value).toEqual([501, 502, 503])

  await open('Kho (3)')
  await tap('button', 'Không chọn')
  expect(choice.value).toEqual([])
  expect(apply).toHaveBeenCalledTimes(2)
})

test('without rows the user learns why, and the choice stays', async () => {
  const { tap, open, choice, fetched } = show()
  fetched.mockResolvedValueOnce([])
  await open('Kho (1)')
  await screen.findByText('Không có dữ liệu kho')
  await tap('button', 'OK')
  // This answer has no `length`, so `fetchRows` goes on to its `Error` instead of showing `empty`.
  fetched.mockResolvedValueOnce({ Error: 'Chưa được phân kho' } as never)
  await open('Kho (1)')
  await screen.findByText('Chưa được phân kho')
  await tap('button', 'OK')
  expect(choice.value).toEqual([503])
})

test('where one row is enough, a tap applies it, and the next list finds it; a second one may take it off', async () => {
  const { tap, open, byVendor } = show()
  const held = (ids: number[]) => vi.waitFor(() => expect(session.lists.Vendor.ids).toEqual(ids))
  await open('Nhà vận tải (0)')
  await tap('option', 'Nam Tiến')
  await held([1])
  expect(session.lists.Vendor.rows).toEqual([{ ID: 1, Name: 'Nam Tiến' }])

  byVendor.one = 'orNone'
  await open('Nhà vận tải (1)')
  // A tap on the applied row gives an empty array, not undefined, so `openPicker` still applies
  // it.
  await tap('option', 'Nam Tiến')
  await held([])
})

test('what is always chosen hides nothing, and leaving a picker may lead back to the sheet', async () => {
  const { tap, open, byStock, byVendor, choice, apply } = show()
  Object.assign(byStock, { always: true })
  Object.assign(byVendor, { returns: true })
  // `useFilters` sorts out the filters with `always` when it is called, so the flag must be set
  // before.
  const filters = useFilters(byStock, byVendor)
  expect(filters.on).toBe(0)
  filters.clear()
  expect(choice.value).toEqual([503])

  await open('Nhà vận tải (0)')
  await tap('button', 'Đóng')
  await screen.findByRole('button', { name: 'Kho (1)' })
  // The one call comes from `clear`; closing the picker applied nothing.
  expect(apply).toHaveBeenCalledOnce()
})
