import { barcodeService } from '@/trips/barcode.service'
import { inputKMEnd, inputKmLeave } from '@/trips/odometer'
import type { StopTasks } from '@/trips/stop/stop-session'

/** Tasks by name. A guard whose task is not here lets the step pass; a control says that it is still to come. */
export const tasks: Partial<StopTasks> = { inputKMEnd, inputKmLeave, showBarcodeMaster: ({ trip }) => barcodeService.showBarcodeMaster(trip) }
