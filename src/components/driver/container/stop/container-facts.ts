/*
 * Turns a container into the name, the rows of label and value, and the product table that the
 * driver sees. A missing `stop` means that the trip has not started, which, along with flags of
 * the trip, decides which rows appear and whether there is a table.
 */
import { grouped } from '@/services/numbers'
import { distinctByField, when } from '@/services/values'
import type { ContainerSession } from './container-kind'
import type { StopContainer } from './containers'

type Fact = [label: string, value: string | number]

/**
 * For a tenant with the flag, ID 91000 is shown as `000091000` after the container's place.
 */
export const nameOf = ({ tenant }: ContainerSession, { STTCont, ID }: StopContainer) =>
  `Cont ${STTCont}${tenant.IsRWQVixta ? ` (ID: ${String(ID).padStart(9, '0')})` : ''}`

/**
 * An empty string counts as missing too.
 */
const awaited = (text?: string) => text || 'Chờ nhập'

/** The facts of a container. At a stop there are more of them than before the start. */
export function containerFacts({ trip, stop }: ContainerSession, container: StopContainer): Fact[] {
  // The order here is the order of the rows. The weight appears only before the start, the third
  // seal and the note only at a stop.
  return [
    ['SỐ CONT', awaited(container.ContainerNo)],
    ['LOẠI CONT', container.PackingName ?? ''],
    ...when<Fact>(!stop, ['SỐ TẤN CONT', grouped(container.Ton)]),
    ['SỐ SEAL 1', awaited(container.SealNo1)],
    ['SỐ SEAL 2', awaited(container.SealNo2)],
    ...when<Fact>(stop, ['SỐ SEAL 3', awaited(container.SealNo3)]),
    ...when<Fact>(
      stop && trip.IsMobileContShowSeaportDestinationHub,
      ['CẢNG ĐÍCH', container.SeaportDestination || '-'],
      ['CẢNG CHUYỂN TẢI', container.SeaportHub || '-'],
    ),
    ['BILL/BOOKING', [container.Bill, container.Booking].filter(Boolean).join(' ')],
    ['SỐ CHUYẾN', container.VesselMasterCode ?? ''],
    ['TÊN TÀU', container.VesselMasterName ?? ''],
    ...when<Fact>(stop, ['GHI CHÚ 3 THEO CONTAINER', container.ContainerNote3 ?? '']),
  ]
}

/** The products in a container, each one once. */
export function productTable({ trip, stop }: ContainerSession, { lines }: StopContainer) {
  // Undefined, not an empty table, tells the caller that there is nothing to show.
  if (!stop || !trip.IsMobileContShowProductInfo || !lines.length) return undefined
  return {
    head: ['KHÁCH HÀNG', 'HÀNG HÓA', 'NHIỆT ĐỘ'],
    rows: distinctByField(lines, 'ProductID').map(line => [
      line.CustomerName ?? '',
      line.ProductName ?? '',
      grouped(line.ProductTempMin),
    ]),
  }
}
