/*
 * Makes up sample papers for trips and for the office's records. For a trip, its distinct orders
 * are found first and each order then gets its files, either in one flat list or grouped by order.
 * Names and ids are computed from the order number, so the same request gets the same files again
 * and nothing needs storing.
 */
import type { AttachedFile, OrderFiles } from '../../../src/records/files.ts'
import type { Operations, Request } from '../../tenant.ts'
import { findTrip } from '../../data/distribution.ts'

type Asked = Request<{ masterID: number | string }>

/**
 * The link is built on the origin passed in by the caller, with the file name as its last part.
 */
const file = (origin: string, ID: number, FileName: string) => ({
  ID,
  FileName,
  AttachmentFile: `${origin}/dev/files/sample/${FileName}`,
})

/** Three papers for each order: two pictures around a document. */
const filesOf = (origin: string, OrderID: number): AttachedFile[] =>
  [`don-hang-SO${OrderID}.jpg`, `hoa-don-SO${OrderID}.pdf`, `ghi-chu-SO${OrderID}.png`].map((name, i) => ({
    ...file(origin, OrderID * 10 + i, name),
    OrderID,
    OrderCode: `SO${OrderID}`,
  }))

/** A trip that is not among the driver's own has one order. */
function ordersOf({ body, tenant, account }: Asked): number[] {
  const trip = findTrip({ tenant, account }, body.masterID)
  // Several lines of one order give that order once. Without a trip, masterID 7 stands for order
  // 70, whose files have the ids 700, 701 and 702.
  return trip ? [...new Set(trip.record.ListGroupProduct.map(({ OrderID }) => OrderID))] : [Number(body.masterID) * 10]
}

/**
 * One flat list over all orders; the grouped operation below keeps a list for each.
 */
const all = (request: Asked) => ordersOf(request).flatMap(order => filesOf(request.origin, order))

/** What the office keeps of a driver, a vehicle or trailer, and a contract. */
const officePapers: Record<string, string[]> = {
  Driver: ['giay-phep-lai-xe.jpg', 'chung-nhan-an-toan.pdf', 'can-cuoc.jpg'],
  CATVehicleRegister: ['dang-ky-xe.jpg', 'dang-kiem.pdf', 'bao-hiem.pdf'],
  CATContract: ['hop-dong-van-chuyen.pdf'],
}

export const papers: Operations = {
  Distribution_MasterOrderFileList: all,
  Distribution_OrderFileList: all,
  Container_MasterOrderFileList_New: (request: Asked): OrderFiles[] =>
    ordersOf(request).map(OrderID => ({
      OrderID,
      OrderCode: `SO${OrderID}`,
      HasUpload: true,
      ListFile: filesOf(request.origin, OrderID),
    })),

  // An unknown type gives an empty Data list. Ids follow the same scheme, so id 12 has files from
  // 120 on.
  AppMobile_FileList: ({ body, origin }: Request<{ type: string; id: number | string }>) => ({
    Data: (officePapers[body.type] ?? []).map((name, i) => {
      // Renames AttachmentFile to FilePath, the field that this reply uses for the link.
      const { AttachmentFile: FilePath, ...rest } = file(origin, Number(body.id) * 10 + i, name)
      return { ...rest, FilePath }
    }),
  }),
}
