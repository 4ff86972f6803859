/*
 * Looks up vehicles by plate on two screens, one for their tracker and one for their trip, and
 * follows a found vehicle to its detail screen. open() starts the app as a dispatcher and returns
 * find, which runs a search, and rows, which reads the result table. The tests set the server's
 * answers themselves and then check the requests as well as the page.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { StateName } from '@/app/states'
import { goBack, top } from '@/services/navigation'
import { openApp, type OpenOptions } from '../../../../tests/open-app'

/**
 * The state's name is a type parameter so that the options are checked against that very state.
 * The role is left out of them because it is fixed here.
 */
async function open<Name extends StateName>(state: Name, how: Omit<OpenOptions<Name>, 'as'> = {}) {
  const { tenant, user } = await openApp(state, { as: 'dispatcher', ...how })
  async function find(plate: string) {
    const field = await screen.findByPlaceholderText('Nhập số xe')
    await user.clear(field)
    await user.type(field, plate)
    await user.click(screen.getByRole('button', { name: 'Tìm kiếm' }))
  }
  // The first row is the heading and is cut off. Each other row becomes its text and whether it
  // has a button, that is, whether it leads to another screen.
  const rows = async () =>
    within(await screen.findByRole('table'))
      .getAllByRole('row')
      .slice(1)
      .map(row => [row.textContent, !!within(row).queryByRole('button')])
  return { tenant, user, find, rows }
}

test('a plate of three characters finds vehicles; the tracker of the first state shows where its vehicle is', async () => {
  const { tenant, user, find, rows } = await open('check_GPS')
  // One vehicle for each status from 1 to 5. Plate and tracker code differ by the hyphen, so the
  // test can tell which of them is passed on.
  tenant.answer('Manager_List_VehicleGPSCheck', () =>
    [1, 2, 3, 4, 5].map(StatusID => ({ RegNo: `51C-${StatusID}`, StatusID, GPSCode: `51C${StatusID}` })),
  )
  await find('51')
  await screen.findByText('Cần nhập ít nhất 3 kí tự !!!')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  // The space counts as the third character and is sent along untrimmed.
  await find('51 ')
  expect(await rows()).toEqual([
    ['51C-1Được phép chạy ', true],
    ['51C-2Được phép chạy', false],
    ['51C-3Không được chạy', false],
    ['51C-4Không được chạy', false],
    ['51C-5', false],
  ])
  // A single call: the search with two characters was stopped before it reached the server.
  expect(tenant.calls('Manager_List_VehicleGPSCheck')).toEqual([{ filter: { RegNo: '51 ' } }])
  await user.click(screen.getByRole('button', { name: 'Được phép chạy' }))
  await screen.findByText(/^\d\d\/\d\d\/\d{4} lúc \d\d:\d\d$/)
  // The detail screen gets the tracker code 51C1, not the plate 51C-1.
  expect(top.value).toMatchObject({ state: 'detail_check_GPS', params: { gpsCode: '51C1' } })
})

test('a position that the line has lost comes as soon as it allows', async () => {
  // Reads the global at the time of the call; it must be called after open(), so that the stub
  // passes on to the fetch the app is using by then.
  const server = () => globalThis.fetch
  const { tenant } = await open('check_GPS')
  expect(tenant).toBeTruthy()
  const usual = server()
  const asked = vi.fn()
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    if (!address.includes('/v1/gps/newest-position')) return usual(address, init)
    // Recorded before the throw, so the failed request counts as the first call and the second one
    // is answered.
    asked(init.headers, init.body)
    if (asked.mock.calls.length === 1) throw new TypeError('offline')
    return Response.json([{ Lat: 0, Lng: 106.7, GPSDate: '2027-02-01T08:05:00' }])
  })
  const { goState } = await import('@/services/navigation')
  goState('detail_check_GPS', { gpsCode: '51C688' })
  await screen.findByText('01/02/2027 lúc 08:05')
  // The service knows no session. A place at 0 is none.
  expect(asked).toHaveBeenLastCalledWith(
    expect.not.objectContaining({ Authorization: expect.anything() }),
    '{"gpsCodes":["51C688"]}',
  )
  // The failed first request was repeated without troubling the user with a message.
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.querySelector('.leaflet-marker-icon')).toBeNull()
})

test('a vehicle leads to its trip, with its stops and its goods by order', async () => {
  const { tenant, user, find, rows } = await open('check_Trip')
  // A vehicle with a trip, one without, and one that was not found; the first alone gets a button.
  tenant.answer('Manager_VehicleTripCheck_List', () => [
    { RegNo: '51C-1', StatusID: 1, MasterID: 7, MasterCode: 'DI-7' },
    { RegNo: '51C-2', StatusID: 2 },
    { RegNo: '51C-3', StatusID: 0 },
  ])
  const line = (OrderCode: string, ProductName: string) => ({
    OrderCode,
    ProductName,
    QuantityPlan: 1200,
    Unit: 'Thùng',
  })
  // The two lines of SO1 are parted by one of SO2, so the page has to group them and cannot rely
  // on their order.
  tenant.answer('Manager_VehicleTripCheck_Item', () => ({
    MasterCode: 'DI-7',
    VehicleCode: '51C-1',
    StatusCode: 'Đang chạy',
    RegisterCode: 'VC7',
    ETD: '2027-02-01T08:05:00',
    ListLocation: [{ ID: 1, LocationName: 'Kho Tân Tạo', IsStock: true, DateComeEstimate: null }],
    ListOPSGroupProduct: [line('SO1', 'Gạo'), line('SO2', 'Muối'), line('SO1', 'Đường')],
  }))
  await find('51C')
  expect(await rows()).toEqual([
    ['51C-1DI-7 ', true],
    ['51C-2Chưa tạo chuyến', false],
    ['51C-3Không tìm thấy xe', false],
  ])
  await user.click(screen.getByRole('button', { name: 'DI-7' }))
  await screen.findByText('Đang chạy - ĐKVC:VC7')
  // The trip's number 7 from the list arrives here as the text '7'.
  expect(tenant.calls('Manager_VehicleTripCheck_Item')).toEqual([{ masterID: '7' }])
  expect(screen.getByText('01/02/2027 lúc 08:05')).toBeTruthy()
  // Three lines make two headings, in the order in which the orders first occur.
  expect(screen.getAllByRole('heading', { name: /^TBL/ }).map(({ textContent }) => textContent)).toEqual([
    'TBL SO1',
    'TBL SO2',
  ])
  // Both goods of SO1 share the first table, and 1200 is written as 1,200.
  expect(screen.getAllByRole('table')[0].textContent).toBe('HÀNG HÓAS.LƯỢNGĐƠN VỊGạo1,200ThùngĐường1,200Thùng')

  goBack()
  await screen.findByDisplayValue('51C')
  expect(await rows()).toHaveLength(3)
  // Going back shows the former plate and its three rows without asking the server again.
  expect(tenant.calls('Manager_VehicleTripCheck_List')).toHaveLength(1)
})
