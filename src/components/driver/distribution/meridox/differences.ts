import type { StopTask } from '../../trip/stop/delivery-tasks'

/**
 * Differences of this tenant in tasks that no page offers its drivers today. Nothing reads this table yet. Before a
 * page offers one of these tasks, give its flow an option in `StopWays` and take the line away here.
 */
export const differences = {
  updateLocation: { isAlwaysEnabled: true },
  noteDriverLocation: { mayBeEmpty: true, mayBeUnchanged: true, scans: false },
  // Only the departure of a delivery would open this task, but its page shows nothing but pick-ups.
  onNavigateMakeImage: { asksForOneOrder: true, mayNameNoOrder: true, byType: false, asItIs: true },
  onSelectMultiImageClick: { asksForOrders: false },
  onNavigateShowImage: { tap: 'remove', removesAtAnyStatus: true, removalNamesStop: false },

  onNavigateInputQuantityReceive: { showsCodesIn: 'groups', postNamesStop: false, searches: false, readsNotes: false },
  onNavigateInputQuantityDelivery: {
    byOrderIf: 'IsMobileTruckAllowChangeQuantityByOrder',
    showsCodesIn: 'returns',
    searches: false,
    typesReturns: false,
    asksWhyShort: false,
    asksDispatcher: false,
  },
  productReturn: {
    ofWholeTrip: true,
    shows: 'LocationToName, Quantity',
    stocksBy: 'Address',
    picksGroup: false,
    picksUnit: false,
    addsByItself: false,
    searches: false,
  },

  locationRedeliver: {
    byAppointmentIf: 'IsMobileTruckRecordRedeliverInfo',
    otherwise: 'locationredeliver',
    otherwiseTitle: 'Nhập lí do giao hàng sau',
    missing: 'Cần nhập lí do giao hàng sau',
    sameDay: 'Rời điểm, giao lại trong ngày',
    otherDay: 'Hẹn giao khác ngày, trả về kho',
    hoursAhead: 72,
    tooLate: 'Đơn hàng bạn chọn đã hẹn giao quá 3 ngày.',
    noteOnlyFor: 'Lý do khác',
    onOtherTrip: false,
    asksDispatcher: false,
    warnsOfCOD: false,
    countsTimes: false,
    asksHowTripEnds: false,
  },
  locationCancelGetByLocationTo: { shownIf: 'IsMobileCancelGetByLocationTo' },
  onNavigateCancelDelivery: { shownIf: 'IsMobileCancelDelivery', needsNote: false, warnsOfCOD: false },
  locationRedelivery7pkView1: {
    noteOnlyFor: 'Lý do khác',
    asksDispatcher: false,
    daysToStockFrom: 'App_SYSSettingSystem',
  },
  locationCancelDelivery7pkView1: { noteOnlyFor: 'Lý do khác', asksDispatcher: false },

  scanBD10: { codesIn: 'ListString1', readsForms: false },
  confirmOTPDelivery: { secondsBetweenCodes: 60, waitsForRequest: false },
} satisfies Partial<Record<StopTask, Record<string, string | number | boolean>>>
