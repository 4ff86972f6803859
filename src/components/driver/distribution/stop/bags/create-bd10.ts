import { shallowReactive } from 'vue'
import { versions } from '@/app/build'
import { text } from '@/app/texts'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { Attaching } from '@/flows/photos/attach-photos'
import { withStop, type PhotoChoice } from '@/flows/photos/photo-owner'
import { stagePhotos, type StagedPhotos } from '@/flows/photos/staged-photos'
import type { DITOMaster } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/prepare-photo'
import { askToUpload } from '@/services/photo/upload-photo'
import type { AtStop } from '../../../trip/stop/stop-session'
import CreateBD10Popup from './create-bd10.popup.vue'
import { listMaker, receiverField, sayMissing, tellMade } from './make-list'

interface ServiceType {
  ID: number
  Name: string
  Code: string
}

export interface BatchForm {
  office: ReturnType<typeof receiverField>
  service: SelectOptions<ServiceType>
  QuantityPackage: number | null
  /** Kilograms. */
  KGPerPackage: number | null
  photos: StagedPhotos
  /** The number of the list, once the server has made it and only its photos are missing. */
  made?: number
}

/** Rounds away what floating point leaves over: three bags of 0.1 kg weigh 0.3. */
export const totalWeight = ({ QuantityPackage, KGPerPackage }: Pick<BatchForm, 'QuantityPackage' | 'KGPerPackage'>) =>
  Number(((QuantityPackage ?? 0) * (KGPerPackage ?? 0)).toFixed(6))

const { DOD } = apiService.url

/** Has the server make a list for more bags than planned, to one post office on the way, and attaches photos to it. */
export async function createBD10(session: AtStop) {
  const types = await read<ServiceType[]>(DOD.Distribution_DITOPackage_ListComboBoxServiceType, {})
  if (types === undefined) return
  const form: BatchForm = shallowReactive({
    office: shallowReactive(receiverField(session)),
    service: shallowReactive({
      ...selectOne('Loại dịch vụ túi', 'Name', 'ID', types ?? []),
      isRequire: true,
    }) as SelectOptions<ServiceType>,
    QuantityPackage: null,
    KGPerPackage: null,
    photos: stagePhotos({}),
  })
  const attach = async (list: number) => (await form.photos.attachTo(photosOf(session, list))) && tellMade()
  const late = ({ ListID }: ServerReply) => ListID?.[0] && attach(ListID[0])
  const make = listMaker(session, 'autoGenBD10', ({ ListBD10 }) => ListBD10, late)

  async function next(): Promise<boolean> {
    const lacks = missing(form)
    if (lacks) return sayMissing(lacks)
    form.made ??= await makeList()
    if (!form.made) return false
    // The list has been made: its fields can't be changed here any more.
    form.office.isDisabled = form.service.isDisabled = true
    return attach(form.made)
  }

  async function makeList(): Promise<number | undefined> {
    if (!(await photographed(form, session))) return undefined
    const [office] = form.office.lstSelected
    const [{ ID: ServiceTypeID }] = form.service.lstSelected
    const reply = await make(office, form.QuantityPackage!, { ServiceTypeID }, { KG: totalWeight(form) })
    if (reply && !reply.ListID?.length) dialogService.deny(text('Underfined'))
    return reply?.ListID?.[0]
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Tiếp theo', main: true, onTap: next }]
  dialogService.popup({ title: 'NHẬP SẢN LƯỢNG BỔ SUNG', body: CreateBD10Popup, popupdata: form, buttons })
}

function missing({ office, service, QuantityPackage, KGPerPackage }: BatchForm): string | undefined {
  if (!office.lstSelected.length) return 'Vui lòng chọn mã bưu cục nhận'
  if (!service.lstSelected.length) return 'Vui lòng chọn loại dịch vụ túi'
  if (!((QuantityPackage ?? 0) > 0)) return 'Vui lòng nhập số lượng túi'
  if (!((KGPerPackage ?? 0) > 0)) return 'Vui lòng nhập khối lượng mỗi túi'
  if (service.lstSelected[0].Code === 'PHBC' && KGPerPackage! > 30)
    return 'Khối lượng mỗi túi không được nhập vượt quá 30kg'
}

/** Stores photos of the bags. If no list was made for them, the next try offers them again. */
async function photographed({ photos, office }: BatchForm, { trip, stop }: AtStop): Promise<boolean> {
  const before = photos.list
  if (!before.length || !(await askToUpload())) {
    const title = `${stop.LocationCode}${office.lstSelected[0].Code}`
    if (!(await photos.add({ choice: { ...howTaken(trip), sheet: { title, cancel: 'Quay lại' } } }))) return false
    before.forEach(photos.remove)
    const { length, 0: first } = photos.list
    if (first.source === 'several' && !(await askToUpload(trip.MaxImageSize && length))) {
      photos.begin()
      return false
    }
  }
  return !!(await attempt(photos.store(), undefined, { anywhere: true }))
}

/** The size limit only applies to photos that are chosen together, not to a single one. */
const howTaken = (trip: DITOMaster): PhotoChoice => ({
  demands: () => trip,
  rule: demands => ({ ...photoRule(demands), limit: undefined }),
  limitsSeveral: true,
  texts: withStop,
})

const photosOf = ({ trip }: AtStop, ID: number): Attaching => ({
  add: files => ({
    url: DOD.Distribution_DITOPackage_FileAction,
    data: { ActionType: 'add', ID, MasterID: trip.ID, files, ...versions },
  }),
})
