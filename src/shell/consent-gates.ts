import { reactive } from 'vue'
import type { ServerReply } from '@/records/reply'
import type { ContactContent, DriverInfoConsentReply, TermConditionCheckReply } from '@/records/terms'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { loginService } from '@/services/session/login.service'
import { endSession } from '@/services/session/session-end'
import { mgr, type AuthData } from '@/services/session/sign-in-client'
import { write } from '@/services/api/write'
import ConsentPopup from './consent.popup.vue'

const { DOD } = apiService.url

/**
 * Asks for the consents that the tenant demands. Called when the home screen has the rights, and when the app returns
 * to the front.
 */
export function startConsentGate() {
  const { IsBindingUserAcceptTermAndCondition, IsConstraintAccecptUseDriverInfo } = loginService.userInfo
  if (IsBindingUserAcceptTermAndCondition) void checkUserAcceptTermCondition()
  else if (IsConstraintAccecptUseDriverInfo) void checkUserAcceptUseDriverInfo()
}

/** The terms of use: accepted once each of their links has been opened and the box is ticked. */
const checkUserAcceptTermCondition = () =>
  unlessAsking('terms', async inForce => {
    // Lets the screen that has just opened load first.
    await new Promise(resolve => setTimeout(resolve, 2000))
    const question =
      inForce() && (await termsQuestion().catch(error => console.error('Error checking term condition:', error)))
    if (!question || !inForce() || !(await ask(question))) return
    if (loginService.userInfo.IsConstraintAccecptUseDriverInfo) void checkUserAcceptUseDriverInfo()
  })

async function termsQuestion(): Promise<ConsentQuestion | undefined> {
  const reply = await apiService.call<TermConditionCheckReply | undefined>({
    url: DOD.SYSTermCondition_User_CheckAccept,
  })
  if (!reply?.IsBindingUserAcceptTermAndCondition || reply.IsAccepted) return undefined
  const { FileName = '', FilePath = '', IsNotUseFileTermAndCondition: ownText } = reply
  const content = ownText ? reply.TermAndConditionPopupContentMobile : undefined
  const { linksOf } = await import('@/look/clean')
  return {
    title: (ownText && reply.TermAndConditionPopupTitleMobile) || 'Điều khoản và điều kiện sử dụng',
    content,
    file: content ? undefined : { FileName, FilePath },
    caption: 'Tôi đã đọc và đồng ý với các điều khoản và điều kiện sử dụng hệ thống',
    allLinks: content ? linksOf(content) : FilePath && !ownText ? [FilePath] : [],
    accept: DOD.SYSTermCondition_User_Accept,
  }
}

/** The driver's consent to the use of his data. A driver who refuses is signed out. */
const checkUserAcceptUseDriverInfo = () =>
  unlessAsking('driverInfo', async inForce => {
    try {
      const reply = await apiService.call<(DriverInfoConsentReply & ServerReply) | undefined>({
        url: DOD.Mobile_TermCondition_CheckAcceptUseDriverInfo,
      })
      if (reply?.Error) throw new Failure({ ErrorMessage: reply.Error })
      if (!reply || reply.IsAcceptedUseDriverInfo || !inForce()) return
      await ask({
        title: reply.ConstraintAccecptUseDriverInfo_TitleMobile || 'Xác nhận cho phép sử dụng thông tin',
        content: reply.ConstraintAccecptUseDriverInfo_ContentMobile,
        caption: 'Tôi đã đọc và đồng ý cung cấp thông tin cá nhân cho vận hành hệ thống',
        allLinks: [],
        accept: DOD.Mobile_TermCondition_AcceptUseDriverInfo,
        refuse: () => endSession('consent'),
      })
    } catch (error) {
      // `true`: no restart, since the screen below the popup may hold entries of the user.
      void dialogService.alertErr(error, true)
    }
  })

/** The questions that are being asked just now, each with the session for which it is. */
const asking: Partial<Record<'terms' | 'driverInfo', AuthData>> = {}

/** Runs a question unless it is being asked already. `inForce` tells whether the session is still the same. */
async function unlessAsking(question: keyof typeof asking, run: (inForce: () => boolean) => Promise<void>) {
  const session = mgr.getUser()
  if (!session || asking[question] === session) return
  asking[question] = session
  try {
    await run(() => mgr.getUser() === session)
  } finally {
    if (asking[question] === session) delete asking[question]
  }
}

/** What the popup shows. */
interface Consent {
  /** The server's markup. If absent, a sentence with a link to `file` shows. */
  content?: string
  file?: { FileName: string; FilePath: string }
  /** The text beside the box to tick. */
  caption: string
  /** Addresses that have to be opened first. Opening one counts for every link that leads there. */
  allLinks: string[]
}

/** Filled in by the popup. */
export interface ConsentAnswer extends Consent {
  clickedLinks: string[]
  isAcceptChecked: boolean
}

interface ConsentQuestion extends Consent {
  title: string
  /** The operation that notes the consent. */
  accept: string
  refuse?: () => Promise<void>
}

/** Answers whether the user has agreed. Only his answer or the end of the session closes the popup. */
async function ask({ title, accept, refuse, ...consent }: ConsentQuestion): Promise<boolean> {
  const popupdata = reactive<ConsentAnswer>({ ...consent, clickedLinks: [], isAcceptChecked: false })
  const { closed } = dialogService.popup({
    title: title.includes('<') ? markup(title) : title,
    body: ConsentPopup,
    popupdata,
    fixed: true,
    notice: true,
    linkOpened: address => void popupdata.clickedLinks.push(address),
    buttons: [
      ...(refuse ? [{ text: 'Hủy', onTap: () => refuse().then(() => false) }] : []),
      {
        text: 'Tiếp tục',
        main: true,
        onTap: async () =>
          validateTermAcceptance(popupdata) && !!(await write(accept, {}, { quiet: true, anywhere: true })),
      },
    ],
  })
  return (await closed) === true
}

/** Answers false, and tells the user what is missing, if he may not go on yet. */
function validateTermAcceptance({ allLinks, clickedLinks, isAcceptChecked, caption }: ConsentAnswer) {
  const opened = allLinks.filter(link => clickedLinks.includes(link)).length
  const unread =
    opened < allLinks.length
      ? `Bạn cần nhấn vào tất cả các link điều khoản và điều kiện (${opened}/${allLinks.length} đã đọc) `
      : ''
  if (!unread && isAcceptChecked) return true
  const tick = isAcceptChecked ? '' : `${unread ? 'và chọn' : 'Chọn'} vào ô "${caption}" `
  return dialogService.deny(`${unread}${tick}để tiếp tục.`)
}

/** The tenant's contact text and the file of its terms. */
export const checkSYSTermCondition_ContactContentAndTermsConditions = async (): Promise<ContactContent> =>
  (await apiService.call<ContactContent | undefined>({ url: DOD.SYSTermCondition_ContactContentAndTermsConditions })) ??
  {}
