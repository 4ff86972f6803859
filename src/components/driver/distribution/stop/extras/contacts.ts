import { chooseRow } from '@/flows/ask'
import { stopKind } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act, hasPosition } from '@/trips/actions'
import { callFromStop } from '../calls'
import type { AtStop } from '../../../trip/stop/stop-session'

interface Contact {
  name?: string
  number?: string
}

/** Lists numbers to call. The list stays open after a call: a number may be busy. */
async function offerCalls(
  session: AtStop,
  title: string | undefined,
  contacts: Contact[],
  action: 'callCus' | 'callSalesman',
) {
  if (!hasPosition(session.trip)) return
  await chooseRow({
    title,
    rows: contacts.filter(({ number }) => number),
    lines: ({ number, name }) => [number, name],
    close: 'Đóng',
    async save({ number }) {
      callFromStop(session, action, number)
      return false
    },
  })
}

const receivers: Record<number, string | undefined> = {
  [stopKind.pickUp]: 'Chọn số điện thoại',
  [stopKind.delivery]: 'Liên hệ người nhận',
}

export const listCellPhone = (session: AtStop, numbers = session.stop.ListCellPhone ?? []) =>
  offerCalls(
    session,
    receivers[session.stop.LocationType],
    numbers.map(number => ({ number })),
    'callCus',
  )

export const listCellPhoneSalesman = (session: AtStop) =>
  offerCalls(
    session,
    'Liên hệ Salesman',
    (session.stop.ListContact ?? []).map(({ ContactName, ContactTelNo }) => ({
      name: ContactName,
      number: ContactTelNo,
    })),
    'callSalesman',
  )

/**
 * Has the server tell the customer that the vehicle is on its way. After a lost answer he may be told twice: nothing
 * shows whether he knows.
 */
export async function locationEstimateToCome({ trip, stop, reload }: AtStop) {
  if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Xác nhận dự kiến đến điểm giao hàng' }))) return
  if (await act(trip, 'estimatetodelivery', {}, { stop, refusal: 'close' })) await reload()
}
