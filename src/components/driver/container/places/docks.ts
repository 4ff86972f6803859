/*
 * Binds the shared dock scans to the post function of container trips.
 */
import { dockScans } from '@/trips/gates/docks'
import { actOnContainer } from '../actions'

export const { scanQRDockLoading, scanQROutDockEnd } = dockScans(actOnContainer)
