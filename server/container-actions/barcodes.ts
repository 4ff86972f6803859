import { barcodes as onDeliveryTrips } from '../actions/barcodes.ts'
import type { Rules } from './rules.ts'

/** Goods lines are confirmed here as they are on a delivery trip. */
export const barcodes = onDeliveryTrips as unknown as Rules
