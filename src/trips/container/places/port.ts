import { chooseRow } from '@/flows/ask'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { distinct } from '@/services/values'
import { actOnContainer } from '../actions'
import type { AtContainerStop } from '../stop/container-kind'

/** A place that the lists of depots and ports offer. */
export interface Depot {
  LocationID: number
  LocationName: string
}

/** Lists the ports, not the depots. */
const ports = 4

/** Another port for all containers of the stop; the same again changes nothing. `confirm` follows as soon as the server has changed it; the question stays open until it has both. */
export async function onChooseLocationDepot(
  { trip, stop, containers, reload }: AtContainerStop,
  confirm: (port: Depot) => Promise<object | undefined>,
): Promise<Depot | undefined> {
  const filter = { ActionTypeID: ports, ListCustomerID: distinct(containers.map(({ CustomerID }) => CustomerID)) }
  const found = await read<Depot[]>(apiService.url.DOD.Mobile_Container_ListLocationDepot, { filter })
  if (found === undefined) return undefined
  const rows = found ?? []
  const ListContainerRequest = containers.map(({ ID, CustomerID }) => ({ CustomerID, OPSContainerID: ID }))
  let isChanged = false
  async function save(port: Depot) {
    if (!(await actOnContainer(trip, 'seaport', { LocationID: port.LocationID, ListContainerRequest })))
      return undefined
    isChanged = true
    return confirm(port)
  }
  const chosen = await chooseRow({
    title: 'Đổi cảng giao hàng',
    heading: 'Điểm cảng',
    rows,
    key: ({ LocationID }) => LocationID,
    lines: ({ LocationName }) => [LocationName],
    selected: rows.find(({ LocationID }) => LocationID === stop.LocationID) ?? rows[0],
    search: 'Nhập tìm kiếm',
    close: 'Hủy Bỏ',
    agree: 'Lưu',
    atLeastOne: true,
    save,
  })
  // The containers go there, whether that has been confirmed or not.
  if (!chosen && isChanged) await reload()
  return chosen
}
