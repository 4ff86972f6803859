import { onUnmounted } from 'vue'
import { deviceFacts } from '@/device/platform'
import type { ServerReply } from '@/records/reply'
import type { RightsReply } from '@/records/user'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import { attempt } from '@/services/api/read'
import { replyFrom } from '@/services/api/reply-from'
import { askTenant } from '@/services/api/tenant-request'
import { cookiesService } from '@/services/storage/cookies.service'
import { dialogService, alreadyTold } from '@/services/dialogs/dialog.service'
import { closeLayers } from '@/services/dialogs/layers'
import { loginService } from '@/services/session/login.service'
import { goState, openHome } from '@/services/navigation'
import { intervalSendFCM } from '@/shell/messages/push-token'
import { takeUpWork } from '@/services/parked-work'
import { startConsentGate } from '@/shell/consent-gates'
import { emptySession } from '@/services/session/session'
import { tellSession } from '@/services/session/session-events'
import { settingService } from '@/services/session/setting.service'
import { mgr, type AuthData, type SignIn, type SignInRefusal, type TwoFactor } from '@/services/session/sign-in-client'
import { encryptMiddlePart, hasValue } from '@/services/values'
import { askCode } from './ask-code'
import SelectOtpPopup from './select-otp-method.popup.vue'

interface SignInForm {
  Username: string
  Password: string
  ErrorStr: string
}

type Channel = TwoFactor['TwoFactorProvider']

const newPasswordRules: Record<string, string> = {
  ChangePasswordOnFirstTimeLogin: 'Vui lòng đổi mật khẩu cho lần đăng nhập đầu tiên.',
  ChangePasswordPeriod: 'Tài khoản đã đăng nhập lần cuối cách đây nhiều tháng, vui lòng đổi mật khẩu.',
  ChangePasswordAfterAdminSetPassword: 'Tài khoản đã được đặt lại mật khẩu mặc định, vui lòng đổi mật khẩu.',
}

