import { chooseRow } from '@/flows/ask'
import type { ManagerCOTOContainer, ManagerCOTOMaster } from '@/records/managed-trips'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { Failure } from '@/services/api/failure'
import { attempt } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo } from '@/services/navigation'
import { wholeContainerTrip } from '@/trips/container/trip-record'
import { madeIn } from '@/trips/made'

/** A container, a leg of another trip, or an order that is in no container yet. */
export interface Candidate {
  ID: number
  /** The trip of a leg. */
  COTOMasterID?: number | null
  /** An order's own. */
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
export type CandidateKind = 'container' | 'route' | 'ltl'
const { DOD } = apiService.url

const carriedBy = ({ ListContainer, ListLocation }: ManagerCOTOMaster) =>
  JSON.stringify([ListContainer, ListLocation].map(list => list.map(({ ID }) => ID)))

/** Puts more on a container trip. `isLoose` tells whether an order is in no container yet. */
export function useAttachment(id: string, isLoose: (order: Candidate) => Promise<boolean>) {
  let trip: ManagerCOTOMaster | undefined
  const load = async () =>
    wholeContainerTrip(
      (await apiService.call<ManagerCOTOMaster | undefined>({ url: DOD.Manager_Item_Cont, data: { id } })) ??
        ({} as ManagerCOTOMaster),
    )
  // Loaded ahead of time: a failure does not matter, since the record is asked for again when it is needed.
  load().then(
    found => (trip = found),
    () => {},
  )

  async function attach(body: object, failed?: (error: unknown) => unknown) {
    const before = carriedBy(trip!)
    let isAsSent = true
    const attached = await write(
      DOD.Manager_Container_AddContainer_Action,
      { COTOMasterID: id, ...body },
      {
        reasonIn: 'OfferNoteError',
        failed,
        once: { subject: `load of CO ${id}`, sent: body, find: madeIn(load, now => carriedBy(now) !== before) },
        accepted: (_, asSent) => (isAsSent = asSent),
      },
    )
    if (!attached) return
    if (isAsSent) await dialogService.tell('Thao tác thành công !!!')
    backTo('manager_container_detail', { id })
  }

  /** Containers that have been made for orders: a second try makes only those that are missing. */
  const built = new Map<string, number>()

  /** Undefined: the user knows why there is none. */
  async function build(order: Candidate, { PackingID, ContainerNo }: ManagerCOTOContainer) {
    const data = { ListOpsGroupID: [order.DITOGroupProductID], PackingID, ContainerNo: ContainerNo || '' }
    const key = JSON.stringify(data)
    if (built.has(key)) return built.get(key)
    const reply = await write<ServerReply>(DOD.Manager_Container_CreateOpsContainerLTL, data, {
      refusal: 'caller',
      failed(error) {
        throw error
      },
      once: { subject: `container for order ${order.DITOGroupProductID}`, sent: data, find: () => findBuilt(order) },
    })
    if (!reply) return undefined
    if (!Number(reply)) throw new Failure(reply)
    built.set(key, Number(reply))
    return Number(reply)
  }
  /** After a lost answer nothing tells the new container's number. By now it is one of the trip's own. */
  async function findBuilt(order: Candidate) {
    const loose = await attempt(isLoose(order))
    if (loose) return null
    if (loose === false)
      await dialogService.tell('Container cho đơn hàng đã được tạo. Vui lòng bỏ chọn đơn hàng và kẹp container đó.')
    return undefined
  }

  const sayBuilding = (error: unknown) =>
    dialogService.tell(
      (error instanceof Failure && error.bareText) ||
        (error as ServerReply | undefined)?.Error ||
        'Lỗi tạo container LTL',
    )

  async function attachOrders(orders: Candidate[]) {
    const containers = trip!.ListContainer
    if (!containers.length) return dialogService.tell('Chuyến không có container để kẹp')
    const container =
      containers.length === 1
        ? containers[0]
        : await chooseRow({
            title: 'Chọn container kẹp',
            rows: containers,
            lines: each => [each.ContainerNo || `Cont ${containers.indexOf(each) + 1}`, each.PackingName],
            selected: containers[0],
            agree: 'Chọn',
            close: 'Hủy',
          })
    if (!container) return
    const answers = await Promise.allSettled(orders.map(order => build(order, container)))
    const failure = answers.find(({ status }) => status === 'rejected')
    if (failure) return sayBuilding((failure as PromiseRejectedResult).reason)
    const ListOPSContainerID = answers.map(answer => (answer as PromiseFulfilledResult<number | undefined>).value)
    if (ListOPSContainerID.every(Boolean)) await attach({ IsMergeCont: true, ListOPSContainerID }, sayBuilding)
  }

  /** Borrows them empty, or takes them along. */
  return async function add(kind: CandidateKind, chosen: Candidate[], IsBorrowEmpty: boolean) {
    const message = IsBorrowEmpty ? 'Thực hiện mượn rỗng?' : 'Thực hiện kẹp?'
    if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
    if (!chosen.length) return dialogService.tell('Vui lòng chọn tối thiểu 1 dòng')
    if (kind === 'ltl' && IsBorrowEmpty) return dialogService.tell('Đơn hàng lẻ chỉ hỗ trợ kẹp, không hỗ trợ mượn rỗng')
    trip ??= await attempt(load())
    if (!trip) return
    if (kind === 'ltl') return attachOrders(chosen)
    await attach({
      IsBorrowEmpty,
      IsMergeCont: !IsBorrowEmpty,
      ListOPSContainerID: kind === 'container' ? chosen.map(({ ID }) => ID) : [],
      ListCOTOMasterID: kind === 'route' ? chosen.map(({ ID, COTOMasterID }) => COTOMasterID || ID) : [],
    })
  }
}
