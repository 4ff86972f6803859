import { computed, reactive, toRef } from 'vue'
import type { PhotoOwner } from '@/flows/photos/photo-owner'
import { useStagedPhotos } from '@/flows/photos/staged-photos'
import type { ServerDate, ServerReply } from '@/records/reply'
import { attempt, unrefused } from '@/services/api/read'
import type { Once } from '@/services/api/once'
import type { WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { asker } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import { renameVisit, useVisit } from '@/services/navigation'
import { renewScreen, useRenewal, useUnsent } from '@/services/unsent'
import type { FleetReply } from './fleet-requests'

/** Fields of every record that a driver files. */
export interface FiledRecord {
  /** Not above 0 until the server has it. */
  ID: number
  ReceiptCode?: string
  DateReceipt?: ServerDate
}

/** A kind of record, and the server's operations for it. */
interface RecordKind<Answer, Receipt extends FiledRecord> {
  actions: { add: string; edit: string }
  /** Asks for a record, -1 for a new one, and for what its form offers with it. */
  ask(id: number): Promise<Answer & ServerReply>
  /** The record as the form edits it. The rest of the answer goes into the form's lists. */
  take(answer: Answer): Receipt
  /** The record for the server, with the form's changes. `isGone`: to be deleted. */
  item(receipt: Receipt, isGone?: boolean): object
  /** Choices in the form that are not part of the record. */
  chosen?(): unknown
  isReadOnly?(receipt: Receipt): boolean
  /** While the user types: takes those fields from a newer record that he can't edit. */
  follow?(receipt: Receipt, now: Answer): void
  /**
   * Gives lines that were filed with a new record the numbers that they have by now: the server would add them once
   * more. Undefined: nobody can tell, and the user knows.
   */
  numbered?(item: object): Promise<object | undefined>
  act(action: string, item: object, how?: WriteOptions<FleetReply>): Promise<FleetReply | undefined>
  /** Finds the new record after the answer to its post was lost. */
  findMade(lost: object, sentAt: number): Promise<FleetReply | null | undefined>
  photos?(id: () => number): PhotoOwner
}

/** A record of the fleet that a form edits as a whole: what loads it, files it with its photos, changes and deletes it. */
export function useRecord<Answer, Receipt extends FiledRecord>(kind: RecordKind<Answer, Receipt>) {
  const visit = useVisit()
  const state = reactive({
    /** Nothing until it is there. */
    receipt: undefined,
    /** As the server has it. */
    stored: '',
  }) as { receipt?: Receipt; stored: string }
  const isNew = computed(() => !(state.receipt && state.receipt.ID > 0))
  const contentOf = () => JSON.stringify([state.receipt, kind.chosen?.()])
  const isEdited = computed(() => !!state.receipt && !kind.isReadOnly?.(state.receipt) && state.stored !== contentOf())

  const owner = kind.photos?.(() => state.receipt!.ID)
  /** Photos of a new record, and photos that could not be sent before. */
  const waiting = useStagedPhotos(owner ?? {})
  useUnsent(() => isEdited.value || waiting.list.length)

  const ask = () => kind.ask(Number(visit.params.id) || -1)
  function take(answer: Answer) {
    state.receipt = kind.take(answer)
    state.stored = contentOf()
  }

  async function load() {
    const answer = await attempt(ask().then(unrefused), dialogService.alertErr)
    if (answer) take(answer)
  }

  /** Takes nothing that was typed. */
  async function renew() {
    if (isNew.value || (isEdited.value && !kind.follow)) return
    const answer = await ask()
    if (answer.Error) return
    if (isEdited.value) kind.follow?.(state.receipt!, answer)
    else take(answer)
  }
  useRenewal(renew)

  const sendPhotos = async () => !owner || (await waiting.attachTo(owner))

  async function change(action: string, item: object, how?: WriteOptions<FleetReply>) {
    const known = kind.numbered ? await kind.numbered(item) : item
    return known && kind.act(action, known, how)
  }

  /** Answers whether all of its photos have followed it. Undefined: there is none, or the user has left it. */
  async function create(done?: string): Promise<boolean | undefined> {
    const { hasLeft } = asker()
    const { add, edit } = kind.actions
    const sent = kind.item(state.receipt!)
    const made = await kind.act(add, sent, {
      done,
      // If the user leaves now, the record is filed all the same, with its photos.
      anywhere: true,
      once: {
        subject: `${add} ${visit.key}`,
        sent,
        find: (_, at) => kind.findMade(sent, at),
        amend: async ({ ID, Code }, now: { ReceiptCode?: string }) =>
          (await change(edit, { ...now, ID, ReceiptCode: now.ReceiptCode || Code })) && { ID, Code },
      },
      accepted({ ID, Code }) {
        // Not every server names it: its list does.
        if (ID) renameVisit(visit, { id: String(ID) })
        Object.assign(state.receipt!, { ID: ID ?? -1, ReceiptCode: Code || state.receipt!.ReceiptCode })
        state.stored = contentOf()
      },
    })
    if (!made) return undefined
    const isWhole = await sendPhotos()
    if (hasLeft()) return void renewScreen()
    // A line that is bad still: the code comes when it is better.
    if (!made.Code && !(await attempt(renew().then(() => true)))) void renewScreen()
    return isWhole
  }

  /** Answers whether the server has taken it, with all photos that still waited. */
  async function save(action: string, done?: string, once?: Once<FleetReply>): Promise<boolean> {
    if (!(await change(action, kind.item(state.receipt!), { done, once }))) return false
    state.stored = contentOf()
    return sendPhotos()
  }

  /** Answers whether it is gone. `removed` is said then. */
  async function remove(message: string, removed: string): Promise<boolean> {
    if (!(await dialogService.confirm({ title: 'Thông báo', message, takesAway: true }))) return false
    const { ID } = state.receipt!
    async function find() {
      const answer = await attempt(kind.ask(ID))
      return answer && (answer.Error ? {} : null)
    }
    const once = { subject: `delete ${visit.state} ${ID}`, sent: ID, find }
    if (!(await kind.act('delete', kind.item(state.receipt!, true), { once }))) return false
    loading.show({ template: removed })
    return true
  }

  return {
    receipt: toRef(state, 'receipt'),
    isNew,
    isEdited,
    owner,
    waiting,
    load,
    renew,
    sendPhotos,
    create,
    save,
    remove,
  }
}
