import { markup } from '@/services/dialogs/layers'
import * as guards from '@/trips/stop/guards'
import { isDelivery, isPickUp, isReturnStand } from '@/trips/stop/stop-facts'
import type { StopProfile, StopStep } from '@/trips/stop/stop-session'
import { tasks } from './tasks'

const every = [guards.pickUpsDone, guards.positionHeld]
const atTheEnd = [guards.standChosen, guards.settledAtStand]

const questions: Record<StopStep, string> = {
  locationcome: 'Xác nhận đến điểm?',
  locationComeUndo: 'Bạn có chắc muốn hoàn tác vào điểm?',
  locationloadingstart: 'Xác nhận vào máng?',
  locationloadingend: 'Xác nhận ra máng?',
  locationleave: 'Xác nhận rời điểm?',
}

/** The stop screen of all tenants but `meridox`. The order decides which task the driver is sent to first. */
export const general: StopProfile = {
  tasks,
  guards: {
    locationcome: [...every, guards.noOtherOpen, guards.nearEnough, guards.standOdometer, ...atTheEnd, guards.sealMatched, guards.qrMatched],
    locationComeUndo: every,
    locationloadingstart: [...every, ...atTheEnd],
    locationloadingend: [...every, ...atTheEnd],
    locationleave: [
      ...every,
      guards.farEnough, guards.goodsScanned, guards.codeEntered, guards.legOdometer, guards.settledAtLastStop, guards.freightPaid,
      guards.salesOrdersChecked,
      guards.codConfirmed, guards.photographed, guards.rollCagesHandedOver, guards.inspected, guards.picksReleased, guards.endPointChosen,
      ...atTheEnd, guards.bagsScanned, guards.nextSealRecorded,
    ],
  },

  question(session, step) {
    const { tenant, settings } = session
    if (step === 'locationcome' && tenant.Is7pk) return 'Xác nhận vào điểm?'
    if (step === 'locationcome' && isReturnStand(session)) return 'Xác nhận về bãi?'
    if (step !== 'locationleave' || !(isPickUp(session) || isDelivery(session))) return questions[step]
    const own = settings.IsMobileConfirmationMessage ? settings.MobileConfirmationMessageSetting : undefined
    const text = isPickUp(session) ? own?.ConfirmationMessageLeaveLocationFrom : own?.ConfirmationMessageLeaveLocationTo
    if (text) return markup(text)
    if (!tenant.Is7pk) return questions[step]
    return isPickUp(session) ? 'Xác nhận đã nhận hàng?' : 'Xác nhận đã giao hàng?'
  },
}
