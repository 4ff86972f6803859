import { apiService } from '@/services/api/api.service'
import { session } from '@/services/session/session'

/** Asks for the tenant's own name for the driver's salary. After a failure the menu keeps the name that it has. */
export async function updateDriverSalaryMenuTitle() {
  if (!session.userInfo.isMobileDriverSalary) return
  const now = new Date()
  const answer = apiService.call<{ ViewName?: string } | undefined>({
    url: apiService.url.DOD.Mobile_Driver_Fee,
    data: { dtfrom: now, dtto: now },
  })
  const reply = await answer.catch(() => undefined)
  if (reply?.ViewName) session.salaryTitle = reply.ViewName
}
