import { outside } from '@/app/addresses'
import { openExternalUrl } from '@/device/links'
import { platform } from '@/device/platform'
import { dialogService } from './dialog.service'
import { goState } from '../navigation'

const linkUpdateApp = () => openExternalUrl(platform.name() === 'android' ? outside.storeAndroid : outside.storeIOS)

/** The server refuses this version of the app. The notice stays until the user has been sent to the store. */
export function warningToUpdateApp() {
  dialogService.popup({
    body: 'Phiên bản sử dụng đã hết hạn. Vui lòng cập nhật ứng dụng để tiếp tục sử dụng.',
    fixed: true,
    notice: true,
    buttons: [
      {
        text: 'OK',
        main: true,
        async onTap() {
          linkUpdateApp()
          await new Promise(resolve => setTimeout(resolve, 1000))
          goState('main')
          dialogService.closeAllPopup()
        },
      },
    ],
  })
}
