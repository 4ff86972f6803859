import { freeContainer } from '../../src/records/container.ts'
import { trailers, vehicles } from '../data/company.ts'
import { refuse, run, type Asked, type Outcome, type Rule, type Rules } from './rules.ts'

/** The tractor and trailer with which a driver takes a free container. */
interface Taken {
  VehicleID?: number
  RomoocID?: number
}

/** A free container becomes the driver's running trip. */
export function take({
  tenant,
  trip,
  trips,
  action,
}: Pick<Asked, 'tenant' | 'trip' | 'trips'> & { action: Taken }): Outcome {
  const vehicle = vehicles.find(({ id }) => id === action.VehicleID)
  const trailer = trailers.find(({ id }) => id === action.RomoocID)
  if (trip.state !== 'free') return refuse('Cont đã được xe khác nhận.')
  if (!vehicle || !trailer) return refuse('Đầu kéo hoặc romooc không còn sẵn sàng.')
  const refused = run({ tenant, trip, trips }, vehicle.id)
  if (refused) return refused
  Object.assign(trip.record, {
    Code: `CO-${trip.record.ID}`,
    TypeOfTripID: 0,
    VehicleID: vehicle.id,
    VehicleCode: vehicle.code,
    VehicleRegNo: vehicle.plate,
    VehicleGPSCodeMobile: `M51C${vehicle.id}`,
    RomoocID: trailer.id,
    RomoocRegNo: trailer.plate,
  })
}

/** A trip that the dispatcher offers, or a container that is free to be taken. */
export const offers: Rules = {
  accept: ({ trip }) => {
    if (trip.state !== 'new') return refuse('Lệnh đã được xử lý.')
    trip.state = 'accepted'
  },
  reject: ({ trip, action }: Asked<{ ReasonNote?: string }>) => {
    if (trip.state !== 'new' && trip.state !== 'accepted') return refuse('Lệnh đã được xử lý.')
    Object.assign(trip, { wasAccepted: trip.state === 'accepted', state: 'rejected' })
    trip.record.Note1 = action.ReasonNote
  },
  startTripReject: take as Rule,
  /** Another driver may be about to pull the trailer away. */
  checkTripBreakMooc: ({ trip, trips }) => {
    const dropped = trips.filter(({ record }) => record.TypeOfTripID === freeContainer.dropped)
    if (trip.state !== 'free' || dropped.indexOf(trip) > 0)
      return refuse(`Romooc <b>${trip.record.RomoocRegNo}</b> đang được xe khác kéo.`)
  },
}
