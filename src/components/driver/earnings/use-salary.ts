import { reactive, ref } from 'vue'
import type { ParamsOf, StateName } from '@/app/states'
import { useDateWindow } from '@/flows/lists/use-date-window'
import { usePages } from '@/flows/lists/use-pages'
import type { DriverFee, FeePeriod } from '@/records/earnings'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { goState, top, useVisit } from '@/services/navigation'
import { daysOf, feePeriodField, loadFeePeriods } from './fee-periods'

/** The salary of a driver, for days that he chooses or, if the server says so, for a fee period. */
export function useSalary() {
  const visit = useVisit()
  const list = usePages<DriverFee>({ load, paged: false, reloads: 'never', clears: true })
  const fields = useDateWindow({ start: [-5, 2], noon: true, ordered: false, changed: list.restart })

  /** The period that was chosen before the driver looked at his trips. */
  const keptPeriod = visit.kept.feePeriod as FeePeriod | undefined
  const periods = feePeriodField(list.restart)
  periods.lstSelected = keptPeriod ? [keptPeriod] : []
  // If they could not be loaded, they are asked for when the driver wants to choose one.
  periods.mayOpen = async () => periods.data.length > 0 || (await loadPeriods())
  const isByPeriod = ref(!!keptPeriod)
  /** The days of the salary: those of the chosen period or, without one, those in the date fields. */
  let days: { from: Date; to: Date } = fields

  async function ask(): Promise<DriverFee> {
    const period = isByPeriod.value ? periods.lstSelected[0] : undefined
    days = period ? (daysOf(period) ?? days) : fields
    // Lists that are opened from here use the same days. If the driver has already opened another screen, its days must
    // not change.
    if (period && top.value === visit) apiService.setTimeFilter(days.from, days.to)
    visit.kept.feePeriod = period
    const data = { dtfrom: days.from, dtto: days.to, scheduleId: period?.ValueInt }
    return (
      unrefused(await apiService.call<DriverFee | undefined>({ url: apiService.url.DOD.Mobile_Driver_Fee, data })) ?? {}
    )
  }

  /** Answers whether the periods are there. If they fail, the pay that has come shows below the message. */
  async function loadPeriods(): Promise<boolean> {
    const tell = (error: unknown) => void dialogService.alertErr(error, true)
    const found = await attempt(loadFeePeriods({ isMain: true }), tell, { reads: true })
    periods.data = found ?? []
    return !!found
  }

  /**
   * The first answer says whether the driver is paid by periods. If so, the salary is loaded again, for the latest
   * period.
   */
  async function load(): Promise<DriverFee[]> {
    const fee = await ask()
    if (fee.ViewName) visit.title = fee.ViewName
    isByPeriod.value = !!fee.IsFilterBySchedule
    if (!isByPeriod.value || periods.data.length) return [fee]
    await loadPeriods()
    if (periods.lstSelected.length || !periods.data.length) return [fee]
    periods.lstSelected = periods.data.slice(0, 1)
    return [await ask()]
  }

  /** Opens a list for the days of the salary. */
  function open<Name extends StateName>(state: Name, params?: ParamsOf<Name>) {
    apiService.setTimeFilter(days.from, days.to)
    goState(state, params)
  }

  return reactive({ list, fields, periods, isByPeriod, open })
}
