import { askInspection, askVerdict } from '../../trip/inspection'
import { actOnContainer } from '../actions'
import { onChooseLocationDepot } from '../places/port'
import type { AtContainerStop } from '../stop/container-kind'

/**
 * Answers of the driver about a stop as a whole. They set a value, so a second try does no harm. If the departure had
 * asked for the answer, it goes on afterwards.
 */

async function goOn(session: AtContainerStop, byHand: boolean) {
  if (!byHand) session.leavesByItself = session.stop.ID
  await session.reload()
}

/** The result of an inspection. */
export async function updateStandInspection(session: AtContainerStop, byHand = false) {
  const { trip, stop } = session
  if (
    await askInspection(stop.HubStatusID, (HubStatusID, how) =>
      actOnContainer(trip, 'updateInspection', { HubStatusID }, { stop, ...how }),
    )
  )
    await goOn(session, byHand)
}

const otherPort = 1

/** Whether the containers go to the planned port. */
export async function updateDeliveryStatus(session: AtContainerStop, byHand = false) {
  const { trip, stop } = session
  const confirm = (DeliveryStatusID: number, CATLocationID: number) =>
    actOnContainer(
      trip,
      'updateDelivery',
      { DeliveryStatusID, CATLocationID },
      { done: 'Cảng giao hàng được xác nhận !!!', refusal: 'close' },
    )
  /** Whether the driver has to name the other port, before his answer is posted. */
  const namesPort = (answer: number) => answer === otherPort && !!trip.IsMobileContAllowChangeSeaPortToWhenWrongPlan
  const answer = await askVerdict({
    title: 'Xác nhận cảng giao hàng',
    heading: 'Cảng giao hàng có đúng với kế hoạch?',
    answers: ['Đúng kế hoạch', 'Khác kế hoạch'],
    now: stop.DeliveryStatusID,
    none: 'Vui lòng chọn kết quả cảng giao hàng trước.',
    save: async ({ ID }) => namesPort(ID) || confirm(ID, ID === otherPort ? -1 : stop.LocationID),
  })
  if (!answer) return
  if (
    namesPort(answer.ID) &&
    !(await onChooseLocationDepot(session, ({ LocationID }) => confirm(otherPort, LocationID)))
  )
    return
  await goOn(session, byHand)
}
