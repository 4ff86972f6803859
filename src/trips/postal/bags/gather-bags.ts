import { computed, shallowReactive } from 'vue'
import { scanList, type Coded, type ScanList } from '@/flows/scan-list'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { renewScreen } from '@/services/unsent'
import type { ActOptions } from '../../actions'
import { changedIn } from '../../made'
import { loadTrip } from '../../trip-record'

interface Stored extends Coded {
  /** Absent until the server has it. */
  ID?: number
}

interface Gathering<Bag extends Stored> extends Pick<
  ScanList<Bag>,
  'title' | 'column' | 'scans' | 'typed' | 'pick' | 'detail'
> {
  /** The trip as it stands now: it may be loaded again while the list is open. */
  trip: () => DITOMaster
  stop: DITOLocation
  /** The bags that a trip has already. */
  saved: (trip: DITOMaster) => Bag[]
  /**
   * Those among which the new ones are looked for after a lost answer, if not `saved`: the server may store some under
   * another post office.
   */
  among?: (trip: DITOMaster) => Coded[]
  /** How a bag that the server has is taken back; without it none leaves the list. */
  removal?: { question: (bag: Bag) => string; post: (bag: Bag, how: ActOptions) => Promise<unknown> }
  /** Sends the whole list, old and new. `hasNew`: the server has not had all of it since the list was opened. */
  send: (bags: Bag[], how: ActOptions, hasNew: boolean) => Promise<object | false | undefined> | false
}

/**
 * The driver and the post office scan side by side: a list begins with what both have done. On a bad line it opens as
 * the phone knows it. Undefined: the user has gone elsewhere.
 */
export const upToDate = () =>
  attempt(Promise.race([renewScreen(), new Promise(resolve => setTimeout(resolve, 1000))]).then(() => true))

/** Gathers the bags of a stop in one list, which is posted as a whole. True: it has been posted. */
export async function gatherBags<Bag extends Stored>({
  trip,
  stop,
  saved,
  among = saved,
  removal,
  send,
  ...list
}: Gathering<Bag>): Promise<boolean> {
  if (!(await upToDate())) return false
  const subject = `${list.title} ${trip().ID} ${stop.ID}`
  const byCode = (bags: Bag[]) => new Map(bags.map(bag => [bag.Code, bag]))
  /** Numbers of the bags that were taken back since the trip was loaded. */
  const removed = shallowReactive(new Set<number>())
  const stored = computed(() => byCode(saved(trip()).filter(({ ID }) => !ID || !removed.has(ID))))
  const rows = saved(trip())
  const before = byCode(rows)

  /**
   * The trip as the server has it. What the driver has confirmed goes out, even if he closes the list meanwhile.
   * Undefined: it did not load, and he has been told.
   */
  const tripThere = () =>
    attempt(
      loadTrip(trip().ID).then(found => found ?? trip()),
      undefined,
      { anywhere: true },
    )
  async function storedNow() {
    const now = await tripThere()
    return now && byCode(saved(now))
  }

  async function remove(bag: Bag) {
    if (!(await dialogService.confirm({ title: 'Thông báo', message: removal!.question(bag), takesAway: true })))
      return false
    const now = await storedNow()
    const known = now?.get(bag.Code)
    if (!known) return !!now
    if (!(await removal!.post(bag.ID ? bag : known, { stop }))) return false
    if (known.ID) removed.add(known.ID)
    void renewScreen()
    return true
  }

  /** The driver and the post office may be at work on the same list: what the other one has taken back stays away. */
  async function confirm(listed: Bag[]) {
    const { hasLeft } = asker()
    const there = await tripThere()
    if (!there) return undefined
    const storedThere = byCode(saved(there))
    const bags = listed.filter(({ ID, Code }) => !ID || !before.has(Code) || storedThere.has(Code))
    const isNew = ({ Code }: Bag) => !before.has(Code) || !stored.value.has(Code)
    /** Bags that the server has are posted as it knows them. */
    const post = async (known: Map<string, Bag>, once?: ActOptions['once']) =>
      (await send(
        bags.map(bag => (bag.ID ? bag : (known.get(bag.Code) ?? bag))),
        { stop, once },
        bags.some(isNew),
      )) || undefined
    const codes = bags.map(({ Code }) => Code)
    const held = (now: DITOMaster) => codes.filter(code => among(now).some(({ Code }) => Code === code)).length
    const sent = await post(storedThere, {
      subject,
      sent: codes,
      find: changedIn({
        load: () => loadTrip(trip().ID),
        part: held,
        before: held(there),
        isMade: now => now === codes.length,
      }),
      async amend() {
        const now = await storedNow()
        return now && post(now)
      },
    })
    if (sent && hasLeft()) void renewScreen()
    return sent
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
