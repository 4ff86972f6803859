import { signDocuments } from '@/flows/signing/sign-documents'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import type { CustomerTripPage } from '../trips/use-customer-trip'

/** The customer signs the papers of his trip in the app, without a stop, a receiver or a drawn signature. */
export async function signPapers({ masterID, view, reload }: CustomerTripPage) {
  const notice = view!.settings.MobileConfirmationMessageSetting
  if (notice) {
    const goesOn = await dialogService.popup({
      title: 'Thông báo',
      body: markup(notice.ConfirmationMessageCustomerEPOD ?? ''),
      buttons: [{ text: 'Đóng' }, { text: 'Tiếp tục ký', main: true, onTap: () => true }],
    }).closed
    if (!goesOn) return
  }
  if (await signDocuments({ event: 2, masterId: Number(masterID), onlyDownloads: true })) await reload()
}
