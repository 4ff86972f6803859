/*
 * Changes where containers are taken, returned or delivered, and leads the driver through the
 * docks by QR code. `move` builds the rule for each kind of place and keeps containers, stop and
 * goods lines in step. At a dock, a check rule first returns the question to confirm, then a
 * loading rule swaps the scan flags from in to out, and the last scan clears the out flag. Where
 * turns are used, the number from the check must still hold on entry.
 */
import { stopKind, type COTOContainer } from '../../src/records/container.ts'
import { placeFields, stands, warehouses, type Place } from '../data/places.ts'
import { turnOf } from '../actions/gates.ts'
import { depots, ports } from '../data/yard-day.ts'
import { atStop, isOpen, refuse, type Asked, type AtStop, type Outcome, type Rules } from './rules.ts'

/** The first shipping line (651) uses all depots, the second one only some. */
const depotsOf = (shippingLine?: number) => (shippingLine === 651 ? depots : depots.slice(1))

/**
 * `PartnerID` matters only for type 2: 651 gets all depots, another value all but the first. A
 * type outside 1 to 4 gives an empty list.
 */
export interface PlaceFilter {
  ActionTypeID: number
  PartnerID?: number
}

/** Where containers can be taken, returned or delivered. */
export const listPlaces = ({ ActionTypeID, PartnerID }: PlaceFilter): Place[] =>
  ({ 1: stands, 2: depotsOf(PartnerID), 3: warehouses, 4: ports })[ActionTypeID] ?? []

type Moved = Asked<{
  OPSContainerID?: number
  LocationID?: number
  ListContainerRequest?: { OPSContainerID: number }[]
}>

/** Sends containers to another place, and moves the stop that they were to be brought to. */
function move(field: 'LocationDepotID' | 'LocationDepotReturnID' | 'LocationToID', kind: number) {
  return ({ trip: { record }, action }: Moved): Outcome => {
    const place = [...stands, ...warehouses, ...depots, ...ports].find(({ id }) => id === action.LocationID)
    // The list takes precedence over the single ID. An empty list selects no container and is
    // refused below.
    const ids = action.ListContainerRequest?.map(({ OPSContainerID }) => OPSContainerID) ?? [action.OPSContainerID]
    const moved = record.ListContainer.filter(({ ID }) => ids.includes(ID))
    if (!place || !moved.length) return refuse('Điểm không còn hoạt động.')
    // Must come before the containers change, since the stop is found by their old place. The
    // first container stands for all: if it was due at 12, the stop of this kind at 12 moves.
    const stop = record.ListLocation.find(
      ({ isCheck, LocationID }) => isCheck === kind && LocationID === moved[0][field],
    )
    for (const container of moved as COTOContainer[]) container[field] = place.id
    // Goods lines must follow their containers, because counting and weighing at delivery match
    // `LocationToID` with the stop's place.
    if (kind === stopKind.delivery)
      for (const line of record.ListGroupProduct) if (ids.includes(line.OPSContainerID)) line.LocationToID = place.id
    if (stop) Object.assign(stop, placeFields(place))
  }
}
const takeEmpty = move('LocationDepotID', stopKind.takeEmpty)
const returnEmpty = move('LocationDepotReturnID', stopKind.returnEmpty)

type Scanned = AtStop<{ Barcode?: string; InputInt1?: number }>

/** The QR code at a dock is its name: "Dock 4". */
const atDock = (rule: (asked: Scanned) => Outcome) =>
  atStop((asked: Scanned) => {
    if (!isOpen(asked.stop)) return refuse('Vui lòng vào điểm trước.')
    // Takes "Dock 4" and "dock 12", but not "Dock 4A" or a missing code.
    return /^dock \d+$/i.test(asked.action.Barcode ?? '')
      ? rule(asked)
      : refuse('Mã này <b>không phải</b> của dock nào.')
  })
const question = ({ stop, action }: Scanned) => `Xác nhận vào <b>${action.Barcode}</b> của ${stop.LocationName}?`
const enter = ({ stop }: Scanned) => void Object.assign(stop, { IsShowScanQRCode: false, IsShowScanQRCodeOUT: true })
/** Depots and ports that the driver names himself, and docks. */
export const places: Rules = {
  depotget: takeEmpty,
  depotget_carrier: takeEmpty,
  depotreturn: returnEmpty,
  depotreturn_carrier: returnEmpty,
  seaport: move('LocationToID', stopKind.delivery),

  checkDockQR: atDock(asked => ({ OutputString1: question(asked) })),
  dockLoading: atDock(enter),
  checkDockQRAddAndInto: atDock(asked => ({
    OutputString1: `${question(asked)}<br>Số thứ tự: <b>${turnOf(asked)}</b>`,
    OutputInt1: turnOf(asked),
  })),
  dockLoadingQRAddAndInto: atDock(asked =>
    asked.action.InputInt1 === turnOf(asked) ? enter(asked) : refuse('Lượt đăng tài không còn hiệu lực.'),
  ),
  dockEndQROutDock: atDock(({ stop }) => void (stop.IsShowScanQRCodeOUT = false)),
}
