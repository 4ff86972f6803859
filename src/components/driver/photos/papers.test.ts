/*
 * Opens the document lists of the driver's trips by route, with a test tenant in the server's
 * place, and checks the rendered page. The first table fixes the order of the files, the second
 * the papers that delivery points ask for, and the third which operation a set of parameters leads
 * to. `files` reads the buttons inside `main` in document order, by their text or, where there is
 * none, by the image's file name.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp, type TestTenant } from '../../../../tests/open-app'

/** The files on the page from top to bottom. */
const files = () =>
  [...document.querySelectorAll('main button')].map(
    row => row.textContent?.trim() || row.querySelector('img')!.src.split('/').pop(),
  )
/**
 * Each order has one PDF and two pictures. For 1010010, `first[0]` is `hoa-don-SO1010010.pdf` and
 * `first.slice(1)` holds its JPG and PNG.
 */
const papersOf = (order: number) => [`hoa-don-SO${order}.pdf`, `don-hang-SO${order}.jpg`, `ghi-chu-SO${order}.png`]
const [first, second, third] = [1010010, 1010011, 1010012].map(papersOf)

// The distribution list shows the files of all three orders although an `orderID` is passed: three
// PDFs first, then the pictures order by order. The repeated names in the register case show that
// files are not merged by name.
test.each([
  ['container_master_order_file_list', { masterID: 101001, orderID: 1010011 }, second],
  ['container_master_order_file_list', { masterID: 101001, orderID: 5 }, []],
  ['customer_distribution_order_file_list', { masterID: 101001, orderID: 1010012 }, third],
  [
    'distribution_master_order_file_list',
    { masterID: 101001, orderID: 1010011 },
    [first[0], second[0], third[0], ...first.slice(1), ...second.slice(1), ...third.slice(1)],
  ],
  [
    'container_master_order_file_list',
    { typeID: 'CATVehicleRegister', travelID: 7, romoocID: 8 },
    ['dang-kiem.pdf', 'bao-hiem.pdf', 'dang-kiem.pdf', 'bao-hiem.pdf', 'dang-ky-xe.jpg', 'dang-ky-xe.jpg'],
  ],
  ['distribution_master_order_file_list', { typeID: 'CATContract', viewTitle: 'Hợp đồng khách hàng' }, []],
] as const)('%s %o lists documents before pictures', async (state, params, expected) => {
  await openApp(state, { as: 'driver', params })
  await screen.findByRole('main', { name: 'viewTitle' in params ? params.viewTitle : 'Danh sách chứng từ đính kèm' })
  // Two cases expect no files, and a page that is still loading would satisfy them too early.
  await vi.waitFor(() => expect(screen.queryByRole('status')).toBeNull())
  expect(files()).toEqual(expected)
})

test.each([
  [1010011, 'Mã đơn: SO1010011', ['Phiếu giao hàng có chữ ký', 'Biên bản giao nhận', 'Hóa đơn đỏ']],
  [5, 'Mã đơn:', []],
])('the delivery points of order %i name the papers that they ask for', async (orderID, heading, papers) => {
  await openApp('distribution_master_order_file_list', {
    as: 'driver',
    params: { masterID: 101001, typeID: 'DeliveryPODConfig', orderID },
  })
  await screen.findByText(heading)
  expect([...document.querySelectorAll('li')].map(({ textContent }) => textContent)).toEqual(papers)
})

test.each([
  ['distribution_master_order_file_list', { typeID: 'Driver', travelID: 7 }, 'AppMobile_FileList'],
  ['distribution_master_order_file_list', { masterID: 101001 }, 'Distribution_MasterOrderFileList'],
  ['container_master_order_file_list', { masterID: 101001 }, 'Container_MasterOrderFileList_New'],
  [
    'distribution_master_order_file_list',
    { masterID: 101001, typeID: 'DeliveryPODConfig', orderID: 5 },
    'Distribution_DeliveryPODConfigList',
  ],
] as const)('%s %o tells why the server refuses its papers', async (state, params, operation) => {
  // Only this operation is told to refuse, so the text appears only if the screen really asks it.
  const prepare = (_: unknown, server: TestTenant) => server.answer(operation, { fault: 'refused', text: 'Đã hết hạn' })
  await openApp(state, { as: 'driver', params, prepare })
  await screen.findByText(/Đã hết hạn/)
})
