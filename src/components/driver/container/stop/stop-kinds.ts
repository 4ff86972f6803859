import { stopKind, stopType, type COTOLocation } from '@/records/container'

/** What a stop is, by its planning type. */
export const isTractorStand = ({ TypeOfTOLocationID: type }: COTOLocation) =>
  type === stopType.tractorStand || type === stopType.otherTractorStand
export const isTrailerStand = ({ TypeOfTOLocationID: type }: COTOLocation) => type === stopType.trailerStand
/** A point that the driver has added. */
export const isHub = ({ TypeOfTOLocationID: type = 0 }: COTOLocation) =>
  type >= stopType.hubFirst && type <= stopType.hubLast
/** Goods come and go at an inspection stand. */
export const isInspectionStand = ({ TypeOfTOLocationID: type }: COTOLocation) => type === stopType.inspection
/** Goods or containers are loaded here, not delivered. */
export const isStock = ({ IsStock, isCheck }: Partial<COTOLocation>) =>
  IsStock ?? (isCheck === stopKind.pickUp || isCheck === stopKind.takeEmpty)