/** Signs in with name and password, asks for a code or a new password if the service wants one, and opens home. */
export function useSignIn(form: SignInForm) {
  /** The masked addresses to which codes are sent, from the service's last answer. */
  const masked: Record<Channel, string> = { Email: '', Phone: '' }
  let channel: Channel = 'Email'

  /**
   * A user who adds an account or changes the site still has a session. It stays in force until the new one is
   * complete.
   */
  const former = mgr.getUser()
  let hasLeft = false
  onUnmounted(() => {
    hasLeft = true
    if (former && former === mgr.getUser()) comeBack()
  })

  /** Goes back to the former session: this phone gets its push messages again, and remembers its account. */
  function comeBack() {
    intervalSendFCM.startSendFCMToken()
    const account = loginService.accounts().find(({ Email }) => Email === loginService.userInfo.Email)
    if (account) cookiesService.put('loginComponent', 'rememberAccount', account.rememberAccount)
  }

  /**
   * Answers a refusal instead of throwing it: after most of them the sign-in goes on, with a code or a new password.
   */
  const ask = (code?: TwoFactor) =>
    mgr.auth4.ask(form.Username.trim(), form.Password, code).catch((refusal: SignInRefusal) => ({ refusal }))

  async function signIn(code?: TwoFactor) {
    const answer = await attempt(ask(code))
    if (!answer) return
    if ('refusal' in answer) refused(answer.refusal)
    else await enter(answer)
  }

  function refused(refusal: SignInRefusal) {
    if (refusal.rule) {
      dialogService.closeAllPopup()
      const reason = newPasswordRules[refusal.rule]
      if (!reason) return
      form.ErrorStr = reason
      changePassword(refusal.session)
    } else if (refusal.error_description === 'RequiresTwoFactor') {
      if (refusal.Email) masked.Email = encryptMiddlePart(refusal.Email)
      if (refusal.Phone) masked.Phone = encryptMiddlePart(refusal.Phone)
      if (refusal.TwoFactorProvider === 'All') chooseChannel()
      else void enterCode(refusal.TwoFactorProvider ?? 'Email')
    } else if (refusal.error_description === 'InvalidAuthenticatorCode') {
      void dialogService
        .tell('Mã xác minh không đúng, vui lòng nhập lại.')
        .then(read => void (read && enterCode(channel)))
    } else {
      dialogService.closeAllPopup()
      form.ErrorStr = refusal.error_description || 'Lỗi gọi login!'
    }
  }

  /**
   * Changing the password needs the user's id. It comes with the temporary session, never from an earlier user's
   * record.
   */
  function changePassword(temporary = mgr.getUser(true)) {
    if (!temporary) return
    tellSession('ended')
    mgr.setUserAuthData(temporary)
    emptySession(temporary.DomainName)
    void loadRights(temporary).then(reply => reply && temporary === mgr.getUser(true) && loginService.setInfo(reply))
    // "Back" must lead to the plain sign-in form: with `isAutoLogin` it would sign in and end up here again.
    goState('login', {}, { replace: true })
    goState('change_password', { email: form.Username.trim(), isAccessTemp: true })
  }

  /** Null: the account has no rights here. Undefined: the request failed. The user has been told of both. */
  async function loadRights(session: AuthData): Promise<RightsReply | null | undefined> {
    try {
      const answer = askTenant(session, apiService.url.DOD.App_GetAuthorization, {}, [])
      const reply = await replyFrom<(RightsReply & ServerReply) | undefined>(answer, 'entry', session)
      if (reply && hasValue(reply) && !reply.Error) return reply
      form.ErrorStr = reply?.Error || `Tài khoản ${form.Username.trim()} không có quyền!`
      return null
    } catch (error) {
      const isAwaited = !hasLeft || session === mgr.getUser(true)
      if (error !== alreadyTold && isAwaited)
        void (error instanceof Failure && error.bareText
          ? dialogService.tell(error.bareText)
          : dialogService.alertErr(error, true))
      form.ErrorStr = 'Lỗi gọi lấy Authorization!'
      return undefined
    }
  }

  function chooseChannel() {
    const chooser = dialogService.popup({
      title: 'Xác minh bảo mật 2 lớp',
      body: SelectOtpPopup,
      popupdata: { email: masked.Email, phone: masked.Phone, choose },
      buttons: [{ text: 'Hủy' }],
    })
    async function choose(chosen: Channel) {
      const answer = await attempt(ask({ TwoFactorProvider: chosen }))
      if (!answer || !('refusal' in answer)) return
      const { error_description } = answer.refusal
      if (error_description !== 'RequiresTwoFactor') return dialogService.tell(error_description || 'Lỗi gọi login!')
      chooser.close()
      void enterCode(chosen)
    }
  }

  async function enterCode(by: Channel) {
    channel = by
    form.ErrorStr = 'Cần xác minh bảo mật 2 lớp'
    const code = await askCode({
      provider: by === 'Email' ? 'email' : 'số điện thoại',
      providerValue: masked[by],
      genOTP: () => void ask({ TwoFactorProvider: by }), // the answer only repeats that a code is needed
    })
    if (code) void signIn({ TwoFactorProvider: by, TwoFactorCode: code })
  }

  async function enter({ domain, userInfo, session }: SignIn) {
    const settingsOf = settingService.ofHost(session.DomainName)
    const reply = await attempt(loadRights(session))
    if (reply === undefined) return
    cookiesService.put('loginComponent', 'rememberAccount', {
      UserName: form.Username.trim(),
      Password: form.Password,
      Domain: domain,
    })
    const settings = reply && (await attempt(settingsOf))
    if (!settings) return
    // All in one step, without a wait between: no request may mix the old user with the new one.
    tellSession('ended')
    mgr.setUserAuthData(session)
    settingService.takeUp(settings)
    loginService.setInfo({ ...reply, IsRWQVixta: settings.IsRWQVixta === true })
    void saveLoginHistory(userInfo.auth_time)
    if (settings.IsSwitchAccountEnabled === true) loginService.setAccountInfo()
    apiService.checkNewNotification()
    closeLayers()
    if (!takeUpWork()) openHome()
    // Without waiting for home, which reads the rights again: that answer may be lost.
    tellSession('started')
    startConsentGate()
  }

  return { signIn, changePassword: () => changePassword() }
}

async function saveLoginHistory(signedIn?: number) {
  const device = await deviceFacts()
  const system = `${device.platform} ${device.version}`.trim()
  const data = {
    DevicePlatform: 'Mobile',
    OS: device.platform,
    OSVersion: device.maker ? `${system} (${device.maker})` : system,
    DeviceCode: device.model,
    LoginTime: signedIn ?? Math.floor(Date.now() / 1000),
  }
  await apiService
    .call({ url: apiService.url.DOD.App_SaveLoginHistory, data })
    .catch(error => console.error('The sign-in was not recorded:', error))
}
