/*
 * Signs electronic documents at a stop through the opened app and checks which checks and actions
 * reach the server. `openList` prepares the driver's stop, settings and documents, opens the list
 * and hands back the steps as functions, which `walk` strings together for the usual course. Tests
 * then lose or replace single answers to see what is kept, what is sent again and what isn't. The
 * drawn signature and the face check are replaced, so no real canvas or camera is involved.
 */
import { fireEvent, screen, waitFor } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { tripID } from '../../../../../server/data/trips/index'
import { driversTrips } from '../../../../../tests/delivery'
import { openApp } from '../../../../../tests/open-app'
import { performEKYC } from '@/flows/face-check'
import type { EPOD } from '@/records/epod'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'

// Vitest moves this above the imports, so the imported `performEKYC` is the mock. It gives
// undefined unless a test says otherwise.
vi.mock('@/flows/face-check', () => ({ performEKYC: vi.fn() }))

/** One black point. */
const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

// Whatever is drawn, the canvas hands over the same small image, and it does so at once. Capturing
// the pointer does nothing.
beforeEach(() => {
  HTMLCanvasElement.prototype.setPointerCapture = () => {}
  HTMLCanvasElement.prototype.toBlob = tell => tell(new Blob([png], { type: 'image/png' }))
})

/**
 * What differs from the standard case. `stop` is laid over the stop's record and `settings` over
 * the system settings.
 */
interface Given {
  as?: string
  stop?: object
  settings?: SysSetting
  /** In the place of the documents that the server has. */
  epods?: EPOD[]
}

/** A driver opens the documents of the stop where he stands. */
async function openList({ as = 'signs', stop, settings, epods }: Given = {}) {
  // Any driver but `signs` gets the first stop of the other trip.
  const [code, place] = as === 'signs' ? ['KY-GIAO', 2] : ['KY-NHAN', 1]
  const ID = tripID(code) * 100 + place
  const { tenant, user } = await openApp('distribution_showStatusLocation', {
    as,
    params: { ID },
    prepare(own, server) {
      // Stops are counted from 1 but the array from 0: place 2 is `ListLocation[1]`.
      Object.assign(driversTrips(own, as)[0].record.ListLocation[place - 1], stop)
      server.answer('App_SYSSettingSystem', () => ({ IsMobileTruckUseEPOD: true, ...settings }))
      // Null is an answer of its own here, a server without documents. Only when `epods` is left
      // out does the server keep its own list.
      if (epods !== undefined) server.answer('DistributionEPODDI_List', () => epods)
    },
  })
  const tap = async (name: string) => user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  await tap('KÝ ĐIỆN TỬ')
  await screen.findByRole('dialog', { name: 'Ký điện tử' })
  const requests = (operation: Parameters<typeof tenant.calls>[0]) =>
    tenant.calls(operation).map(body => (body as { request: Record<string, unknown> }).request)
  return {
    tenant,
    tap,
    ID,
    name: () => screen.findByPlaceholderText<HTMLInputElement>('Nhập họ và tên'),
    type: async (text: string) => user.type(await screen.findByPlaceholderText('Nhập số điện thoại'), text),
    draw: async () => fireEvent.pointerDown(await screen.findByRole('img', { name: 'Khung ký' })),
    // Two taps: the button, then the yes to the question that follows.
    async confirm() {
      await tap('Xác nhận')
      await tap('Đồng ý')
    },
    tickAll: async () => user.click(await screen.findByRole('checkbox', { name: 'Chọn tất cả' })),
    checks: () => requests('DistributionEPODDI_SignCheck'),
    actions: () => requests('DistributionEPODDI_Action'),
  }
}
type List = Awaited<ReturnType<typeof openList>>

/** The receiver gives his number and his name; the other document needs neither. */
async function walk({ tickAll, confirm, type, draw, tap }: List) {
  // The order is that of the screens: the number comes before the frame, and each is confirmed by
  // itself. No name is typed, yet a later test finds "Chị Hoa" in the field.
  await tickAll()
  await confirm()
  await type('0903')
  await tap('Xác nhận')
  await draw()
  await tap('Xác nhận')
}

