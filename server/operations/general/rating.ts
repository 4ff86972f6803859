/*
 * Keeps the ratings that drivers give and hands them back on request. A save overwrites the list
 * under its key, and a read of a key with nothing saved falls back to a fixed rating of 5, 4 and
 * 3.
 */
import { findTrip } from '../../data/distribution.ts'
import type { Operations, Request } from '../../tenant.ts'

const criteria = ['Đúng giờ', 'Thái độ', 'Giữ gìn hàng hóa'].map((ReasonName, i) => ({
  ReasonID: i + 1,
  ReasonName,
  IsDefault: i === 0,
}))

interface Rated {
  TypeID: 1 | 2
  MasterID: number
}
const ratings = () => new Map<string, object[]>()
/**
 * `1 57` and `2 57` stay apart, so the same MasterID can be rated under both types.
 */
const keyOf = ({ TypeID, MasterID }: Rated) => `${TypeID} ${MasterID}`
/** The rating of a trip that was rated before the server started. */
const usual = criteria.map((criterion, i) => ({
  ...criterion,
  Rating: 5 - (i % 3),
  Note: i ? '' : 'Kho bốc hàng nhanh.',
}))

/** Drivers rate their trips. */
export const rating: Operations = {
  Mobile_DriverRating_List: ({ tenant, body }: Request<{ request: Rated }>) =>
    tenant.data(ratings).get(keyOf(body.request)) ?? usual,
  Mobile_DriverRating_Save({ tenant, account, body: { data } }: Request<{ data: Rated & { ListRating: object[] } }>) {
    tenant.data(ratings).set(keyOf(data), data.ListRating)
    const trip = data.TypeID === 1 && findTrip({ tenant, account }, data.MasterID)
    if (trip) trip.record.AllowRating = false
  },
}
