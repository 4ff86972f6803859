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
import { ifOffered } from '@/trips/if-offered'
import { ticketPhotos } from './cost-photos'
import { costedTrips } from './costed-trips'
import { useCostedTrip } from './use-costed-trip'
import StationFeePopup from './station-fee.popup.vue'

interface Station {
  ID: number
  Name: string
}

/** The driver's entries for a fee. */
export interface FeeForm {
  station: SelectOptions<Station>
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

  const filledIn = () => ({
    LocationID: form.station.lstSelected[0].ID,
    Price: form.cost,
    Quantity: form.tickets,
    Note: form.note,
  })

  const once = paidOnce({
    subject: () => `toll fees of ${costed.ID}`,
    rows: () => fees.value,
    load: costed.load,
    by: ['LocationID', 'Price', 'Quantity', 'Note'],
  })

  async function ask(save: () => Promise<object | undefined>) {
    async function take() {
      const message = missing()
      return message ? dialogService.deny(message, 'Cảnh báo') : !!(await save())
    }
    const buttons = [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: take }]
    if (await dialogService.popup({ title: 'Phí trạm', body: StationFeePopup, popupdata: form, buttons }).closed)
      await costed.reload()
  }

  const isLocked = () => !!costed.trip && !!kind.feesLocked(costed.trip)
  /** The office may have closed the fees meanwhile. */
  const ifOpen = (StationItem: object) =>
    ifOffered(async () => {
      await costed.load()
      return !isLocked() && { StationItem }
    })

  /** Changes a fee. A repeated post does no harm, so it needs no `once`. */
  function change(ID: number) {
    const item = { ID, ...filledIn() }
    return kind.act(costed.trip!, 'editstationmanual', form.onlyNote ? { StationItem: item } : ifOpen(item))
  }

  async function addStation() {
    const stations = await read<Station[]>(App_Station_List, {})
    if (stations === undefined) return
    Object.assign(form.station, { data: stations ?? [], lstSelected: stations?.slice(0, 1) ?? [], isDisabled: false })
    form.onlyNote = false
    await ask(() =>
      kind.act(costed.trip!, 'addstationmanual', ifOpen(filledIn()), {
        once: once.adds(filledIn(), ({ ID }) => change(ID)),
      }),
    )
  }

  async function edit(fee: StationFee, onlyNote: boolean) {
    // The fee's station stays chosen, even if it is no longer in the list.
    const station = known.find(({ ID }) => ID === fee.LocationID) ?? {
      ID: fee.LocationID,
      Name: fee.LocationName ?? '',
    }
    Object.assign(form.station, { data: known, lstSelected: [station], isDisabled: onlyNote })
    Object.assign(form, { cost: fee.Price ?? null, tickets: fee.Quantity ?? null, note: fee.Note ?? '', onlyNote })
    await ask(() => change(fee.ID))
  }

  async function remove({ ID }: StationFee) {
    if (
      !(await dialogService.confirm({
        title: 'Thông báo',
        message: 'Bạn có muốn xóa phí trạm này không ?',
        takesAway: true,
      }))
    )
      return
    const how = { once: once.removes({ ID }) }
    if (await kind.act(costed.trip!, 'deletestationmanual', ifOpen({ ID }), how)) await costed.reload()
  }

  async function onFunctionStation(fee: StationFee) {
    if (fee.IsAuto) return dialogService.tell('Phí trạm tạo tự động, không được phép thao tác!')
    const buttons = [
      { text: 'Xóa', takesAway: true, onTap: () => remove },
      { text: 'Chỉnh sửa', main: true, onTap: () => edit },
    ]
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
    onEditNoteStation: (fee: StationFee) => edit(fee, true),
    showImages: (fee: StationFee) =>
      showPhotos(photosOf(fee), { title: 'Danh sách hình', empty: 'Không có hình ảnh nào' }),
    addImages: (fee: StationFee) => addPhotos(photosOf(fee)),
  })
}
