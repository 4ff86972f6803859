import type { Operation } from '@/app/endpoints'
import type { StateName } from '@/app/states'
import { inLanguage, type TextKey } from '@/app/texts'
import type {
  CustomerCOTOLocation,
  CustomerCOTOMaster,
  CustomerDITOLocation,
  CustomerDITOMaster,
} from '@/records/customer-trips'
import type { SysSetting } from '@/records/settings'
import type { TenantSettings } from '@/services/session/setting.service'
import type { CardStop } from '@/trips/cards/trip-card'
import { vehicleLook, type MapStop, type MapVehicle } from '@/trips/cards/trip-map'
import { atContainerStop, atDeliveryStop, type StopConfirmation } from '../receipt/stop-confirmations'
import { containerGoods } from './goods/container-goods'
import { goodsCards } from './goods/goods-cards'
import { goodsTable } from './goods/goods-table'
import type { Goods } from './goods/goods'
import { containerMapStops, containerStops } from './stops/container-stops'
import { deliveryMapStops, deliveryStops } from './stops/delivery-stops'
import { containerTotals, quantities, tripTotals, type TotalsLine } from './totals'

export type CustomerRecord = CustomerDITOMaster | CustomerCOTOMaster

export interface TripView<Trip = CustomerRecord> {
  trip: Trip
  settings: SysSetting
  tenant: TenantSettings
}

/** The differences between the trips that a customer can follow. */
export interface CustomerTripKind<Trip = CustomerRecord> {
  item: Operation
  papers: Operation
  photos: Operation
  status(trip: Trip): string | undefined
  /** The totals below the title. All lines but the first are folded away. */
  totals(view: TripView<Trip>): TotalsLine[]
  stops(view: TripView<Trip>): CardStop[]
  goods(view: TripView<Trip>): Goods
  /** The user needs a right to see the photos. */
  photosNeedRight?: true
  /** A tap on a photo saves it, in place of showing it large. */
  savesPhotos?: true
  /** The settings say whom the customer may call. Otherwise he calls the switchboard. */
  callsBySettings?: true
  isContainer?: true
  /** What the customer may confirm at a stop now. */
  confirmation(stop: CustomerDITOLocation | CustomerCOTOLocation): StopConfirmation | undefined
  /** The papers of all orders are shown, because the page is not about a single one. */
  hasOrderPapers?: true
  mapStops(trip: Trip): MapStop[]
  vehicle(trip: Trip): Pick<MapVehicle, 'icon' | 'color'>
}

const statusNames: TextKey[] = [
  'StatusMasterScheduled',
  'StatusMasterMoving',
  'StatusMasterDelivered',
  'StatusMasterFinishPartDoc',
  'StatusMasterFinishDoc',
]

/** The part of a delivery trip that belongs to one order. */
const truckTrip: CustomerTripKind<CustomerDITOMaster> = {
  item: 'Customer_Master_Item_Truck',
  papers: 'Customer_Truck_PODFileList',
  photos: 'Distribution_MasterFileList',
  status: trip => inLanguage(trip.StatusOfDITOMasterName, statusNames),
  totals: tripTotals,
  stops: deliveryStops,
  goods: goodsTable,
  photosNeedRight: true,
  callsBySettings: true,
  confirmation: stop => atDeliveryStop(stop as CustomerDITOLocation),
  mapStops: deliveryMapStops,
  vehicle: vehicleLook,
}

/** A delivery trip with all of the customer's orders. */
const deliveryTrip: CustomerTripKind<CustomerDITOMaster> = {
  ...truckTrip,
  item: 'Customer_Item_Distribution',
  papers: 'Customer_Item_Distribution_PODFileList',
  totals: quantities,
  goods: view => goodsCards(view) ?? goodsTable(view),
  hasOrderPapers: true,
}

const containerTrip: CustomerTripKind<CustomerCOTOMaster> = {
  item: 'Customer_Master_Item_Container',
  papers: 'Customer_Container_PODFileList',
  photos: 'Container_MasterFileList',
  status: trip => inLanguage(trip.StatusOfCOTOMasterName, statusNames),
  totals: containerTotals,
  stops: containerStops,
  goods: containerGoods,
  savesPhotos: true,
  isContainer: true,
  confirmation: stop => atContainerStop(stop as CustomerCOTOLocation),
  mapStops: containerMapStops,
  vehicle: trip => ({ ...vehicleLook(trip), icon: 'NewTractor' }),
}

/** The kinds of trips, by the state that shows them. */
export const tripKinds: Partial<Record<StateName, CustomerTripKind>> = {
  customer_distribution_detail: deliveryTrip,
  customer_truck_master_detail: truckTrip,
  customer_cont_master_detail: containerTrip,
}
