/*
 * Supplies four sample trips as plain data, each with its own set of things a driver can meet.
 * `fields`, `settings`, `atStops` and `atLines` hold fixed values, while `adjust`, where given,
 * receives the trip's record and changes single stops in it. These functions pick stops by
 * position in `ListLocation`, pick-ups before deliveries, so a change to `pickUps`, `deliveries`
 * or `done` has to be matched there.
 */
import { arrived } from '../arrived.ts'
import { shops, warehouses } from '../places.ts'
import type { SampleTrip } from './index.ts'

/** All that can be done at a stop beside goods and money, and what keeps a driver there. */
export const tools: SampleTrip[] = [
  {
    code: 'DIEM-1',
    driver: 'tools',
    state: 'running',
    done: 2,
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 4),
    yards: true,
    fields: {
      IsMobileEstimateTimeToCome: true,
      IsMobilePaymentCollect: true,
      IsMobileLocationAllowUpdate: true,
      IsTruckMonitorReasonDeliveryByDateComeAndLatestETA: true,
      IsMobileTruckAllowScanBarcodeToFillInfo: true,
      MobileTruckAllowScanBarcodeToFillInfo_FieldApply: '{"DriverDeliveryOrPickupNoteInPointEnabled":true}',
    },
    atStops: {
      PaymentCollectNote: 'Nợ kỳ trước',
      PaymentCollect: 2_500_000,
      IsAllowAddLocation: true,
      IsAllowUpdatePosition: true,
    },
    atLines: { PartnerID: 31 },
    // The first delivery is late, the next one wants the code of the place, the third one a code from the shop.
    adjust({ ListLocation: [, , late, coded, confirmed] }) {
      // With one pick-up and `done: 2`, index 2 is the first delivery still ahead. Its actions go
      // into a new list that keeps those it already had. The requested time is one hour back, so a
      // trip made at 10:00 asks for 09:00.
      Object.assign(late, {
        ActionConfigs: [...late.ActionConfigs!, 'ReasonDeliveryLate'],
        OrderETARequest: new Date(Date.now() - 3_600_000).toISOString(),
      })
      coded.IsQRCodeComeConstraint = true
      Object.assign(confirmed, { IsMobileTruckConstraintReturnOrderComfirm: true, ConfirmCode: '2468' })
    },
  },
  {
    code: 'DIEM-2',
    driver: 'tools',
    state: 'accepted',
    pickUps: [warehouses[1]],
    deliveries: shops.slice(4, 6),
    settings: { IsMobileDriverChangeVehicle: true },
    fields: { IsMobileTruckAllowDriverToChangeSubDriver: true, IsMobileTruckAllowDriverToChangeLoadingDriver: true },
  },
  {
    code: 'DIEM-3',
    driver: 'unscanned',
    state: 'running',
    pickUps: [warehouses[0]],
    deliveries: shops.slice(0, 2),
    fields: {
      IsMobileTruckUsingBarcode: true,
      IsMobileTruckUsingBarcodeToDelivery: true,
      IsMobileTruckScanBarcodeBeforeLeaveLocationStock: true,
      IsMobileTruckScanBarcodeBeforeLeaveLocationDelivery: true,
      IsMobileTruckAllowCancelGroup: true,
      IsMobileTruckAllowCancelGroupLocationDelivery: true,
    },
    atLines: { ConstraintBarCodeStatusID: 1, ConstraintBarCodeDeliveryStatusID: 1 },
    // No `done` is given here, so the stop the driver stands at is the first one, the pick-up.
    adjust: ({ ListLocation: [pickUp] }) => Object.assign(pickUp, arrived()),
  },
  {
    code: 'DIEM-4',
    driver: 'rented',
    state: 'running',
    done: 1,
    pickUps: [warehouses[0]],
    deliveries: [shops[0]],
    fields: { IsRental: true, RentalCustomerID: 1 },
    // One stop is done, so the driver stands at index 1, the only delivery.
    adjust: ({ ListLocation: [, delivery] }) => Object.assign(delivery, arrived()),
  },
]
