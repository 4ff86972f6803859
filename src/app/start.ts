import { createApp } from 'vue'
import { Locale } from 'vant'
import viVN from 'vant/es/locale/lang/vi-VN'
import { cookiesService } from '@/services/cookies.service'
import { goState } from '@/services/navigation'
import { mgr } from '@/services/sign-in-client'
import { openVault } from '@/services/vault'
import App from './App.vue'
import { installCompanions } from './beside'
import { language, type Language } from './texts'

/** From a cold start to the first screen: the sign-in, or home for whoever is still signed in. */
export async function start(root: Element) {
  Locale.use('vi-VN', viVN)
  await openVault()
  language.value = cookiesService.get<Language>('indexController', 'languageUseIndex') ?? 'vn'
  mgr.auth4.setIsAppTest(cookiesService.get('appConfigs', 'isAppTest') === true)
  mgr.changeRedirectUri(() => goState('login'))
  installCompanions()
  goState(mgr.restore() ? 'main' : 'login')

  const app = createApp(App)
  app.mount(root)
  return app
}
