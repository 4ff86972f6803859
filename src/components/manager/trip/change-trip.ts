import { refuseAndRenew } from '@/services/api/refuse'
import { write } from '@/services/api/write'

/**
 * Writes a manager's change to a trip. Its driver may have gone on in the meantime: after a refusal the page loads the
 * trip again.
 */
export const changeTrip: typeof write = (url, data, how) => write(url, data, { refusal: refuseAndRenew(), ...how })
