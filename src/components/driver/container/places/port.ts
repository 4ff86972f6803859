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

/** The `ActionTypeID` that lists ports instead of depots. */
const ports = 4

/**
 * Asks for another port for all containers of the stop. `confirm` follows as soon as the server has changed the port.
 * The question stays open until both are accepted; posting the same port twice changes nothing.
 */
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
    const fields = { LocationID: port.LocationID, ListContainerRequest }
    // The confirmation follows, even if he closes the question meanwhile.
    if (!(await actOnContainer(trip, 'seaport', fields, { anywhere: true }))) return undefined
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
  // The port has been changed, though not confirmed: the screen has to show the new one.
  if (!chosen && isChanged) await reload()
  return chosen
}
