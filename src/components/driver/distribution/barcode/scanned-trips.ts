import type { COTOMaster } from '@/records/container'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { DITOGroupProduct } from '@/records/goods-lines'
import { act } from '@/trips/actions'
import { loadContainerTrip } from '@/trips/container/trip-record'
import { actOnContainer } from '../../container/actions'
import { tripKinds } from '../stop/papers/trip-kinds'

/** Settings of a trip that decide how the codes on its goods are read. */
type ScanRule =
  | 'MobileTruckBarcodeRule'
  | 'MobileTruckBarcodeField'
  | 'IsMobileTruckAutoApplyOrder'
  | 'IsMobileTruckAllowCancelGroup'
  | 'IsMobileTruckAllowCancelGroupLocationDelivery'

export type ScannedStop = Pick<DITOLocation, 'ID' | 'LocationID' | 'IsStock'> & { isCheck?: number }

export type ScannedLine = Pick<
  DITOGroupProduct,
  | 'ID'
  | 'OrderCode'
  | 'SOCode'
  | 'DNCode'
  | 'LocationToAddress'
  | 'LocationFromID'
  | 'LocationToID'
  | 'ReferOPSLocationFromID'
  | 'ReferOPSLocationToID'
  | 'ConstraintBarCodeStatusID'
  | 'ConstraintBarCodeDeliveryStatusID'
> & { CATLocationFromID?: number | null; CATLocationToID?: number | null }

/** A trip of either kind, as far as its goods are scanned. */
export interface ScannedTrip extends Pick<DITOMaster, 'ID' | 'IsNotMergeLocationTrip' | ScanRule> {
  ListLocation: ScannedStop[]
  ListGroupProduct: ScannedLine[]
}

/** Container trips have settings of their own, which count where the usual ones are empty. */
const ruled = (trip: COTOMaster): ScannedTrip => ({
  ...trip,
  MobileTruckBarcodeRule: trip.MobileTruckBarcodeRule || trip.MobileContBarcodeRule,
  MobileTruckBarcodeField: trip.MobileTruckBarcodeField || trip.MobileContBarcodeField,
  IsMobileTruckAutoApplyOrder: trip.IsMobileTruckAutoApplyOrder || trip.IsMobileContAutoApplyOrder,
  IsMobileTruckAllowCancelGroup: trip.IsMobileTruckAllowCancelGroup || trip.IsMobileContAllowCancelGroup,
  IsMobileTruckAllowCancelGroupLocationDelivery:
    trip.IsMobileTruckAllowCancelGroupLocationDelivery || trip.IsMobileContAllowCancelGroupLocationDelivery,
})

/** By rules 1 and 2 a code stands for one line, by 3 and 4 for all that carry it. */
const takesOne = ({ MobileTruckBarcodeRule: rule }: ScannedTrip) => rule === 1 || rule === 2
export const takesAll = ({ MobileTruckBarcodeRule: rule }: ScannedTrip) => rule === 3 || rule === 4

/**
 * The differences between delivery trips and container trips when their goods are scanned. `codeLength` names the
 * settings that say how many characters of a code the driver types if it can't be scanned.
 */
export const scannedTrips = {
  DI: {
    ...tripKinds.DI,
    act,
    takesOne,
    shown: 'ListSettingShowInforBarcode',
    codeLength: { stock: 'ValidationBarcodeLength', delivery: 'ValidationBarcodeToDeliveryLength' },
    codeOf: ({ MobileTruckBarcodeField: field }: ScannedTrip, { SOCode, DNCode }: ScannedLine) =>
      [undefined, SOCode, DNCode][Number(field)],
  },
  CO: {
    ...tripKinds.CO,
    act: actOnContainer,
    takesOne: () => true,
    shown: 'ListSettingShowInforBarcodeCont',
    codeLength: { stock: 'ValidationBarcodeContLength', delivery: 'ValidationBarcodeContToDeliveryLength' },
    codeOf: (_: ScannedTrip, { SOCode }: ScannedLine) => SOCode,
    async load(id: number) {
      const trip = await loadContainerTrip(id)
      return trip && ruled(trip)
    },
  },
} as const

export type ScannedKind = (typeof scannedTrips)['DI' | 'CO']
