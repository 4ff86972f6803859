/*
 * Turns a container trip and one of its stops into the plain data shown at the head of their
 * pages. It only reads the session: captions and status words come from the two tables here, dates
 * and deadlines from the stop wording helpers.
 */
import { openExternalUrl } from '@/device/links'
import { stopKind, stopStatus, stopType, type COTOLocation } from '@/records/container'
import { dates } from '@/services/dates'
import { when } from '@/services/values'
import { cutOff, hidesDate, returnBy, stopDate, takeBy } from '@/trips/container/stop-words'
import { stopColours, type StopWord } from '@/trips/stop/stop-status'
import type { StopContact, StopHead, TripTitle } from '../../trip/stop/page'
import type { AtContainerStop, ContainerSession } from './container-kind'

/** The trip's code, with vehicle, trailer and crew. */
export const tripHead = ({ trip }: ContainerSession): TripTitle => ({
  title: trip.Code,
  lines: [
    { text: `${trip.VehicleRegNo ?? ''} - ${trip.RomoocRegNo ?? ''}` },
    ...when(trip.IsMobileTripLoadByCATDriver && trip.VendorShortName, { text: trip.VendorShortName! }),
    ...when((trip.DriverID2 ?? 0) > 0, { caption: 'Phụ lái', text: trip.DriverName2 ?? '' }),
  ],
})

/** The caption above the name of a stop, which says what the driver does there. */
function captionOf({ isCheck, TypeOfTOLocationID: type }: COTOLocation): string {
  // Trailer and stand stops occur at both ends of a trip, so their kind alone is not enough and
  // the planning type decides. With `isCheck` 4, type 665 gives 'BẮT ĐẦU TẠI' and 666 gives 'VỀ
  // BÃI XE'.
  const captions: Record<number, string> = {
    [stopKind.pickUp]: 'LẤY HÀNG TẠI',
    [stopKind.delivery]: 'GIAO HÀNG TẠI',
    [stopKind.trailer]: type === stopType.trailerPickUp ? 'LẤY ROMOOC TẠI' : 'VỀ BÃI ROMOOC',
    [stopKind.stand]: type === stopType.startStand ? 'BẮT ĐẦU TẠI' : 'VỀ BÃI XE',
    [stopKind.takeEmpty]: 'LẤY RỖNG TẠI',
    [stopKind.returnEmpty]: 'TRẢ RỖNG TẠI',
  }
  // A kind without an entry gets an empty caption.
  return captions[isCheck] ?? ''
}

/**
 * A planned stop has no entry, so its head carries no status.
 */
const words: Record<number, StopWord> = {
  [stopStatus.arrived]: { text: 'Đã đến', colour: stopColours.open },
  [stopStatus.loading]: { text: 'Đã vào', colour: stopColours.open },
  [stopStatus.loaded]: { text: 'Đã rời', colour: stopColours.open },
  [stopStatus.left]: { text: 'Đã đi', colour: stopColours.left },
}

/**
 * Without a phone number `call` is undefined, so no empty `tel:` link is built.
 */
export const contactAt = ({ stop: { ReceiveBy, CellPhone } }: AtContainerStop): StopContact => ({
  name: ReceiveBy,
  call: CellPhone ? { text: CellPhone, run: () => openExternalUrl(`tel:${CellPhone}`) } : undefined,
})

export function stopHead({ trip, stop, tenant }: AtContainerStop): StopHead {
  const date = stopDate(stop, trip, tenant)
  // One tenant has a deadline in place of a planned time for the return of empty containers.
  const returnsEmpty = hidesDate(stop, tenant)
  // Time and deadline exclude each other: where `returnsEmpty` holds, the time is left empty and
  // `returnBy` supplies the line among the facts.
  return {
    what: captionOf(stop),
    name: stop.LocationName,
    status: words[stop.COTOLocationStatusID],
    time: when(date && !returnsEmpty, { text: dates.toDMYAtHM(date) }),
    facts: [
      ...(returnsEmpty ? returnBy(stop, stop.CutOffTime) : cutOff(stop)),
      ...takeBy(stop),
      ...when(stop.IsConfirmStockProductRequired, {
        caption: 'Trạng thái xác nhận nhận hàng',
        text: stop.ConfirmStatusID === 2 ? 'Đã xác nhận' : 'Chưa xác nhận',
      }),
    ],
  }
}
