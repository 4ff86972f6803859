import type { PODFile, StoredPhoto } from '@/records/files'
import { apiService, type Call } from '@/services/api/api.service'
import type { Operation } from '@/app/endpoints'
import { photoRule, type PhotoRule, type PhotoSettings } from '@/services/photo/photo-rule'
import { session } from '@/services/session/session'
import type { ActionSheet } from '../choose-action'

/** What the system settings, or a trip, demand of photos. */
interface PhotoDemands extends PhotoSettings {
  /** The same as `QualityImage`, for photos that belong to a whole trip. */
  QualityImageTrip?: number
  /** How many may be picked at once. */
  MaximumImagesCount?: number
  /** Photos may only come from the camera. */
  IsMobileImageConstraintCamera?: boolean
}

/** Several photos from the phone's library, one from the library, or one from the camera. */
export type PhotoSource = 'several' | 'library' | 'camera'

/**
 * How photos are taken, picked and prepared. Screens differ in these options; leave one out to have it as on most
 * screens.
 */
export interface PhotoChoice {
  /** Whether photos may be added now. If not, this function tells the user why. */
  mayAdd?(): boolean
  /** Asks a question after a source has been chosen. False: no photo is taken. */
  asks?(): Promise<boolean>

  /** The demands on the photos; by default those of the system settings. */
  demands?(): PhotoDemands
  /**
   * How a single photo is prepared. Several lose pixels only if it may, but `QualityImage` always counts for them, and
   * there is no size limit.
   */
  rule?(demands: PhotoDemands, source: PhotoSource): PhotoRule
  /** The size limit also counts for several photos. */
  limitsSeveral?: boolean
  /** A picture that the phone can't prepare is uploaded unchanged. */
  asItIs?: boolean
  /** Whether the camera opens at once, without a choice of sources. */
  cameraOnly?(demands: PhotoDemands): boolean | undefined
  /** The sources to choose from, in their order, with their captions. */
  sources?: Partial<Record<PhotoSource, string>>
  /** The title and the last button of that choice. */
  sheet?: ActionSheet
  texts?: Partial<PhotoTexts>
}

/** The record to which photos belong, with the requests that list, add and remove them. */
export interface PhotoOwner<Photo extends StoredPhoto = StoredPhoto> extends PhotoChoice {
  /** Whether a photo may be removed now. If not, this function tells the user why. */
  mayRemove?(photos: Photo[]): boolean
  list(): Call
  /**
   * The orders for which a photo is being taken. It is asked once, since the user may go on to other orders meanwhile.
   */
  takenFor?(): number[]
  /** The request that attaches stored files. */
  add?(files: PODFile[], several: boolean, takenFor: number[]): Call
  /** Several files are attached one by one, not with a single request. */
  singly?: boolean
  remove?(photo: Photo): Call
  /** Called with the photos each time that they have been loaded. */
  listed?(photos: Photo[]): unknown
  /** The server answers an addition with the new list. Only if that is empty, the list is loaded again. */
  answersList?: boolean
  /** Called after the server has accepted a change, even if the user has opened another screen. */
  accepted?(change: 'added' | 'removed', takenFor?: number[], reply?: object): unknown
  /** The title of the viewer. */
  title?: string
}

interface PhotoTexts {
  /** The messages when no picture came from the library, or from the camera. "": no message. */
  library: string
  camera: string
  /** The title of the alert that tells why several photos could not be picked or uploaded. */
  severalFailed: string
  /** The toasts after one photo or several have been added, or one removed. */
  added: string
  /** The toast after a photo from the camera; "": the same as `added`. */
  taken: string
  severalAdded: string
  removed: string
  /** The question before a deletion, and its button. */
  remove: string
  agree: string
  /** The beginning of the message when a deletion fails; the error follows. "": the usual alert shows. */
  removeFailed: string
}

const usualTexts: PhotoTexts = {
  library: 'Tải hình lên không thành công',
  camera: 'Chụp hình không thành công',
  severalFailed: '',
  added: 'Thao tác thành công !!!',
  taken: '',
  severalAdded: 'Upload hình ảnh thành công',
  removed: 'Thao tác thành công !!!',
  remove: 'Bạn muốn xóa hình ảnh này ?',
  agree: 'Đồng ý',
  removeFailed: 'Loi ',
}

/** The same two messages with a full stop, as some screens have them. */
export const withStop = { library: `${usualTexts.library}.`, camera: `${usualTexts.camera}.` }

export const usualSources = { several: 'Chọn nhiều hình ảnh', library: 'Chọn hình ảnh', camera: 'Chụp hình' }

export const textsOf = ({ texts }: PhotoChoice): PhotoTexts => ({ ...usualTexts, ...texts })
export const demandsOf = (choice: PhotoChoice): PhotoDemands => choice.demands?.() ?? session.sysSetting ?? {}

export function ruleOf(choice: PhotoChoice, source: PhotoSource): PhotoRule {
  const demands = demandsOf(choice)
  const usual = photoRule(demands)
  const rule = choice.rule?.(demands, source) ?? usual
  if (source !== 'several') return rule
  return { ...usual, whole: rule.whole, limit: choice.limitsSeveral ? usual.limit : undefined }
}

interface FileOperations {
  list: Operation
  /** Attaches or deletes one photo. */
  one: Operation
  several: Operation
}

interface OwnerFields {
  /** The data of the request for the list. */
  list(): object
  /** The fields that name the owner in every change. */
  owner(): object
  /** Further fields for new photos only. */
  added?(several: boolean, takenFor: number[]): object
}

/** The three requests of an owner, in the form that most of the server's records use. */
export function photoRequests(
  { list, one, several }: FileOperations,
  fields: OwnerFields,
): Pick<Required<PhotoOwner>, 'list' | 'add' | 'remove'> {
  const { DOD } = apiService.url
  return {
    list: () => ({ url: DOD[list], data: fields.list() }),
    add: (files, many, takenFor) => ({
      url: DOD[many ? several : one],
      data: {
        ActionType: 'add',
        ...fields.owner(),
        ...fields.added?.(many, takenFor),
        ...(many ? { files } : { item: files[0] }),
      },
    }),
    remove: ({ ID }) => ({ url: DOD[one], data: { ActionType: 'delete', ...fields.owner(), ID, item: '' } }),
  }
}
