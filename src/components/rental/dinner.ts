/*
 * Runs the popup that records when a dinner break starts and ends. The plan is read from the
 * server before the popup opens and again around each post, and whatever comes back is also copied
 * into the shift on the screen. Only `end` closes the popup with `true`, which is how the caller
 * learns that the break is over; closing it in another way gives false.
 */
import { shallowReactive } from 'vue'
import type { ItemDinner, RentalReply } from '@/records/rental'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { ifOffered } from '@/trips/if-offered'
import DinnerPopup from './dinner.popup.vue'
import { dinnerTexts } from './shift-facts'
import type { Shifts } from './use-shifts'

const { DOD } = apiService.url

export interface Dinner {
  plan: ItemDinner
  start(): unknown
  end(): unknown
}

/** Records the dinner break after the end of work. True if the break has just ended: then the shift ends, too. */
export async function openDinner(shifts: Shifts): Promise<boolean> {
  const shift = shifts.shift!
  if (!shift.ETA) return dialogService.deny('Vui lòng ghi nhận giờ kết thúc làm việc trước.')
  const data = { ID: shift.ID }

  function take(plan: ItemDinner) {
    dinner.plan = plan
    const { DateStart, DateEnd } = plan
    // The screen may hold another shift by the time an answer arrives. Its dinner times must then
    // stay as they are.
    const held = shifts.shift!
    if (held.ID === shift.ID)
      shifts.shift = { ...held, DateStart: DateStart || held.DateStart, DateEnd: DateEnd || held.DateEnd }
  }
  async function load() {
    const plan = await read<ItemDinner>(DOD.Mobile_Driver_PlanDinner_Item, data)
    // An undefined plan counts as a failed reading and changes nothing. Null is an answer without
    // a plan, so a blank one for this shift takes its place.
    if (plan !== undefined) take(plan ?? { DITOMasterID: shift.ID })
    return plan !== undefined
  }

  async function record(ActionType: string, field: 'DateStart' | 'DateEnd', title: string, message: string) {
    if (dinner.plan[field] || !(await dialogService.confirm({ title, message }))) return false
    // The plan is read again while the body is built. If the time turns out to be recorded by
    // then, the body is `false` instead of an action, and the earlier time stands.
    const body = ifOffered(async () => {
      const plan = await apiService.call<ItemDinner | null>({ url: DOD.Mobile_Driver_PlanDinner_Item, data })
      take(unrefused(plan) ?? { DITOMasterID: shift.ID })
      return !dinner.plan[field] && { action: { ActionType, Item: { ...dinner.plan, ...dinnerTexts(dinner.plan) } } }
    })
    const once = { subject: `${ActionType} of shift ${shift.ID}` }
    return !!(await write<RentalReply>(DOD.Mobile_Driver_PlanDinner_Action, body, { refusal: 'close', once }))
  }

  const dinner: Dinner = shallowReactive({
    plan: {},
    async start() {
      const message = 'Bạn có muốn ghi nhận thời gian bắt đầu đi ăn tối?'
      if (await record('saveStartDinner', 'DateStart', 'Xác nhận bắt đầu', message)) await load()
    },
    async end() {
      // The break may have begun although its answer was lost.
      if (!dinner.plan.DateStart && !(await load())) return
      if (!dinner.plan.DateStart) return dialogService.tell('Vui lòng ghi nhận thời gian bắt đầu đi ăn tối trước!!')
      const message = 'Bạn có muốn ghi nhận thời gian hoàn tất đi ăn tối?'
      if (!(await record('saveEndDinner', 'DateEnd', 'Xác nhận kết thúc', message))) return
      await load()
      popup.close(true)
    },
  })
  // Both handlers exist before the popup does. `end` can use `popup` because it is the popup
  // itself that calls it.
  if (!(await load())) return false
  const popup = dialogService.popup({
    title: 'Đi ăn tối',
    body: DinnerPopup,
    popupdata: dinner,
    buttons: [{ text: 'Đóng' }],
  })
  return (await popup.closed) === true
}
