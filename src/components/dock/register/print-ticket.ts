/*
 * Opens a preview of a ticket and prints it from there as often as the user likes. `openTicket`
 * fixes the time, the layout and the logos once, and both the preview and `print` draw from that
 * one object, so paper and screen agree.
 */
import { h, render, shallowReactive } from 'vue'
import { printPage } from '@/device/paper'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { TenantSettings } from '@/services/session/setting.service'
import PaperTicketView from './PaperTicket.vue'
import { layoutFor, type Layout, type PaperTicket } from './paper'
import PrintTicketPopup from './print-ticket.popup.vue'
import type { Ticket } from './ticket'

/** What both the preview and the printed ticket are drawn from. */
export interface PrintedTicket {
  ticket: PaperTicket
  layout: Layout
  /**
   * Whether the tenant has logos at all; the layout's `logos` says where they appear.
   */
  hasLogos: boolean
}

/** Shows a ticket as it is printed, and prints it. */
export function openTicket(ticket: Ticket, tenant: TenantSettings) {
  const printed: PrintedTicket = {
    ticket: { ...ticket, openedAt: new Date() },
    layout: layoutFor(tenant),
    hasLogos: !!tenant.IsHBR7,
  }
  dialogService.popup({
    title: 'In phiếu đăng tài',
    body: PrintTicketPopup,
    popupdata: shallowReactive(printed),
    buttons: [{ text: 'Đóng' }, { text: 'IN', main: true, onTap: () => print(printed) }],
  })
}

/** Prints the ticket. Always answers false, which keeps the preview open. */
async function print(printed: PrintedTicket) {
  const { ticket, layout } = printed
  const sheets = document.createElement('div')
  // Layouts without `copies` give one sheet. Tolveg's gives two, or one if `TypeOfDockCustomID` is
  // 2.
  const copies = Array.from({ length: layout.copies?.(ticket) ?? 1 }, () =>
    h(PaperTicketView, { ...printed, isPrinted: true }),
  )
  render(h('div', copies), sheets)
  const tellFailure = (error: unknown) =>
    dialogService.alert({ title: 'In thất bại', message: error instanceof Error ? error.message : String(error) })
  await attempt(printPage(sheets, layout.paper), tellFailure, { quiet: true })
  // Unmounts the copies, but only after the printing has ended, since it needs their content.
  render(null, sheets)
  return false
}
