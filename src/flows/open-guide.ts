import { openOverApp } from '@/device/links'
import { dialogService } from '@/services/dialogs/dialog.service'

/** A guide of the tenant. No frame holds it: on a phone, a page in a frame reaches everything that the app may do there. */
export const openGuide = (address: string | undefined, missing: string) =>
  address ? openOverApp(address) : dialogService.alert({ title: 'Cảnh báo', message: missing })
