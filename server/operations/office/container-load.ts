/*
 * Lets the office put more on a container trip: waiting containers, whole trips that have not
 * begun, or loose orders that are first packed into a container. The list handler offers these
 * three kinds page by page. A loose order passes through
 * `Manager_Container_CreateOpsContainerLTL`, which moves it from the waiting orders to the waiting
 * containers, and from there it is added like the others. The handlers change the arrays from
 * `tenant.data` in place and count on getting the same arrays at the next request.
 */
import type { COTOContainer } from '../../../src/records/container.ts'
import type { DITOGroupProduct } from '../../../src/records/goods-lines.ts'
import { refuse } from '../../actions/rules.ts'
import { customers } from '../../data/company.ts'
import { findContainerTrip, makeContainerStop, siteContainerTrips, type ContainerTrip } from '../../data/container.ts'
import { isBetween, within } from '../../data/distribution.ts'
import { shops, warehouses } from '../../data/places.ts'
import { waitingOrders } from '../../data/waiting-orders.ts'
import { port } from '../../data/yard-day.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/**
 * Adds the place names and the date to the container, because the list shows the names and filters
 * by ETD.
 */
interface WaitingContainer extends COTOContainer {
  LocationFromName: string
  LocationToName: string
  ETD: string
}

/** Containers that stand on no trip yet. */
const waitingContainers = (): WaitingContainer[] =>
  warehouses.flatMap((from, i) =>
    [0, 1, 2].map(at => {
      // Ten numbers are set aside for each warehouse, of which three are used, so the IDs cannot
      // collide. The third container of the second warehouse has i = 1 and at = 2, which gives ID
      // 7000012 and ContainerNo TCLU4700039. The first container of each warehouse has an empty
      // number.
      const ID = 7_000_000 + i * 10 + at
      return {
        ID,
        ContainerNo: at ? `TCLU${4_700_000 + i * 37 + at}` : '',
        PackingName: at % 2 ? "20' thường" : "40' cao",
        OrderCode: `SC7${i}${at}`,
        CustomerName: customers[at].name,
        LocationFromID: from.id,
        LocationFromName: from.name,
        LocationToID: port.id,
        LocationToName: port.name,
        ETD: new Date().toISOString(),
      }
    }),
  )

/** Other trips that have not begun. */
const legs = (tenant: Tenant) => siteContainerTrips(tenant).filter(({ state }) => state === 'new')
/**
 * The row has an ID of its own, ten times that of the trip, while `COTOMasterID` keeps the real
 * one. `Manager_Container_AddContainer_Action` compares with the real one. The first and the last
 * stop stand for the whole route, and a trip without containers or stops leaves those cells
 * undefined.
 */
const legRow = ({ record }: ContainerTrip) => ({
  ID: record.ID * 10,
  COTOMasterID: record.ID,
  Code: record.Code,
  VehicleRegNo: record.VehicleRegNo,
  CustomerName: record.CustomerName,
  ContainerNo: record.ListContainer[0]?.ContainerNo,
  LocationFromName: record.ListLocation[0]?.LocationName,
  LocationToName: record.ListLocation.at(-1)?.LocationName,
  ETD: record.ETD,
})

const looseOrder = (line: DITOGroupProduct) => ({ ...line, DITOGroupProductID: line.ID * 10 + 4 })

/** The containers join the trip, and so does the stop where each is delivered. */
function carry({ record }: ContainerTrip, containers: COTOContainer[]) {
  for (const container of containers) {
    const { ListLocation: stops, ListContainer } = record
    ListContainer.push(container)
    // Only the port and the shops count as places of delivery. For any other destination the
    // container joins the trip without a new stop.
    const place = [port, ...shops].find(({ id }) => id === container.LocationToID)
    // A place that the trip already visits gets no second stop, so two containers for the port
    // share one. A new stop takes the highest ID plus one: after 41 and 42 comes 43. The trip must
    // already have a stop, since the maximum of an empty list is not a usable number.
    if (place && !stops.some(({ LocationID }) => LocationID === place.id))
      stops.push(makeContainerStop('deliver', place, Math.max(...stops.map(({ ID }) => ID)) + 1))
  }
}

