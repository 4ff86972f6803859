/*
 * Backs the form of one fuel receipt, whether it is being requested, corrected or completed with
 * what was filled. At the end of the setup, start loads the choice lists and settings and only
 * then the record, whose take and offers hooks fill in the defaults of a new receipt. The rules of
 * the form are computed from the receipt, the settings and the chosen station, and the same rules
 * decide which entries are sent. Saving first looks for a refusal and then creates, completes or
 * edits.
 */
import { computed, reactive, ref } from 'vue'
import type { FuelReceipt } from '@/records/fuel'
import type { Once } from '@/services/api/once'
import { attempt, unrefused } from '@/services/api/read'
import { dates, toDate } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { changedIn } from '@/trips/made'
import { closeForm, useDocuments } from '../receipts/documents'
import type { FleetReply } from '../receipts/fleet-requests'
import { documentPhotos } from '../receipts/receipt-photos'
import { holds } from '../receipts/take-over'
import { useRecord } from '../receipts/use-record'
import FuelCreatedPopup from './fuel-created.popup.vue'
import { refusalOf } from './fuel-checks'
import { fuelChoices } from './fuel-choices'
import { fuelForm, isFill, type FuelForm } from './fuel-fields'
import { actOnFuel, askForFuel, listFuel, openAt } from './fuel-receipts'

