/*
 * Checks the search above a trip list from the settings to the screen: numbersOf reads the
 * numbers, searchKinds turns them into the fields on offer, and useTripSearch matches trips
 * against the typed text. The last test types into the real list.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { ref } from 'vue'
import type { DITOLocation, DITOMasterRow } from '@/records/distribution'
import { driversTrips } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import type { TripList } from './trip-list-card'
import { numbersOf, searchKinds, useTripSearch } from './trip-search'

const config = (ListPositionApplyID: unknown, ListFieldApplyID: unknown) => ({
  MobileTruckShowSearchFilters_Config: { ListPositionApplyID, ListFieldApplyID },
})

// Entries that give no number, such as null, 'x' or a record without ID, drop out instead of
// becoming 0.
test.each([
  [
    [1, '2', { ID: 3 }, null, 'x', {}],
    [1, 2, 3],
  ],
  ['3, 1', [3, 1]],
  [2, [2]],
  [undefined, []],
])('the settings write numbers as %j', (value, numbers) => {
  expect(numbersOf(value)).toEqual(numbers)
})

// The names come in the order of the built-in kinds, so '3,1' still puts the order code first. The
// unknown field 7 is ignored, and the completed list has no position that could switch its search
// on.
test.each<[TripList, object, string[]]>([
  ['distribution_new', config(1, '3,1'), ['Mã đơn hàng', 'Tên hàng hóa']],
  ['distribution_new', config([2], [1]), []],
  ['distribution_accept', config([2], [1, 7]), ['Mã đơn hàng']],
  ['distribution_ran', config([1, 2, 3], [1]), []],
  ['distribution_new', config([1], null), []],
  ['distribution_new', { MobileTruckShowSearchFilters_Config: null }, []],
])('%s with %j is searched by %j', (list, settings, names) => {
  expect(searchKinds(list, settings).map(({ Name }) => Name)).toEqual(names)
})

/**
 * The last stop has no LocationType, so TypeOfLocationID has to mark it as a delivery.
 */
const trip = {
  OrderCode: 'Ngoài-7',
  ListGroupProduct: [{ OrderCode: 'XABC1', ProductName: 'Sữa tươi' }, { OrderCode: 'XABC1' }, { OrderCode: 'Y2' }],
  ListLocation: [
    { LocationType: 2, LocationName: 'Kho' },
    { LocationType: 3, LocationName: 'Đại lý Minh Phát' },
    { TypeOfLocationID: 3, LocationName: 'Chợ' } as DITOLocation,
  ],
} as DITOMasterRow

// The distinct codes are joined as "XABC1,Y2", which is why '1,y' matches across the comma. Blank
// text finds each trip.
test.each([
  [1, 'abc', true],
  [1, '1,y', true],
  [1, 'ngoài', true],
  [1, 'z', false],
  [1, '   ', true],
  [2, ' minh phát ', true],
  [2, 'minh phat', false],
  [2, 'kho', false],
  [2, 'chợ', true],
  [3, 'SỮA', true],
  [3, 'bia', false],
])('by kind %i, "%s" finds the trip: %s', (kind, text, found) => {
  const search = useTripSearch('distribution_new', ref(config([1], [1, 2, 3])))
  Object.assign(search, { kind, text })
  expect(search.finds(trip)).toBe(found)
})

test('a list is narrowed while the driver types, and by another kind with the same text', async () => {
  const { tenant, user } = await openApp('distribution_new', { as: 'quillbert' })
  const site = tenant.tenants.find(({ id }) => id === 'quillbert')!
  const waiting = driversTrips(site, 'quillbert').filter(({ state }) => state === 'new' || state === 'paused')
  const [{ record }] = waiting
  const buttons = () => screen.queryAllByRole('button', { name: /^(NHẬN LỆNH|TIẾP TỤC)/ })
  await waitFor(() => expect(buttons()).toHaveLength(waiting.length))
  await user.type(screen.getByPlaceholderText('Nhập mã đơn hàng'), record.ListGroupProduct[0].OrderCode!)
  await waitFor(() => expect(buttons()).toHaveLength(1))
  await user.selectOptions(screen.getByRole('combobox'), 'Tên điểm giao')
  // The text stays when the kind changes, and no delivery point is named like an order code.
  await screen.findByText('Không tìm thấy')
  expect(screen.getByPlaceholderText<HTMLInputElement>('Nhập tên điểm giao').value).toBe(
    record.ListGroupProduct[0].OrderCode,
  )
  // Filtering works on the loaded rows, so typing sends no further request.
  expect(tenant.calls('Distribution_MasterList')).toHaveLength(1)
})