test('two documents are signed in one walk, and the papers show the names', async () => {
  const list = await openList()
  await walk(list)
  await screen.findByText('Ký điện tử thành công!')
  await waitFor(() => expect(screen.queryByText('Có chứng từ điện tử chưa ký.')).toBeNull())
  // `toMatchObject` on the array also fixes the number of checks at two: one without the
  // signature's image, then one with it.
  expect(list.checks()).toMatchObject([{ EventOfEsign: 1, IsCheckImageSign: false }, { IsCheckImageSign: true }])
  expect(list.actions().map(({ Action }) => Action)).toEqual([4, 1, 1])

  // Asks the server again instead of trusting the screen, and reads the signed file itself.
  const request = { MasterID: tripID('KY-GIAO'), EventOfEsign: 1 }
  const papers = await apiService.call<EPOD[]>({ url: apiService.url.DOD.DistributionEPODDI_List, data: { request } })
  const file = await (await fetch(papers.find(({ FileSignature }) => FileSignature)!.FileSignature!)).text()
  // The file has the name without its accents: "Chị Hoa" in the form is "Chi Hoa" here. The second
  // text is how a PDF marks an embedded image.
  expect(file).toContain('Nguoi nhan hang: Chi Hoa, 0903')
  expect(file).toContain('/Subtype /Image')
})

const stored = { FileName: 'signature', FileExt: '.png', FilePath: '/a.png' }

// Three ways in which the upload yields no usable file: no answer, an empty list, and a record
// whose path is empty. The last two end in the same message.
test.each<[string, answer: Parameters<List['tenant']['answer']>[1], said: RegExp]>([
  ['the answer is lost', { fault: 'lost' }, /Mất kết nối/],
  ['nothing is stored', () => ({ ListFile: [] }), /Upload file thất bại!/],
  ['its record leads nowhere', () => [{ ...stored, FilePath: '' }], /Upload file thất bại!/],
])('a signature signs nothing when %s, and need not be drawn again', async (_, answer, said) => {
  const list = await openList()
  const { tenant, tap } = list
  tenant.answer('App_UploadFiles', answer)
  await walk(list)
  await screen.findByText(said)
  await tap('OK')
  // The upload comes before the first action, so its failure leaves nothing half signed on the
  // server.
  expect(list.actions()).toEqual([])

  // Takes the replaced answer away, so the second try reaches the ordinary upload.
  tenant.instead.delete('App_UploadFiles')
  await list.confirm()
  expect((await list.name()).value).toBe('Chị Hoa')
  expect(screen.getByPlaceholderText<HTMLInputElement>('Nhập số điện thoại').value).toBe('0903')
  await tap('Xác nhận')
  // The frame is not drawn on again: the signature of the first walk is still there, and the next
  // tap is enough.
  await screen.findByText('Vui lòng ký vào khung bên dưới')
  await tap('Xác nhận')
  await screen.findByText('Ký điện tử thành công!')
})

test.each([
  ['refuses them', () => ({ Error: 'Chứng từ đã khóa.' }), 'Chứng từ đã khóa.'],
  ['knows a newer app', () => ({ ErrorCode: 'AppExpire' }), /Phiên bản sử dụng đã hết hạn/],
])('a server that %s is not asked for the other documents', async (_, answer, said) => {
  const list = await openList()
  // Only action 1 is refused. The action before it succeeds, so the walk gets as far as signing.
  list.tenant.answer('DistributionEPODDI_Action', ({ body }) => (body.request.Action === 1 ? answer() : {}))
  await walk(list)
  await screen.findByText(said)
  // A complete walk makes two checks, so a single one shows that it ended at the refusal.
  expect(list.checks()).toHaveLength(1)
  expect(screen.queryByText('Ký điện tử thành công!')).toBeNull()
})

test('documents that were signed though the answer was lost are not signed again', async () => {
  const list = await openList()
  list.tenant.answer('DistributionEPODDI_Action', { fault: 'lost', every: 2 })
  await walk(list)
  await screen.findByText(/Mất kết nối/)
  list.tenant.instead.delete('DistributionEPODDI_Action')
  // The list is up to date while the error is still open: what was signed counts although its
  // answer never came.
  await screen.findByText('Đã ký (2/2)')
  await list.tap('OK')
  await list.confirm()
  await screen.findByText('Ký điện tử thành công!')
  // The first check names two documents and the next one just one, so those found signed in
  // between are not taken along again.
  expect(list.checks().map(({ EPODIds }) => (EPODIds as number[]).length)).toEqual([2, 1])
})

