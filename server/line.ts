import type { Operation } from '../src/app/endpoints.ts'
import { operations } from './operations/index.ts'
import { Refusal, type Answer } from './tenant.ts'

export const faults = [
  ['late', 'late'],
  ['lost', 'lost, after the server has done its work'],
  ['cut', 'cut, before the request reaches the server'],
  ['refused', 'refused: an Error with status 200'],
  [401, '401'],
  [500, '500'],
] as const

/** Faults of the line or of the server, for trying how the app copes with them. */
export interface Fault {
  fault: (typeof faults)[number][0]
  /** How much later the answer comes, spoilt or not. */
  seconds?: number
  /** The words of a refusal. */
  text?: string
  /** 3 spoils every third answer only. */
  every?: number
  /** How many answers are still to be spoilt. When left out: all, until the fault is taken away. */
  times?: number
  /** How many requests the fault has met so far. */
  met?: number
}

/** One operation, all that change something, or all. */
export type Reach = Operation | 'writes' | 'all'
/** Answers that replace the usual ones. */
export type Instead = Map<Reach, Answer | Fault>

const writes =
  /Action(?!Request)|Upload|Update|Save$|Create|Delete$|Completed$|_Accept|EditLocation|GroupChange|ChangePassword|ChangeDriverAvatar|_Register$|StartTrip(?!Check)/

/** Some operations also read, if their action says so. */
const reads = /^(get|list|recheck)/i

/** Whether a request changes something. */
export const isWrite = (operation: Operation, body?: { action?: { ActionType?: string } }) =>
  writes.test(operation) && !reads.test(body?.action?.ActionType ?? '')

/** The usual answer or its replacement; faults for a wider range of operations come on top. */
export function answerTo(operation: Operation, instead: Instead): Answer {
  const missing = () => {
    throw new Refusal(501, { ErrorMessage: `${operation} is not there yet` })
  }
  const reaches: Reach[] = writes.test(operation) ? [operation, 'writes', 'all'] : [operation, 'all']
  return reaches.reduce<Answer>((usual, reach) => {
    const entry = instead.get(reach)
    if (!entry) return usual
    if (typeof entry === 'function') return entry
    const spoilt = spoil(usual, entry, () => instead.delete(reach))
    return request => (reach === 'writes' && !isWrite(operation, request.body) ? usual(request) : spoilt(request))
  }, operations[operation] ?? missing)
}

const wait = (seconds = 0) => (seconds ? new Promise(resolve => setTimeout(resolve, seconds * 1000)) : undefined)
/** An answer that breaks off, so that the app sees a lost connection. Only a chunked one does: others pass for empty answers. */
const silence = () =>
  new Response(new ReadableStream({ start: stream => stream.error('Cut at /dev/line') }), {
    headers: { 'Transfer-Encoding': 'chunked' },
  })

const spoil =
  (usual: Answer, entry: Fault, end: () => void): Answer =>
  async request => {
    entry.met = (entry.met ?? 0) + 1
    if (entry.met % (entry.every ?? 1)) return usual(request)
    if (entry.times && --entry.times === 0) end()
    const { fault, seconds, text } = entry
    const reply = fault === 'late' || fault === 'lost' ? await usual(request) : undefined
    await wait(seconds)
    if (fault === 'late') return reply
    if (fault === 'lost' || fault === 'cut') return silence()
    if (fault === 'refused') return { Error: text || 'Máy chủ từ chối yêu cầu này.' }
    throw new Refusal(fault, { ErrorMessage: text || (fault === 401 ? 'Unauthorized' : 'Máy chủ gặp lỗi.') })
  }
