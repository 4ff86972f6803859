import { askReason } from '@/flows/ask'
import { toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import { reasonsOf } from '@/trips/reasons'
import { allows, isDelivery } from '../../../trip/stop/stop-facts'
import type { AtStop } from '../../../trip/stop/stop-session'

const asked = 'ReasonDeliveryLate'
/** One tenant's server sends the keys as a text. */
const keysOf = ({ ActionConfigs }: AtStop['stop']) => [ActionConfigs ?? []].flat()

/**
 * A late delivery needs a reason before the driver can go on. Answers whether there is one; `before` names the next
 * step.
 */
export async function addReasonDeliveryLate(session: AtStop, before = 'tải chứng từ'): Promise<boolean> {
  const { trip, stop } = session
  if (!isDelivery(session) || !allows(session, asked) || stop.IsPODUploaded || !isLate(session)) return true
  const reasons = await reasonsOf('App_ReasonDeliveryLate_List')
  if (!reasons) return false
  // Once the reason is stored, the next try does not ask again. Posting it twice changes nothing.
  const accepted = () =>
    void (session.stop = { ...session.stop, ActionConfigs: keysOf(session.stop).filter(key => key !== asked) })
  const reason = await askReason({
    title: 'Lý do giao hàng trễ',
    text: 'Giao hàng trễ so với dự kiến. Vui lòng xác nhận lý do bên dưới để có thể ra điểm giao.',
    reasons,
    heading: 'Lý do giao hàng trễ *',
    missing: 'Vui lòng chọn loại lý do giao hàng trễ trước.',
    note: 'Ghi chú lý do giao hàng trễ',
    noteMissing: 'Vui lòng nhập ghi chú lý do giao hàng trễ.',
    agree: 'Lưu',
    save: reason => act(trip, 'addReasonDeliveryLate', reason, { stop, codeRefuses: true, accepted }),
  })
  return (
    !!reason ||
    dialogService.deny(`Điểm giao hàng trễ so với thời gian dự kiến. Vui lòng xác nhận lý do trước khi ${before}`)
  )
}

function isLate({ trip, stop }: AtStop): boolean {
  const due = toDate(trip.IsTruckMonitorReasonDeliveryByDateComeAndLatestDateDN ? stop.DateDN : stop.OrderETARequest)
  return !!due && Date.now() > due.getTime()
}
