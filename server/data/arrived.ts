import { stopStatus } from '../../src/records/distribution.ts'

/** The fields of a stop that its driver has just reached. */
export const arrived = () => ({ DITOLocationStatusID: stopStatus.arrived, DateCome: new Date().toISOString() })
