/*
 * Tests the barcode screen for goods through the running app, with a sample server whose data each
 * test can alter before the app opens. The usual course is to open the screen as a driver, feed
 * codes to a mocked scanner or tap buttons, and then check both the texts shown and the actions
 * posted. The server can be told to refuse, to lose a reply or to keep one waiting, which shows
 * what the screen does between tries. The last test does the same for a container trip.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import type { ParamsOf } from '@/app/states'
import { scanner } from '@/device/scanner'
import type { DITOMaster } from '@/records/distribution'
import { lineStatus, type DITOGroupProduct } from '@/records/goods-lines'
import type { SysSetting } from '@/records/settings'
import { goBack, goState, top } from '@/services/navigation'
import { tripID } from '../../../../../server/data/trips'
import { settings } from '../../../../../server/operations/general/general'
import { containerPosts, runningContainer } from '../../../../../tests/container'
import { driversTrips, postedActions } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'

const DITOMasterID = tripID('KIEN-1')
/**
 * Stop IDs are built from the trip: trip 12 would have 1201 as its stock and 1202 as the next
 * stop, which a later test opens as `stopID + 1`.
 */
const stopID = DITOMasterID * 100 + 1
/**
 * Fields that belong to each scan post. They are compared with `toEqual`, so an additional field
 * with a value would fail the test.
 */
const common = {
  OPSLocationID: stopID,
  CATLocationID: expect.any(Number),
  IsStock: true,
  OPSLocationDate: expect.any(String),
  Lat: null,
  Lng: null,
  Version: expect.any(String),
  VersionString: expect.any(String),
}

/** The codes that come before the camera, one after the other; then the driver leaves the scanner. */
function hold(...codes: string[]) {
  vi.spyOn(scanner, 'ready').mockResolvedValue(true)
  // The reset matters when a test calls this twice: it drops codes left over and sets the call
  // count back to 0. The default of undefined stands for the driver leaving.
  const scan = vi.spyOn(scanner, 'scan').mockReset().mockResolvedValue(undefined)
  for (const code of codes) scan.mockResolvedValueOnce(code)
  return scan
}

interface Change {
  /**
   * Replaces the default parameters as a whole, so a test that sets them must give the ID too.
   */
  params?: ParamsOf<'distribution_barcode'>
  trip?: Partial<DITOMaster>
  /** In the place of the sample trip's own, at its stock. */
  lines?: Partial<DITOGroupProduct>[]
}

async function open({ params = { ID: stopID }, trip, lines }: Change = {}) {
  const { tenant, user } = await openApp('distribution_barcode', {
    as: 'parcels',
    params,
    prepare(tenant) {
      const [{ record }] = driversTrips(tenant, 'parcels')
      Object.assign(record, trip)
      // The first sample line is the pattern for the test's own lines. They get the IDs 1, 2, 3 by
      // position, which the expected posts refer to, and a test's fields win over the rest.
      const [like] = record.ListGroupProduct
      if (lines)
        record.ListGroupProduct = lines.map((line, i) => ({
          ...like,
          ID: i + 1,
          DITOGroupProductStatusID: lineStatus.waiting,
          ...line,
        }))
    },
  })
  await screen.findByText('Tổng kiện:')
  const tap = async (...names: (string | RegExp)[]) => {
    // Takes the last button of that name, so where several cards have the same one, the lowest
    // card's is tapped. Each name is awaited, which lets one call walk through a chain of dialogs.
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }
  return { tenant, user, tap }
}
const totals = () => document.querySelector('header p')!.textContent
const cardOf = (code: string) =>
  [...document.querySelectorAll<HTMLElement>('.card')].find(card => card.textContent!.includes(code))!

