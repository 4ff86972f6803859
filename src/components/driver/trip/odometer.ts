import { askNumber, type AskNumber } from '@/flows/ask'
import { readings } from '@/flows/photos/photo-reading'
import { stopStatus } from '@/records/distribution'
import { dialogService } from '@/services/dialogs/dialog.service'
import { act } from '@/trips/actions'
import { isReturnStand, statusOf } from './stop/stop-facts'
import type { AtStop, StopSession } from './stop/stop-session'

interface OdometerQuestion extends Pick<AskNumber, 'title' | 'close' | 'value' | 'check' | 'save' | 'allowed'> {
  /**
   * Lets the driver take the reading from a photo. It is stored with the start or the end of a delivery trip (1) or a
   * container trip (2).
   */
  photo?: { kind: 'kmStart' | 'kmEnd'; TripTypeID: 1 | 2; MasterID: number }
}

const aboveZero = (km: number) => (km > 0 ? undefined : 'Số KM cần lớn hơn 0')

/** Asks for an odometer reading above 0, unless the caller has a rule of its own. */
export function askOdometer({ photo, ...how }: OdometerQuestion): Promise<number | undefined> {
  if (!photo) return askNumber({ check: aboveZero, ...how })
  const { kind, ...owner } = photo
  return askNumber({ check: aboveZero, ...how, photo: { kind: readings[kind], owner } })
}

/** Asks for the reading at the end of a delivery trip (1) or a container trip (2). */
export const askKMEnd = (
  { ID, KMStart, KMEnd }: { ID: number; KMStart?: number | null; KMEnd?: number | null },
  TripTypeID: 1 | 2,
  how: Pick<OdometerQuestion, 'close' | 'save'>,
) =>
  askOdometer({
    ...how,
    title: 'Nhập số KM kết thúc',
    value: KMEnd ?? undefined,
    photo: { kind: 'kmEnd', TripTypeID, MasterID: ID },
    check: km => (km > 0 && km > (KMStart ?? 0) ? undefined : 'Số KM cần lớn hơn 0 và lớn hơn số KM bắt đầu'),
  })

export async function inputKMEnd({ trip, reload }: StopSession) {
  const noted = await askKMEnd(trip, 1, {
    save: KMEnd => act(trip, 'inputkmend', { KMEnd }, { done: 'Thao tác thành công !!!' }),
  })
  if (noted) await reload()
}

/** Asks for the reading at one stop. It has to be higher than those of all other stops of the trip. */
export async function inputKmLeave(session: AtStop) {
  const { trip, stop, reload } = session
  if (statusOf(session) <= stopStatus.planned && !isReturnStand(session)) {
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này.')
  }
  const highest = Math.max(0, ...trip.ListLocation.map(({ KMLeave }) => KMLeave ?? 0))
  const noted = await askOdometer({
    title: 'Nhập số KM',
    check: km => aboveZero(km) ?? (km > highest ? undefined : 'Số KM cần lớn hơn số KM chặng trước'),
    save: KMLeave => act(trip, 'inputkmleave', { KMLeave }, { stop }),
  })
  if (noted) await reload()
}
