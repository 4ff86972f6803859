import { apiService } from '@/services/api/api.service'
import { session } from '@/services/session/session'

/** Each tenant has its own name for the driver's salary; a failure leaves the one that is known. */
export async function updateDriverSalaryMenuTitle() {
  if (!session.userInfo.isMobileDriverSalary) return
  const now = new Date()
  const asked = apiService.call<{ ViewName?: string } | undefined>({
    url: apiService.url.DOD.Mobile_Driver_Fee,
    data: { dtfrom: now, dtto: now },
  })
  const reply = await asked.catch(() => undefined)
  if (reply?.ViewName) session.salaryTitle = reply.ViewName
}
