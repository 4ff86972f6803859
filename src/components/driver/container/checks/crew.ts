import { changeDriver, type Seat } from '../../trip/crew'
import { actOnContainer } from '../actions'
import type { ContainerSession } from '../stop/container-kind'

/** Changes the crew before the trip begins. It sets a value, so a second try does no harm. The post names no stop. */
export async function onChangeDriver({ trip, reload }: ContainerSession, seat: Seat) {
  const save = (fields: object, how: object) =>
    actOnContainer(trip, 'changeDriverEx', { CATLocationID: -1, ...fields }, how)
  if (await changeDriver(trip, seat, save)) await reload()
}