test('one code after the other confirms its goods; what is wrong says so, and the camera opens again', async () => {
  const { tenant, user, tap } = await open()
  await waitFor(() => expect(totals()).toBe('Đã quét: 0 / Tổng kiện: 6'))
  expect(cardOf('DN82001').textContent).toMatch(/^DN82001Hàng hóa:.*Điểm giao:.*Số lượng:.*Hoàn tất bằng tay$/)
  // The first two codes confirm their goods, the first despite its lower case. The third repeats
  // the second and brings the message.
  const scan = hold('dn82002', 'DN82003', 'DN82003')
  await tap('Quét mã barcode')
  await screen.findByText('Hàng hóa đã được quét trước đó!', { selector: 'b' })
  // The leading space is part of the code and isn't dropped, so nothing matches although DN82001
  // is in the list.
  hold(' DN82001')
  await tap('Quét tiếp')
  await screen.findByText('Không tìm thấy hàng hóa này!')
  await tap('Dừng quét')
  // Counts from the second `hold` on, since that one reset the mock: one scan for the unknown
  // code, and none after the driver stopped.
  expect(scan).toHaveBeenCalledTimes(1)
  await waitFor(() => expect(totals()).toBe('Đã quét: 2 / Tổng kiện: 6'))
  expect(cardOf('DN82002').textContent).toContain('Đã quét barcode')
  const rule = { MobileTruckBarcodeRule: 1, MobileTruckBarcodeField: '2' }
  // Just the two confirmed codes were posted, spelled as scanned. The repeated and the unknown one
  // never reached the server.
  expect(postedActions(tenant)).toEqual(
    ['dn82002', 'DN82003'].map(Barcode => ({
      ActionType: 'barcodescan',
      DITOMasterID,
      Barcode,
      DITOGroupProductID: expect.any(Number),
      ListID: [],
      ...common,
      ...rule,
    })),
  )

  // The search ignores case and the trailing space. It narrows the cards, but the totals still
  // count all goods.
  await user.type(screen.getByPlaceholderText('Tìm kiếm'), 'dn82004 ')
  expect(document.querySelectorAll('.card')).toHaveLength(1)
  expect(totals()).toBe('Đã quét: 2 / Tổng kiện: 6')
})

/**
 * Status 1 is still to be scanned and 2 is done. In the table below a matching line with status 2
 * is passed over.
 */
const waiting = { DNCode: 'A1', SOCode: 'S1', ConstraintBarCodeStatusID: 1 }
const scanned = { ...waiting, ConstraintBarCodeStatusID: 2 }
test.each<[string, Partial<DITOMaster>, Partial<DITOGroupProduct>[], string, object | string | undefined]>([
  [
    'one line, the last',
    { MobileTruckBarcodeRule: 2 },
    [waiting, waiting, scanned],
    'a1',
    { DITOGroupProductID: 2, ListID: [] },
  ],
  [
    'all lines',
    { MobileTruckBarcodeRule: 3 },
    [waiting, scanned, waiting],
    'A1',
    { DITOGroupProductID: -1, ListID: [1, 3] },
  ],
  ['lines by their order’s code', { MobileTruckBarcodeField: '1' }, [waiting], 'S1', { DITOGroupProductID: 1 }],
  ['nothing without a code', { MobileTruckBarcodeField: '3' }, [waiting], 'A1', 'Không tìm thấy hàng hóa này!'],
  [
    'what only the server knows',
    { IsMobileTruckAutoApplyOrder: true },
    [scanned],
    'B2',
    { DITOGroupProductID: -1, ListID: [], Barcode: 'B2' },
  ],
  ['nothing under another rule', { MobileTruckBarcodeRule: 5 }, [waiting], 'A1', undefined],
])('a code stands for %s', async (_, trip, lines, code, outcome) => {
  const { tenant, tap } = await open({ trip, lines })
  const scan = hold(code)
  await tap('Quét mã barcode')
  await waitFor(() => expect(scan).toHaveBeenCalled())
  // Where nothing should happen there is nothing to wait for, so that case gives the app 50 ms to
  // do something wrong.
  if (typeof outcome === 'string') await screen.findByText(outcome)
  else if (outcome) await waitFor(() => expect(postedActions(tenant)).toMatchObject([outcome]))
  else await new Promise(resolve => setTimeout(resolve, 50))
  if (typeof outcome !== 'object') expect(postedActions(tenant)).toEqual([])
  if (!outcome) expect(screen.queryByRole('dialog')).toBeNull()
})

