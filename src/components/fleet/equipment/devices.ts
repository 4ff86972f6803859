/*
 * Asks the driver for one device in a popup and hands back a finished line, leaving the line
 * passed in untouched. A reactive form is filled from that line and the offered lists, the popup
 * edits it, and the main button checks the entries before it builds a new line from them. Storing
 * the result is left to the caller.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { EquipmentLine } from '@/records/fleet-requests'
import { dialogService } from '@/services/dialogs/dialog.service'
import { hasValue } from '@/services/values'
import DevicePopup from './device.popup.vue'

export interface DeviceGroup {
  ID: number
  GroupName: string
}
export interface Device {
  ID: number
  EquipmentName: string
  GroupOfEquipmentID: number
  IsDisabled?: boolean | null
}
interface Condition {
  ID: string
  Code: string
}

/** The lists from which a device is chosen. */
export interface DeviceOffers {
  groups: DeviceGroup[]
  devices: Device[]
  conditions: Condition[]
}

/** The entries of the form: a copy of the line, which changes only when the driver accepts the form. */
export interface DeviceForm extends Pick<EquipmentLine, 'SerialNumber' | 'Position' | 'BaseValue' | 'CurrentValue'> {
  group: SelectOptions<DeviceGroup>
  device: SelectOptions<Device>
  condition: SelectOptions<Condition>
}

/** The device of an existing line stays chosen, even if it is no longer offered. */
function formOf({ groups, devices, conditions }: DeviceOffers, line?: EquipmentLine): DeviceForm {
  // The defaults apply to undefined only. The two distances get none, so that a new device starts
  // without them and refusalOf can ask for both.
  const { SerialNumber = '', Position = '', BaseValue, CurrentValue } = line ?? {}
  const group = line && { ID: line.GroupOfEquipmentID, GroupName: line.GroupOfEquipmentName }
  const device = line && {
    ID: line.EquipmentTypeID,
    EquipmentName: line.EquipmentTypeName,
    GroupOfEquipmentID: line.GroupOfEquipmentID,
  }
  // Without the hasValue check, a line whose status is null would get the ID "null", count as
  // chosen and pass the check in refusalOf. String() makes the ID comparable with those in the
  // list, which are text.
  const condition =
    line && hasValue(line.EquipmentStatusID)
      ? { ID: String(line.EquipmentStatusID), Code: line.EquipmentStatusName }
      : undefined
  // The form needs a name here because onSelect and the data getter below refer to it. Both run
  // only later, and reading through the reactive object lets the list of devices follow the chosen
  // group.
  const form: DeviceForm = reactive({
    group: {
      ...selectOne('Loại thiết bị', 'GroupName', 'ID', groups, group),
      onSelect([chosen]: DeviceGroup[]) {
        // Choosing group 2 while a device of group 1 is selected empties the selection, so the
        // driver must choose again. Choosing the same group again keeps the device.
        form.device.lstSelected = form.device.lstSelected.filter(row => row.GroupOfEquipmentID === chosen.ID)
      },
    },
    device: {
      ...selectOne('Thiết bị', 'EquipmentName', 'ID', [], device),
      // Takes the place of the empty list given to selectOne. Without a chosen group the
      // comparison is with undefined, and no device is offered.
      get data() {
        const [chosen] = form.group.lstSelected
        return devices.filter(row => !row.IsDisabled && row.GroupOfEquipmentID === chosen?.ID)
      },
    },
    condition: selectOne('Tình trạng', 'Code', 'ID', conditions, condition),
    SerialNumber,
    Position,
    BaseValue,
    CurrentValue,
  })
  return form
}

/**
 * Zero is a valid distance, so a plain test for falsy values would wrongly refuse a new device at
 * 0 km.
 */
const isMissing = (value?: number | null) => value === null || value === undefined

/**
 * Gives the first refusal only, or undefined if the form is complete. The comparison of the
 * distances must stay last, since it relies on both being present. Equal values pass: 130000
 * against 120000 is refused, 130000 against 130000 is not.
 */
function refusalOf({ group, device, condition, BaseValue, CurrentValue }: DeviceForm): string | undefined {
  if (!group.lstSelected.length) return 'Vui lòng chọn loại thiết bị.'
  if (!device.lstSelected.length) return 'Vui lòng chọn thiết bị.'
  if (!condition.lstSelected.length) return 'Vui lòng chọn tình trạng của thiết bị.'
  if (isMissing(BaseValue)) return 'Vui lòng nhập số KM ban đầu.'
  if (isMissing(CurrentValue)) return 'Vui lòng nhập số KM hiện tại.'
  if (BaseValue! > CurrentValue!) return 'Số KM ban đầu không được lớn hơn số KM hiện tại.'
}

/** Asks for a new device, or for changes to the device of a line. Undefined: the user closed the form. */
export async function askDevice(offers: DeviceOffers, line?: EquipmentLine): Promise<EquipmentLine | undefined> {
  const form = formOf(offers, line)
  function take(): EquipmentLine | false {
    const refusal = refusalOf(form)
    if (refusal) return dialogService.deny(refusal)
    // The casts hold because refusalOf has just made sure that each of the three selections has a
    // row.
    const [group, device, condition] = [form.group, form.device, form.condition].map(
      ({ lstSelected: [row] }) => row,
    ) as [DeviceGroup, Device, Condition]
    const { SerialNumber, Position, BaseValue, CurrentValue } = form
    // The old line is spread first, so fields that the form does not know survive an edit while
    // the entries replace the rest. For a new device there is no line, and the spread adds
    // nothing.
    return {
      ...line,
      EquipmentTypeID: device.ID,
      EquipmentTypeName: device.EquipmentName,
      GroupOfEquipmentID: group.ID,
      GroupOfEquipmentName: group.GroupName,
      EquipmentStatusID: condition.ID,
      EquipmentStatusName: condition.Code,
      SerialNumber,
      Position,
      BaseValue,
      CurrentValue,
    }
  }
  // The cancel button has no handler and so yields no line; only take supplies one.
  const popup = dialogService.popup({
    title: line ? 'Chi tiết thiết bị' : 'Thêm thiết bị',
    body: DevicePopup,
    popupdata: form,
    buttons: [{ text: 'HUỶ BỎ' }, { text: line ? 'CHỈNH SỬA' : 'THÊM MỚI', main: true, onTap: take }],
  })
  return (await popup.closed) as EquipmentLine | undefined
}
