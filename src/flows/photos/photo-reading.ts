import { computed, reactive, watch } from 'vue'
import type { PODFile } from '@/records/files'
import type { ServerReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { attempt, whileLoading } from '@/services/api/read'
import { dialogService, alreadyTold } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { photoRule, preparePhoto } from '@/services/photo/prepare-photo'
import { storePhoto } from '@/services/photo/upload-photo'
import { session } from '@/services/session/session'
import { loading } from '@/services/dialogs/toast'
import { refuse } from '@/services/api/refuse'
import { write } from '@/services/api/write'
import { choosePhoto } from './choose-photo'

/** A kind of figure that the server reads from a photo. `read`, `remove` and `register` are numbers of its actions. */
export interface Reading {
  read: number
  remove: number
  /** With a file this action registers the photo. Without one it asks for the registered photo. */
  register: number
  value: 'KMValue' | 'LitValue'
  /** The system setting that allows this kind of reading. */
  allowed: keyof SysSetting
  button: string
  hint: string
  /** The message if the photo shows no figure. */
  nothing: string
}

const odometer = {
  value: 'KMValue',
  allowed: 'IsMobileConstraintKM_AllowOCRToGetValueKm',
  button: 'Chụp hình công tơ mét',
  hint: '*Chụp hình công tơ mét để hệ thống tự điền số KM',
  nothing: 'Không nhận dạng được số KM từ hình ảnh.',
} as const

export const readings = {
  kmStart: { read: 1, remove: 3, register: 5, ...odometer },
  kmEnd: { read: 2, remove: 4, register: 6, ...odometer },
  fuel: {
    read: 7,
    remove: 8,
    register: 9,
    value: 'LitValue',
    allowed: 'IsMobileInputFuelAllowOCRToGetLitOfOil',
    button: 'Chụp hình trụ bơm',
    hint: '*Chụp hình trụ bơm để hệ thống tự điền số lượng thực tế',
    nothing: 'Không nhận dạng được số lít từ hình ảnh.',
  },
} satisfies Record<string, Reading>

/** The record to which the figure belongs: a delivery trip (1), a container trip (2) or a fuel receipt. */
export type ReadingOwner = { TripTypeID: 1 | 2; MasterID: number } | { ReceiptID: number }

export type Figure = number | string

/** A stored photo. The server is not consistent in its fields. */
interface StoredImage {
  FileID?: number | string
  ID?: number | string
  Url?: string
  FilePath?: string
  ThumbUrl?: string
  File?: StoredImage
}

interface Figures {
  Value?: Figure
  LitValue?: Figure
  KMValue?: Figure
}

interface ReadingReply extends ServerReply, StoredImage, Figures {
  Data?: StoredImage & Figures & { Message?: string }
}

interface ReadingPhoto {
  id?: number | string
  url: string
  thumbUrl?: string
}

const isID = (id?: number | string) => !/^\s*(0|null|undefined)?\s*$/i.test(String(id ?? ''))

/** The photo that an answer holds: the first id and the first address among these records and the files in them. */
function photoIn(...records: (StoredImage | undefined)[]): ReadingPhoto | undefined {
  const places = records.flatMap(record => [record, record?.File])
  const first = <Value>(read: (place?: StoredImage) => Value | undefined) => places.map(read).find(Boolean)
  const url = first(place => place?.Url || place?.FilePath)
  return url ? { id: idIn(...records), url, thumbUrl: first(place => place?.ThumbUrl) } : undefined
}

const idIn = (...records: (StoredImage | undefined)[]) =>
  records.flatMap(record => [record?.FileID, record?.ID, record?.File?.ID, record?.File?.FileID]).find(isID)

/** The figure that the server has stored with a registered photo. Its field may have one of several names. */
const keptFigure = (reply?: ReadingReply) =>
  [reply?.Data, reply].flatMap(place => [place?.Value, place?.LitValue, place?.KMValue]).find(Boolean)

const recordsOf = (reply?: ReadingReply) => [reply?.Data?.File, reply?.Data, reply]

/** Changes the addresses, so that the web view loads the new photo: the server may reuse the address of the old one. */
function uncached(photo: ReadingPhoto | undefined): ReadingPhoto | undefined {
  const query = `?t=${Date.now()}&v=${Math.random()}`
  const change = (address: string) => address.split(/[?&]/)[0] + query
  return photo && { ...photo, url: change(photo.url), thumbUrl: photo.thumbUrl && change(photo.thumbUrl) }
}

function accepted(reply: ReadingReply | undefined): ReadingReply {
  if (!reply?.Error) return reply ?? {}
  void refuse(reply.Error)
  throw alreadyTold
}

function noPhoto(error: unknown): undefined {
  console.log('No photo was taken:', error)
}

/**
 * A photo, and the figure that the server reads from it. `found` is called with the figure. `isStored`: it comes from
 * an earlier photo, and may arrive late.
 */
export function usePhotoReading(
  kind: () => Reading,
  owner: () => ReadingOwner,
  found: (figure: Figure, isStored: boolean) => void,
) {
  /** Whether the record exists on the server. */
  const hasRecord = computed(() => Object.values(owner()).every(Boolean))
  const block = reactive({
    /** For a trip this also works before its id is known. A receipt has to be stored first. */
    shown: computed(() => session.sysSetting?.[kind().allowed] === true && (hasRecord.value || 'MasterID' in owner())),
    photo: undefined as ReadingPhoto | undefined,
    /** A prepared photo that the server has not accepted yet. The next tap sends it again. */
    unsent: undefined as Blob | undefined,
  })
  /** A stored photo whose figure has not been read yet. The next tap asks for it again. */
  let unread: PODFile | undefined

  const ask = (action: number, File?: PODFile) =>
    apiService.call<ReadingReply>({
      url: apiService.url.DOD.MobileDriver_OCRAction,
      data: { request: { ActionTypeID: action, ...owner(), File } },
    })

  /** The registered photo. A failure is ignored: the user can type the figure. */
  const registered = () => ask(kind().register).catch(() => undefined)

  async function load() {
    block.photo = unread = undefined
    if (!block.shown || !hasRecord.value) return
    // No overlay: the user may already type.
    const reply = await registered()
    block.photo = photoIn(...recordsOf(reply))
    const figure = reply?.Data?.[kind().value] ?? keptFigure(reply)
    if (block.photo && (typeof figure === 'number' || figure?.trim())) found(figure, true)
  }

  async function take() {
    if (block.photo?.id && !unread) {
      return dialogService.tell('Chỉ được ghi nhận 1 hình ảnh, vui lòng xóa hình cũ trước khi thao tác')
    }
    const photo = block.unsent ?? (unread ? undefined : await choosePhoto({ title: 'Chọn nguồn ảnh' }).catch(noPhoto))
    if (!photo && !unread) return
    const reading = await attempt(send(photo))
    if (!reading) return
    const figure = reading.Data?.[kind().value]
    if (figure !== undefined && figure !== null) found(figure, false)
    else void dialogService.tell(kind().nothing)
  }

  async function send(photo?: Blob): Promise<ReadingReply> {
    if (photo) await store(photo)
    const reply = await ask(kind().read, unread)
    unread = undefined
    return accepted(reply)
  }

  async function store(photo: Blob) {
    block.unsent ??= await preparePhoto(photo, photoRule(session.sysSetting ?? {}))
    unread ??= await storePhoto(block.unsent)
    if (hasRecord.value) {
      const reply = accepted(await ask(kind().register, unread))
      block.photo = uncached(photoIn(reply.Data, reply, unread))
    }
    block.unsent = undefined
  }

  async function remove() {
    // The server does not have the photo yet.
    if (block.unsent) return void (block.unsent = unread = undefined)
    const id = block.photo?.id ?? idIn(...recordsOf(await whileLoading(registered())))
    if (id) {
      const request = { ActionTypeID: kind().remove, ...owner(), File: { ID: id } }
      // `quiet`: the user is still filling in the form.
      const reply = await whileLoading(
        write<ReadingReply>(apiService.url.DOD.MobileDriver_OCRAction, { request }, { quiet: true }),
      )
      if (!reply) return
      loading.show({ template: markup(reply.Data?.Message || 'Thao tác thành công !!!'), timehide: 2000 })
    } else {
      loading.show({
        template: 'Đã xóa hình ảnh khỏi giao diện (không thể xóa trên server vì thiếu ID)',
        timehide: 2000,
      })
    }
    block.photo = unread = undefined
  }

  watch(() => block.shown && hasRecord.value && `${kind().register} ${Object.values(owner())}`, load, {
    immediate: true,
  })
  return { block, take, remove }
}
