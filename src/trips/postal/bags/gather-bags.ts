import { computed, shallowReactive } from 'vue'
import { scanList, type Coded, type ScanList } from '@/flows/scan-list'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import { isInDoubt } from '@/services/api/once'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { renewScreen } from '@/services/unsent'
import type { ActOptions } from '../../actions'
import { inTrip } from '../../made'
import { loadTrip } from '../../trip-record'

interface Stored extends Coded {
  /** Absent until the server has it. */
  ID?: number
}

interface Gathering<Bag extends Stored> extends Pick<
  ScanList<Bag>,
  'title' | 'column' | 'scans' | 'typed' | 'pick' | 'detail'
> {
  /** As it stands now: it may be loaded again while the list is open. */
  trip: () => DITOMaster
  stop: DITOLocation
  /** The bags that a trip has already. */
  saved: (trip: DITOMaster) => Bag[]
  /** How a bag that the server has is taken back; without it none leaves the list. */
  removal?: { question: (bag: Bag) => string; post: (bag: Bag, how: ActOptions) => Promise<unknown> }
  /** Sends the whole list, old and new. `hasNew`: the server has not had all of it since the list was opened. */
  send: (bags: Bag[], how: ActOptions, hasNew: boolean) => Promise<object | false | undefined> | false
}

/** The bags of a stop, in one list that goes to the server as a whole. Answers whether it has. */
export async function gatherBags<Bag extends Stored>({
  trip,
  stop,
  saved,
  removal,
  send,
  ...list
}: Gathering<Bag>): Promise<boolean> {
  const subject = `${list.title} ${trip().ID} ${stop.ID}`
  const byCode = (bags: Bag[]) => new Map(bags.map(bag => [bag.Code, bag]))
  /** Taken back since the trip was loaded. */
  const removed = shallowReactive(new Set<number>())
  const stored = computed(() => byCode(saved(trip()).filter(({ ID }) => !ID || !removed.has(ID))))
  const rows = saved(trip())
  const before = byCode(rows)

  /** As the server has them. After a lost answer the trip may not tell yet. Undefined: they did not come, and the driver has been told. */
  async function storedNow() {
    if (!isInDoubt(subject)) return stored.value
    const now = await attempt(loadTrip(trip().ID).then(found => found ?? trip()))
    return now && byCode(saved(now))
  }

  async function remove(bag: Bag) {
    if (!(await dialogService.confirm({ title: 'Thông báo', message: removal!.question(bag), takesAway: true })))
      return false
    const now = await storedNow()
    const known = now?.get(bag.Code)
    if (!known) return !!now
    const isGone = (now: DITOMaster) => !saved(now).some(({ Code }) => Code === bag.Code)
    const once = { subject: `${subject} ${bag.Code}`, find: inTrip(trip(), isGone) }
    if (!(await removal!.post(bag.ID ? bag : known, { stop, once }))) return false
    if (known.ID) removed.add(known.ID)
    void renewScreen()
    return true
  }

  function confirm(bags: Bag[]) {
    const isNew = ({ Code }: Bag) => !before.has(Code) || !stored.value.has(Code)
    /** Those that the server has go as it knows them. */
    const post = async (known: Map<string, Bag>, once?: ActOptions['once']) =>
      (await send(
        bags.map(bag => (bag.ID ? bag : (known.get(bag.Code) ?? bag))),
        { stop, once },
        bags.some(isNew),
      )) || undefined
    const codes = bags.map(({ Code }) => Code)
    return post(stored.value, {
      subject,
      sent: codes,
      find: inTrip(trip(), now => codes.every(code => byCode(saved(now)).has(code))),
      async amend() {
        const now = await storedNow()
        return now && post(now)
      },
    })
  }

  const sent = await scanList<Bag>({
    ...list,
    rows,
    close: 'Đóng',
    finished: { is: ({ Code }) => stored.value.has(Code), text: 'Đã lưu' },
    remove: removal && remove,
    confirm,
  })
  return !!sent
}
