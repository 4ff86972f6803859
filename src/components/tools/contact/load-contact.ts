import { log } from '@/app/log'
import type { ContactContent } from '@/records/terms'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { session } from '@/services/session/session'

const url = apiService.url.DOD.SYSTermCondition_ContactContentAndTermsConditions

/** Loads the tenant's contact and terms. If that fails, the page shows what the menu may have loaded before. */
export async function loadContact() {
  const found = await attempt(
    apiService.call<ContactContent | undefined>({ url }).then(reply => unrefused(reply) ?? {}),
    error => log(`The contact did not arrive: ${JSON.stringify(error)}`),
  )
  if (found) session.contact = found
}
