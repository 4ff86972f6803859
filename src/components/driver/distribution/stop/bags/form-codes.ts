import type { ReadCode } from '@/flows/scan-list'
import type { PostalBag } from '@/records/postal'
import { amount, amountFault } from '@/trips/postal/bags/amounts'
import { misfit, type Office } from '@/trips/postal/bags/fit'

/** The fields in the QR code of a single bag, in this order; the last one names the form. */
const forms = {
  BD6: [
    'LocationFromCode',
    'LocationToCode',
    'MailTripType',
    'ServiceCode',
    'Year',
    'MailTripNumber',
    'Code',
    'Quantity',
    'KG',
    'KGExchange',
    'PackageType',
  ],
  BD13: [
    'LocationFromCode',
    'StaffCode',
    'MailTripType',
    'ServiceCode',
    'Year',
    'MailTripNumber',
    'Quantity',
    'KG',
    'KGExchange',
    'PackageType',
  ],
} satisfies Record<string, (keyof PostalBag)[]>

const isForm = (name = ''): name is keyof typeof forms => name === 'BD6' || name === 'BD13'

/** Reads the QR codes of bags that travel on a form of their own. */
export const formCodes =
  (office: Office): ReadCode<PostalBag> =>
  (text, listed) => {
    const fields = text.split(',')
    const form = fields.at(-1)
    if (!isForm(form) || fields.length !== forms[form].length) return `[${text}]\nQR code không hợp lệ.`
    const read = Object.fromEntries(forms[form].map((name, i) => [name, fields[i]])) as Record<keyof PostalBag, string>
    const bag: PostalBag = {
      ...(read as object),
      // A BD13 has no code of its own.
      Code: form === 'BD13' ? fields.slice(0, 6).join('') : read.Code,
      Quantity: amount(read.Quantity),
      KG: amount(read.KG),
      KGExchange: amount(read.KGExchange),
    }
    if (listed.some(({ Code }) => Code === bag.Code)) return `Mã [${bag.Code}] đã được quét.`
    return amountFault(bag) ?? misfit(bag, form, office) ?? [bag]
  }