test('goods are taken on by hand with the end of their code, which stays until the server has it', async () => {
  const { tenant, user, tap } = await open()
  await user.click(within(cardOf('DN82001')).getByRole('button', { name: 'Hoàn tất bằng tay' }))
  await screen.findByText('Nhận hàng hóa này?')
  await tap('Đồng ý')
  const field = await screen.findByPlaceholderText<HTMLInputElement>('Nhập 3 ký tự cuối của mã barcode')
  // The code ends in 001. The first entry is too short; the second has three characters, but its
  // inner space makes it differ.
  for (const [typed, why] of [
    ['01', /^Nhập tối thiểu 3 ký tự cuối/],
    ['0 1', 'Mã không đúng, vui lòng kiểm tra lại !!!'],
  ] as const) {
    await user.clear(field)
    await user.type(field, typed)
    await tap('Xác nhận')
    await screen.findByText(why)
    await tap('OK')
  }
  await user.clear(field)
  // Accepted although the code ends in 2001: the outer spaces are dropped, and only the last three
  // characters count.
  await user.type(field, ' x001 ')
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Kho đang <i>kiểm kê</i>', times: 1 })
  await tap('Xác nhận')
  await screen.findByText('kiểm kê', { selector: 'b i' })
  await tap('Dừng quét')
  // The server takes it, and nobody hears of it: the second try asks for nothing more.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Xác nhận')
  await screen.findByText(/Mất kết nối/)
  expect(field.value).toBe(' x001 ')
  // The reply was lost, yet the count has risen, so the screen has taken the new state from the
  // server while the dialog is still open.
  await waitFor(() => expect(totals()).toBe('Đã quét: 1 / Tổng kiện: 6'))
  await tap('OK', 'Xác nhận')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(cardOf('DN82001').textContent).toContain('Đã nhận hàng bằng tay')
  expect(within(cardOf('DN82001')).queryByRole('button')).toBeNull()
  // Two posts for three confirmations: the refused one and the one whose reply was lost. The last
  // tap found the goods already taken and just closed the dialog.
  expect(postedActions(tenant)).toMatchObject(
    [{}, {}].map(() => ({ ActionType: 'barcodescan', Barcode: '', ListID: [] })),
  )
})

test('handed-over goods are taken back, others left out; a refusal of either is told', async () => {
  const delivery = { ConstraintBarCodeDeliveryStatusID: 1 }
  const lines = [
    { ...waiting, ...delivery },
    { DNCode: 'B2', ConstraintBarCodeDeliveryStatusID: 4 },
  ]
  const { tenant, tap } = await open({ params: { ID: stopID + 1 }, lines })
  // The two refusals hit the first attempt at each action, one `revertgroup` and one
  // `cancelgroup`. The later attempts go through.
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Đã khóa', times: 2 })
  await tap('Đã giao hàng bằng tay')
  await screen.findByText('Bạn muốn hủy nhận đơn hàng này!!!')
  await tap('Đồng ý')
  await screen.findByText('Đã khóa')
  await tap('OK', 'Hủy hàng hóa A1', 'Đồng ý')
  await screen.findByText('Đã khóa')
  await tap('OK', 'Đã giao hàng bằng tay', 'Đồng ý')
  // Taking goods back leaves them in the total, while leaving them out lowers it from 2 to 1.
  await waitFor(() => expect(totals()).toBe('Đã quét: 0 / Tổng kiện: 2'))
  await tap('Hủy hàng hóa B2')
  await screen.findByText('Bạn có chắc muốn hủy hàng hóa này?')
  await tap('Đồng ý')
  await waitFor(() => expect(totals()).toBe('Đã quét: 0 / Tổng kiện: 1'))
  const sent = (ActionType: string, ID: number) => ({
    ActionType,
    ListID: [ID],
    DITOGroupProductID: -1,
    Barcode: '',
    IsStock: false,
  })
  // Four posts in the order of the taps. A refused action is posted again when the driver repeats
  // it.
  expect(postedActions(tenant)).toMatchObject([
    sent('revertgroup', 2),
    sent('cancelgroup', 1),
    sent('revertgroup', 2),
    sent('cancelgroup', 2),
  ])
})

