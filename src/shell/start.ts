import { createApp } from 'vue'
import { ahead } from '@/app/ahead'
import { installNavigationBar } from '@/device/navigation-bar'
import { apiService } from '@/services/api/api.service'
import { watchMissingFiles } from '@/services/dialogs/missing-file'
import { cookiesService } from '@/services/storage/cookies.service'
import { goState } from '@/services/navigation'
import { nameUser, session } from '@/services/session/session'
import { endSession } from '@/services/session/session-end'
import { mgr } from '@/services/session/sign-in-client'
import { openVault } from '@/services/storage/vault'
import App from './App.vue'
import { language, type Language } from '@/app/texts'
import { translateWidgets } from './widget-texts'

/** From a cold start to the first screen: the sign-in, or home for a user who is still signed in. */
export async function start(root: Element) {
  watchMissingFiles()
  installNavigationBar()
  await openVault()
  language.value = cookiesService.get<Language>('indexController', 'languageUseIndex') ?? 'vn'
  translateWidgets()
  mgr.auth4.setIsAppTest(cookiesService.get('appConfigs', 'isAppTest') === true)
  const signedIn = mgr.restore()
  takeUpSession()
  mgr.changeRedirectUri(() => void endSession('noRights'))
  goState(signedIn ? 'main' : 'login')
  if (signedIn) apiService.checkNewNotification()

  const app = createApp(App)
  app.mount(root)
  // Nothing that can wait delays the first screen.
  setTimeout(startCompanions, 1000)
  return app
}

/** Without them no positions and no messages come through, so a failed load is tried again until it succeeds. */
async function startCompanions() {
  const companions = await ahead(import('./companions')).catch(() => undefined)
  if (companions) companions.installCompanions()
  else setTimeout(startCompanions, 5000)
}

/** Names the user of the stored session at once, so that a running trip goes on even if the server can't be reached. */
function takeUpSession() {
  const { DomainName = '', Email } = mgr.getUser(true) ?? {}
  session.tenant = DomainName
  if (Email) nameUser(Email)
}
