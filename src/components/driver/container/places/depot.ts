/*
 * Lets the driver move a container to another depot in a popup of three dependent fields: kind of
 * place, shipping line and depot. The carrier list is read first, because the form starts on the
 * depots of the container's own line. A choice above the depot field loads the depots anew, and
 * saving posts the depot that is selected at that moment. The stop is reloaded only after an
 * accepted post.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { stopKind } from '@/records/container'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'
import type { StopContainer } from '../stop/containers'
import DepotPopup from './depot.popup.vue'
import type { Depot } from './port'

const { DOD } = apiService.url

interface Kind {
  ID: number
  Name: string
}
const ofLine: Kind = { ID: 2, Name: 'Bãi cont theo hãng tàu' }
const kinds: Kind[] = [{ ID: 1, Name: 'Bãi xe' }, ofLine, { ID: 3, Name: 'Kho' }]

interface ShippingLine {
  CUSPartnerID: number
  PartnerName: string
}

export interface DepotForm {
  kind: SelectOptions<Kind>
  /** Asked for only if the yards of shipping lines are listed. */
  line: SelectOptions<ShippingLine>
  depot: SelectOptions<Depot>
  isByLine: boolean
  isLoading: boolean
}

/** Changes the depot from which a container is taken, or the one to which it is returned. */
export async function editLocation(session: AtContainerStop, container: StopContainer) {
  const lines = await read<ShippingLine[]>(DOD.Mobile_Container_ListCarrier, { customerID: container.CustomerID })
  // Undefined means that the list did not come, so no form opens. A null answer passes and counts
  // as an empty list.
  if (lines === undefined) return
  const takes = session.stop.isCheck === stopKind.takeEmpty
  const form = depotForm(session, container, lines ?? [])
  async function save() {
    const {
      isByLine,
      line: {
        lstSelected: [line],
      },
      depot: {
        lstSelected: [depot],
      },
    } = form
    // The kind of stop picks taking or returning, the kind of depot the suffix: returning to a
    // line's depot gives `depotreturn_carrier`.
    const action = takes
      ? isByLine
        ? 'depotget_carrier'
        : 'depotget'
      : isByLine
        ? 'depotreturn_carrier'
        : 'depotreturn'
    const { ID: OPSContainerID, SYSServiceOfOrderID: ServiceOfOrderID, CustomerID } = container
    const fields = {
      OPSContainerID,
      LocationID: depot.LocationID,
      IsLocationOrder: true,
      ServiceOfOrderID,
      CustomerID,
      ...(isByLine && { PartnerID: line.CUSPartnerID }),
    }
    // Posting the same place twice changes nothing.
    return (await actOnContainer(session.trip, action, fields)) ?? false
  }
  const saved = await dialogService.popup({
    title: `Đổi nơi ${takes ? 'lấy' : 'trả'} container (Đơn hàng)`,
    body: DepotPopup,
    popupdata: form,
    buttons: [
      { text: 'Hủy Bỏ' },
      { text: 'Lưu', main: true, disabled: () => !form.depot.lstSelected.length, onTap: save },
    ],
  }).closed
  if (saved) await session.reload()
}

function depotForm({ stop }: AtContainerStop, container: StopContainer, lines: ShippingLine[]): DepotForm {
  // Falls back to the first line if the container's own is not listed, and is undefined when there
  // are no lines at all.
  const ownLine = () => lines.find(({ CUSPartnerID }) => CUSPartnerID === container.CUSPartnerID) ?? lines[0]
  const form: DepotForm = reactive({
    kind: {
      ...selectOne('Loại điểm', 'Name', 'ID', kinds, ofLine),
      onSelect: chooseKind,
    },
    line: {
      ...selectOne('Hãng tàu', 'PartnerName', 'CUSPartnerID', lines, ownLine()),
      onSelect: () => void load(),
    },
    depot: {
      ...selectOne<Depot>('Tên điểm', 'LocationName', 'LocationID'),
      mayOpen,
    },
    isByLine: true,
    isLoading: false,
  })
  let loads = 0
  let isMissing = false

  function chooseKind([kind]: Kind[]) {
    form.isByLine = kind.ID === ofLine.ID
    // Coming back to the yards of lines drops a line chosen earlier and selects the container's
    // own again, or none if the list is empty.
    if (form.isByLine) form.line.lstSelected = when(ownLine(), ownLine())
    void load()
  }

  /**
   * The depots depend on the choices above them. Depots of an earlier choice disappear at once, and a late answer for
   * it is dropped.
   */
  async function load({ chooses = true } = {}) {
    // Counts up before the early return below, so that even a choice without a line makes pending
    // answers stale.
    const asked = ++loads
    const isCurrent = () => asked === loads
    Object.assign(form.depot, { data: [], lstSelected: [] })
    const [line] = form.line.lstSelected
    form.isLoading = !form.isByLine || !!line
    if (!form.isLoading) return dialogService.tell('Vui lòng chọn hãng tàu trước.')
    const filter = {
      ActionTypeID: form.kind.lstSelected[0].ID,
      CustomerID: container.CustomerID,
      OPSContainerID: container.ID,
      LocationID: stop.ID,
      ...(form.isByLine && { PartnerID: line.CUSPartnerID }),
    }
    const failed = (error: unknown) => isCurrent() && dialogService.alertErr(error, true)
    const depots = await read<Depot[]>(DOD.Mobile_Container_ListLocationDepot, { filter }, { quiet: true, failed })
    // A stale answer must leave `isLoading` alone, as it belongs to the newer request.
    if (!isCurrent()) return
    form.isLoading = false
    isMissing = depots === undefined
    // After a choice the first depot is preselected, which enables saving; on opening and on a
    // retry the driver picks one himself.
    Object.assign(form.depot, { data: depots ?? [], lstSelected: chooses ? (depots ?? []).slice(0, 1) : [] })
  }

  /** If the depots did not load, a tap on the field asks for them again. */
  function mayOpen() {
    // `load` sets `isLoading` before its first await, so the tap that starts a retry returns false
    // and the list opens only on a later tap.
    if (isMissing) void load({ chooses: false })
    return !form.isLoading
  }

  if (form.line.lstSelected.length) void load({ chooses: false })
  return form
}
