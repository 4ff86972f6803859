import { exitApp, onBackKey } from '@/device/app-events'
import { position } from '@/device/position'
import { prepareScreen } from '@/device/screen'
import { dialogService } from '@/services/dialogs/dialog.service'
import { canGoBack, closeCover, goBack, top } from '@/services/navigation'

/** Prepares what only a phone has: its system bars, its back key, its location services. */
export function installPhone() {
  void prepareScreen()
  void onBackKey(pressBack)
  void checkLocationServices()
}

/** Closes the top layer first, and leaves the app from the first screen. */
export function pressBack() {
  if (closeCover()) return
  const first = top.value?.state === 'main' || top.value?.state === 'login' || !canGoBack()
  if (first) void exitApp()
  else goBack()
}

async function checkLocationServices() {
  try {
    if (await position.enabled()) return
    await dialogService.alert({ message: 'Cần bật GPS cho thiết bị', notice: true })
    await position.openSettings()
  } catch (error) {
    await dialogService.alert({ message: `Error ${(error as Error).message}` })
  }
}
