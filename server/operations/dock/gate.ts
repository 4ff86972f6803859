/*
 * Answers the gate screens: listing turns, moving vehicles in and out, judging weight differences
 * and keeping photos. The handlers for turns work on tenant.data(turnsOf), and changes are written
 * straight onto the turn that was found. A weight decision from censor sets turn.approval, which
 * move reads later before it lets a vehicle out. Photos are kept apart in tenant.data(documents)
 * and point to their turn by its ID. Refusals come back as an object with Error, not as
 * exceptions.
 */
import { VEHICLE_STATUS, type GateVehicle } from '../../../src/records/dock.ts'
import type { PODFile, StoredPhoto } from '../../../src/records/files.ts'
import { isBetween } from '../../data/distribution.ts'
import { approvalNames, needsSecondLevel, turnsOf, type Approval, type DockTurn } from '../../data/dock-turns.ts'
import { isChosen, pageOf } from '../../data/searched.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'
import { everyReason } from '../general/catalogues.ts'

const { REGISTRY, WAITING_WEIGHT, LOADING_COMPLETE, GATE_OUT, CANCELLED } = VEHICLE_STATUS
/**
 * Statuses that the gate screens see as they are; statusAtGate turns any other, such as one at a
 * dock, into WAITING_WEIGHT.
 */
const atGate: number[] = [REGISTRY, GATE_OUT, CANCELLED]
/**
 * Compared with the stored status, not with what statusAtGate shows. Both the yard list and the
 * gateout and cancel moves depend on it.
 */
const mayLeave: number[] = [WAITING_WEIGHT, LOADING_COMPLETE]
/** The guard tells only the yard from what lies outside. */
const statusAtGate = ({ status }: DockTurn) => (atGate.includes(status) ? status : WAITING_WEIGHT)

/**
 * Some columns are worked out from the turn's number. Number 6 is even and divisible by 3, so it
 * gets container TCLU 482106, INBOUND and a TonLoad of 1310.5; number 7 gets no container,
 * OUTBOUND and 1320.5.
 */
const rowOf = (turn: DockTurn): GateVehicle => ({
  ID: turn.ID,
  DITOMasterID: turn.at?.trip.record.ID ?? null,
  VehicleRegNo: turn.plate,
  StatusID: statusAtGate(turn),
  SortCode: String(turn.number),
  DockName: turn.dock.replace('Dock ', ''),
  DriverName: turn.driver.name,
  DriverTel: turn.driver.phone,
  DriverCard: turn.driver.licence,
  TypeOfProductLoading: turn.goods,
  ContainerNo: turn.number % 2 ? '' : `TCLU ${482_100 + turn.number}`,
  LocationToName: turn.to.name,
  CategoryBusinessName: turn.number % 3 ? 'Xuất bán' : 'Nhập mua',
  CategoryBusinessCode: turn.number % 3 ? 'OUTBOUND' : 'INBOUND',
  RegisterDate: turn.registeredAt,
  RegWeight: '5.000',
  TonLoad: 1250.5 + turn.number * 10,
  InvoiceNo: `HD${turn.ID}`,
  DifferenceWeightPercent: turn.difference,
  StatusApproveDifferenceWeightID: turn.approval ?? null,
  StatusApproveDifferenceWeightName: turn.approval ? approvalNames[turn.approval] : '',
})

interface ListFilter {
  /** 1 before the gate, 2 in the yard, 3 all that have registered. An older screen asks for those in the yard without it. */
  StatusID?: 1 | 2 | 3
  /**
   * Matched against the status shown at the gate, so asking for WAITING_WEIGHT also finds turns
   * that are further on in the yard.
   */
  ListStatusID?: number[]
  /** 1 the firm's own drivers, 2 those from outside. */
  ListTypeTripID: number[]
  ListCATLocationID?: number[]
  PageIndex?: number
  PageSize?: number
  DateFrom?: string
  DateTo?: string
}

const lists = {
  1: ({ status }: DockTurn) => status === REGISTRY,
  2: ({ status }: DockTurn) => mayLeave.includes(status),
  3: () => true,
}

/**
 * Filters first, then cuts the page, and builds rows only for the turns on that page. The date
 * range counts only when both ends are given.
 */
function list({ body: { filter }, tenant }: Request<{ filter: ListFilter }>): GateVehicle[] {
  const { StatusID = 2, DateFrom, DateTo, PageIndex = 1, PageSize = Infinity } = filter
  const found = tenant
    .data(turnsOf)
    .filter(lists[StatusID])
    .filter(
      turn =>
        isChosen(filter.ListStatusID, statusAtGate(turn)) &&
        isChosen(filter.ListTypeTripID, turn.at ? 1 : 2) &&
        isChosen(filter.ListCATLocationID, turn.stock.id) &&
        (!DateFrom || !DateTo || isBetween(turn.registeredAt, DateFrom, DateTo)),
    )
  return pageOf(found, { page: PageIndex, pageSize: PageSize }).map(rowOf)
}

const findTurn = (tenant: Tenant, id: number) => tenant.data(turnsOf).find(({ ID }) => ID === id)
const gone = { Error: 'Lượt đăng tài không còn tồn tại.' }

