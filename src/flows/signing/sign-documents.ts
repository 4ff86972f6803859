import { reactive } from 'vue'
import type { EPOD } from '@/records/epod'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import EPODListPopup from './epod-list.popup.vue'
import { onSignCheck, type Signing } from './sign'

export interface SigningOptions {
  /** The partner who signs: 0 the warehouse, 1 the driver, 2 the customer. */
  event: 0 | 1 | 2
  /** The trip whose documents are signed. */
  masterId: number
  /** The stop where they are signed. */
  opsLocationId?: number
  /** Only goods loaded at this place, or delivered to it. */
  from?: number
  to?: number
  /** The documents can only be looked up. */
  isOver?: boolean
  /** Rows of a document that the tenant hides, by their codes. */
  hiddenRows?: string[]
  /** Papers can only be downloaded, not looked at before they are signed. */
  onlyDownloads?: boolean
  /**
   * Details and signatures are asked for on this phone: place by place, or once for all places of a signer. Without it
   * the user signs by himself: nobody is asked, and the server gets ids alone.
   */
  collects?: 'each' | 'together'
  /** Of the photo of the signer's face. */
  qualityImage?: number
}

/** The list as the popup shows it. */
export interface EPODList extends Pick<SigningOptions, 'hiddenRows' | 'isOver' | 'onlyDownloads'> {
  epods: EPOD[]
  ticked: Set<number>
  /** Shows a document's file in another way than usual. */
  open?: (epod: EPOD) => unknown
}

const question =
  'Các thông tin có liên quan đến các chứng từ này sẽ không thể chỉnh sửa sau khi đã xác nhận ký điện tử. Bạn muốn tiếp tục Ký điện tử?'

/** Shows a trip's electronic proofs of delivery, and has those that the user ticks signed. Answers whether any may have been. */
export async function signDocuments(options: SigningOptions): Promise<boolean> {
  const { event, masterId, from, to, hiddenRows, isOver, onlyDownloads } = options
  const request = { MasterID: masterId, EventOfEsign: event, LocationFromID: from, LocationToID: to }
  const load = (how = {}) => read<EPOD[]>(apiService.url.DOD.DistributionEPODDI_List, { request }, how)

  const epods = await load({ refusal: 'ok' })
  if (epods === undefined) return false
  const ticked = new Set<number>()
  const list: EPODList = reactive({ epods: epods ?? [], ticked, hiddenRows, isOver, onlyDownloads })
  const signing: Signing = { ...options, given: { details: new Map(), strokes: new Map() }, mayHaveSigned: false }

  async function confirm() {
    const allowed = list.epods.filter(({ AllowSign }) => AllowSign)
    const chosen = allowed.filter(({ ID }) => list.ticked.has(ID))
    if (!allowed.length) return dialogService.deny('Không có chứng từ cần ký')
    if (!chosen.length) return dialogService.deny('Bạn chưa chọn chứng từ cần ký')
    if (!(await dialogService.confirm({ title: 'Xác nhận ký điện tử', message: question }))) return false
    if (await onSignCheck(signing, chosen)) return true
    if (signing.mayHaveSigned) void renew()
    return false
  }
  /** Some documents may be signed all the same, and must not be signed again. Where the line is still down, the list stays. */
  async function renew() {
    list.epods = (await load({ quiet: true, failed: () => {} })) ?? list.epods
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Xác nhận', main: true, onTap: confirm }]
  await dialogService.popup({ title: 'Ký điện tử', body: EPODListPopup, popupdata: list, buttons }).closed
  return signing.mayHaveSigned
}
