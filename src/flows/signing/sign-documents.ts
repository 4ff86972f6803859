import { reactive } from 'vue'
import type { EPOD } from '@/records/epod'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import EPODListPopup from './epod-list.popup.vue'
import { onSignCheck, type Signing } from './sign'

export interface SigningOptions {
  /** Who signs: 0 the warehouse, 1 the driver, 2 the customer. */
  event: 0 | 1 | 2
  /** The trip whose documents are signed. */
  masterId: number
  /** The stop where they are signed. */
  opsLocationId?: number
  /** Only documents for goods that are loaded at the place `from`, or delivered to the place `to`. */
  from?: number
  to?: number
  /** Documents can be viewed, but no longer signed. */
  isOver?: boolean
  /** Rows of a document that the tenant hides, by their codes. */
  hiddenRows?: string[]
  /** Documents can be downloaded, but there is no preview before they are signed. */
  onlyDownloads?: boolean
  /**
   * The signers give their details and signatures on this phone: for each place, or once for all places of a signer. If
   * absent, the user himself signs, and the server only gets the ids of the documents.
   */
  collects?: 'each' | 'together'
  /** The quality of the photo of the signer's face. */
  qualityImage?: number
}

/** The list of documents, for the popup. */
export interface EPODList extends Pick<SigningOptions, 'hiddenRows' | 'isOver' | 'onlyDownloads'> {
  epods: EPOD[]
  ticked: Set<number>
  /** Shows a document's file in another way than usual. */
  open?: (epod: EPOD) => unknown
}

const question =
  'Các thông tin có liên quan đến các chứng từ này sẽ không thể chỉnh sửa sau khi đã xác nhận ký điện tử. Bạn muốn tiếp tục Ký điện tử?'

/**
 * Shows a trip's electronic proofs of delivery, and lets the user sign some of them. Answers whether any may be signed
 * now.
 */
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
  /**
   * Loads the list again after a failure: some documents may be signed, and must not be signed twice. If that fails
   * too, the list stays as it is.
   */
  async function renew() {
    list.epods = (await load({ quiet: true, failed: () => {} })) ?? list.epods
  }
  const buttons = [{ text: 'Đóng' }, { text: 'Xác nhận', main: true, onTap: confirm }]
  await dialogService.popup({ title: 'Ký điện tử', body: EPODListPopup, popupdata: list, buttons }).closed
  return signing.mayHaveSigned
}
