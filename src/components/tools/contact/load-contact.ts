import { log } from '@/app/log'
import type { ContactContent } from '@/records/terms'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { session } from '@/services/session/session'

const url = apiService.url.DOD.SYSTermCondition_ContactContentAndTermsConditions

/** What the tenant publishes for its users. The menu may have read it already; a page that can't read it shows what is known. */
export async function loadContact() {
  const found = await attempt(
    apiService.call<ContactContent | undefined>({ url }).then(reply => unrefused(reply) ?? {}),
    error => log(`The contact did not arrive: ${JSON.stringify(error)}`),
  )
  if (found) session.contact = found
}
