/*
 * Decides whether an accepted container trip may start, and lets the driver put right what holds
 * it up. `startcheck` reports one obstacle at a time, and `run` has the last word.
 */
import type { COTOMaster } from '../../src/records/container.ts'
import { odometer } from '../actions/start.ts'
import { trailers } from '../data/company.ts'
import { refuse, run, type Asked, type Rules } from './rules.ts'

/**
 * A reading of 0 counts as missing.
 */
const wantsReading = ({ IsMobileConstraintKM, KMStart }: COTOMaster) => !!IsMobileConstraintKM && !KMStart

export function changeTrailer({ trip, action }: Asked<{ ID?: number }>) {
  const trailer = trailers.find(({ id }) => id === action.ID)
  if (!trailer) return refuse('Romooc không còn sẵn sàng.')
  Object.assign(trip.record, { RomoocID: trailer.id, RomoocRegNo: trailer.plate, TenderedRomoocID: trailer.id })
  // Lifts only the obstacle of the trailer, so that the next `startcheck` gets past it. A lack of
  // stock remains.
  if (trip.lacks === 'trailer') trip.lacks = undefined
}

/** The start of a container trip, its trailer and its odometer. */
export const start: Rules = {
  startcheck: ({ tenant, trip, trips, action }: Asked<{ IsCheckInventory?: boolean }>) => {
    const { record, lacks, state } = trip
    if (state !== 'accepted') return refuse('Chuyến đã được xử lý.')
    if (wantsReading(record)) return refuse('Vui lòng nhập số KM bắt đầu.', 'KMStart')
    if (lacks === 'trailer')
      return { ...refuse(`Romooc <b>${record.RomoocRegNo}</b> đang chạy chuyến khác.`), IsChangeMooc: true }
    // Stock holds the trip up only if the request asks for the check; without `IsCheckInventory`
    // the start goes on.
    if (lacks === 'stock' && action.IsCheckInventory)
      return refuse(`<b>${record.ListLocation[0].LocationName}</b> không đủ tồn cho chuyến này.`, 'LackOfInventory')
    // A missing trailer is treated like number 1, and both are refused.
    if ((record.RomoocID ?? 1) === 1) return refuse('Vui lòng nhập số romooc trước khi bắt đầu.')
    return run({ tenant, trip, trips })
  },
  changeMooc: changeTrailer,
  changeRomoocBusy: changeTrailer,
  ...odometer,
}
