import { openOverApp } from '@/device/links'
import { dialogService } from '@/services/dialogs/dialog.service'

/**
 * Opens a guide of the tenant over the app. It must not be shown in a frame: on a phone, a page in a frame can use all
 * permissions of the app.
 */
export const openGuide = (address: string | undefined, missing: string) =>
  address ? openOverApp(address) : dialogService.alert({ title: 'Cảnh báo', message: missing })
