/*
 * Serves each site's terms of use and the consent to use driver information, and remembers who has
 * agreed to which of the two. The check operations combine the wording with the account's state,
 * and the accept operations add the account to the matching set. The two consents are independent:
 * giving one leaves the other open.
 */
import type { ContactContent, DriverInfoConsentReply, TermConditionCheckReply } from '../../../src/records/terms.ts'
import type { Account } from '../../data/accounts.ts'
import type { Operations, Tenant } from '../../tenant.ts'

/** Users who have agreed, and to which version. */
const agreed = () => ({ terms: new Set<Account>(), driverInfo: new Set<Account>() })

/**
 * The names contain spaces and Vietnamese letters, so they are encoded for the address, while
 * FileName stays readable.
 */
const file = (origin: string, name: string) => ({
  FileName: name,
  FilePath: `${origin}/dev/files/sample/${encodeURIComponent(name)}`,
})

/** Each site's terms are worded in another way. */
function termsOf({ id }: Tenant, origin: string): TermConditionCheckReply {
  const page = (name: string) => file(origin, name).FilePath
  if (id === 'mekong') {
    return {
      IsNotUseFileTermAndCondition: true,
      TermAndConditionPopupTitleMobile: 'Điều khoản sử dụng <b>Kho Nam</b>',
      TermAndConditionPopupContentMobile: `<p>Trước khi nhận chuyến đầu tiên, mời bạn đọc:</p>
        <ul><li><a href="${page('Nội quy kho.pdf')}">Nội quy kho</a></li><li><a href="${page('An toàn lái xe.pdf')}">An toàn lái xe</a></li>
        <li><a href="${page('Bảo mật thông tin.pdf')}">Bảo mật thông tin</a> (bản đầy đủ của <a href="${page('Nội quy kho.pdf')}">nội quy</a>)</li></ul>
        <p onclick="alert('terms')">Thắc mắc xin hỏi <a href="#">điều phối</a>.<svg width="0" height="0" onload="document.title = 'A script of the terms ran'"></svg><a href="javascript:alert('terms')">.</a></p>`,
    }
  }
  if (id === 'buuchinh')
    return {
      IsNotUseFileTermAndCondition: true,
      TermAndConditionPopupContentMobile: '<p>Bưu tá giữ bưu gửi nguyên vẹn và giao đúng người nhận.</p>',
    }
  // Sites without wording of their own get a file instead of text, and the flag tells the two
  // cases apart.
  return { IsNotUseFileTermAndCondition: false, ...file(origin, 'Điều khoản sử dụng.pdf') }
}

export const terms: Operations = {
  // An account without the setting is not bound, since only an explicit `true` counts. The set
  // finds accounts by object identity, so acceptance holds for the same account object that was
  // added.
  SYSTermCondition_User_CheckAccept: ({ account, tenant, origin }): TermConditionCheckReply => ({
    ...termsOf(tenant, origin),
    IsBindingUserAcceptTermAndCondition: account.settings?.IsBindingUserAcceptTermAndCondition === true,
    IsAccepted: tenant.data(agreed).terms.has(account),
  }),
  // `void` drops the set that `add` returns, so the operation replies with nothing. Accepting
  // twice changes nothing.
  SYSTermCondition_User_Accept: ({ account, tenant }) => void tenant.data(agreed).terms.add(account),

  Mobile_TermCondition_CheckAcceptUseDriverInfo: ({ account, tenant, origin }): DriverInfoConsentReply => ({
    IsAcceptedUseDriverInfo: tenant.data(agreed).driverInfo.has(account),
    ConstraintAccecptUseDriverInfo_TitleMobile: '',
    ConstraintAccecptUseDriverInfo_ContentMobile: `<p>Để điều phối chuyến, hệ thống dùng <b>họ tên, số điện thoại, giấy phép lái xe và vị trí</b> của bạn trong giờ làm việc.</p>
      <p>Chi tiết: <a href="${file(origin, 'Thông tin tài xế.pdf').FilePath}">Thông tin tài xế</a></p>`,
  }),
  Mobile_TermCondition_AcceptUseDriverInfo: ({ account, tenant }) => void tenant.data(agreed).driverInfo.add(account),

  // Contact details are open on every site, but one site hides the review of the terms.
  SYSTermCondition_ContactContentAndTermsConditions: ({ tenant, origin }): ContactContent => ({
    IsAllowViewContactInformation: true,
    IsAllowReviewTermsAndConditions: tenant.id !== 'buuchinh',
    ContactContent: `Điều phối ${tenant.name}: 028 3822 4466 (24/7). Kế toán tài xế: 028 3822 4477, giờ hành chính. Email: dieuphoi@${tenant.host}`,
    ...file(origin, 'Điều khoản sử dụng.pdf'),
  }),
}
