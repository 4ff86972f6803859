import type { PODFile, StoredPhoto } from '@/records/files'
import { apiService, type Call } from '@/services/api/api.service'
import type { Operation } from '@/app/endpoints'
import { photoRule, type PhotoRule, type PhotoSettings } from '@/services/photo/photo-rule'
import { session } from '@/services/session/session'
import type { ActionSheet } from '../choose-action'

/** What the system settings, or a trip, say about photos. */
interface PhotoDemands extends PhotoSettings {
  /** As `QualityImage`, for the photos of a trip as a whole. */
  QualityImageTrip?: number
  /** How many may be picked at once. */
  MaximumImagesCount?: number
  /** Photos come from the camera alone. */
  IsMobileImageConstraintCamera?: boolean
}

/** Several or one from the phone's library, or one from its camera. */
export type PhotoSource = 'several' | 'library' | 'camera'

/**
 * How photos are taken and picked: all the ways in which screens differ. An option that is left out is as on most
 * screens.
 */
export interface PhotoChoice {
  /** Whether photos may be added now. False has told the user why, where there is something to say. */
  mayAdd?(): boolean
  /** A question that follows the choice of a source; false ends it there. */
  asks?(): Promise<boolean>

  /** Where the demands stand; the system settings, if nowhere else. */
  demands?(): PhotoDemands
  /** How a single photo is prepared. Several always follow `QualityImage`, without a limit. */
  rule?(demands: PhotoDemands, source: PhotoSource): PhotoRule
  /** Several are held to the limit, too. */
  limitsSeveral?: boolean
  /** A picture that this phone can't prepare goes up as it is. */
  asItIs?: boolean
  /** The camera opens without a choice. */
  cameraOnly?(demands: PhotoDemands): boolean | undefined
  /** The captions of the sources that are offered, in their order. */
  sources?: Partial<Record<PhotoSource, string>>
  /** Title and last button of that choice. */
  sheet?: ActionSheet
  texts?: Partial<PhotoTexts>
}

/** The photos of one record, and the requests that keep them. */
export interface PhotoOwner<Photo extends StoredPhoto = StoredPhoto> extends PhotoChoice {
  /** As `mayAdd`, for one of the photos that are there. */
  mayRemove?(photos: Photo[]): boolean
  list(): Call
  /** The orders for which photos are being taken now. Each photo keeps its own, even if the user goes on to others. */
  takenFor?(): number[]
  /** Attaches stored files; several go with one request, where `sources` offer them. */
  add?(files: PODFile[], several: boolean, takenFor: number[]): Call
  /** Several go one by one all the same. */
  singly?: boolean
  remove?(photo: Photo): Call
  /** Gets the photos each time that the server has listed them. */
  listed?(photos: Photo[]): unknown
  /** The answer to an addition is the new list, unless it is empty. */
  answersList?: boolean
  /** Follows the server's acceptance, also when the user has opened another screen. */
  accepted?(change: 'added' | 'removed', takenFor?: number[], reply?: object): unknown
  /** The title of the viewer. */
  title?: string
}

interface PhotoTexts {
  /** Said when no picture came from the library, and from the camera; an empty text says nothing. */
  library: string
  camera: string
  /** Titles the alert that says why several did not come, or did not go up. */
  severalFailed: string
  /** Toasts: one photo is there, several are, one is gone. `taken`: the camera's has a toast of its own. */
  added: string
  taken: string
  severalAdded: string
  removed: string
  /** The question before a deletion, and its button. */
  remove: string
  agree: string
  /** Begins the text of a failed deletion, which the failure itself ends; without it the usual alert shows. */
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

/** Some screens end these two with a stop. */
export const withStop = { library: `${usualTexts.library}.`, camera: `${usualTexts.camera}.` }

export const usualSources = { several: 'Chọn nhiều hình ảnh', library: 'Chọn hình ảnh', camera: 'Chụp hình' }

export const textsOf = ({ texts }: PhotoChoice): PhotoTexts => ({ ...usualTexts, ...texts })
export const demandsOf = (choice: PhotoChoice): PhotoDemands => choice.demands?.() ?? session.sysSetting ?? {}

export function ruleOf(choice: PhotoChoice, source: PhotoSource): PhotoRule {
  const demands = demandsOf(choice)
  const usual = photoRule(demands)
  if (source === 'several') return choice.limitsSeveral ? usual : { ...usual, limit: undefined }
  return choice.rule?.(demands, source) ?? usual
}

interface FileOperations {
  list: Operation
  /** Attaches one, and deletes. */
  one: Operation
  several: Operation
}

interface OwnerFields {
  /** The request for the list. */
  list(): object
  /** The fields that name the owner in every change. */
  owner(): object
  /** Further fields for new photos only. */
  added?(several: boolean, takenFor: number[]): object
}

/** The three requests of an owner that keeps its photos as most do. */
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
