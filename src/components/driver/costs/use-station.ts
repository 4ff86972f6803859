/*
 * Lists the toll fees of a trip and lets the driver add, change and delete them. Adding and
 * editing share one form: each prepares it and hands `ask` a save function, which runs when the
 * driver taps the save button. Once the popup closes with success, the trip is loaded again, and
 * the list and total follow from it. Changes to an existing fee are built on the fees loaded at
 * that moment, so that a lock set meanwhile is noticed.
 */
import { computed, reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { addPhotos } from '@/flows/photos/add-photos'
import { showPhotos } from '@/flows/photos/use-photos'
import type { StationFee } from '@/records/costs'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { sum } from '@/services/values'
import { paidOnce } from '@/trips/costs/add-once'
import { asSeen, tollFees, type FeeEntries } from '@/trips/costs/as-seen'
import { ticketPhotos } from './cost-photos'
import { costedTrips } from './costed-trips'
import { useCostedTrip } from './use-costed-trip'
import StationFeePopup from './station-fee.popup.vue'

/**
 * The ID goes out as a fee's LocationID. An entry can also be made from a fee itself, when the
 * list lacks its station.
 */
interface Station {
  ID: number
  Name: string
}

/** The driver's entries for a fee. */
export interface FeeForm {
  station: SelectOptions<Station>
  /**
   * Null means that nothing was entered, which `missing` reports. A cost of 0 is accepted, while 0
   * tickets are refused.
   */
  cost: number | null
  tickets: number | null
  note: string
  /** Only the note can still be changed: the office has closed the fees. */
  onlyNote: boolean
}

/** The toll fees of a trip. */
export function useStation(variant: 'DI' | 'CO') {
  const kind = costedTrips[variant]
  const { App_Station_List } = apiService.url.DOD
  /** The stations for changes to a fee. For a new fee the list is loaded again. */
  let known: Station[] = []
  // The trip isn't set before `known` is filled, so whoever edits a listed fee finds the stations
  // there.
  const costed = useCostedTrip(
    kind,
    apiService
      .call<Station[] | undefined>({ url: App_Station_List, data: {} })
      .then(rows => (known = unrefused(rows) ?? [])),
  )
  const fees = computed(() => costed.trip?.ListStation ?? [])

  /** The entries stay for the next fee, because tickets of the same road are much alike. */
  const form: FeeForm = reactive({
    station: selectOne<Station>('Chọn trạm', 'Name', 'ID'),
    cost: null,
    tickets: 1,
    note: '',
    onlyNote: false,
  })

  function missing(): string | undefined {
    if (!form.station.lstSelected.length) return 'Vui lòng chọn trạm.'
    if (form.cost === null) return 'Vui lòng nhập phí.'
    if (form.tickets === null) return 'Vui lòng nhập số lượng vé.'
    return form.tickets <= 0 ? 'Vui lòng nhập số lượng vé lớn hơn 0.' : undefined
  }

  // Needs a chosen station, or the first line throws. For full entries `missing` sees to that, and
  // for a note alone `show` has chosen one.
  const filledIn = (): FeeEntries => ({
    LocationID: form.station.lstSelected[0].ID,
    Price: form.cost,
    Quantity: form.tickets,
    Note: form.note,
  })

  const feesNow = () => costed.load().then(() => fees.value)
  const paid = paidOnce(tollFees, { subject: () => `toll fees of ${costed.ID}`, load: feesNow })

  // The save button yields true only if the entries are complete and the post gave a result.
  // Cancelling yields nothing, so no reload follows.
  async function ask(save: () => Promise<object | undefined>) {
    async function take() {
      // Whoever may only write a note can't fill in what an automatic fee lacks.
      const message = form.onlyNote ? undefined : missing()
      return message ? dialogService.deny(message, 'Cảnh báo') : !!(await save())
    }
    const buttons = [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: take }]
    if (await dialogService.popup({ title: 'Phí trạm', body: StationFeePopup, popupdata: form, buttons }).closed)
      await costed.reload()
  }

  const isLocked = () => !!costed.trip && !!kind.feesLocked(costed.trip)
  /** The fees that can be changed. The office may have closed them meanwhile. */
  const openFees = async () => {
    // The load must come first, because `isLocked` reads the trip that it brings. If the fees are
    // closed, the empty list means that no fee is found to change.
    const now = await feesNow()
    return isLocked() ? [] : now
  }
  const changed = (ID: number) => ({ StationItem: { ID, ...filledIn() } })

  async function addStation() {
    const stations = await read<Station[]>(App_Station_List, {})
    if (stations === undefined) return
    // An edit for the note alone leaves the station disabled, so this is undone here, as is
    // `onlyNote` below. The first station of the new list is preselected; a null list leaves none.
    Object.assign(form.station, { data: stations ?? [], lstSelected: stations?.slice(0, 1) ?? [], isDisabled: false })
    form.onlyNote = false
    // As a function it asks for the lock when it is called, not when the driver taps.
    const fields = () => !isLocked() && { StationItem: filledIn() }
    const amend = ({ ID }: StationFee) => kind.act(costed.trip!, 'editstationmanual', changed(ID))
    await ask(() => {
      const { body, once } = paid.adds(filledIn(), fields, amend)
      return kind.act(costed.trip!, 'addstationmanual', body, { once })
    })
  }

  async function edit(fee: StationFee, onlyNote: boolean) {
    Object.assign(form.station, { data: known, isDisabled: onlyNote })
    form.onlyNote = onlyNote
    // Fills the form before `filledIn` is handed on below, which reads the station chosen here.
    show(fee)
    // A note may still be changed after the fees are closed, so that edit loads with `feesNow`,
    // which ignores the lock.
    const ifSeen = asSeen(tollFees, [fee], onlyNote ? feesNow : openFees, { entered: filledIn, show })
    // A repeated post does no harm, so it needs no `once`.
    const fields = ifSeen(() => changed(fee.ID))
    await ask(() => kind.act(costed.trip!, 'editstationmanual', fields))
  }

  function show({ LocationID: ID, LocationName: Name = '', Price, Quantity, Note }: StationFee) {
    // The fee's station stays chosen, even if it is no longer in the list.
    form.station.lstSelected = [known.find(station => station.ID === ID) ?? { ID, Name }]
    // Missing values become null rather than a default, so `missing` asks for them before a full
    // edit is saved.
    Object.assign(form, { cost: Price ?? null, tickets: Quantity ?? null, note: Note ?? '' })
  }

  async function remove(fee: StationFee) {
    if (
      !(await dialogService.confirm({
        title: 'Thông báo',
        message: 'Bạn có muốn xóa phí trạm này không ?',
        takesAway: true,
      }))
    )
      return
    const fields = asSeen(tollFees, [fee], openFees)(([{ ID }]) => ({ StationItem: { ID } }))
    if (await kind.act(costed.trip!, 'deletestationmanual', fields, { once: paid.removes(fee) })) await costed.reload()
  }

  async function onFunctionStation(fee: StationFee) {
    if (fee.IsAuto) return dialogService.tell('Phí trạm tạo tự động, không được phép thao tác!')
    const buttons = [
      { text: 'Xóa', takesAway: true, onTap: () => remove },
      { text: 'Chỉnh sửa', main: true, onTap: () => edit },
    ]
    // The buttons return `remove` or `edit` without running it. The chosen one comes out of
    // `closed` and runs only after this popup is gone; closing it without a choice runs nothing.
    const next = (await dialogService.popup({ title: 'Chọn thao tác', buttons, closeMark: true }).closed) as
      typeof edit | undefined
    await next?.(fee, false)
  }

  const photosOf = (fee: StationFee) => ticketPhotos(kind, costed.trip!, fee)

  return reactive({
    costed,
    fees,
    addStation,
    onFunctionStation,
    isLocked: computed(isLocked),
    total: computed(() => sum(fees.value, 'Price')),
    // Goes straight to `edit`, past the check for automatic fees, whose notes can thus be written
    // too.
    onEditNoteStation: (fee: StationFee) => edit(fee, true),
    showImages: (fee: StationFee) =>
      showPhotos(photosOf(fee), { title: 'Danh sách hình', empty: 'Không có hình ảnh nào' }),
    addImages: (fee: StationFee) => addPhotos(photosOf(fee)),
  })
}
