/*
 * Runs the checks of a container stop through the real screens against a simulated tenant: notes,
 * order lists, the delivery document, crew, inspection and barcodes. A test opens a stop by its
 * place in the trip, with changes to trip, stop or settings, and then taps buttons by their
 * visible names. What counts in the end is the list of posts and the text on the screen. Faults
 * such as a refused, late or lost answer are set just before the tap that meets them.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import * as links from '@/device/links'
import { stopKind, stopStatus, stopType, type COTOGroupProduct, type COTOMaster } from '@/records/container'
import { goState, top } from '@/services/navigation'
import { openAccepted, openContainerStop, postedForContainers, type Change } from '../../../../../tests/container'

const arrived = { COTOLocationStatusID: stopStatus.arrived }

/**
 * Wraps an opened app so that a test can tap several buttons in a row and read back the posted
 * actions. It takes only `tenant` and `user`, so it also serves the crew test, which does not open
 * a stop.
 */
const hand = ({ tenant, user }: Pick<Awaited<ReturnType<typeof openContainerStop>>, 'tenant' | 'user'>) => ({
  tenant,
  user,
  async tap(...names: (string | RegExp)[]) {
    // Takes the last button of that name, since a dialog may repeat a name that the page behind it
    // also has. Each tap waits for its button to appear, so a row of names can lead through
    // several dialogs.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  },
  posts: () => postedForContainers(tenant),
})
const open = async (place: number, change?: Change) => hand(await openContainerStop(place, change))

// Covers both refusals of `checkNote`: first the unchanged note, then one of spaces alone. The
// dialog stays open each time, so typing goes on in the same field.
test('a note has to be new, goes out as typed, and shows at once', async () => {
  const { tenant, user, tap, posts } = await open(3, { stop: { DriverNote: 'Cổng 2' } })
  const missing = 'Vui lòng nhập hoặc chỉnh sửa ghi chú trước khi nhấn Lưu.'
  await tap('Sửa ghi chú', 'Lưu')
  await screen.findByText(missing)
  await tap('OK')
  const field = screen.getByRole('textbox')
  await user.clear(field)
  await user.type(field, '  ')
  await tap('Lưu')
  await screen.findByText(missing)
  await tap('OK')
  await user.type(field, 'Cổng 3 ')
  // Only the first save is refused. The taps below therefore save, close the refusal, and save
  // again from the dialog that is still open.
  tenant.answer('Container_Action', { fault: 'refused', times: 1 })
  // After the refusal the stop is read again, and the answer comes when the note has been saved.
  tenant.answer('Container_Item', { fault: 'late', seconds: 0.5, times: 1 })
  await tap('Lưu', 'OK', 'Lưu')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Waits for the late read as well. It must not put the former note back over the one shown.
  await waitFor(() => expect(tenant.calls('Container_Item').length).toBeGreaterThan(2))
  await screen.findByText('Cổng 3')
  // Trimming serves only to detect an empty note. The two spaces typed earlier and the one at the
  // end are posted unchanged.
  expect(posts().at(-1)).toEqual({
    ActionType: 'editlocationdrivernote',
    OPSLocationID: 910003,
    DriverNote: '  Cổng 3 ',
  })
})

const line = (ID: number, OrderID: number, more: Partial<COTOGroupProduct> = {}): COTOGroupProduct => ({
  ID,
  OPSContainerID: 91000,
  OrderID,
  OrderCode: `SO${OrderID}`,
  CustomerName: 'Minh Phát',
  LocationFromID: 501,
  LocationToID: 603,
  QuantityPlan: 1000 + ID,
  GroupProductCode: `G${ID}`,
  InventoryZone: 'A1',
  ...more,
})

// Each row gives a name, the trip's settings, the place of the stop, the text that must appear and
// the text that must not. Place 4 is a pick-up, where zones may show; place 5 is not, so the same
// setting falls back to the short list.
test.each<[string, Partial<COTOMaster>, number, RegExp, RegExp | undefined]>([
  ['in short', {}, 4, /1\. SO1\s*2,003.*2\. SO2\s*1,003/, undefined],
  [
    'with their goods',
    { IsMobileContShowOrderDetailGroupByOrder: true },
    4,
    /Đơn hàng: SO1.*Khách hàng: Minh Phát.*G1.*1,001.*Đơn hàng: SO2/,
    /Vị trí|1\. SO1/,
  ],
  [
    'and where they lie',
    { IsMobileContShowOrderDetailGroupByOrder: true, IsMobileContShowLocationPickUpAtLocationFrom: true },
    4,
    /G1.*Vị trí\s*A1/,
    /1\. SO1/,
  ],
  ['but not where they are delivered', { IsMobileContShowLocationPickUpAtLocationFrom: true }, 5, /1\. SO1/, /Vị trí/],
])('the orders of a container are listed %s', async (_, trip, place, shown, hidden) => {
  // The line of order 2 stands between those of order 1, so grouping has to gather lines that are
  // not neighbours. Order 1 then sums to 1001 + 1002 = 2003, and order 2 stays at 1003.
  const ListGroupProduct = [line(1, 1), line(3, 2), line(2, 1, { QuantityPlan: 1002 })]
  const { tap } = await open(place, {
    trip: { IsMobileContShowOrderDetailGroupByOrder: false, ...trip, ListGroupProduct },
  })
  await tap('Xem đơn hàng')
  const text = (await screen.findByRole('dialog')).textContent!
  expect(text).toMatch(shown)
  if (hidden) expect(text).not.toMatch(hidden)
})

test('the delivery document opens outside the app', async () => {
  // The mock keeps the test from really opening a window, and records the address.
  const openUrl = vi.spyOn(links, 'openExternalUrl').mockImplementation(() => {})
  const { tap } = await open(5)
  await tap('In chứng từ')
  await waitFor(() =>
    expect(openUrl).toHaveBeenCalledWith(expect.stringMatching(/#\/PhieuGiaoHang\/[^/]+\/container\/9100$/)),
  )
})

test.each([
  ['Phụ lái', 'DriverID2'],
  ['Bốc xếp', 'DriverID3'],
])('%s can be another one before the start', async (seat, field) => {
  const { tenant, user, masterID } = await openAccepted(0)
  goState('container_detail', { masterID })
  const { tap, posts } = hand({ tenant, user })
  await tap(new RegExp(`^${seat}`))
  await user.click(await screen.findByRole('option', { name: 'Lý Gia Huy' }))
  await screen.findByRole('button', { name: `${seat} Lý Gia Huy` })
  // No stop is named before the start, hence the -1. Only the field of the changed seat is posted.
  expect(posts()).toEqual([{ ActionType: 'changeDriverEx', CATLocationID: -1, [field]: 113 }])
})

test('an inspection without a result holds the driver up, also after a timed loading, and then lets him go', async () => {
  const stand = {
    isCheck: stopKind.other,
    TypeOfTOLocationID: stopType.inspection,
    IsInspectionStand: true,
    IsMobileLoadingTime: true,
    COTOLocationStatusID: stopStatus.loaded,
  }
  // Both the trip's inspection setting and the stop's own marks are needed before the departure
  // asks for a result.
  const { tap, posts } = await open(4, {
    trip: { IsMobileInspectionCheck: true },
    stop: stand,
    settings: { IsMobileLoadingTime: true },
  })
  // By hand it is too late.
  expect((await screen.findByRole('button', { name: 'Cập nhật kết quả kiểm hóa' })).hasAttribute('disabled')).toBe(true)
  await tap('ĐI')
  ;(await screen.findByRole('option', { name: 'Đạt' })).click()
  await tap('Cập nhật')
  // The array must match in full: the result goes first, then the departure follows without a
  // second tap, and no post for the loading comes between.
  await waitFor(() =>
    expect(posts()).toMatchObject([
      { ActionType: 'updateInspection', OPSLocationID: 910004, HubStatusID: 2 },
      { ActionType: 'locationleave' },
    ]),
  )
})

const scans = () => ({
  IsMobileContUsingBarcode: true,
  IsMobileContScanBarcodeBeforeLeaveLocationStock: true,
  ListGroupProduct: [
    line(1, 1, { ConstraintBarCodeStatusID: 1 }),
    line(2, 1, { ConstraintBarCodeStatusID: 2 }),
    line(3, 2, { ConstraintBarCodeStatusID: 1 }),
  ],
})

test('goods that nobody has scanned are confirmed at once, and not twice after a lost answer', async () => {
  const { tenant, tap, posts } = await open(4, { trip: scans(), stop: arrived })
  await tap('RA')
  await screen.findByText('Còn hàng hóa chưa được nhận, vui lòng kiểm tra lại.')
  // The server carries out the action but its answer does not arrive, so the driver sees a
  // failure.
  tenant.answer('Container_Action', { fault: 'lost', times: 1 })
  await tap('Nhận nhanh', 'OK')
  // The second tap must wait for the trip to be read again, because `isDone` looks at the states
  // in the session's trip.
  await waitFor(() => expect(tenant.calls('Container_Item').length).toBeGreaterThan(1))
  await waitFor(() => expect(screen.queryByRole('status')).toBeNull())
  await tap('Nhận nhanh')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(posts()).toMatchObject([
    {
      ActionType: 'barcodescan',
      IsStock: true,
      ListID: [1, 3],
      Barcode: '',
      DITOGroupProductID: -1,
      CATLocationID: 501,
    },
  ])
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
})

// With `IsNotMergeLocationTrip`, goods belong to a stop by its ID, not by its location. The line
// of 910004 gets state 2 - 0 = 2, and that of 910005 gets 2 - 1 = 1, which must not hold up this
// stop.
test('goods of another stop at the same place hold nobody up', async () => {
  const { tap } = await open(4, {
    trip: {
      ...scans(),
      IsNotMergeLocationTrip: true,
      ListGroupProduct: [910004, 910005].map((ReferOPSLocationFromID, i) =>
        line(i + 1, 1, { ReferOPSLocationFromID, ConstraintBarCodeStatusID: 2 - i }),
      ),
    },
    stop: arrived,
  })
  await tap('RA')
  await screen.findByText('Xác nhận rời điểm?')
})

// A code length above 0 turns the quick button into the way to the scanner.
test('where the end of a code is asked for, each line is scanned', async () => {
  const { tap, posts } = await open(4, { trip: scans(), stop: arrived, settings: { ValidationBarcodeContLength: 4 } })
  await tap('RA')
  await tap('Nhận nhanh')
  await waitFor(() =>
    expect(top.value).toMatchObject({
      state: 'distribution_barcode',
      params: {
        ID: '910004',
        opsLocationID: '910004',
        masterID: '9100',
        isContainer: 'true',
        comType: 'containerBarcode',
        CATLocationID: '501',
        isStock: 'true',
      },
    }),
  )
  // Opening the scanner confirms nothing by itself.
  expect(posts()).toEqual([])
})
