/*
 * Offers the phone contacts of a trip as a choice of actions and opens the chosen number as a
 * `tel:` link.
 */
import { openExternalUrl } from '@/device/links'
import { chooseAction } from '@/flows/choose-action'
import { when } from '@/services/values'
import type { TripView } from './trip-kinds'

export const call = (number: string) => openExternalUrl(`tel:${number}`)

/** Offers the customer the people whom he may call. */
export async function openContacts({ trip, settings }: TripView) {
  // An entry without a number stays visible but disabled, which the `!` below relies on.
  const entry = (whom: string, number?: string | null) => ({
    text: `Gọi ${whom}: [${number || 'Chưa có SĐT'}]`,
    disabled: !number,
    number,
  })
  const chosen = await chooseAction([
    ...when(!settings.IsMobileCustomerAllowToCallDriver_HideSysPhone, entry('tổng đài', trip.ContactTel)),
    entry('tài xế', trip.DriverTel),
  ])
  if (chosen) call(chosen.number!)
}
