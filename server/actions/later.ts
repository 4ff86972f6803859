import { requestKind, requestStatus } from '../../src/records/action-request.ts'
import { distinct } from '../../src/services/values.ts'
import { correct, type Correction } from '../data/corrections.ts'
import type { Trip } from '../data/distribution.ts'
import { addRequest, setStatus } from '../data/requests.ts'
import { sampleTrips } from '../data/trips/index.ts'
import { refuse, type Asked, type Rules } from './rules.ts'

const isUsedUp = ({ record }: Trip, corrections: Correction[]) =>
  record.ListGroupProduct.some(line => line.IsEditExceedLimitByOrder && corrections.some(({ ID }) => ID === line.ID))

type Bags = Asked<{ ListString1?: string[] }>

/** A connection ends with the bags that it was made for. */
const endConnection = ({ record }: Trip) => void (record.ParentID = 0)

/** Corrections of a completed trip, and bags that change the vehicle on the road. */
export const later: Rules = {
  editQuantityTripCompleted: ({ trip, account, action: { ListGroup = [] } }: Asked<{ ListGroup?: Correction[] }>) => {
    if (!ListGroup.length) return refuse('Không có hàng hóa để chỉnh sửa.')
    if (isUsedUp(trip, ListGroup)) return refuse('Đơn hàng đã hết số lần chỉnh sửa.')
    correct(trip, ListGroup, account.settings?.MobileTruckConfigEditTripInfoMaxEditTimes)
  },
  actionRequestExceededTripEdited: ({
    trip,
    action,
  }: Asked<{ ActionRequest?: { ReasonID?: string; ListGroupProduct?: Correction[] } }>) => {
    const { ReasonID, ListGroupProduct: goods = [] } = action.ActionRequest ?? {}
    if (!(Number(ReasonID) > 0)) return refuse('Vui lòng chọn lý do đề nghị.')
    const stop = trip.record.ListLocation.find(({ LocationID }) => LocationID === goods[0]?.LocationToID)
    if (!stop) return refuse('Hàng không thuộc chuyến này.')
    const orders = distinct(goods.map(({ OrderID }) => OrderID!))
    const request = addRequest(trip, {
      TypeOfRequestID: requestKind.editCompletedTrip,
      OPSLocationID: stop.ID,
      orders,
      goods,
      ReasonID: Number(ReasonID),
    })
    setStatus(trip, request, requestStatus.waiting)
  },

  checkConnectBD10: ({ trip }) => ({ OutputString1: trip.record.ParentID ? String(trip.record.ParentID) : '' }),
  setConnectBD10: ({ trip, action: { InputString1 } }: Asked<{ InputString1?: string }>) => {
    const partner = sampleTrips.find(({ code }) => code === InputString1)
    if (!partner) return { OutputString1: '' }
    if (partner.state !== 'running') return refuse(`Chuyến <b>${partner.code}</b> chưa chạy.`)
    trip.record.ParentID = partner.id
    return { OutputString1: String(partner.id) }
  },
  cancelConnectBD10: ({ trip }) => endConnection(trip),
  confirmScanBD10Unload: ({ trip, action: { ListString1 = [] } }: Bags) => {
    for (const bag of trip.record.ListBD10 ?? [])
      if (ListString1.includes(bag.Code)) Object.assign(bag, { StatusID: 3, SortOrder: 1 })
    endConnection(trip)
  },
  confirmScanBD10Load: ({ trip, action: { ListString1 = [] } }: Bags) => {
    const bags = ListString1.map(Code => ({ Code, LocationToCode: Code.slice(6, 12), StatusID: 1 }))
    trip.record.ListBD10 = [...(trip.record.ListBD10 ?? []), ...bags]
    endConnection(trip)
  },
}
