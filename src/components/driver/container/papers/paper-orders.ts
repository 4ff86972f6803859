import { reactive, shallowReactive } from 'vue'
import { marksOf, type PickList } from '@/controls/pick-list'
import { selectOne, type SelectOptions } from '@/controls/select'
import { dialogService } from '@/services/dialogs/dialog.service'
import { groupBy } from '@/services/values'
import type { AtContainerStop } from '../stop/container-kind'
import PaperOrdersPopup from './paper-orders.popup.vue'

interface PaperContainer {
  ID: number
  ContainerNo: string
}

interface PaperOrder {
  OrderID: number
  OrderCode?: string
  OPSContainerID: number
  /** The order's papers have been photographed. */
  HasUpload: boolean
}

/** What photographed papers belong to. Without `orders` the driver was not asked for any. */
export interface PapersFor {
  containers: PaperContainer[]
  orders?: PaperOrder[]
}

export interface PaperOrders {
  /** Only where papers belong to one order in one container. */
  container?: SelectOptions<PaperContainer>
  list: PickList<PaperOrder>
}

/** Papers that belong to all containers of the stop. */
export const allPapers = ({ containers }: AtContainerStop): PapersFor => ({
  containers: containers.map(({ ID, ContainerNo, STTCont }) => ({ ID, ContainerNo: ContainerNo || `Cont ${STTCont}` })),
})

const isByContainer = ({ trip, containers }: AtContainerStop) =>
  !!trip.IsMobileContPODByOrderWithContainerAndOrder && containers.length > 0

const keyOf = ({ OrderID, OPSContainerID }: Pick<PaperOrder, 'OrderID' | 'OPSContainerID'>) =>
  `${OrderID} in ${OPSContainerID}`

function ordersAt(session: AtContainerStop): PaperOrder[] {
  const lines = session.containers.flatMap(({ lines }) => lines)
  return groupBy(lines, isByContainer(session) ? keyOf : ({ OrderID }) => OrderID).map(group => {
    const [{ OrderID, OrderCode, OPSContainerID }] = group
    return { OrderID, OrderCode, OPSContainerID, HasUpload: group.some(({ HasUpload }) => HasUpload) }
  })
}

const containerChoice = (data: PaperContainer[]) =>
  reactive(selectOne('Chọn container', 'ContainerNo', 'ID', data, data[0]))

/**
 * The orders to choose from. Where papers belong to one container, the driver chooses it first, and sees its orders.
 */
function choiceOf(
  session: AtContainerStop,
  orders: PaperOrder[],
  how: Pick<PickList<PaperOrder>, 'pick' | 'heading' | 'answer' | 'red'>,
) {
  const { containers } = allPapers(session)
  const container = isByContainer(session) ? containerChoice(containers) : undefined
  const list: PickList<PaperOrder> = shallowReactive({
    get rows() {
      return container ? orders.filter(({ OPSContainerID }) => OPSContainerID === container.lstSelected[0]?.ID) : orders
    },
    lines: ({ OrderCode, HasUpload }) => [OrderCode, how.red && HasUpload ? 'Đã upload' : undefined],
    key: keyOf,
    chosen: [],
    search: orders.length > 12 ? 'Nhập mã đơn hàng' : undefined,
    ...how,
  })
  return { popupdata: { container, list }, containers: () => container?.lstSelected ?? containers }
}

const title = 'Chọn đơn hàng'

/** Asks for the orders that the next photos are for. The driver may choose none. Undefined: nothing is photographed. */
export async function choosePaperOrders(session: AtContainerStop, heading?: string): Promise<PapersFor | undefined> {
  const orders = ordersAt(session)
  const all = allPapers(session)
  if (!isByContainer(session) && orders.length < 2) return orders.length ? { ...all, orders } : all
  const { popupdata, containers } = choiceOf(session, orders, {
    pick: 'many',
    heading,
    red: ({ HasUpload }) => HasUpload,
  })
  function chosenPapers(): PapersFor {
    return { containers: containers(), orders: popupdata.list.rows.filter(marksOf(popupdata.list).has) }
  }
  const buttons = [{ text: 'Hủy bỏ' }, { text: 'Không chọn' }, { text: 'Áp dụng', main: true, onTap: chosenPapers }]
  return (await dialogService.popup({ title, body: PaperOrdersPopup, popupdata, buttons }).closed) as
    PapersFor | undefined
}

/** Asks for the order whose photos are to be shown. */
export async function choosePaperOrder(session: AtContainerStop): Promise<PapersFor | undefined> {
  const orders = ordersAt(session)
  if (!isByContainer(session) && !orders.length) return allPapers(session)
  const { popupdata, containers } = choiceOf(session, orders, {
    pick: 'one',
    answer: chosen => ({ containers: containers(), orders: chosen }),
  })
  const layer = dialogService.popup({ title, body: PaperOrdersPopup, popupdata, buttons: [{ text: 'Đóng' }] })
  // Without any order, the container is all that there is to choose.
  if (!orders.length)
    Object.assign(popupdata.container!, { lstSelected: [], onSelect: () => layer.close({ containers: containers() }) })
  return (await layer.closed) as PapersFor | undefined
}