test('one signer signs several documents at once; whoever goes back sends nothing, and signs anew', async () => {
  const place = {
    AllowSign: true,
    EventOfSignatureID: 1,
    GroupName: 'Khách',
    AttachSignatureToEpodTypeID: 1,
    AllowEnterCustomerInfo: true,
  }
  // Document 2 has the places 20, 21 and 22. The first is signed with the customer's details, the
  // second has its name already, and the third may not be signed.
  const epods = [1, 2].map(ID => ({
    ID,
    AllowSign: true,
    AttachSignatureToEpodTypeID: 1,
    Details: [
      { ...place, ID: ID * 10 },
      { ID: ID * 10 + 1, AllowSign: true, LocationToReceiveBy: 'An' },
      { ID: ID * 10 + 2 },
    ],
  }))
  const list = await openList({ settings: { MobileTruckUseEPOD_AllowSignMultiple: true }, epods })
  list.tenant.answer('DistributionEPODDI_Action', () => ({}))
  await list.tickAll()
  await list.confirm()
  await list.type('0903')
  await list.tap('Xác nhận')
  await list.draw()
  await list.tap('Quay lại')
  await list.confirm()
  // Going back has dropped the name and the signature, but not the number: the "1" typed next is
  // added to "0903" and gives the "09031" that is expected below.
  expect((await list.name()).value).toBe('')
  await list.type('1')
  await list.tap('Xác nhận')
  await list.tap('Xác nhận')
  await screen.findByText('Vui lòng ký trước khi xác nhận')
  // Neither the first walk, which was left, nor the refused one has sent anything.
  expect(list.actions()).toEqual([])
  await list.draw()
  await list.tap('Xác nhận')
  await screen.findByText('Ký điện tử thành công!')

  const receiver = { LocationToReceiveBy: '', LocationToCellphone: '09031', LocationToCardNumber: '' }
  const [save, sign] = list.actions()
  // One saving and one signing cover both documents. Images go to the places 20 and 10 alone, in
  // this order, and `toEqual` is strict about it.
  expect((save.ImageSigns as { PODDetailID: number }[]).map(({ PODDetailID }) => PODDetailID)).toEqual([20, 10])
  // The places 12 and 22 are left out, as they lack `AllowSign`.
  expect(sign.EPODs).toEqual(
    [1, 2].map(ID => ({
      ID,
      Details: [
        { ID: ID * 10, ...receiver },
        { ID: ID * 10 + 1, LocationToReceiveBy: 'An' },
      ],
    })),
  )
})

test('where the server wants to see the driver’s face, it signs the documents', async () => {
  const list = await openList({ as: 'signsbyface' })
  await list.tickAll()
  // The first face check ends without a result and leaves the list open for another try. The
  // second has an empty `Error`, which counts as success and closes the dialogs.
  vi.mocked(performEKYC).mockResolvedValueOnce(undefined).mockResolvedValueOnce({ Error: '' })
  await list.confirm()
  await waitFor(() => expect(performEKYC).toHaveBeenCalledOnce())
  await list.confirm()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(performEKYC).toHaveBeenLastCalledWith(
    expect.objectContaining({ masterId: tripID('KY-NHAN'), opsLocationId: list.ID, eventOfEsign: 1, action: 1 }),
  )
  // The list itself posts no signing action here, since the face check has done the signing.
  expect(list.actions()).toEqual([])
})

// Each row gives the end of the title, the changes, the message on confirming, and the captions
// that must not show.
test.each<[string, Given, said: string, hidden: string[]]>([
  [
    'of a stop that is loaded can only be looked up',
    { stop: { DITOLocationStatusID: 225 } },
    'Bạn chưa chọn chứng từ cần ký',
    [],
  ],
  ['may be none', { epods: null! }, 'Không có chứng từ cần ký', ['Tên file:']],
  [
    'show the rows that the tenant wants',
    {
      epods: [{ ID: 1, ReasonNotAllowSign: 'Chưa đủ hàng', Details: null }],
      settings: {
        MobileTruckUseEPOD_ListSetupFieldApply: [
          { Code: 'Product', IsHide: true },
          { Code: 'FileName', IsHide: true },
          { Code: 'FileName', IsHide: null },
        ],
      },
    },
    'Không có chứng từ cần ký',
    ['Hàng hóa:'],
  ],
])('the documents %s', async (_, given, said, hidden) => {
  const { tap } = await openList(given)
  expect(screen.queryByRole('checkbox')).toBeNull()
  // Without documents neither caption shows. `FileName` is set up twice, hidden and then null, and
  // its row is still expected to show.
  for (const row of ['Tên file:', 'Hàng hóa:'])
    expect(!!screen.queryAllByText(row).length).toBe(given.epods !== null && !hidden.includes(row))
  await tap('Xác nhận')
  await screen.findByText(said)
})
