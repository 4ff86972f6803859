import { computed, reactive, ref, toRef } from 'vue'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { useStagedPhotos } from '@/flows/photos/staged-photos'
import { fleetStatus } from '@/records/receipts'
import type { ServerDate, ServerReply } from '@/records/reply'
import { attempt, unrefused } from '@/services/api/read'
import type { Once } from '@/services/api/once'
import type { Making, StepOptions } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { renameVisit, useVisit } from '@/services/navigation'
import { grouped } from '@/services/numbers'
import { renewScreen, useRenewal, useUnsent } from '@/services/unsent'
import { ifOffered } from '@/trips/if-offered'
import { tellNews } from '@/trips/if-seen'
import { changedIn } from '@/trips/made'
import type { FleetReply } from './fleet-requests'
import { contentOf, holds, isSame, knownOf, takeOver, type Fields } from './take-over'

/** Fields of every record that a driver files. */
export interface FiledRecord {
  /** Above 0 only once the server has stored the record. */
  ID: number
  StatusID?: number
  ReceiptCode?: string
  DateReceipt?: ServerDate
}

/** A kind of record, and the server's operations for it. */
interface RecordKind<Receipt extends FiledRecord> {
  actions: { add: string; edit: string }
  /** The statuses at which the driver may change his request. Each of the others has a form of its own. */
  openAt: number[]
  /** What the driver sees and enters, but for days: it tells one record from another, and he is told if others change it. */
  entries(receipt: Receipt): object
  /** The field that tells the lines of its list apart. */
  lineID?: string
  /** Loads a record; -1: a new one. */
  load(id: number): Promise<Receipt & ServerReply>
  /** Makes the form's copy of a record. */
  take(receipt: Receipt): Receipt
  /** Loads the lists that the form offers for its copy, or what else it shows of it, if they are not there yet. */
  offers?(receipt: Receipt): Promise<unknown>
  /** The record for the server, with the form's changes. `isGone`: the record is about to be deleted. */
  item(receipt: Receipt, isGone?: boolean): object
  isReadOnly?(receipt: Receipt): boolean
  act(action: string, item: object | Making, how?: StepOptions<FleetReply>): Promise<FleetReply | undefined>
  /** The records of this kind that the server has, from the day of this one on. Their contents may be missing. */
  listed(receipt: Receipt): Promise<{ ID: number }[]>
  photos?(id: () => number): PhotoOwner
}

const figures: Partial<Record<string, string>> = {
  QuantityRequest: 'Số lượng',
  Amount: 'Số tiền',
  Price: 'Số tiền thực chi',
  // A small repair keeps its amount as a text.
  Note5: 'Số tiền dự kiến',
}
/** An entry, as a message names it. Notes speak for themselves; choices and lists of lines are only shown on the page. */
function wordsOf([field, value]: [field: string, value: unknown]) {
  if (figures[field]) return `${figures[field]}: ${grouped(Number(value ?? 0))}`
  if (typeof value !== 'string') return ''
  return value && field === 'InvoiceNo' ? `Số hóa đơn: ${value}` : value
}

const copyOf = <Value>(value: Value) => JSON.parse(JSON.stringify(value)) as Value

