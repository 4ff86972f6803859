/*
 * Changes the signed-in account's password once a list of checks has passed. The checks cover the
 * account, the old password, the repetition and then the rules from the tenant's `settings`; the
 * first that fails is thrown as a `Refusal` with status 400.
 */
import { Refusal, type Operations, type Request } from '../../tenant.ts'
import { settings } from './general.ts'

interface NewPassword {
  newPassword: string
  newPasswordConfirm: string
  oldPassword: string
  userId: number
}

export const password: Operations = {
  /** The new password holds from the next sign-in on, and the service demands no other. */
  App_ChangePassword({ body, account, tenant }: Request<NewPassword>) {
    const { newPassword } = body
    const rules = tenant.data(settings)
    // All conditions are worked out at once, but order decides which text is shown: a short
    // password without a digit is told about its length. An underscore does not count as a special
    // character, since `\W` excludes it.
    const refusals: [refused: boolean, text: string][] = [
      [body.userId !== account.userID, 'Không tìm thấy tài khoản.'],
      [body.oldPassword !== account.password, 'Mật khẩu hiện tại không đúng.'],
      [newPassword !== body.newPasswordConfirm, 'Mật khẩu nhập lại không khớp.'],
      [
        newPassword.length < rules.PasswordRequiredLength,
        `Mật khẩu mới phải có ít nhất ${rules.PasswordRequiredLength} ký tự.`,
      ],
      [rules.IsPasswordRequireDigit && !/\d/.test(newPassword), 'Mật khẩu mới phải có chữ số.'],
      [rules.IsPasswordRequireLowercase && !/[a-z]/.test(newPassword), 'Mật khẩu mới phải có chữ thường.'],
      [rules.IsPasswordRequireUppercase && !/[A-Z]/.test(newPassword), 'Mật khẩu mới phải có chữ hoa.'],
      [rules.IsPasswordRequireNonAlphanumeric && !/\W/.test(newPassword), 'Mật khẩu mới phải có ký tự đặc biệt.'],
    ]
    const refusal = refusals.find(([refused]) => refused)
    if (refusal) throw new Refusal(400, { ErrorMessage: refusal[1] })
    // Reached only when nothing was refused, so a failed attempt leaves the account as it was.
    account.password = newPassword
    delete account.rule
  },
}
