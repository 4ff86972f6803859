import { stopStatus } from '@/records/distribution'
import { goBack } from '@/services/navigation'
import { isSending } from '../../stop/order-actions'
import { taskOf, type Rule } from '../../../trip/stop/controls'
import { refuseStep } from '../../../trip/stop/guard-kit'
import { statusOf } from '../../../trip/stop/stop-facts'
import type { Delivery, Guard, StopProfile } from '../../../trip/stop/stop-session'
import { voucher } from '../profile'
import { hasNewCount, hasNewNote, type OrderForm } from './form'
import { onSaveOrderNote, onUpdateOrder } from './save'

const unsaved = {
  goods: 'Vui lòng lưu sản lượng thực nhận trước khi rời điểm.',
  order: 'Vui lòng lưu ghi chú trước khi rời điểm.',
}

/** The page of one order of a pick-up. The driver can leave the stop from here, once he has confirmed the goods. */
export function orderProfile(form: OrderForm): StopProfile {
  const isNew: Rule = session => hasNewCount(session, form)
  const isIdle = () => !form.isEditing && !isSending([form])

  /** Refuses the departure while there are unsaved entries, which would be lost with it. */
  const allSaved: Guard = ({ session }) => {
    const tab = hasNewCount(session, form) ? 'goods' : hasNewNote(session, form) ? 'order' : undefined
    if (!tab) return 'next'
    form.tab = tab
    return refuseStep(unsaved[tab])
  }

  return {
    // Like the voucher, the page leaves out cancelled orders.
    ...voucher,
    guards: { ...voucher.guards, locationleave: [allSaved, ...voucher.guards.locationleave] },
    controls: {
      ...voucher.controls,
      steps: {
        shown: session => statusOf(session) === stopStatus.arrived,
        controls: [
          {
            label: 'Kiểm tra nhận hàng',
            shown: ({ stop }) => stop.IsMobileTruckConstraintDriverCheckSO,
            run: taskOf<Delivery>()('driverCheckSO'),
          },
          {
            label: 'Lưu Ghi Chú',
            shown: () => form.tab === 'order',
            enabled: () => !isSending([form]),
            run: session => onSaveOrderNote(session, form),
          },
          { label: 'Lưu', shown: isNew, enabled: isIdle, run: session => onUpdateOrder(session, form) },
          { label: 'Đóng lại', shown: session => !isNew(session), enabled: () => !form.isEditing, run: goBack },
        ],
      },
    },
  }
}