/** Loads a record of the fleet for its form, files it with its photos, changes and deletes it. */
export function useRecord<Receipt extends FiledRecord>(kind: RecordKind<Receipt>) {
  const visit = useVisit()
  const state = reactive({
    /** Undefined until it is loaded. */
    receipt: undefined,
    /** The content that the server has, to tell what the user has changed. */
    stored: undefined,
  }) as { receipt?: Receipt; stored?: Receipt }
  const isNew = computed(() => !(state.receipt && state.receipt.ID > 0))
  const isEdited = computed(
    () => !!state.receipt && !kind.isReadOnly?.(state.receipt) && contentOf(state.stored) !== contentOf(state.receipt),
  )
  /** The user's last post. */
  let sent: Receipt | undefined
  /** Whether a value of the server's is one that the user knows. */
  let isKnown = isSame
  const entriesIn = (receipt: Receipt) => kind.entries(receipt) as Fields

  const owner = kind.photos?.(() => state.receipt!.ID)
  /** Photos of a new record, and photos that could not be sent before. */
  const waiting = useStagedPhotos(owner ?? {})
  useUnsent(() => isEdited.value || waiting.list.length)

  const ask = () => kind.load(Number(visit.params.id) || -1)
  const stored = async (id: number) => unrefused(await kind.load(id))
  async function take(now: Receipt) {
    const receipt = kind.take(now)
    await kind.offers?.(receipt)
    Object.assign(state, { receipt, stored: copyOf(receipt) })
    sent = undefined
    isKnown = isSame
  }
  const load = () => attempt(ask().then(unrefused).then(take), dialogService.alertErr)

  /** The office has decided about the request since it was loaded. A new one has no status yet. */
  function hasMoved({ StatusID }: Receipt) {
    const stages = [StatusID, state.receipt!.StatusID].map(status =>
      !status || kind.openAt.includes(status) ? 'open' : status,
    )
    return stages[0] !== stages[1]
  }

  /** Shows what the office has decided meanwhile. What the user has entered can't be saved any more, and he is told so. */
  async function giveWay(now: Receipt): Promise<never> {
    const hasArrived = sent && holds(entriesIn(now), entriesIn(state.receipt!))
    const isLost = isEdited.value && !hasArrived
    await take(now)
    // Fuel has the same number for it.
    const isApproved = now.StatusID === fleetStatus.requestApproved
    dialogService.deny(
      `${isApproved ? 'Phiếu vừa được duyệt' : 'Trạng thái phiếu vừa được thay đổi'}, ` +
        (isLost ? 'nội dung bạn vừa sửa chưa được lưu.' : 'vui lòng kiểm tra lại.'),
    )
    throw alreadyTold
  }

  /** Takes over what others have changed, but for what the user has entered. Answers the entries that are news to him. */
  async function follow(now: Receipt) {
    const theirs = kind.take(now)
    const known = [state.receipt!, state.stored!, sent ?? state.stored!].map(entriesIn)
    const news = Object.entries(entriesIn(theirs)).filter(
      ([field, value]) => !known.some(entries => isKnown(value, entries[field])),
    )
    takeOver(state.receipt!, knownOf(state.stored, sent, theirs), theirs, kind.lineID)
    state.stored = copyOf(theirs)
    isKnown = isSame
    await kind.offers?.(state.receipt!)
    return news
  }

  /** Reads the record again, but keeps what the user has typed. */
  const renew = useRenewal(async () => {
    if (isNew.value) return
    const now = await ask()
    if (now.Error) return
    if (!isEdited.value) await take(now)
    else if (!hasMoved(now)) await follow(now)
  })

  const isSending = ref(false)
  async function sendPhotos() {
    if (!owner) return true
    isSending.value = true
    try {
      return await waiting.attachTo(owner)
    } finally {
      isSending.value = false
    }
  }

  /**
   * Changes the stored record. `item` makes its new content from the form, which has taken over by then what others have
   * changed. If any of that is news to the user, he looks at it first.
   */
  const change = (action: string, item: () => object | false, how?: StepOptions<FleetReply>) =>
    kind.act(
      action,
      ifOffered(async () => {
        const now = await stored(state.receipt!.ID)
        if (hasMoved(now)) return giveWay(now)
        const news = await follow(now)
        if (news.length) tellNews('phiếu', news.map(wordsOf))
        const body = item()
        if (body) sent = copyOf({ ...state.receipt!, ...body })
        return body
      }, 'phiếu'),
      how,
    )

  /**
   * Files a new record. True if all its photos were sent, too. Undefined: it was not filed, or the user has left the
   * screen.
   */
  async function create(done?: string): Promise<boolean | undefined> {
    const { hasLeft } = asker()
    const { add, edit } = kind.actions
    const receipt = state.receipt!
    const item = kind.item(receipt) as Receipt
    const listed = async () => (await kind.listed(receipt)).map(({ ID }) => ID)
    let before: number[] | undefined
    let photos: Promise<boolean> | undefined
    const once: Once<FleetReply, Receipt> = {
      subject: `${add} ${visit.key}`,
      sent: item,
      find(lost) {
        const isLost = (now: Receipt) => holds(entriesIn(now), entriesIn(lost))
        return changedIn({
          load: async () => Promise.all((await listed()).filter(id => !before!.includes(id)).map(stored)),
          part: added => added,
          before: [],
          isMade: added => added.some(isLost),
          reply(added): FleetReply {
            const { ID, ReceiptCode: Code } = added.find(isLost)!
            return { ID, Code }
          },
        })()
      },
      async amend({ ID, Code }, now) {
        const filed = await attempt(stored(ID!))
        if (!filed) return undefined
        const changed = copyOf(now)
        takeOver(changed, {}, filed, kind.lineID)
        return (await kind.act(edit, { ...changed, ReceiptCode: now.ReceiptCode || Code })) && { ID, Code }
      },
    }
    const body = ifOffered(async () => {
      before = await listed()
      return item
    })
    const made = await kind.act(add, body, {
      done,
      // If the user leaves now, the record is filed all the same, with its photos.
      anywhere: true,
      once,
      accepted({ ID, Code }) {
        // Not every server answers the ID.
        if (ID) renameVisit(visit, { id: String(ID) })
        Object.assign(receipt, { ID: ID ?? -1, ReceiptCode: Code || receipt.ReceiptCode })
        state.stored = copyOf(receipt)
        sent = copyOf(receipt)
        // What he has left empty, the server may have worked out.
        isKnown = holds
        photos = sendPhotos()
      },
    })
    if (!made) return undefined
    const isWhole = await photos
    if (hasLeft()) return void renewScreen()
    // If the code can't be read because the connection is still bad, the screen is renewed once it is better.
    if (!made.Code && !(await attempt(renew().then(() => true)))) void renewScreen()
    return isWhole
  }

  /** Saves the record. True if the server has accepted it and all photos that were still waiting. */
  async function save(action: string, done?: string, once?: Once<FleetReply>): Promise<boolean> {
    if (!(await change(action, () => kind.item(state.receipt!), { done, once }))) return false
    state.stored = copyOf(state.receipt)
    return sendPhotos()
  }

  /** Deletes the record after a question. True if it is gone; the user is then told `removed`. */
  async function remove(message: string, removed: string): Promise<boolean> {
    if (!(await dialogService.confirm({ title: 'Thông báo', message, takesAway: true }))) return false
    const receipt = state.receipt!
    let isGone: boolean | undefined
    /** An earlier try may have arrived. A record that only can't be read is still listed. */
    async function find() {
      const { Error } = await kind.load(receipt.ID)
      return !!Error && !(await kind.listed(receipt)).some(({ ID }) => ID === receipt.ID)
    }
    const item = ifOffered(async () => !hasMoved(await stored(receipt.ID)) && kind.item(receipt, true), 'phiếu')
    const body: Making = async earlier => {
      isGone = await attempt(find(), undefined, { anywhere: true })
      return isGone === false ? item(earlier) : undefined
    }
    if (!(await kind.act('delete', body, { once: { subject: `delete ${visit.state} ${receipt.ID}` } })) && !isGone)
      return false
    loading.show({ template: removed })
    return true
  }

  return {
    receipt: toRef(state, 'receipt'),
    isNew,
    isEdited,
    owner,
    waiting,
    /** Whether waiting photos are on their way. */
    isSending,
    load,
    renew,
    /** The record as the server has it. */
    storedReceipt: () => state.stored!,
    sendPhotos,
    create,
    change,
    save,
    remove,
  }
}
