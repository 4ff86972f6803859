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
  /** Above 0 only once the server has stored the record. */
  ID: number
  ReceiptCode?: string
  DateReceipt?: ServerDate
}

/** A kind of record, and the server's operations for it. */
interface RecordKind<Answer, Receipt extends FiledRecord> {
  actions: { add: string; edit: string }
  /** Loads a record (-1: a new one), together with the lists that its form offers. */
  ask(id: number): Promise<Answer & ServerReply>
  /** Takes the record out of the answer, for the form to edit, and puts the rest into the form's lists. */
  take(answer: Answer): Receipt
  /** The record for the server, with the form's changes. `isGone`: the record is about to be deleted. */
  item(receipt: Receipt, isGone?: boolean): object
  /** Choices in the form that are not part of the record. */
  chosen?(): unknown
  isReadOnly?(receipt: Receipt): boolean
  /** Copies the fields that the user can't edit from a newer record, without touching what he has typed. */
  follow?(receipt: Receipt, now: Answer): void
  /**
   * Fills in the IDs that the server has given to the lines of a new record. Without them it would add the lines again.
   * Undefined: the IDs could not be read, and the user knows.
   */
  withLineIDs?(item: object): Promise<object | undefined>
  act(action: string, item: object, how?: WriteOptions<FleetReply>): Promise<FleetReply | undefined>
  /** Finds the new record after the answer to its post was lost. */
  findMade(lost: object, sentAt: number): Promise<FleetReply | null | undefined>
  photos?(id: () => number): PhotoOwner
}

/** Loads a record of the fleet for its form, files it with its photos, changes and deletes it. */
export function useRecord<Answer, Receipt extends FiledRecord>(kind: RecordKind<Answer, Receipt>) {
  const visit = useVisit()
  const state = reactive({
    /** Undefined until it is loaded. */
    receipt: undefined,
    /** The content that the server has, to tell whether the form was edited. */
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

  /** Reads the record again, but keeps what the user has typed. */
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
    const known = kind.withLineIDs ? await kind.withLineIDs(item) : item
    return known && kind.act(action, known, how)
  }

  /**
   * Files a new record. True if all its photos were sent, too. Undefined: it was not filed, or the user has left the
   * screen.
   */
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
        // Not every server answers the ID.
        if (ID) renameVisit(visit, { id: String(ID) })
        Object.assign(state.receipt!, { ID: ID ?? -1, ReceiptCode: Code || state.receipt!.ReceiptCode })
        state.stored = contentOf()
      },
    })
    if (!made) return undefined
    const isWhole = await sendPhotos()
    if (hasLeft()) return void renewScreen()
    // If the code can't be read because the connection is still bad, the screen is renewed once it is better.
    if (!made.Code && !(await attempt(renew().then(() => true)))) void renewScreen()
    return isWhole
  }

  /** Saves the record. True if the server has accepted it and all photos that were still waiting. */
  async function save(action: string, done?: string, once?: Once<FleetReply>): Promise<boolean> {
    if (!(await change(action, kind.item(state.receipt!), { done, once }))) return false
    state.stored = contentOf()
    return sendPhotos()
  }

  /** Deletes the record after a question. True if it is gone; the user is then told `removed`. */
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
    /** The record as the server has it. */
    storedReceipt: () => (JSON.parse(state.stored) as [Receipt])[0],
    sendPhotos,
    create,
    save,
    remove,
  }
}
