import type { SysSetting } from '@/records/settings'

interface PasswordRule {
  text: string
  met: (password: string) => boolean
}

/** Only a to z count as letters: "ă" is a special character, and the underscore is neither. */
const characters: [on: keyof SysSetting, text: string, pattern: RegExp][] = [
  ['IsPasswordRequireDigit', 'Có chữ số', /[0-9]/],
  ['IsPasswordRequireLowercase', 'Có chữ thường (a–z)', /[a-z]/],
  ['IsPasswordRequireUppercase', 'Có chữ hoa (A–Z)', /[A-Z]/],
  ['IsPasswordRequireNonAlphanumeric', 'Có ký tự đặc biệt', /[^a-zA-Z0-9_]/],
]

/** The rules for a new password that the tenant has switched on. */
export function passwordRules(settings: SysSetting): PasswordRule[] {
  const rules = characters
    .filter(([on]) => Number(settings[on]) > 0)
    .map(([, text, pattern]) => ({ text, met: (password: string) => pattern.test(password) }))
  const length = settings.PasswordRequiredLength ?? 0
  return length > 0
    ? [...rules, { text: `Ít nhất ${length} ký tự`, met: password => password.length >= length }]
    : rules
}
