/*
 * Lets a driver report extra bags for one receiving post office, with photos as proof. The popup
 * and its button share one form object: what is typed and chosen goes into it, and so do the
 * photos once they are stored. The order is fixed: check the form, store photos, have the server
 * make the list, then tie the photos to the ID it answers with. A failure before the list exists
 * leaves stored photos in the form for another try.
 */
import { shallowReactive } from 'vue'
import { versions } from '@/app/build'
import { text } from '@/app/texts'
import type { SelectOptions } from '@/controls/select'
import { choosePhotos, post, storeOne } from '@/flows/photos/add-photos'
import { withStop } from '@/flows/photos/photo-owner'
import type { PODFile } from '@/records/files'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { photoRule } from '@/services/photo/photo-rule'
import { askToUpload, located, tellPlainly, untilSent, uploadPhotos } from '@/services/photo/upload-photo'
import type { AtStop } from '../../stop/stop-session'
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
  /** Stored already, and still without a list. */
  files: PODFile[]
  /** Where they come from the camera: there is no other copy. */
  taken: Blob[]
}

/** Without the remainders that a computer leaves: three bags of 0.1 kg weigh 0.3. */
export const totalWeight = ({ QuantityPackage, KGPerPackage }: Pick<BatchForm, 'QuantityPackage' | 'KGPerPackage'>) =>
  Number(((QuantityPackage ?? 0) * (KGPerPackage ?? 0)).toFixed(6))

const { DOD } = apiService.url

/** More bags than planned, for one post office on the way: the server makes their list, and photos go with it. */
export async function createBD10(session: AtStop) {
  const types = await read<ServiceType[]>(DOD.Distribution_DITOPackage_ListComboBoxServiceType, {})
  if (types === undefined) return
  // Shallow reactivity notices only a field being replaced, so `files` and `taken` must be
  // assigned anew and never pushed to. For the same reason `office` and `service` are wrapped on
  // their own: choices made inside them would otherwise go unnoticed.
  const form: BatchForm = shallowReactive({
    office: shallowReactive(receiverField(session)),
    service: shallowReactive({
      title: 'Loại dịch vụ túi',
      isRequire: true,
      dataTextField: 'Name',
      dataValueField: 'ID',
      data: types ?? [],
      lstSelected: [],
      isCloseWhenSelected: true,
    }) as SelectOptions<ServiceType>,
    QuantityPackage: null,
    KGPerPackage: null,
    files: [],
    taken: [],
  })
  const make = listMaker(session, 'autoGenBD10', ({ ListBD10 }) => ListBD10)

  // Photos come before the list, so a cancelled choice or a failed upload makes no list. Once the
  // list has an ID the answer is true even if attaching fails, because the list is there by then.
  async function next(): Promise<boolean> {
    const lacks = missing(form)
    if (lacks) return sayMissing(lacks)
    if (!(await photographed(form, session))) return false
    // Both selections are certain to have a first entry here, since `missing` has refused empty
    // ones.
    const [office] = form.office.lstSelected
    const [{ ID: ServiceTypeID }] = form.service.lstSelected
    // The server gets the weight of all bags together: 4 bags of 2.5 kg go out as KG 10.
    const reply = await make(office, form.QuantityPackage!, { ServiceTypeID }, { KG: totalWeight(form) })
    if (!reply) return false
    if (!reply.ListID?.length) return dialogService.deny(text('Underfined'))
    if (await attach(form, session, reply.ListID[0])) tellMade()
    return true
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Tiếp theo', main: true, onTap: next }]
  dialogService.popup({ title: 'NHẬP SẢN LƯỢNG BỔ SUNG', body: CreateBD10Popup, popupdata: form, buttons })
}

/**
 * Names the first gap only, in this order; the last test relies on the earlier ones for a chosen
 * service and a weight.
 */
function missing({ office, service, QuantityPackage, KGPerPackage }: BatchForm): string | undefined {
  if (!office.lstSelected.length) return 'Vui lòng chọn mã bưu cục nhận'
  if (!service.lstSelected.length) return 'Vui lòng chọn loại dịch vụ túi'
  // Written as "not above zero" so that null, 0, negatives and NaN are all refused.
  if (!((QuantityPackage ?? 0) > 0)) return 'Vui lòng nhập số lượng túi'
  if (!((KGPerPackage ?? 0) > 0)) return 'Vui lòng nhập khối lượng mỗi túi'
  // Exactly 30 still passes, 30.5 does not; other service codes have no upper limit here.
  if (service.lstSelected[0].Code === 'PHBC' && KGPerPackage! > 30)
    return 'Khối lượng mỗi túi không được nhập vượt quá 30kg'
}

/** Stores photos of the bags. Those that are stored and found no list are offered again. */
async function photographed(form: BatchForm, { trip, stop }: AtStop): Promise<boolean> {
  if (form.files.length && (await askToUpload())) return true
  const title = `${stop.LocationCode}${form.office.lstSelected[0].Code}`
  const picked = await choosePhotos({ demands: () => trip, sheet: { title, cancel: 'Quay lại' }, texts: withStop })
  if (!picked) return false
  const several = picked.source === 'several'
  const rule = photoRule(trip)
  // A single photo has no limit.
  const work = several ? uploadPhotos(picked.photos, rule) : storeOne(picked.photos[0], { ...rule, limit: undefined })
  // A failed upload becomes an empty list, which ends the step below with the form's earlier files
  // untouched.
  const files = (await attempt(work, several ? tellPlainly : undefined, { anywhere: true })) ?? []
  if (!files.length) return false
  // New photos replace the earlier ones, they are not added to them.
  Object.assign(form, { files, taken: picked.source === 'camera' ? picked.photos : [] })
  return true
}

/** Answers whether the list has its photos. It exists already: only they are sent again. */
async function attach(form: BatchForm, { trip }: AtStop, ID: number) {
  const data = { ActionType: 'add', ID, MasterID: trip.ID, files: form.files.map(located), ...versions }
  const attached = await untilSent(() => post({ url: DOD.Distribution_DITOPackage_FileAction, data }))
  // Emptied only after an answer; until then the form still holds the stored files.
  if (attached !== undefined) Object.assign(form, { files: [], taken: [] })
  return attached
}
