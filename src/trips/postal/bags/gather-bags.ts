import { computed } from 'vue'
import { scanList, type Coded, type ScanList } from '@/flows/scan-list'
import { dialogService } from '@/services/dialogs/dialog.service'
import { renewScreen } from '@/services/unsent'

interface Stored extends Coded {
  /** Absent until the server has it. */
  ID?: number
}

export interface Gathering<Bag extends Stored> extends Pick<
  ScanList<Bag>,
  'title' | 'column' | 'scans' | 'typed' | 'pick' | 'detail'
> {
  /** Those that the server has, as the trip tells now: it may be loaded again while the list is open. */
  saved: () => Bag[]
  /** How a bag that the server has is taken back; without it none leaves the list. */
  removal?: { question: (bag: Bag) => string; post: (bag: Bag) => Promise<unknown> }
  /** Sends the whole list, old and new. `hasNew`: something has joined it since it was opened. */
  send: (bags: Bag[], hasNew: boolean) => Promise<unknown> | false
}

/** The bags of a stop, in one list that goes to the server as a whole. Answers whether it has. */
export async function gatherBags<Bag extends Stored>({
  saved,
  removal,
  send,
  ...list
}: Gathering<Bag>): Promise<boolean> {
  const stored = computed(() => new Map(saved().map(bag => [bag.Code, bag])))
  const rows = saved()
  const before = new Set(rows.map(({ Code }) => Code))

  async function remove(bag: Bag) {
    if (!(await dialogService.confirm({ title: 'Thông báo', message: removal!.question(bag), takesAway: true })))
      return false
    const known = stored.value.get(bag.Code)
    if (!known) return true
    const reply = await removal!.post(bag.ID ? bag : known)
    if (reply) void renewScreen()
    return reply
  }
  /** An answer may have been lost after the server had taken the new ones: they go as it knows them. */
  const asStored = (bag: Bag) => (bag.ID ? bag : (stored.value.get(bag.Code) ?? bag))

  const sent = await scanList<Bag>({
    ...list,
    rows,
    close: 'Đóng',
    settled: { is: ({ Code }) => stored.value.has(Code), text: 'Đã lưu' },
    remove: removal && remove,
    confirm: bags =>
      send(
        bags.map(asStored),
        bags.some(({ Code }) => !before.has(Code)),
      ),
  })
  return !!sent
}
