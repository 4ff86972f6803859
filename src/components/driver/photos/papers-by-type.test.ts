/*
 * Checks the screen on which a driver photographs the papers of a stop, sorted by type, for
 * delivery and container trips. Photos collect on the phone, may have to show the trip's code, and
 * are uploaded and attached on Hoàn tất. The tests cut the line, lose an answer or end the session
 * at awkward points, and then count the requests to see that no picture is lost or sent double.
 * One helper opens the screen from the board, so that going back has somewhere to lead.
 */
import { screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { takePhoto } from '@/device/camera'
import { stopStatus, type DITOMaster } from '@/records/distribution'
import { goState } from '@/services/navigation'
import { packed } from '../trip/papers/packed'
import { tripID } from '../../../../server/data/trips'
import type { Tenant } from '../../../../server/tenant'
import { runningTrip } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'
import { waiting } from '../../../../tests/photo-store'

/**
 * Mocks are moved above the imports, so the object they read has to be created there as well. A
 * test changes code to decide what the phone reads in a photo.
 */
const phone = vi.hoisted(() => ({ code: undefined as string | undefined }))
vi.mock('@/services/code/read-code', () => ({
  openCodeReader: () => ({ frame: async () => (phone.code ? { text: phone.code } : { failed: 'code' }), close() {} }),
}))
// Each picture needs an address of its own, so a random one is made.
Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

const code = 'CHUNG-TU-1'
/**
 * The trip ID comes from the same code that the photos show, so a photo read correctly belongs to
 * this trip.
 */
const MasterID = tripID(code)
const OPSLocationID = MasterID * 100 + 3
/**
 * There are two orders on one trip, so that a photo belonging to both can be seen to be listed
 * once.
 */
const orders = [
  { OrderID: MasterID * 10 + 1, OrderCode: 'SO1' },
  { OrderID: MasterID * 10 + 500_001, OrderCode: 'SO2' },
]
const ListOrderID = orders.map(({ OrderID }) => OrderID)

// One test takes the code away and others may change the camera, so both are set anew each time.
beforeEach(() => {
  phone.code = code
  vi.mocked(takePhoto)
    .mockReset()
    .mockImplementation(async () => new File(['shot'], 'shot.jpg'))
  // Pictures are not really decoded; an empty object is enough for the code under test.
  vi.stubGlobal('createImageBitmap', async () => ({}))
})

interface Opened {
  state?: 'pod_image_with_type' | 'cont_pod_image_with_type'
  /**
   * With true, the visit is for deleting attached photos; without it, for adding some.
   */
  viewOnly?: boolean
  status?: number
  trip?: Partial<DITOMaster>
}

/** Opens the papers from the board, to which the driver goes back. */
async function open({ state = 'pod_image_with_type', viewOnly, status = stopStatus.arrived, trip }: Opened = {}) {
  let record: DITOMaster | undefined
  function prepare(tenant: Tenant) {
    record = runningTrip(tenant, 'papers').record
    // The status is set before the app opens, because the screen works from the trip as it stands
    // then.
    record.ListLocation.find(({ ID }) => ID === OPSLocationID)!.DITOLocationStatusID = status
    Object.assign(record, trip)
  }
  const { tenant, user } = await openApp('distribution_accept', { as: 'papers', prepare })
  // The container screen asks by another operation and gets the same trip, so both screens can
  // share this helper. The record is read at the time of the call.
  tenant.answer('Container_Item', () => record)
  // The names are tapped one after the other, each as soon as its button appears, so a whole path
  // fits into one call.
  const tap = async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  // A test may call this again to come back to the same stop on a second visit.
  const show = (viewOnly?: boolean) =>
    goState(state, {
      masterID: MasterID,
      currentLocationID: OPSLocationID,
      orders: packed(orders),
      opsContainers: packed([{ ID: 7, ContainerNo: 'TCLU1' }]),
      viewOnly,
    })
  show(viewOnly)
  return { tenant, user, tap, show }
}

/**
 * A slip takes two taps, the type and then the camera, while the report with the trip's code takes
 * one.
 */
const photographSlip = ['Thêm Phiếu giao hàng có chữ ký', 'Chụp hình chứng từ']
const photographReport = 'Thêm Biên bản giao nhận có mã chuyến'
const shown = () => screen.queryAllByRole('button', { name: 'Xem hình' })
/**
 * The heading of the board is the sign that the papers screen has closed.
 */
const isBack = () => screen.findByText('Đã nhận lệnh', { selector: 'header h1' })
const versions = { Version: expect.any(String), VersionString: expect.any(String) }
const file = (TypeOfPODID: number) => expect.objectContaining({ FilePath: expect.any(String), TypeOfPODID })

test('papers go up when none is missing; one that must show the trip’s code does, to the phone or to the server', async () => {
  const { tenant, tap } = await open()
  // Nothing is photographed yet, so this has to end in the message about missing papers.
  await tap('Hoàn tất')
  await screen.findByText('Vui lòng upload đầy đủ hình chứng từ cho các loại chứng từ')
  await tap('OK', ...photographSlip)
  await waitFor(() => expect(shown()).toHaveLength(1))
  expect(screen.getAllByRole('img').map(mark => mark.getAttribute('aria-label'))).toEqual(['Đã có', 'Còn thiếu'])
  await tap(photographReport)
  await screen.findByText('Thêm hình thành công !!!')
  // The phone could read the code by itself, so the photo has not gone to the server yet.
  expect(tenant.calls('App_UploadFile')).toHaveLength(0)

  // Now the phone reads nothing and the server has to look. Its answer in small letters is not
  // accepted as the code, so the same photo must be taken again.
  phone.code = undefined
  tenant.answer('App_OcrTripCode', () => code.toLowerCase())
  await tap(photographReport)
  await screen.findByText('Mã sai, vui lòng chụp lại')
  tenant.answer('App_OcrTripCode', () => code)
  await tap('OK', photographReport)
  // One slip and two reports are left; the picture with the wrong code is not among them.
  await waitFor(() => expect(shown()).toHaveLength(3))

  await tap('Hoàn tất')
  await isBack()
  await screen.findByText('Upload hình ảnh thành công')
  // Two for the server's look, and the two that the phone had.
  expect(tenant.calls('App_UploadFile')).toHaveLength(4)
  // The report that the server accepted is attached by the ImgID of its earlier upload, not
  // uploaded a second time. The refused one, which was uploaded first, is not in the list.
  expect(tenant.calls('Distribution_ActionPODFiles')).toEqual([
    {
      ActionType: 'add',
      MasterID,
      LocationID: expect.any(Number),
      OPSLocationID,
      ListOrderID,
      files: [file(1), file(2), expect.objectContaining({ TypeOfPODID: 2, ImgID: 'img-2.jpg' })],
      ...versions,
    },
  ])
})

test('a line that breaks at the second picture, and then loses the answer, costs no picture and doubles none', async () => {
  const { tenant, tap } = await open()
  await tap(...photographSlip, ...photographSlip, photographReport)
  await waitFor(() => expect(shown()).toHaveLength(3))
  // The second upload is cut, once only, so the next attempt can go through.
  tenant.answer('App_UploadFile', { fault: 'cut', every: 2, times: 1 })
  await tap('Hoàn tất')
  await screen.findByText(/Upload file thất bại/)
  await tap('OK')
  // As long as one picture has not arrived, none may be attached.
  expect(tenant.calls('Distribution_ActionPODFiles')).toEqual([])
  // This time the request does its work and just the answer is lost, so a plain repeat would
  // attach the three pictures twice.
  tenant.answer('Distribution_ActionPODFiles', { fault: 'lost', times: 1 })
  await tap('Hoàn tất')
  await screen.findByText(/Mất kết nối/)
  await tap('OK', 'Hoàn tất')
  await isBack()
  // The second one twice: it had not arrived.
  expect(tenant.calls('App_UploadFile')).toHaveLength(4)
  // The first request carries all three pictures, and the one after the lost answer carries none.
  expect(tenant.calls('Distribution_ActionPODFiles').map(body => (body as { files: object[] }).files.length)).toEqual([
    3, 0,
  ])
})

test('photos that are not attached outlast a session that ends under them', async () => {
  const { tenant, user, tap } = await open()
  await tap(...photographSlip, photographReport)
  await waitFor(() => expect(shown()).toHaveLength(2))
  // The sessions end on the server while two photos are still unattached on the phone.
  tenant.sessions.clear()
  await tap('Hoàn tất')
  await screen.findByText(/Phiên đăng nhập đã hết hạn/)
  await tap('OK')
  // They wait with their screen, until somebody else signs in.
  const account = await screen.findByPlaceholderText('Tài khoản')
  await user.clear(account)
  await user.type(account, 'driver')
  await user.type(screen.getByPlaceholderText('Mật khẩu'), 'demo')
  await tap('ĐĂNG NHẬP')
  await waitFor(() => expect(screen.queryByPlaceholderText('Tài khoản')).toBeNull())
  // After another user has signed in, both photos are still stored, the first under the account
  // that took it.
  expect(waiting).toMatchObject([{ owner: expect.stringContaining('papers@') }, {}])
})

// Delivery deletes a photo by its ID, while the container operation takes a list of file IDs and a
// number for the action. The rest of the test is the same for both.
test.each([
  [
    'pod_image_with_type',
    'Distribution_ActionPODFile',
    { ActionType: 'delete', MasterID, LocationID: expect.any(Number), ID: expect.any(Number), item: '', ...versions },
  ],
  [
    'cont_pod_image_with_type',
    'Container_ActionPOD',
    { request: { ActionType: 2, MasterID, VersionString: expect.any(String), ListFileID: [expect.any(Number)] } },
  ],
] as const)('on %s attached photos are deleted on a visit that is only for that', async (state, operation, request) => {
  const { tenant, tap, show } = await open({ state })
  await tap(...photographSlip, photographReport, 'Hoàn tất')
  await isBack()
  // Container papers are also asked for by container and order, and the same three fields must
  // come back when the pictures are attached.
  if (state === 'cont_pod_image_with_type') {
    const asked = { MasterID, ListOPSContainerID: [7], ListOrderID }
    expect(tenant.calls('Container_ListPOD')).toEqual([{ request: asked }])
    expect(tenant.calls('Container_ActionPOD')).toEqual([
      {
        files: [file(1), file(2)],
        request: { ActionType: 1, OPSLocationID, ...asked, VersionString: expect.any(String) },
      },
    ])
  }
  show()
  // Each is listed once, though it belongs to two orders, and stays on a visit that adds some.
  await waitFor(() => expect(shown()).toHaveLength(2))
  expect(screen.queryByRole('button', { name: 'Xóa ảnh' })).toBeNull()
  shown()[0].click()
  // The viewer offers deleting also on a visit that adds, but its button must be disabled there.
  expect(await screen.findByRole('button', { name: 'Xóa' })).toHaveProperty('disabled', true)
  await tap('Đóng')

  show(true)
  await waitFor(() => expect(shown()).toHaveLength(4))
  screen.getAllByRole('button', { name: 'Xóa ảnh' })[0].click()
  await tap('Đồng ý')
  // The count is taken after the confirmation and before Hoàn tất, so the request must be sent by
  // the latter. It also keeps out the attaching, which uses the same operation for containers.
  const before = tenant.calls(operation).length
  await tap('Hoàn tất')
  await screen.findByText('Xóa hình ảnh thành công')
  expect(tenant.calls(operation).slice(before)).toEqual([request])
})

// First, a visit for deleting ends with nothing marked and must send no request. Then a trip ID
// that does not exist must give a message and open the board of running trips.
test('a trip that is gone leads to the board; whoever deletes nothing just goes back', async () => {
  const { tenant, tap } = await open({ viewOnly: true })
  await tap('Hoàn tất')
  await isBack()
  expect(tenant.calls('Distribution_ActionPODFile')).toEqual([])
  goState('pod_image_with_type', { masterID: 5, currentLocationID: 6 })
  await screen.findByText('Chuyến không còn tồn tại!')
  await screen.findByText('Chuyến đang chạy', { selector: 'header h1' })
})

// Drawing on the picture fails here, and the photo must still count as taken.
test('a picture that the phone can’t prepare is taken as it is', async () => {
  vi.spyOn(await import('@/services/photo/draw-beside'), 'drawBeside').mockRejectedValue(new Error('no decoder'))
  const { tap } = await open()
  await tap(...photographSlip)
  await waitFor(() => expect(shown()).toHaveLength(1))
})
