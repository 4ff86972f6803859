/*
 * These tests take a driver through scanning postal bags at a loading stop and a hand-over stop,
 * from the typed code to the list that the server keeps. The open helper starts the app at one of
 * the two stops and returns ways to enter codes, read the rows of the top dialog and see the
 * posted actions beside the server's own record. A test can therefore compare three views of one
 * list: the screen, what was sent and what was stored. Faults on the action call check that a
 * repeated attempt adds nothing twice.
 */
import { screen, waitFor, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { driversTrips, postedActions } from '../../../../../../tests/delivery'
import { openStop } from '../../../../../../tests/open-stop'
import { pickPhotos } from '@/device/camera'
import { position, type Fix } from '@/device/position'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { apiService } from '@/services/api/api.service'
import { top } from '@/services/navigation'
import { tapTimer } from '@/services/tap-timer'

// The camera gives one small file without a device. The rest of the module stays real, and the
// mock counts its calls, so a test can tell whether a photo was asked for again.
vi.mock(import('@/device/camera'), async real => ({
  ...(await real()),
  pickPhotos: vi.fn(async () => [new File(['photo'], 'a.jpg', { type: 'image/jpeg' })]),
}))
// The file holds plain text and is no real image, so it is passed on as it is instead of being
// processed.
vi.mock(import('@/services/photo/prepare-photo'), async real => ({
  ...(await real()),
  preparePhoto: vi.fn(async (photo: Blob) => photo),
}))

const [load, handOver] = [1, 2]
/**
 * Each code has 18 characters, the shortest length that the scan accepts for a plain number. It
 * begins with 700100, the loading post office, followed by 850000, the receiving one.
 */
const [first, second, third] = ['01', '02', '03'].map(end => `7001008500002609${end}`)

async function open(place: number, change: Parameters<typeof openStop>[2] = {}) {
  const app = await openStop('THU-3BC', place, change)
  const { user, tenant } = app
  const tap = async (name: string | RegExp) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  // The codes go into the last text box in the document, each closed with Enter, as a scanner that
  // types would do.
  async function enter(...codes: string[]) {
    const field = (await screen.findAllByRole('textbox')).at(-1)!
    for (const code of codes) await user.type(field, `${code}{Enter}`)
  }
  // Reads the codes from the dialog on top. The first row is the heading and is cut off; the code
  // stands in the second cell.
  const rows = () =>
    within(screen.getAllByRole('dialog').at(-1)!)
      .getAllByRole('row')
      .slice(1)
      .map(row => within(row).getAllByRole('cell')[1].textContent.trim())
  const posted = () => postedActions(tenant).map(({ ActionType }) => ActionType)
  const closed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  // Looks up the server's record at each call, so a test sees what is stored now and can change it
  // behind the phone's back.
  const record = () =>
    driversTrips(
      tenant.tenants.find(({ id }) => id === 'buuchinh')!,
      'bags',
    )[0].record
  return { ...app, tap, enter, rows, posted, closed, record }
}

/**
 * Puts the phone at a place. The position is read in the background, so the helper waits until the
 * service gives the new one; a tap before that would still be judged by the old place.
 */
async function stand(fix: Fix) {
  vi.spyOn(position, 'now').mockResolvedValue(fix)
  apiService.setGPS()
  await waitFor(() => expect(apiService.getGPS()).toMatchObject(fix))
}

const onBoard = (trip: DITOMaster, ...codes: string[]) =>
  codes.map((Code, i) => ({
    ID: i + 1,
    Code,
    StatusID: 1,
    LocationFromID: 701,
    LocationToID: 702,
    ReferOPSLocationFromID: trip.ListLocation[0].ID,
  }))

test('bags go out as one list, none is lost with an answer, and the arrival follows', async () => {
  const { tap, enter, rows, posted, tenant } = await open(load)
  await tap('SCAN BD10')
  await tap('Xác nhận')
  await screen.findByText('Vui lòng nhập/quét BD10 trước')
  await tap('OK')
  // The second code is entered twice. The repeat is refused with a message, and the list keeps two
  // rows.
  await enter(first, second, second)
  await screen.findByText('Mã BD10 đã được quét.')
  await tap('OK')
  expect(rows()).toEqual([first, second])

  // The action is carried out and its answer is lost, so the driver sees a failure although both
  // bags are stored.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Xác nhận')
  await tap('OK')
  // The server has them, and the trip says so.
  await waitFor(() => expect(screen.getAllByRole('img', { name: 'Đã lưu' })).toHaveLength(2))
  await enter(third)
  await tap('Xác nhận')
  await screen.findByText('Xác nhận đến điểm?')
  // The first posted action is the one with the lost answer, so the second is looked at. It
  // carries the complete list, in which the first bag already has the ID that the server gave it.
  // No position was set, hence the null latitude.
  const [, sent] = postedActions(tenant)
  expect(sent).toMatchObject({
    InputInt1: 2,
    Lat: null,
    Version: '20260831',
    ListBD10: [{ Code: first, ID: expect.any(Number), isScanned: true }, { Code: second }, { Code: third }],
  })
  await tap('Đồng ý')
  await screen.findByText('Đã đến điểm')
  expect(posted()).toEqual(['confirmScanBD10', 'confirmScanBD10', 'locationcome'])
})

test('a bag that the server has is taken back there, any other on the phone alone', async () => {
  const { tap, enter, rows, posted } = await open(load, { stop: { DITOLocationStatusID: stopStatus.arrived } })
  await tap('SCAN BD10')
  await enter(first, second, third)
  // The third bag has not been sent yet, so removing it posts nothing, as the empty list below
  // shows.
  await tap(`Xóa ${third}`)
  await tap('Đồng ý')
  await waitFor(() => expect(rows()).toEqual([first, second]))
  expect(posted()).toEqual([])
  await tap('Xác nhận')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('SCAN BD10')
  await enter(third)
  // The second bag is stored, so its removal is posted at once. The third, still unsent, must stay
  // in the list while that happens.
  await tap(`Xóa ${second}`)
  await tap('Đồng ý')
  await waitFor(() => expect(rows()).toEqual([first, third]))
  expect(posted()).toEqual(['confirmScanBD10', 'removeScanBD10'])
})

test('a bag that was taken back and is scanned again goes out again', async () => {
  const { tap, enter, rows, posted, record } = await open(load, { stop: { DITOLocationStatusID: stopStatus.arrived } })
  await tap('SCAN BD10')
  await enter(first, second)
  await tap('Xác nhận')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await tap('SCAN BD10')
  await tap(`Xóa ${first}`)
  await tap('Đồng ý')
  await waitFor(() => expect(rows()).toEqual([second]))
  await enter(first)
  await tap('Xác nhận')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(posted()).toEqual(['confirmScanBD10', 'removeScanBD10', 'confirmScanBD10'])
  // The first bag now stands behind the second: it was stored anew and did not get its old place
  // back.
  expect(record().ListBD10!.map(({ Code }) => Code)).toEqual([second, first])
})

test('what the post office scans beside the driver stands in his list, and what it takes back does not return', async () => {
  const bag = (Code: string, ID: number) => ({ ID, Code, StatusID: 1, LocationFromID: 701 })
  const { tap, enter, rows, closed, record } = await open(load, {
    trip: { ListBD10: [bag(first, 1)] },
    stop: { DITOLocationStatusID: stopStatus.arrived },
  })
  await screen.findByRole('button', { name: 'SCAN BD10' })
  // The bag is added after the screen has loaded, so it can show up in the list only if opening
  // the dialog reads the trip again.
  record().ListBD10 = [bag(first, 1), bag(second, 2)]
  await tap('SCAN BD10')
  await screen.findByText(second)
  expect(rows()).toEqual([first, second])
  // The phone still lists the first bag when this takes it away at the server. Confirming the
  // third must not send the first back in.
  record().ListBD10 = [bag(second, 2)]
  await enter(third)
  await tap('Xác nhận')
  await closed()
  expect(record().ListBD10!.map(({ Code }) => Code)).toEqual([second, third])
})

test('at its post office a bag on board can be ticked; the trip may want the driver to be there', async () => {
  const code = `${second}00`
  const { tap, rows, record, tenant, user } = await open(handOver, {
    trip: {
      IsMobileTruckConstraintDistanceScanBD10: true,
      MobileTruckScanBD10ConstraintDistance: 0.5,
      ListBD10: [first, first, code].map(Code => ({ Code, StatusID: 1 })),
    },
    stop: { DITOLocationStatusID: stopStatus.arrived },
  })
  await tap('SCAN BD10')
  await screen.findByText('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  await tap('OK')
  // This place is further from the stop than the trip allows, and the refusal names the
  // coordinates that were used.
  await stand({ Lat: 10.76, Lng: 106.65 })
  await tap('SCAN BD10')
  await screen.findByText(/đủ khoảng cách quy định mới có thể quét mã.\s*\(10.76 - 106.65\)/)
  await tap('OK')
  // The hand-over stop is the second of the trip. Standing exactly on its coordinates makes the
  // distance zero.
  const [, { Lat, Lng }] = record().ListLocation
  await stand({ Lat: Lat!, Lng: Lng! })
  await tap('SCAN BD10')
  await tap('DS BD10 lên')
  expect((await screen.findAllByRole('option')).map(({ textContent }) => textContent)).toEqual([first, code])
  await user.click(screen.getByRole('option', { name: code }))
  await tap('Thêm')
  expect(rows()).toEqual([code])
  await tap('Xác nhận')
  // The bag that was ticked goes to status 2, while both records with the other code keep status
  // 1.
  await waitFor(() => expect(record().ListBD10!.map(({ StatusID }) => StatusID)).toEqual([1, 1, 2]))
  expect(postedActions(tenant)).toMatchObject([{ Lat }])
})

test('a list that the server makes is made once, and keeps the photos that were taken for it', async () => {
  const { tap, tenant, user, record, closed } = await open(load)
  const choose = async (field: RegExp, row: string) => {
    await tap(field)
    await user.click(await screen.findByRole('option', { name: row }))
  }
  await tap('NHẬP SẢN LƯỢNG BỔ SUNG')
  await choose(/Mã bưu cục nhận/, '850000')
  await choose(/Loại dịch vụ túi/, 'Phát hành báo chí')
  // Three bags at 30.5 kg are refused for the weight of a single one, the limit being 30. With
  // 12.5 kg the form shows the total, 3 × 12.5 = 37.5.
  await user.type(screen.getByPlaceholderText('Nhập số lượng'), '3')
  await user.type(screen.getByPlaceholderText('Nhập khối lượng'), '30.5')
  await tap('Tiếp theo')
  await screen.findByText('Khối lượng mỗi túi không được nhập vượt quá 30kg')
  await user.clear(screen.getByPlaceholderText('Nhập khối lượng'))
  await user.type(screen.getByPlaceholderText('Nhập khối lượng'), '12.5')
  screen.getByText('37.5')

  tenant.answer('Distribution_Action', { fault: 'refused', times: 1 })
  await tap('Tiếp theo')
  await screen.findByText('700100850000')
  await tap('Chọn hình ảnh')
  await tap('OK')
  // The photo is stored: nobody has to take it again.
  tenant.answer('Distribution_Action', { fault: 'lost', times: 1 })
  await tap('Tiếp theo')
  await tap('Xác nhận')
  await tap('OK')
  // The list exists at the server although the driver was told of a failure. The second attempt
  // has to end with this same one and not make another.
  expect(record().ListBD10).toHaveLength(1)
  await tap('Tiếp theo')
  await tap('Xác nhận')
  await screen.findByText('Tạo mã BD10 thành công')
  await closed()
  expect(record().ListBD10).toMatchObject([{ QuantityPackage: 3, KG: 37.5, LocationToID: 702 }])
  // One upload, tied to the ID of the list, shows that the repeated attempt did not send the photo
  // again.
  expect(tenant.calls('Distribution_DITOPackage_FileAction')).toMatchObject([
    { ActionType: 'add', ID: record().ListBD10![0].ID, MasterID: record().ID, files: [{}] },
  ])
  expect(pickPhotos).toHaveBeenCalledTimes(1)
})

test('single bags wait on their own forms; an empty list goes out too', async () => {
  const { tap, posted } = await open(load, { stop: { DITOLocationStatusID: stopStatus.arrived } })
  await tap('SCAN BD6/BD13')
  // A tap has just been counted, so the confirmation that follows at once is ignored. Clearing
  // isTapped stands for the pause after which taps work again.
  tapTimer.count()
  await tap('Xác nhận')
  expect(posted()).toEqual([])
  tapTimer.isTapped = false
  await tap('Xác nhận')
  await waitFor(() => expect(posted()).toEqual(['confirmScanBD6_BD13']))
})

test('a stop is left out only when no bag is missing, and leads back to the board', async () => {
  const { tap, posted, record } = await open(handOver, {
    trip: { IsMobileWarningScanMissingBD10LeaveLocationDelivery: true },
  })
  // The bag on board is bound for this stop's post office and has not been ticked, so the check
  // refuses to leave the stop out. With the list emptied the same tap goes through.
  record().ListBD10 = onBoard(record(), first).map(bag => ({ ...bag, LocationToCode: '850000' }))
  await tap('BỎ QUA')
  await screen.findByText('chưa được quét', { exact: false })
  await tap('OK')
  record().ListBD10 = []
  await tap('BỎ QUA')
  await tap('Đồng ý')
  await waitFor(() => expect(top.value?.state).toBe('distribution_status'))
  // The check is posted for both attempts, and cancelLocation follows the second alone.
  expect(posted()).toEqual(['checkScanBD10', 'checkScanBD10', 'cancelLocation'])
})
