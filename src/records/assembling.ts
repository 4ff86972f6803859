import type { ServerDate } from './reply'

/** How far the work at the customer's place is. */
export const assemblingStatus = { waiting: 11, running: 22, complete: 33 } as const

/** Goods that are put up at a customer's place, or taken down there. */
export interface AssemblingOrder {
  OrderID: number
  OrderCode: string
  StatusID: number
  /** True: the goods are taken down, not put up. */
  IsReturn?: boolean
  LocationToCellphone?: string
  VehicleRegno?: string
  DriverName?: string
  DITOMasterCode?: string
  ProductCode?: string
  /** When the work began and ended. */
  ATD?: ServerDate
  ATA?: ServerDate
}