interface Asked {
  filter: { ActionType: 'container' | 'route' | 'orderNotContainer'; DateFrom: string; DateTo: string }
  request: { page: number; pageSize: number }
}
interface Attached {
  COTOMasterID: string
  ListOPSContainerID?: number[]
  ListCOTOMasterID?: number[]
}

/** The office puts more on a container trip. */
export const containerLoad: Operations = {
  Manager_Container_AddContainer_ListData({ body: { filter, request }, tenant }: Request<Asked>) {
    const { ActionType, DateFrom, DateTo } = filter
    // The entries are functions, so only the list that was asked for is built.
    const rows = {
      container: () => tenant.data(waitingContainers).filter(({ ETD }) => isBetween(ETD, DateFrom, DateTo)),
      route: () =>
        legs(tenant)
          .filter(trip => within(trip, DateFrom, DateTo))
          .map(legRow),
      // Loose orders are offered whatever the dates in the filter.
      orderNotContainer: () => tenant.data(waitingOrders).map(looseOrder),
    }
    const { page, pageSize } = request
    // Pages count from 1: page 2 with a size of 20 takes the rows at indexes 20 to 39.
    return { Data: rows[ActionType]().slice((page - 1) * pageSize, page * pageSize) }
  },
  Manager_Container_CreateOpsContainerLTL({
    body: { ListOpsGroupID, ContainerNo },
    tenant,
  }: Request<{ ListOpsGroupID: number[]; ContainerNo: string }>) {
    const orders = tenant.data(waitingOrders)
    const line = orders.find(line => looseOrder(line).DITOGroupProductID === ListOpsGroupID[0])
    if (!line) return refuse('Đơn hàng đã nằm trong container khác.')
    // The line leaves the waiting orders as it becomes a container, so a second request for the
    // same order finds nothing and is refused.
    orders.splice(orders.indexOf(line), 1)
    const ID = 7_100_000 + line.ID
    tenant.data(waitingContainers).push({
      ID,
      ContainerNo,
      PackingName: 'Hàng lẻ',
      OrderCode: line.OrderCode,
      CustomerName: line.CustomerShortName,
      LocationFromID: line.CATLocationFromID,
      LocationFromName: line.LocationFromName!,
      LocationToID: line.CATLocationToID,
      LocationToName: line.LocationToName!,
      ETD: new Date().toISOString(),
    })
    return ID
  },
  Manager_Container_AddContainer_Action({ body, ...request }: Request<Attached>) {
    const { COTOMasterID, ListOPSContainerID = [], ListCOTOMasterID = [] } = body
    const trip = findContainerTrip(request, COTOMasterID)
    const waiting = request.tenant.data(waitingContainers)
    const containers = waiting.filter(({ ID }) => ListOPSContainerID.includes(ID))
    // Only trips that are still new can be found here, so one that has begun or has already been
    // joined counts as missing in the test below.
    const joined = legs(request.tenant).filter(({ record }) => ListCOTOMasterID.includes(record.ID))
    if (!trip) return refuse('Chuyến không còn tồn tại.')
    if (joined.includes(trip)) return { OfferNoteError: 'Không thể kẹp chuyến với chính nó.' }
    // Fewer found than asked for means that something has been taken in the meantime. With three
    // containers asked for and two found, none is added, because all the tests stand before the
    // first change.
    if (containers.length < ListOPSContainerID.length || joined.length < ListCOTOMasterID.length)
      return { OfferNoteError: 'Container đã được thêm vào chuyến khác.' }
    // `containers` is a separate array made by `filter`, so removing entries from `waiting` does
    // not disturb this loop.
    for (const container of containers) waiting.splice(waiting.indexOf(container), 1)
    // A rejected trip drops out of `legs`, so it is no longer offered and cannot be joined twice.
    // Its containers go on with the trip that takes them over.
    for (const leg of joined) leg.state = 'rejected'
    carry(trip, [...containers, ...joined.flatMap(({ record }) => record.ListContainer)])
    return {}
  },
}