/** The form of a receipt for fuel, in which the driver makes a request, corrects it, and enters what he has filled. */
export function useFuelReceipt() {
  const { value: settings, ready } = useSysSetting()
  const { data: tenant } = settingService

  // These callbacks reach record, form and formOf, which are declared further down. They may run
  // only once the setup has passed those declarations; an immediate call would throw.
  const choices = fuelChoices({
    receipt: () => record.receipt.value,
    isStarred: field => !!form.value?.rules[field].starred,
    hasPlaces: receipt => formOf(receipt).rules.Location.shown,
  })
  const { station, place, fuel, vehicle } = choices
  // One empty list among the three is enough. Places are left out of the check.
  const isMissingList = () => ![station, fuel, vehicle].every(({ data }) => data.length)
  /**
   * Set when the receipt is loaded, because a change of vehicle also empties the list of fuels until the new ones
   * arrive.
   */
  const beganLacking = ref(false)
  // The rules depend on the station selected at the moment of the call, so the same receipt can
  // give another form after a change of station.
  const formOf = (receipt: FuelReceipt) =>
    fuelForm({ receipt, settings: settings.value, tenant, station: station.lstSelected[0] })

  // Spreading false adds nothing, so a field that is not shown is absent from the entries instead
  // of being present with an old value.
  function entries(receipt: FuelReceipt): Partial<FuelReceipt> {
    const { VehicleID, SupplierID, MaterialID, QuantityRequest, Amount, InvoiceNo, DriverNote } = receipt
    const { shown, rules } = formOf(receipt)
    const { total, amountRequest, amount, invoice } = shown
    // The server works out the amount that no field asks for.
    const asksAmount = [total, amountRequest, amount].some(({ shown }) => shown)
    return {
      ...(rules.VehicleNo.shown && { VehicleID }),
      ...(rules.FuelStation.shown && { SupplierID }),
      ...(rules.Fuel.shown && { MaterialID }),
      // Where an amount is asked for in its place, the server works it out.
      ...((isFill(receipt) || shown.quantityRequest.shown) && { QuantityRequest }),
      ...(invoice.shown && { InvoiceNo }),
      ...(rules.DriverNote.shown && { DriverNote }),
      ...(asksAmount && { Amount }),
    }
  }

  const record = useRecord<FuelReceipt>({
    actions: { add: 'add', edit: 'edit' },
    openAt,
    entries,
    load: askForFuel,
    async offers(receipt) {
      await choices.offers(receipt)
      if (receipt.ID > 0) return
      // Read after the await above, when the offers for this receipt have been handled. With an
      // empty list the new receipt has no fuel.
      receipt.MaterialID = fuel.data[0]?.ID
      beganLacking.value = isMissingList()
    },
    take(receipt) {
      // Written as a negation so that a missing ID also counts as new; undefined <= 0 would be
      // false.
      const isNew = !(receipt.ID > 0)
      const filledAt = isNew ? new Date() : toDate(receipt.DateMaterial)
      return {
        ...receipt,
        ...(isNew && { SupplierID: station.data[0]?.ID, VehicleID: vehicle.data[0]?.ID }),
        ...(isFill(receipt) && !receipt.IsMobileInputFuelByAmount && { Quantity: receipt.QuantityRequest }),
        ...(formOf(receipt).rules.DateMaterial.shown && {
          DateMaterial: filledAt && dates.getDateHMS(filledAt).toISOString(),
        }),
        ...(!isNew && { confirmPassword: '' }),
      }
    },
    // The selected rows travel along with the IDs. Without a selected place, the location that the
    // receipt already had is kept.
    item: receipt => ({
      ...receipt,
      SupplierLocationID: place.lstSelected[0]?.LocationID ?? receipt.SupplierLocationID,
      itemSupplier: station.lstSelected[0],
      itemSupplierLocation: place.lstSelected[0],
      itemMaterial: fuel.lstSelected[0],
      itemVehicle: vehicle.lstSelected[0],
    }),
    act: actOnFuel,
    listed: listFuel,
    photos: id => ({ ...documentPhotos(id), asItIs: true }),
  })
  const { receipt, isNew } = record
  // The sendPhotos declared below takes the place of the record's own, so that photos sent at a
  // later attempt still lead to the popup about the created receipt.
  const documents = useDocuments({ ...record, sendPhotos })
  const form = computed((): FuelForm | undefined => receipt.value && formOf(receipt.value))
  const fills = computed(() => !!receipt.value && isFill(receipt.value))
  const isEdited = computed(() => record.isEdited.value || documents.isChanged)

  async function start() {
    // The order matters: take reads the first station and vehicle, and formOf reads the settings.
    // If this attempt yields nothing, no record is loaded.
    if (await attempt(Promise.all([choices.load(), ready]), dialogService.alertErr)) await record.load()
  }

  const refusal = () =>
    refusalOf({
      receipt: receipt.value!,
      settings: settings.value,
      tenant,
      station: station.lstSelected[0],
      fuel: fuel.lstSelected[0],
      vehicle: vehicle.lstSelected[0],
      place: place.lstSelected[0],
      photos: documents.photos.length,
    })

  async function save() {
    // A refusal may only mean that the photos are not known yet. It is therefore worked out again
    // after the wait, while a receipt without a refusal is not held up.
    if (refusal() && !(await documents.areKnown())) return
    const why = refusal()
    if (why) return dialogService.tell(why)
    // Being new is tested before being filled, so a receipt without an ID is created whatever
    // isFill says of it.
    if (isNew.value) return create()
    if (fills.value) return complete()
    if (!(await record.save('edit', done))) return
    documents.saved()
    await attempt(record.renew())
  }

  async function create() {
    // Noted beforehand, because the list of waiting photos may have changed once the create has
    // finished.
    const hasPhotos = record.waiting.list.length > 0
    if ((await record.create()) && hasPhotos) await tellCreated()
  }

  /** Sends photos that failed to go out when the receipt was created. */
  async function sendPhotos() {
    const areSent = await record.sendPhotos()
    if (areSent) await tellCreated()
    return areSent
  }

  async function tellCreated() {
    // The popup shows the code and the names that the server has filled in, and no later changes of the form. They are
    // there already if the receipt had to be read for its code.
    if (!record.storedReceipt().SupplierName) await attempt(record.renew())
    const { IsFullFuel } = form.value!.rules
    dialogService.popup({
      title: 'TẠO PHIẾU THÀNH CÔNG',
      body: FuelCreatedPopup,
      popupdata: { receipt: record.storedReceipt(), showsFull: IsFullFuel.shown },
      buttons: [
        { text: 'Đóng', onTap: () => closeForm(record.isEdited.value, list) },
        { text: 'Chỉnh sửa', main: true },
      ],
    })
  }

  async function complete() {
    const { ID, Quantity, KMEnd } = receipt.value!
    const once: Once<FleetReply, Partial<FuelReceipt>> = {
      subject: `fuel ${ID}`,
      sent: { ...entries(receipt.value!), Quantity, KMEnd },
      // Looks for the outcome when the reply was lost: the receipt is read again and compared with
      // the entries that were sent.
      find: lost =>
        changedIn({
          load: () => askForFuel(ID).then(unrefused),
          // A receipt still to be filled gives undefined, the same as before, and so counts as
          // unchanged.
          part: now => (isFill(now) ? undefined : now),
          before: undefined,
          isMade: filled => holds(filled, lost),
        })(),
    }
    if (await record.save('complete', done, once)) backTo(list)
  }

  async function remove() {
    if (await record.remove('Bạn có chắc muốn xóa phiếu dầu này ?', done)) backTo(list)
  }

  // Comes last, when everything that the loading reaches has been assigned.
  void start()
  return reactive({
    receipt,
    station,
    place,
    fuel,
    vehicle,
    form,
    fills,
    isNew,
    isEdited,
    documents,
    heading: computed(() =>
      isNew.value ? 'TẠO MỚI PHIẾU DẦU' : fills.value ? 'XEM PHIẾU DẦU' : 'CHỈNH SỬA PHIẾU DẦU',
    ),
    /** No request can be made, because stations, fuels or vehicles are missing. */
    isLacking: computed(() => isNew.value && beganLacking.value && isMissingList()),
    save,
    remove,
    // The first argument is true for a new receipt even if nothing has been entered.
    close: () => closeForm(isNew.value || isEdited.value || documents.isUnsent, list),
  })
}

const list = 'driverFuelRequest'
const done = 'Thao tác thành công !!!'
