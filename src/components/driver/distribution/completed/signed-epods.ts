/*
 * Lists the electronically signed documents of a completed trip in a popup and opens the one that
 * the driver picks. The documents are read anew on each call, filtered by status, and handed to a
 * shared list component together with the function that opens them.
 */
import type { DITOMasterRow } from '@/records/distribution'
import { signingStatus, type EPOD } from '@/records/epod'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { openReport } from '@/services/files/report'
import EPODListPopup from '@/flows/signing/epod-list.popup.vue'
import { openPreviewFile } from '@/flows/signing/preview'
import type { EPODList } from '@/flows/signing/sign-documents'
import { hiddenRows } from '../stop/confirm-epod'

/** Shows the documents of a completed trip that everybody has signed. */
export async function showPopupConfirmedEPOD({ ID }: DITOMasterRow, settings: SysSetting) {
  const request = { MasterID: ID, EventOfEsign: 1 }
  const all = await read<EPOD[]>(apiService.url.DOD.DistributionEPODDI_List, { request }, { refusal: 'ok' })
  // No answer ends it here without a further message. An empty answer gets one below.
  if (all === undefined) return
  if (!all?.length) return dialogService.tell('Không có thông tin ký điện tử')
  // A document without a status counts as 0. Any status from signed upwards is kept.
  const epods = all.filter(({ StatusID = 0 }) => StatusID >= signingStatus.signed)
  // Nothing is ticked at the start, and `open` is passed along for the component to call.
  const popupdata: EPODList = { epods, ticked: new Set(), hiddenRows: hiddenRows(settings), isOver: true, open }
  dialogService.popup({ title: 'Ký điện tử', body: EPODListPopup, popupdata, buttons: [{ text: 'Đóng' }] })
}

/** Opens the signed file. Without one the report service draws the document, if it can. */
const open = (epod: EPOD) =>
  epod.FileSignature || !epod.LinkPreviewFile ? openPreviewFile(epod) : openReport(epod.LinkPreviewFile, epod.ID)
