import { takePhoto } from '@/device/camera'
import { platform } from '@/device/platform'
import { scanner } from '@/device/scanner'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { photoRule, preparePhoto } from '@/services/photo/prepare-photo'
import { loading, whileBusy } from '@/services/dialogs/toast'
import { hasValue } from '@/services/values'
import { write } from '@/services/api/write'
import FaceAdvicePopup from './face-advice.popup.vue'
import FaceCameraPopup from './face-camera.popup.vue'

/** A document with its places for signatures. */
interface SignableDocument {
  ID: number
  Details?: { ID: number; AllowSign?: boolean }[] | null
}

interface EKYCOptions {
  /** The trip whose documents are signed. */
  masterId: number
  epods: SignableDocument[]
  /** The operation that signs. */
  actionUrl: string
  opsLocationId?: number
  /** Who signs: 0 the warehouse, 1 the driver, 2 the customer. */
  eventOfEsign?: number
  action?: number
  /** `QualityImage` of the system settings. If absent it is 1, the fixed size. */
  qualityImage?: number
}

/**
 * Signs documents once the server has recognised the signer's face. Undefined: they are not signed, and the user
 * knows why.
 */
export async function performEKYC(options: EKYCOptions): Promise<ServerReply | undefined> {
  if (!options.masterId) throw new Error('A face check needs the trip whose documents are signed')
  for (;;) {
    const refusal = await checkFace(options)
    if (refusal === undefined) return undefined
    if (refusal === '') return sign(options)
    if (!(await triesAgain(refusal))) return undefined
  }
}

async function triesAgain(refusal: string): Promise<boolean> {
  const again = await dialogService.confirm({
    title: 'Lỗi EKYC',
    message: markup(`${refusal}<br/>Bạn có muốn thử lại không?`),
    okText: 'Thử lại',
  })
  if (!again) return false
  const buttons = [{ text: 'Hủy' }, { text: 'Chụp ảnh', main: true, onTap: () => true }]
  return !!(await dialogService.popup({ title: 'Những điều cần lưu ý khi chụp ảnh', body: FaceAdvicePopup, buttons })
    .closed)
}

/** Answers why the server refuses the face: "" if it accepts it, undefined if it was not asked or did not answer. */
async function checkFace(options: EKYCOptions): Promise<string | undefined> {
  const photo = await photographFace()
  const FilePath = photo && (await upload(photo, options))
  return FilePath && askServer(FilePath, options)
}

const fail = (title: string, message: string) => dialogService.alert({ title, message }).then(() => undefined)

/** Android's camera app would open the rear camera, so there the app shows the front one itself. */
async function fromFrontCamera(): Promise<Blob | undefined> {
  if (platform.name() !== 'android') return takePhoto({ front: true })
  const stream = await scanner.picture('user')
  return (await dialogService.popup({
    title: 'Chụp khuôn mặt',
    body: FaceCameraPopup,
    popupdata: { stream },
    buttons: [{ text: 'Hủy' }],
  }).closed) as Blob | undefined
}

async function photographFace(): Promise<Blob | undefined> {
  try {
    return (
      (await fromFrontCamera()) ??
      (await fail('Thông báo', 'Bạn đã hủy chụp ảnh EKYC. Vui lòng thực hiện lại để tiếp tục.'))
    )
  } catch (error) {
    return fail('Lỗi camera', `Chụp hình EKYC không thành công. Lỗi: ${(error as Error).message}`)
  }
}

const upload = (photo: Blob, options: EKYCOptions) =>
  attempt(store(photo, options), error => {
    console.error('The photo of the face was not stored:', error)
    return fail('Lỗi upload', 'Không thể upload hình ảnh EKYC. Vui lòng thử lại.')
  })

async function store(photo: Blob, { qualityImage }: EKYCOptions): Promise<string> {
  const file = await preparePhoto(photo, photoRule({ QualityImage: qualityImage || 1 }))
  const { FilePath } = await apiService.file({ url: apiService.url.DOD.App_UploadFile, file })
  // Without the photo's address the server has no face to check.
  if (!FilePath) throw new Error('The stored photo has no address')
  return FilePath
}

const askServer = (FilePath: string, options: EKYCOptions) =>
  attempt(compare(FilePath, options), error => {
    console.error('The face was not checked:', error)
    return fail('Lỗi EKYC', 'Không thể xác thực EKYC. Vui lòng thử lại.')
  })

async function compare(
  FilePath: string,
  { masterId, epods, eventOfEsign = 1, opsLocationId = -1 }: EKYCOptions,
): Promise<string> {
  const request = {
    FilePath,
    MasterID: masterId,
    EPODIds: epods.map(({ ID }) => ID),
    EventOfEsign: eventOfEsign,
    OPSLocationID: opsLocationId > 0 ? opsLocationId : undefined,
  }
  const answer = apiService.call<ServerReply | undefined>({
    url: apiService.url.DOD.DistributionEPODDI_EKYCCheck,
    data: { request },
  })
  const reply = await whileBusy('Đang xác thực ...', answer)
  if (reply?.Error) return reply.Error
  if (reply?.ErrorMessage === undefined) throw new Failure(reply)
  return reply.ErrorMessage ?? ''
}

async function sign({
  masterId,
  epods,
  actionUrl,
  action,
  eventOfEsign = 1,
}: EKYCOptions): Promise<ServerReply | undefined> {
  const EPODs = epods.map(({ ID, Details }) => ({
    ID,
    Details: (Details ?? []).filter(({ AllowSign }) => AllowSign).map(({ ID }) => ({ ID })),
  }))
  const request = { MasterID: masterId, Action: action || 1, EPODs, EventOfEsign: eventOfEsign }
  const reply = await whileBusy('Đang ký điện tử ...', write(actionUrl, { request }))
  if (!reply) return undefined
  // After an empty answer it is not certain that the documents are signed.
  if (!hasValue(reply)) return dialogService.alertErr(undefined, true).then(() => undefined)
  loading.show({ template: 'Ký điện tử thành công !!!' })
  return reply
}
