import { reactive } from 'vue'
import type { SelectOptions } from '@/controls/select'
import type { CombineAnswer, CombineTrip, ItemRegister, RegisterReply } from '@/records/dock-registration'
import type { SysSetting } from '@/records/settings'
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import CombineTripsPopup from './combine-trips.popup.vue'
import type { RegistrationLists } from './lists'

type DockKind = RegistrationLists['dock']['data'][0]

interface Combining {
  /** The registration, and the server's answer with the offer to combine trips. */
  item: ItemRegister
  offer: RegisterReply
  dock: RegistrationLists['dock']
  settings: SysSetting
  /** Sends the driver's decision. Undefined: the server has not accepted it, and the driver knows why. */
  send(answer: CombineAnswer): Promise<RegisterReply | undefined>
}

/** The question that goes with an offer. If it `isForced`, the driver can't decline. */
export function offerOf(offer: RegisterReply): { message: string; isForced: boolean } {
  const { DITOMasterID, StockName = '', IsForceCombineSameTrip, IsForceCombineOtherTrips } = offer
  const trips = offer.ListTrip ?? []
  const isSameTrip = trips.length === 1 && trips[0].MasterID === DITOMasterID
  const isForced = !!(isSameTrip ? IsForceCombineSameTrip : IsForceCombineOtherTrips)
  const asks = isForced ? 'Xác nhận' : 'Bạn có muốn'
  const message = isSameTrip
    ? `Trong chuyến có nhận hàng tại ${StockName} có thể kết hợp sau khi giao hàng. ${asks} kết hợp đăng tài giao hàng và lấy hàng trong chuyến?`
    : `Có ${trips.length} chuyến nhận hàng tại ${StockName} có thể kết hợp sau khi giao hàng. ${asks} kết hợp đăng tài cho 2 chuyến?`
  return { message, isForced }
}

/** Offers the driver trips to combine with the registered one. Answers the server's reply to his decision. */
export async function offerTrips(how: Combining): Promise<RegisterReply | undefined> {
  const { offer, item, dock, send } = how
  const trips = offer.ListTrip ?? []
  const { message, isForced } = offerOf(offer)
  const answer = { ...item, OPSLocationID: offer.OPSLocationID }

  const combine = ({ OPSLocationID }: CombineTrip, kind: DockKind) =>
    send({
      ...answer,
      ActionType: 'combine',
      CombineOPSLocationID: OPSLocationID,
      CombineTypeOfDockID: kind.ID,
      CombineCATTypeOfDockID: kind.ID,
    })
  // A driver who closes the list of trips comes back to the offer.
  const accept = async () =>
    (trips.length > 1 ? await chooseTrip(trips, how, combine) : await combine(trips[0], dock.lstSelected[0])) ?? false
  const decline = async () => (await send({ ...answer, ActionType: 'unCombine' })) ?? false

  return dialogService.popup({
    title: 'Thông báo',
    body: message,
    closeMark: true,
    buttons: [
      ...when(!isForced, { text: 'Không kết hợp', onTap: decline }),
      { text: 'Kết hợp', main: true, onTap: accept },
    ],
  }).closed as Promise<RegisterReply | undefined>
}

export interface TripChoice {
  settings: SysSetting
  trips: { trip: CombineTrip; dock: SelectOptions<DockKind>; isOpen: boolean }[]
  /** The driver chooses a dock for each trip. */
  choosesDock: boolean
  /** Combines a trip, by its place in the list. False keeps the popup open. */
  combine(place: number): Promise<RegisterReply | false>
}

function chooseTrip(
  trips: CombineTrip[],
  { dock, settings }: Combining,
  combine: (trip: CombineTrip, kind: DockKind) => Promise<RegisterReply | undefined>,
) {
  const { title, dataTextField, dataValueField, data } = dock
  const only = data.length === 1 ? [...data] : []
  const choice: TripChoice = reactive({
    settings,
    trips: trips.map(trip => ({
      trip,
      isOpen: false,
      dock: { title, dataTextField, dataValueField, data, lstSelected: only, isCloseWhenSelected: true },
    })),
    choosesDock: data.length > 1 || !settings.IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister,
    async combine(place: number) {
      const chosen = choice.trips[place]
      const [kind] = chosen.dock.lstSelected
      if (!kind) return dialogService.deny('Vui lòng chọn loại dock!', 'Cảnh báo')
      return (await combine(chosen.trip, kind)) ?? false
    },
  })
  return dialogService.popup({
    title: 'Danh sách chuyến',
    body: CombineTripsPopup,
    popupdata: choice,
    buttons: [{ text: 'Hủy' }],
  }).closed as Promise<RegisterReply | undefined>
}
