import { barcodeService } from '@/trips/barcode.service'
import type { ContainerTasks } from '@/trips/container/stop/container-kind'
import { inputKMEnd, takePictureKMEndTrip } from '@/trips/container/stop/odometer'
import { scanQRCodeCome } from '@/trips/container/stop/place-code'
import { cancelStand, changeStand, updateLocation } from '@/trips/container/stop/stands'
import { addRomooc } from '@/trips/container/stop/trailers'

/** What a driver can do about a container trip: a new flow is a file of its own, and a line here. */
export const tasks: Partial<ContainerTasks> = {
  showBarcodeMaster: ({ trip }) => barcodeService.showBarcodeMaster(trip),
  addRomooc,
  inputKMEnd,
  takePictureKMEndTrip,
  scanQRCodeCome,
  changeStand,
  cancelStand,
  updateLocation,
}
