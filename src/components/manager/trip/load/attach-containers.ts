import { chooseRow } from '@/flows/ask'
import type { ManagerCOTOContainer, ManagerCOTOMaster } from '@/records/managed-trips'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import type { Found } from '@/services/api/once'
import { attempt, unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo } from '@/services/navigation'
import { fromNow } from '@/trips/if-offered'
import { addedTo } from '@/trips/made'

/**
 * Something that can be added to a container trip: a container, a leg of another trip, or an order without a container.
 */
export interface Candidate {
  ID: number
  /** For a leg: its trip. */
  COTOMasterID?: number | null
  /** For an order: its goods line. */
  DITOGroupProductID?: number
  Code?: string
  VehicleRegNo?: string
  ContainerNo?: string
  PackingName?: string
  OrderCode?: string
  CustomerName?: string
  ProductName?: string
  QuantityPlan?: number
  Unit?: string
  LocationFromName?: string
  LocationToName?: string
}
type Arrival = (onTrip: () => Promise<Found>) => Promise<Found>
export type CandidateKind = 'container' | 'route' | 'ltl'
const { DOD } = apiService.url

/** The containers that a trip has now. */
async function containersOf(id: string): Promise<ManagerCOTOContainer[]> {
  const trip = await apiService.call<ManagerCOTOMaster | undefined>({ url: DOD.Manager_Item_Cont, data: { id } })
  return unrefused(trip)?.ListContainer ?? []
}

/** The answer of a search that has found the container of an order, but not its number. */
const isBuilt = {}

/** Adds containers, legs or orders of a list to a container trip. `arrival`: see `useCandidates`. */
export function useAttachment(id: string, arrival: (ids: number[], changes?: { ActionType: string }) => Arrival) {
  /** What the trip had before anything was added here: one of these takes the loose orders. */
  let containers: ManagerCOTOContainer[] | undefined

  /** `added` has one row for each container that joins the trip, or for its leg. `arrived` looks for them in the list. */
  async function attach(
    body: object,
    added: Pick<Candidate, 'ContainerNo'>[],
    arrived: Arrival,
    failed?: (error: unknown) => unknown,
  ) {
    let isAsSent = true
    const load = () => containersOf(id)
    const { fields, once } = fromNow({
      load,
      sent: body,
      fields: { COTOMasterID: id, ...body },
      find: before => () => arrived(addedTo({ load, before, sent: added, by: ['ContainerNo'] })),
    })
    const attached = await write(DOD.Manager_Container_AddContainer_Action, fields, {
      reasonIn: 'OfferNoteError',
      failed,
      once: { subject: `load of CO ${id}`, ...once },
      accepted: (_, asSent) => (isAsSent = asSent),
    })
    if (!attached) return
    if (isAsSent) await dialogService.tell('Thao tác thành công !!!')
    backTo('manager_container_detail', { id })
  }

  /** The containers already made for orders, so that a second try makes only the missing ones. */
  const built = new Map<string, number>()

  /**
   * Makes a container for an order, and answers its ID: NaN if it was made before and the answer was lost. Undefined:
   * there is none, and the user knows why.
   */
  async function build(order: Candidate, { PackingID, ContainerNo }: ManagerCOTOContainer) {
    const data = { ListOpsGroupID: [order.DITOGroupProductID], PackingID, ContainerNo: ContainerNo || '' }
    const key = JSON.stringify(data)
    if (!built.has(key)) {
      const isGone = arrival([order.ID])
      const reply = await write<ServerReply>(DOD.Manager_Container_CreateOpsContainerLTL, data, {
        refusal: 'caller',
        // Of several refusals the user reads one, also if he has left: see `buildAll`.
        anywhere: true,
        failed(error) {
          throw error
        },
        once: {
          subject: `container for order ${order.DITOGroupProductID}`,
          sent: data,
          find: () => isGone(async () => isBuilt),
        },
      })
      if (!reply) return undefined
      if (reply !== isBuilt && !Number(reply)) throw new Failure(reply)
      built.set(key, Number(reply))
    }
    return built.get(key)
  }

  /** Makes the containers for all orders, even if one of them fails. Rejects with the first failure. */
  async function buildAll(orders: Candidate[], container: ManagerCOTOContainer) {
    const answers = orders.map(order => build(order, container))
    await Promise.allSettled(answers)
    return Promise.all(answers)
  }

  const tellBuildFailure = (error: unknown) =>
    dialogService.tell(
      (error instanceof Failure && error.bareText) ||
        (error as ServerReply | undefined)?.Error ||
        'Lỗi tạo container LTL',
    )

  async function attachOrders(orders: Candidate[]) {
    containers ??= await attempt(containersOf(id))
    if (!containers) return
    if (!containers.length) return dialogService.tell('Chuyến không có container để kẹp')
    const container =
      containers.length === 1
        ? containers[0]
        : await chooseRow({
            title: 'Chọn container kẹp',
            rows: containers,
            lines: each => [each.ContainerNo || `Cont ${containers!.indexOf(each) + 1}`, each.PackingName],
            selected: containers[0],
            agree: 'Chọn',
            close: 'Hủy',
          })
    if (!container) return
    const ListOPSContainerID = await attempt(buildAll(orders, container), tellBuildFailure)
    if (ListOPSContainerID?.some(Number.isNaN))
      return dialogService.tell('Container cho đơn hàng đã được tạo. Vui lòng bỏ chọn đơn hàng và kẹp container đó.')
    if (!ListOPSContainerID?.every(Boolean)) return
    // Until they join the trip, they stand among the containers that can be added.
    const arrived = arrival(ListOPSContainerID as number[], { ActionType: 'container' })
    const added = orders.map(() => container)
    await attach({ IsMergeCont: true, ListOPSContainerID }, added, arrived, tellBuildFailure)
  }

  /** Adds the chosen rows to the trip: as empty containers that it borrows, or together with their load. */
  return async function add(kind: CandidateKind, chosen: Candidate[], IsBorrowEmpty: boolean) {
    const message = IsBorrowEmpty ? 'Thực hiện mượn rỗng?' : 'Thực hiện kẹp?'
    if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
    if (!chosen.length) return dialogService.tell('Vui lòng chọn tối thiểu 1 dòng')
    if (kind === 'ltl' && IsBorrowEmpty) return dialogService.tell('Đơn hàng lẻ chỉ hỗ trợ kẹp, không hỗ trợ mượn rỗng')
    if (kind === 'ltl') return attachOrders(chosen)
    const body = {
      IsBorrowEmpty,
      IsMergeCont: !IsBorrowEmpty,
      ListOPSContainerID: kind === 'container' ? chosen.map(({ ID }) => ID) : [],
      ListCOTOMasterID: kind === 'route' ? chosen.map(({ ID, COTOMasterID }) => COTOMasterID || ID) : [],
    }
    const ids = chosen.map(({ ID }) => ID)
    await attach(body, [...chosen], arrival(ids))
  }
}