/** By their names in small letters: tenants write them in two ways. */
const moves: Record<string, { from: number[]; to: number }> = {
  gatein: { from: [REGISTRY], to: WAITING_WEIGHT },
  gateout: { from: mayLeave, to: GATE_OUT },
  cancel: { from: [REGISTRY, ...mayLeave], to: CANCELLED },
}

/**
 * Both refusals come before the status is written, so a refused turn stays as it was. Sending
 * gatein twice fails the second time, because the turn has already left REGISTRY.
 */
function move({ body: { action }, tenant }: Request<{ action: { ActionType: string; item: GateVehicle } }>) {
  const turn = findTurn(tenant, action.item.ID)
  if (!turn) return gone
  const { from, to } = moves[action.ActionType.toLowerCase()]
  if (!from.includes(turn.status)) return { Error: `Xe <b>${turn.plate}</b> đã được xử lý, vui lòng tải lại.` }
  // A turn without an approval value has nothing to be judged and may go. Otherwise only 1, the
  // final approval, opens the gate; 3 still waits for the second level.
  if (to === GATE_OUT && turn.approval && turn.approval !== 1)
    return { Error: `Chênh lệch trọng lượng của xe <b>${turn.plate}</b> chưa được duyệt đủ cấp.` }
  turn.status = to
  return {}
}

interface Censored {
  action: { ActionType: 'Approved' | 'UnApproved'; ID: number; Level: 1 | 2; ReasonID: number; ReasonNote?: string }
  files?: PODFile[]
}

/**
 * Records one decision on a weight difference. Where two levels are needed, an approval at level 1
 * gives 3 and one at level 2 then gives 1; where one is enough, level 1 gives 1 at once. A
 * rejection gives 4 at level 1 and 5 at level 2.
 */
function censor({ body: { action, files = [] }, tenant }: Request<Censored>) {
  const turn = findTurn(tenant, action.ID)
  if (!turn) return gone
  if (!turn.approval) return { Error: `Xe <b>${turn.plate}</b> không có chênh lệch trọng lượng cần duyệt.` }
  const { Level, ActionType, ReasonID, ReasonNote } = action
  const isApproved = ActionType === 'Approved'
  // 2 and 4 are the states without a standing approval at level 1, so level 2 has to wait in both.
  const isFirstApproved = turn.approval !== 2 && turn.approval !== 4
  if (Level === 2 && !isFirstApproved) return { Error: 'Cần duyệt cấp 1 trước.' }
  const approved: Approval = Level === 1 && needsSecondLevel(turn) ? 3 : 1
  turn.approval = isApproved ? approved : Level === 1 ? 4 : 5
  const ReasonName = everyReason.find(({ ID }) => ID === ReasonID)?.Name
  const FilePaths = files.map(({ FilePath }) => FilePath)
  // Decisions are only appended, so the history keeps earlier ones even after turn.approval has
  // been overwritten.
  turn.decisions.push({ Level, ActionType, ReasonName, ReasonNote: ReasonNote ?? '', FilePaths })
  return {}
}

/** The documents of vehicles that leave. */
const documents = (_: Tenant): (StoredPhoto & { ID: number; turn: number })[] => []

interface FileChange {
  ActionType: 'add' | 'delete'
  /** A turn when photos are added, the photo when it is deleted. */
  ID: number
  files?: PODFile[]
}

function changeFiles({ body: { ActionType, ID, files = [] }, tenant }: Request<FileChange>) {
  const all = tenant.data(documents)
  if (ActionType === 'add') {
    // The last ID is read again for each file, so two photos added to an empty list get 9001 and
    // 9002.
    for (const { FilePath } of files) all.push({ ID: (all.at(-1)?.ID ?? 9000) + 1, turn: ID, AttachmentFile: FilePath })
    return {}
  }
  const place = all.findIndex(photo => photo.ID === ID)
  // Must come before the splice: an index of -1 would remove the last photo, which may belong to
  // another turn.
  if (place < 0) return { Error: 'Hình ảnh không còn tồn tại.' }
  all.splice(place, 1)
  return {}
}

/** Vehicles at the gate of a yard. */
export const gate: Operations = {
  DockManagement_List: list,
  DockVehicleManage_PageLoadingFull: list,
  DockManagement_Action: move,
  DockVehicleManage_Action: move,
  DockVehicleManage_ActionCensor: censor,
  DockVehicleManage_GetHistoryApproved: ({ body, tenant }: Request<{ dockRegisterID: number }>) => ({
    Data: findTurn(tenant, body.dockRegisterID)?.decisions,
  }),

  DockVehicleManage_PODFileList: ({ body: { filter }, tenant }: Request<{ filter: { DockRegisterID: number } }>) =>
    tenant.data(documents).filter(({ turn }) => turn === filter.DockRegisterID),
  DockManagement_ActionFiles: changeFiles,
  /** An older screen sends one photo at a time, and names the turn in another way. */
  DockVehicleManagePODFile_Action: ({
    body: { action },
    ...request
  }: Request<{ action: FileChange & { DockRegisterID: number; item?: PODFile } }>) =>
    changeFiles({
      ...request,
      body: action.item ? { ActionType: 'add', ID: action.DockRegisterID, files: [action.item] } : action,
    }),
}
