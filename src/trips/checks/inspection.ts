import { chooseRow } from '@/flows/ask'
import { stopStatus, type DITOLocation } from '@/records/distribution'
import type { WriteOptions } from '@/services/api/write'
import { act } from '../actions'
import { statusOf } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'

interface Result {
  ID: number
  Name: string
  mark: string
}

const mark = (colour: string, path: string) =>
  `center / 20px no-repeat url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 18 18' fill='none' stroke='%23${colour}' stroke-width='3'%3E%3Cpath d='${path}'/%3E%3C/svg%3E")`

/** What an inspection can end with, as the server counts it. */
const results: Result[] = [
  { ID: 2, Name: 'Đạt', mark: mark('187a42', 'm3 9.5 4 4L15 5') },
  { ID: 1, Name: 'Không đạt', mark: mark('c02c1a', 'm4 4 10 10M14 4 4 14') },
]

/** Puts down what the inspection of the load has ended with. */
export const updateInspection = (trip: { ID: number }, stop: DITOLocation, HubStatusID: number, fields?: object, how?: WriteOptions) =>
  act(trip, 'updateInspection', { HubStatusID, ...fields }, { stop, ...how })

/** Asks for the result. Opened by a guard of the departure, it leaves the stop when the result is in. */
export async function updateStandInspection(session: AtStop, byHand = false) {
  const { trip, stop } = session
  if (statusOf(session) > stopStatus.loading) return
  const result = await chooseRow({
    title: 'Kết quả kiểm hóa',
    heading: 'Vui lòng chọn kết quả kiểm hóa',
    rows: results,
    lines: ({ Name }) => [Name],
    swatch: row => row.mark,
    selected: results.find(({ ID }) => ID === stop.HubStatusID),
    agree: 'Cập nhật',
    none: 'Vui lòng chọn kết quả kiểm hóa trước.',
    save: ({ ID }) => updateInspection(trip, stop, ID, {}, { done: 'Kết quả kiểm hóa được cập nhật !!!', refusal: 'close' }),
  })
  if (!result) return
  if (!byHand) session.leavesByItself = stop.ID
  await session.reload()
}
