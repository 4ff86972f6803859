import { barcodes as onDeliveryTrips } from '../actions/barcodes.ts'
import type { Rules } from './rules.ts'

/** The same rules as on a delivery trip. */
export const barcodes = onDeliveryTrips as unknown as Rules
