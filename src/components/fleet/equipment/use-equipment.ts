/*
 * Holds the state and actions of a driver's request for devices from the stock. The lists to
 * choose from are loaded first and the record after them, because a record without a vehicle or
 * stock takes the first row of each list. Edits to the lines go through a popup and then through
 * one gate that rejects them on an approved request. Nothing reaches the server until the driver
 * confirms or removes the request.
 */
import { computed, reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { EquipmentLine, EquipmentRequest } from '@/records/fleet-requests'
import { fleetStatus } from '@/records/receipts'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { wrapped, write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, goState } from '@/services/navigation'
import { askForRecord, listRequests, openAt, tellChanged, type FleetReply } from '../receipts/fleet-requests'
import { followLine } from '../receipts/take-over'
import { useRecord } from '../receipts/use-record'
import { askDevice, type Device, type DeviceGroup, type DeviceOffers } from './devices'

const { DOD } = apiService.url
const list = 'driverFleetRequest'
const done = 'Thao tác thành công !!!'

interface Vehicle {
  ID: number
  Code: string
}
interface Stock {
  ID: number
  StockName: string
}

/**
 * A null reply or one without Data counts as an empty list, so callers need no check of their own.
 */
const rowsOf = async <Row>(url: string) =>
  unrefused(await apiService.call<{ Data?: Row[] | null } | null>({ url, data: {} }))?.Data ?? []
/**
 * The server sends an object with the IDs as keys. Its entries are pairs of ID and name, which
 * makes the IDs text even where they look like numbers.
 */
const conditionNames = async () =>
  Object.entries(
    unrefused(await apiService.call<Record<string, string> | null>({ url: DOD.ListEquipmentStatus, data: {} })) ?? {},
  )

/** The form of a driver's request for devices from the stock. */
export function useEquipment() {
  /** If the row that the record names is gone, nothing is selected, and the driver chooses again. */
  function picker<Row extends { ID: number }>(title: string, text: keyof Row, field: 'VehicleID' | 'StockID') {
    // The members refer to isReadOnly and record, which are declared further down. That works
    // because they are evaluated on reading, after this function has set both up.
    const options = reactive({
      ...selectOne<Row>(title, text, 'ID'),
      isDisabled: computed((): boolean => isReadOnly.value),
      // The selection is not stored but derived from the record's field, so the two cannot drift
      // apart when the record is loaded or replaced.
      get lstSelected(): Row[] {
        return options.data.filter(({ ID }) => ID === record.receipt.value![field])
      },
      // Expects a row: an empty selection cannot be written back through here.
      set lstSelected([row]: Row[]) {
        record.receipt.value![field] = row.ID
      },
    }) as SelectOptions<Row>
    return options
  }
  const vehicle = picker<Vehicle>('Số xe / Số Romooc', 'Code', 'VehicleID')
  const stock = picker<Stock>('Kho phụ tùng thiết bị', 'StockName', 'StockID')
  // Stays one and the same object: start fills it in place, and add and open pass it on to the
  // popup.
  const offers: DeviceOffers = { groups: [], devices: [], conditions: [] }

  const record = useRecord<EquipmentRequest>({
    actions: { add: 'add', edit: 'edit' },
    openAt,
    entries: ({ VehicleID, StockID, Note, ListDetail }) => ({ VehicleID, StockID, Note, ListDetail }),
    lineID: 'EquipmentTypeID',
    load: async receiptID => {
      const answer = await askForRecord<EquipmentRequest>(DOD.Mobile_Driver_ReceiptExportSuggest_Item, receiptID)
      // A reply that carries no ID gets the one that was asked for.
      return { ...answer, ID: answer.ID ?? receiptID }
    },
    // An ID that is missing, null or not above 0 gives way to the first row of its list, or to
    // undefined if the list is empty, which refusal then reports. ListDetail becomes an array
    // here, and the lines below rely on that.
    take: answer => ({
      ...answer,
      VehicleID: answer.VehicleID! > 0 ? answer.VehicleID : vehicle.data[0]?.ID,
      StockID: answer.StockID! > 0 ? answer.StockID : stock.data[0]?.ID,
      ListDetail: answer.ListDetail ?? [],
    }),
    item: receipt => receipt,
    isReadOnly: ({ ID, StatusID }) => ID > 0 && StatusID === fleetStatus.requestApproved,
    act: (ActionType, item, how) =>
      write<FleetReply>(
        DOD.Mobile_Driver_ReceiptExportSuggest_Action,
        wrapped(item, Item => ({ ActionType, Item })),
        how,
      ),
    listed: receipt => listRequests('TypeOfReceiptTransferSuggest', receipt),
  })
  const { receipt, isNew } = record
  // For a new request the status is not looked at, so the receipt is read only when isNew is
  // false.
  const isReadOnly = computed((): boolean => !isNew.value && receipt.value!.StatusID === fleetStatus.requestApproved)

  async function start() {
    // The order of these calls must match the destructuring below. If one of them fails, none of
    // the lists is used and the record is not loaded.
    const lists = Promise.all([
      conditionNames(),
      rowsOf<Vehicle>(DOD.FLMAsset_List),
      rowsOf<Device>(DOD.ALL_CATEquipmentType),
      rowsOf<DeviceGroup>(DOD.ALL_CATGroupOfEquipment),
      rowsOf<Stock>(DOD.Stock_List),
    ])
    const found = await attempt(lists, dialogService.alertErr)
    if (!found) return
    const [conditions, vehicles, devices, groups, stocks] = found
    Object.assign(offers, { devices, groups, conditions: conditions.map(([ID, Code]) => ({ ID, Code })) })
    vehicle.data = vehicles
    stock.data = stocks
    await record.load()
  }

  const lines = () => receipt.value!.ListDetail!
  /** Takes the lines as a popup leaves them, unless the office has approved the request meanwhile. */
  function keep(ListDetail?: EquipmentLine[]) {
    // Checked after the popup has closed, because the status may have changed while it was open. A
    // missing list, which linesWith may return, is treated like an approval: nothing is stored and
    // the driver is told.
    if (ListDetail && !isReadOnly.value) receipt.value!.ListDetail = ListDetail
    else tellChanged()
  }
  async function add() {
    const line = await askDevice(offers)
    // The lines are read after the wait, so that changes made to them while the popup was open are
    // kept.
    if (line) keep([...lines(), line])
  }
  async function open(line: EquipmentLine) {
    // Set up before the popup opens, and given the function instead of the present array, so that
    // the result can be built from the lines as they are afterwards.
    const linesWith = followLine(line, lines, 'EquipmentTypeID')
    const changed = await askDevice(offers, line)
    if (changed) keep(linesWith(changed))
  }
  async function drop(line: EquipmentLine) {
    const linesWith = followLine(line, lines, 'EquipmentTypeID')
    const message = 'Bạn có chắc muốn xoá thiết bị này ?'
    // Called without a replacement, linesWith leaves the line out.
    if (await dialogService.confirm({ title: 'Thông báo', message, takesAway: true })) keep(linesWith())
  }

  // Looks at the selected rows, not at the IDs: an ID whose row is no longer in the list counts as
  // not chosen.
  function refusal() {
    if (!vehicle.lstSelected.length) return 'Vui lòng chọn số xe / số romooc.'
    if (!stock.lstSelected.length) return 'Vui lòng chọn kho phụ tùng thiết bị.'
    return receipt.value!.ListDetail!.length ? undefined : 'Vui lòng thêm thiết bị cần xuất.'
  }
  async function confirm() {
    const why = refusal()
    if (why) return dialogService.tell(why)
    if (isNew.value) {
      // A new request leads back to the list, while a saved edit goes to the request's own screen.
      // If either gives no success, the driver stays on the form.
      if (await record.create(done)) backTo(list)
    } else if (await record.save('edit', done)) goState('driverFleetRequestDelivery', { id: receipt.value!.ID })
  }
  async function remove() {
    const texts = [
      'Bạn có chắc muốn xóa yêu cầu xuất thiết bị này?',
      'Xóa yêu cầu xuất thiết bị thành công !!!',
    ] as const
    if (await record.remove(...texts)) backTo(list)
  }

  // Not awaited, so the object below is returned before the receipt is there. Members that read
  // the receipt, such as isLacking when a list is empty, may be used only once it has loaded.
  void start()
  return reactive({
    receipt,
    vehicle,
    stock,
    isNew,
    isReadOnly,
    /** The request names no vehicle or no stock, and there is none to choose. */
    isLacking: computed(
      () =>
        (!vehicle.data.length && !(receipt.value!.VehicleID! > 0)) ||
        (!stock.data.length && !(receipt.value!.StockID! > 0)),
    ),
    heading: computed(
      () => `${isNew.value ? 'TẠO MỚI' : isReadOnly.value ? 'XEM' : 'CHỈNH SỬA'} YÊU CẦU XUẤT THIẾT BỊ`,
    ),
    add,
    open,
    drop,
    confirm,
    remove,
  })
}
