import { reactive } from 'vue'
import { apiService, type TenantSite } from '@/services/api/api.service'
import { attempt } from '@/services/api/read'
import { cookiesService } from '@/services/storage/cookies.service'
import { dialogService } from '@/services/dialogs/dialog.service'
import { closeLayers } from '@/services/dialogs/layers'
import { loginService, type AccountRecord, type RememberAccount } from '@/services/session/login.service'
import { goState, openHome } from '@/services/navigation'
import { endSession } from '@/services/session/session-end'
import { tellSession } from '@/services/session/session-events'
import { settingService } from '@/services/session/setting.service'
import { mgr } from '@/services/session/sign-in-client'
import AddAccountPopup from './add-account.popup.vue'
import ChangeAccountPopup from './change-account.popup.vue'
import ChangeTenantPopup from './change-tenant.popup.vue'
import { startConsentGate } from '../consent-gates'
import { menu } from './menu-state'

const rememberSignIn = (signIn: RememberAccount) => cookiesService.put('loginComponent', 'rememberAccount', signIn)

/**
 * Stops the messages to this phone for the account that is being left. Call it while that account is still in force: it
 * sends the request. Nobody waits for the answer.
 */
const detachPhone = () =>
  void apiService.call({ url: apiService.url.DOD.App_ConnectFCM, data: { fcm: 'IdleAccount' } }).catch(() => {})

/** Closes the menu and its popups, and opens the sign-in screen, which signs in at once. */
function signInAgain() {
  menu.open = false
  dialogService.closeAllPopup()
  goState('login', { isAutoLogin: true })
}

/** The accounts that this phone remembers: to change, to add, to forget. */
export function btnChangeAccount_Click() {
  if (settingService.data.IsSwitchAccountEnabled !== true) return
  const active = loginService.userInfo.Email
  const popupdata = reactive({
    active,
    // Accounts are told apart by e-mail address: two tenants' servers may use the same user id.
    selected: active,
    listAccount: loginService.accounts(),
    async remove(account: AccountRecord) {
      if (await forget(account)) popupdata.listAccount = loginService.accounts()
    },
  })
  dialogService.popup({
    title: 'Đổi tài khoản',
    body: ChangeAccountPopup,
    popupdata,
    buttons: [
      { text: 'Đóng' },
      {
        text: 'Thêm tài khoản',
        onTap() {
          onAddAccount()
          return false
        },
      },
      {
        text: 'Cập nhật',
        main: true,
        onTap() {
          const chosen = popupdata.listAccount.find(({ Email }) => Email === popupdata.selected)
          if (chosen && chosen.Email !== active) handleAccountSwitch(chosen)
          else dialogService.closeAllPopup()
        },
      },
    ],
  })
}

/** Switches to a remembered account without signing in, with the rights that it had last. Home reads them again. */
function handleAccountSwitch({ Email }: AccountRecord) {
  tellSession('ended')
  detachPhone()
  loginService.switchAccount(Email)
  // Open popups belong to the former account's user, and "back" must not lead into his screens.
  closeLayers()
  openHome()
  tellSession('started')
  startConsentGate()
  apiService.checkNewNotification()
}

/** Answers whether the account has been forgotten. If it was the one in use, the next one takes its place. */
async function forget(account: AccountRecord): Promise<boolean> {
  const isActive = account.Email === loginService.userInfo.Email
  const message = isActive
    ? 'Đây là tài khoản đang sử dụng, bạn có chắc chắn muốn xóa?'
    : 'Bạn có chắc chắn muốn xóa tài khoản này?'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message, takesAway: true }))) return false
  loginService.removeAccount(account)
  if (!isActive) return true
  const [next] = loginService.accounts()
  if (next) handleAccountSwitch(next)
  else await endSession('menu')
  return true
}

function onAddAccount() {
  const popupdata = reactive({ Username: '', Password: '', showPassword: false })
  dialogService.popup({
    title: 'Thêm tài khoản',
    body: AddAccountPopup,
    popupdata,
    buttons: [
      { text: 'Đóng' },
      {
        text: 'Đăng nhập',
        main: true,
        onTap() {
          const UserName = popupdata.Username.trim()
          const missing = !UserName ? 'Cần nhập tài khoản!' : !popupdata.Password ? 'Cần nhập mật khẩu!' : ''
          if (missing) return dialogService.deny(missing)
          rememberSignIn({ UserName, Password: popupdata.Password, Domain: '' })
          detachPhone()
          signInAgain()
        },
      },
    ],
  })
}

/** Shows the sites on which the user has an account, and signs in to the one that he chooses. */
export async function btnChangeTenant_Click() {
  if (settingService.data.IsSwitchTenantEnabled !== true) return
  const listTenant = await attempt(apiService.getAccountTenants().then(sites => (Array.isArray(sites) ? sites : [])))
  if (!listTenant) return
  const isAt = (id: unknown) => (site: TenantSite) => String(site.id) === String(id)
  const current = listTenant.find(isAt(mgr.getTenantID()))
  const popupdata = reactive({ listTenant, current, selectedTenantID: current?.id })
  dialogService.popup({
    title: 'Đổi site',
    body: ChangeTenantPopup,
    popupdata,
    buttons: [
      { text: 'Đóng' },
      {
        text: 'Cập nhật',
        main: true,
        onTap() {
          const remembered = cookiesService.get<RememberAccount>('loginComponent', 'rememberAccount')
          const site = listTenant.find(isAt(popupdata.selectedTenantID))
          if (!remembered?.UserName || !site) return dialogService.closeAllPopup()
          const BaseUserName = remembered.BaseUserName ?? baseUserName(remembered.UserName, current?.name)
          rememberSignIn({ ...remembered, UserName: `${site.name} ${BaseUserName}`, BaseUserName })
          signInAgain()
        },
      },
    ],
  })
}

/** The user's name without that of a site before it: the current site's, or else the first word. */
export function baseUserName(userName: string, site?: string): string {
  if (site && userName.startsWith(`${site} `)) return userName.slice(site.length + 1)
  const [first, ...others] = userName.split(' ')
  return others.length ? others.join(' ') : first
}
