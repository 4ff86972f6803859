import { chooseRow, type ChooseRow } from '@/flows/ask'
import type { DITOLocation } from '@/records/distribution'
import type { WriteOptions } from '@/services/api/write'
import { act } from '@/trips/actions'
import type { StopTool } from '@/trips/cards/stop-row'
import type { AtStop } from './stop/stop-session'

interface Verdict {
  ID: number
  Name: string
  mark: string
}

const mark = (colour: string, path: string) =>
  `center / 20px no-repeat url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 18 18' fill='none' stroke='%23${colour}' stroke-width='3'%3E%3Cpath d='${path}'/%3E%3C/svg%3E")`
const good = mark('187a42', 'm3 9.5 4 4L15 5')
const bad = mark('c02c1a', 'm4 4 10 10M14 4 4 14')

interface VerdictQuestion extends Pick<ChooseRow<Verdict>, 'title' | 'heading' | 'none' | 'save'> {
  /** The good answer (2 for the server) and the bad one (1). */
  answers: [good: string, bad: string]
  now?: number | null
}

/** Asks for a good or a bad answer, and marks the present one. */
export function askVerdict({ answers, now, ...how }: VerdictQuestion) {
  const rows: Verdict[] = [
    { ID: 2, Name: answers[0], mark: good },
    { ID: 1, Name: answers[1], mark: bad },
  ]
  return chooseRow({
    ...how,
    rows,
    lines: ({ Name }) => [Name],
    swatch: row => row.mark,
    selected: rows.find(({ ID }) => ID === now),
    agree: 'Cập nhật',
  })
}

/** Asks for the result of an inspection. */
export const askInspection = (
  now: number | null | undefined,
  save: (result: number, how: WriteOptions) => Promise<object | undefined>,
) =>
  askVerdict({
    title: 'Kết quả kiểm hóa',
    heading: 'Vui lòng chọn kết quả kiểm hóa',
    answers: ['Đạt', 'Không đạt'],
    now,
    none: 'Vui lòng chọn kết quả kiểm hóa trước.',
    save: ({ ID }) => save(ID, { done: 'Kết quả kiểm hóa được cập nhật !!!', refusal: 'close' }),
  })

interface ResultTools {
  now?: number | null
  /** The buttons can't be tapped while the driver is at another stop. */
  disabled: boolean
  save: (result: number, fields: object, how: WriteOptions) => Promise<object | undefined>
  reload: () => Promise<void>
}

/** The two results as buttons of a stop in a list. */
export function resultTools({ now, disabled, save, reload }: ResultTools): StopTool[] {
  const tool = (result: number, text: string, icon: string, mark: StopTool['result']): StopTool => ({
    text,
    icon,
    disabled,
    result: now === result ? mark : undefined,
    run: () => now === result || store(result, text),
  })
  async function store(result: number, name: string) {
    const fields = { OPSLocationDate: new Date(), IsCompleteLocation: true }
    if (!(await save(result, fields, { done: `Đã cập nhật kết quả kiểm hóa là ${name}`, refusal: 'close' }))) return
    await reload()
  }
  return [tool(2, 'Đạt', 'success', 'good'), tool(1, 'Không đạt', 'cross', 'bad')]
}

/** Stores the result of an inspection. It sets a value, so a second try does no harm. */
export const updateInspection = (
  trip: { ID: number },
  stop: DITOLocation,
  HubStatusID: number,
  fields?: object,
  how?: WriteOptions,
) => act(trip, 'updateInspection', { HubStatusID, ...fields }, { stop, ...how })

/**
 * Asks for the result of the inspection. Unless the driver opened the question himself (`byHand`), he then leaves the
 * stop.
 */
export async function updateStandInspection(session: AtStop, byHand = false) {
  const { trip, stop } = session
  if (!(await askInspection(stop.HubStatusID, (result, how) => updateInspection(trip, stop, result, {}, how)))) return
  if (!byHand) session.leavesByItself = stop.ID
  await session.reload()
}
