import { shallowReactive } from 'vue'
import { isListed } from '@/flows/photos/attach-photos'
import { useStagedPhotos, type StagedPhoto } from '@/flows/photos/staged-photos'
import { viewPhotos } from '@/flows/photos/view-photos'
import type { DITOLocation, DITOMaster, PaperType } from '@/records/distribution'
import type { PODFile } from '@/records/files'
import type { ErrorReply } from '@/records/reply'
import { apiService, type Call } from '@/services/api/api.service'
import { attempt, whileLoading } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { located } from '@/services/photo/upload-photo'
import { backTo, getParams, goBack, top, useVisit } from '@/services/navigation'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal, useUnsent } from '@/services/unsent'
import { distinctByField } from '@/services/values'
import { documentPhoto, mayRemovePaper } from '../distribution/stop/papers/document-photos'
import { paperRequests, readPapersOf, type PaperPhoto } from '../trip/papers/paper-requests'
import { tripKinds } from '../distribution/stop/papers/trip-kinds'
import { showsTripCode } from './shows-trip-code'

/** A photo of a paper. If it has a `picture`, it was taken on this visit, and waits to be attached. */
type Photo = PaperPhoto & StagedPhoto
const isNew = ({ picture }: Photo) => !!picture

/**
 * The papers of one stop, each type by itself. New photos are attached together, when none is missing. A visit that is
 * for viewing lets the driver choose attached ones to be deleted.
 */
export function usePapersByType(comType: keyof typeof tripKinds) {
  const { viewOnly, orders, containers, owner } = readPapersOf(getParams())
  const visit = useVisit()
  const { answered } = useSysSetting()
  const kind = tripKinds[comType]
  const requests = paperRequests[comType]
  visit.title = viewOnly ? 'Xem chứng từ' : 'Upload chứng từ'
  const screen = shallowReactive({
    viewOnly,
    orders,
    containers,
    trip: undefined as DITOMaster | undefined,
    stop: undefined as DITOLocation | undefined,
    /** The photos that the server has. */
    attached: [] as Photo[],
    /** The driver has tapped "finish": missing papers are marked. */
    isValidating: false,
    add,
    view,
    remove,
    mayGo,
    finish,
    types: () => screen.stop?.ListDeliveryPODConfig ?? [],
    photosOf: ({ TypeOfPODID }: Pick<PaperPhoto, 'TypeOfPODID'>) =>
      [...screen.attached, ...taken.list].filter(photo => photo.TypeOfPODID === TypeOfPODID),
  })
  const taken = useStagedPhotos<Photo>({})
  /** Attached photos that are to be deleted. */
  let gone: PaperPhoto[] = []
  /** An answer was lost: only the server's list tells whether the post has arrived. */
  let inDoubt = false

  async function load() {
    owner.MasterID ||= (await kind.find()) ?? -1
    if (owner.MasterID < 0) return tripIsGone()
    const listed = apiService.call<PaperPhoto[] | undefined>(requests.list(owner))
    const [trip, photos] = await whileLoading(Promise.all([kind.load(owner.MasterID), listed, answered]))
    if (top.value !== visit) return
    const stop = trip?.ListLocation.find(({ ID }) => ID === owner.OPSLocationID)
    if (!stop) return tripIsGone()
    takeUp(photos ?? [])
    Object.assign(screen, { trip, stop })
    inDoubt = false
  }

  function tripIsGone() {
    backTo(kind.board)
    loading.show({ template: 'Chuyến không còn tồn tại!' })
  }

  /**
   * Takes over the server's list. The driver's new and deleted photos are kept, except those that the server knows of
   * already.
   */
  function takeUp(listed: PaperPhoto[]) {
    gone = listed.filter(({ ID }) => gone.some(photo => photo.ID === ID))
    // A file is listed once for each order that it belongs to.
    screen.attached = viewOnly
      ? listed.filter(photo => !gone.includes(photo))
      : distinctByField(listed, 'AttachmentFile')
    taken.list.filter(({ file }) => file && isListed(file as PODFile, listed)).forEach(taken.remove)
  }

  async function add(type: PaperType) {
    const { trip } = screen
    const isAdded = await taken.add({
      choice: { ...documentPhoto(trip!, type), asItIs: true },
      async about(picture) {
        const proof = type.IsCodeConfirm ? await showsTripCode(picture, trip!.Code) : {}
        return proof && { TypeOfPODID: type.TypeOfPODID, ...proof }
      },
    })
    if (isAdded && type.IsCodeConfirm) loading.show({ template: 'Thêm hình thành công !!!', timehide: 2000 })
  }

  /** Whether a photo may be deleted. A visit that adds photos deletes only its own. */
  function mayGo(photo: Photo) {
    return viewOnly || isNew(photo)
  }

  function view(photo: Photo) {
    viewPhotos(screen.photosOf(photo), photo, { remove, removable: mayGo })
  }

  async function remove(photo: Photo) {
    if (!mayRemovePaper(screen.trip!, screen.photosOf(photo).length, screen.stop)) return
    if (!(await dialogService.confirm({ title: 'Xác nhận', message: 'Bạn muốn xóa hình ảnh này?', takesAway: true })))
      return
    if (isNew(photo)) return taken.remove(photo)
    gone.push(photo)
    screen.attached = screen.attached.filter(other => other !== photo)
  }

  async function finish() {
    screen.isValidating = true
    if (inDoubt && !(await attempt(load().then(() => true)))) return
    await (viewOnly ? sendRemovals() : sendPhotos())
  }

  async function sendPhotos() {
    if (screen.types().some(type => !screen.photosOf(type).length))
      return dialogService.tell('Vui lòng upload đầy đủ hình chứng từ cho các loại chứng từ')
    if (!(await attempt(taken.store()))) return
    const files = screen
      .types()
      .flatMap(screen.photosOf)
      .filter(isNew)
      .map(({ file, TypeOfPODID }) => ({ ...located(file as PODFile), TypeOfPODID }))
    if (await post(requests.attach(files, owner, screen.stop!))) leave('Upload hình ảnh thành công')
  }

  async function sendRemovals() {
    const done = gone.length ? 'Xóa hình ảnh thành công' : undefined
    while (gone.length) {
      if (!(await post(requests.remove(gone[0], owner, screen.stop!)))) return
      gone = gone.slice(1)
    }
    leave(done)
  }

  const post = ({ url, data }: Call) =>
    write(url, data!, {
      failed(error) {
        inDoubt = !!(error as ErrorReply | undefined)?.Reload
        return dialogService.alertErr(error, true)
      },
    })

  function leave(done?: string) {
    goBack()
    if (done) loading.show({ template: done })
  }

  load().catch(error => void dialogService.alertErr(error))
  useRenewal(load)
  useUnsent(() => taken.list.length || gone.length)
  return screen
}