test('who leaves while the server thinks is led nowhere, and posts nothing twice', async () => {
  const { tenant, tap } = await open({ lines: [{ ...waiting, DNCode: '' }] })
  // Goes to another view of the screen, waits until the old cards are gone, and then confirms the
  // goods there. Without that wait the tap could hit a card of the view being left.
  async function move(go: () => void) {
    go()
    await waitFor(() => expect(document.querySelector('.card')).toBeNull())
    await tap('Hoàn tất bằng tay', 'Đồng ý')
  }
  // Holds the means to answer the waiting request, so the test decides when the server replies.
  let answer = (_: object) => {}
  tenant.answer('Distribution_Action', () => new Promise(resolve => (answer = resolve)))
  await move(() => goState('distribution_barcode', { ID: stopID, masterID: DITOMasterID }))
  await move(goBack)
  // The goods were confirmed in both views, but the first post is still unanswered, so the second
  // confirmation sends none.
  expect(postedActions(tenant)).toHaveLength(1)
  // Counted before the answer, so that the load which follows it can be told from earlier ones.
  const loads = tenant.calls('Distribution_Item').length
  answer({})
  await waitFor(() => expect(tenant.calls('Distribution_Item').length).toBeGreaterThan(loads))
  expect(top.value?.state).toBe('distribution_barcode')
  expect(postedActions(tenant)).toHaveLength(1)
})

// An ID of 5 in a row replaces the valid stop, because the row's parameters are spread last. The
// other row keeps the stop and names a trip that doesn't exist.
test.each([
  ['trip', { masterID: 5 }, 'Chuyến không còn tồn tại!'],
  ['stop', { ID: 5 }, 'Điểm không còn tồn tại!'],
])('a %s that is gone leads back to the running trip', async (_, params, text) => {
  await openApp('distribution_barcode', { as: 'parcels', params: { ID: stopID, ...params } })
  await screen.findByText(text)
  expect(top.value?.state).toBe('distribution_status')
})

test('a container’s goods go by its own rules, on the side that the screen was opened for', async () => {
  // Filled in `prepare`, since the LocationID is known only from the sample data and the expected
  // post needs it.
  let stop = { ID: 0, LocationID: 0 }
  const { tenant, user } = await openApp('distribution_barcode', {
    as: 'container',
    params: { ID: 910004, opsLocationID: 910004, isContainer: true, comType: 'containerBarcode', isStock: false },
    prepare(tenant) {
      const { record } = runningContainer(tenant)
      stop = record.ListLocation.find(({ ID }) => ID === 910004)!
      const [line] = record.ListGroupProduct
      const own = { SOCode: 'SC9', LocationToID: stop.LocationID, ConstraintBarCodeDeliveryStatusID: 1 }
      // Two copies of one line with the same order code, so that a single scan stands for both.
      record.ListGroupProduct = [1, 2].map(ID => ({ ...line, ...own, ID }))
      // The two rules differ on purpose: the post must carry the container's 4, not the truck's 0.
      Object.assign(record, {
        MobileTruckBarcodeRule: 0,
        MobileContBarcodeRule: 4,
        IsMobileContAllowCancelGroupLocationDelivery: true,
      })
      // Shortens the ending to be typed to 2 characters, which the placeholder below must show
      // instead of the 3 seen for parcels.
      Object.assign(tenant.data(settings), { ValidationBarcodeContToDeliveryLength: 2 } satisfies SysSetting)
    },
  })
  await screen.findAllByRole('button', { name: 'Hủy hàng hóa SC9' })
  await user.click(screen.getAllByRole('button', { name: 'Hoàn tất bằng tay' })[0])
  await screen.findByText('Giao hàng hóa này?')
  await user.click(screen.getByRole('button', { name: 'Đồng ý' }))
  await screen.findByPlaceholderText('Nhập 2 ký tự cuối của mã barcode')
  await user.click(screen.getByRole('button', { name: 'Hủy' }))
  hold('sc9')
  await user.click(screen.getByRole('button', { name: 'Quét mã barcode' }))
  await waitFor(() => expect(totals()).toBe('Đã quét: 2 / Tổng kiện: 2'))
  // Spread last in the expected post, so these values replace the stock side's in `common`. The
  // container's rule goes out under the truck's field name.
  const own = { OPSLocationID: 910004, CATLocationID: stop.LocationID, IsStock: false, MobileTruckBarcodeRule: 4 }
  expect(containerPosts(tenant)).toEqual([
    {
      ...common,
      ActionType: 'barcodescan',
      COTOMasterID: expect.any(Number),
      Barcode: 'sc9',
      DITOGroupProductID: 2,
      ListID: [1, 2],
      ...own,
    },
  ])
})
