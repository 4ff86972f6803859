import { changeDriver, type Seat } from '@/trips/crew/crew'
import { actOnContainer } from '../actions'
import type { ContainerSession } from '../stop/container-kind'

/** Who rides along, before the trip begins; the same again changes nothing. To the server that is at no place. */
export async function onChangeDriver({ trip, reload }: ContainerSession, seat: Seat) {
  const save = (fields: object, how: object) =>
    actOnContainer(trip, 'changeDriverEx', { CATLocationID: -1, ...fields }, how)
  if (await changeDriver(trip, seat, save)) await reload()
}
