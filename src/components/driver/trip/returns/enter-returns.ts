import { reactive } from 'vue'
import type { ReturnLine } from '@/records/return-line'
import { dialogService } from '@/services/dialogs/dialog.service'
import { tapTimer } from '@/services/tap-timer'
import { namesProducts } from '../stop/stop-facts'
import type { AtStop } from '../stop/stop-session'
import EnterReturnsPopup from './enter-returns.popup.vue'
import { returnPickers } from './return-pickers'

/** The lines as they are filled in, and what is asked of each. */
export interface ReturnForm {
  lines: ReturnLine[]
  /** The code that the stock's staff types. */
  code: string
  asks: Record<'group' | 'unit' | 'stand' | 'code', boolean>
  namesProducts: boolean
  pick: Record<'stock' | 'product' | 'stand', Picker> & Partial<Record<'group' | 'packing', Picker>>
}
type Picker = (line: ReturnLine) => unknown

export const numbered = (lines: ReturnLine[]) => lines.map((line, i) => ({ ...line, TmpID: i + 1 }))

function formOf(session: AtStop, ofOtherOrder: boolean, given: ReturnLine[]): ReturnForm {
  const { trip } = session
  const names = namesReturns(session, ofOtherOrder)
  return {
    lines: numbered(given),
    code: '',
    asks: {
      group: trip.MobileTruckOrderReturnType === 2 || (ofOtherOrder && trip.MobileTruckOrderReturnType === 4),
      unit: ofOtherOrder,
      stand: !ofOtherOrder && !trip.IsMobileTruckOrderReturnNotReturnStand,
      code: !ofOtherOrder && !trip.IsMobileTruckOrderReturnNotEnterConfirmationCode,
    },
    namesProducts: names,
    pick: returnPickers(session, ofOtherOrder, names),
  }
}

export const namesReturns = (session: AtStop, ofOtherOrder: boolean) =>
  namesProducts(session, ofOtherOrder ? 'RunningTrip_ReturnOtherOrder' : 'RunningTrip_InputReturn')

interface FillReturns {
  close?: string
  /** The code that the stock has for this stop. */
  expected?: string
  /** The message if goods go to a stand, and none has been chosen. */
  noStand?: string
  /** Posts the lines that have a quantity. */
  save: (lines: ReturnLine[]) => Promise<unknown> | boolean
}

function refusalOf(
  { lines, code, asks }: ReturnForm,
  { expected, noStand = 'Vui lòng chọn bãi khi tick chọn "Về bãi".' }: FillReturns,
): string | undefined {
  if (asks.code && expected && code !== expected) return 'Nhập mã xác nhận không đúng'
  const lacksStand = ({ IsReturnLocation, ReturnLocationID }: ReturnLine) =>
    IsReturnLocation && (ReturnLocationID ?? -1) < 0
  return asks.stand && lines.some(lacksStand) ? noStand : undefined
}

/**
 * Has the driver fill in copies of the given lines, with the fields that a delivery trip asks for. See `fillReturns`.
 */
export function enterReturns(session: AtStop, ofOtherOrder: boolean, given: ReturnLine[], save: FillReturns['save']) {
  return fillReturns(formOf(session, ofOtherOrder, given), {
    expected: session.stop.ConfirmCode,
    save: lines => tapTimer.run(() => save(lines)),
  })
}

/** Has the driver fill in the lines of a form. Answers those with a quantity, once `save` has succeeded. */
export async function fillReturns(given: ReturnForm, how: FillReturns) {
  const form = reactive(given)

  async function submit() {
    const refusal = refusalOf(form, how)
    if (refusal) return dialogService.deny(refusal)
    const filled = form.lines.filter(({ Quantity }) => (Quantity ?? 0) > 0).map(line => ({ ...line }))
    return (await how.save(filled)) ? filled : false
  }
  const buttons = [{ text: how.close ?? 'Hủy bỏ' }, { text: 'Đồng ý', main: true, onTap: submit }]
  return (await dialogService.popup({
    title: 'Nhập hàng lấy về',
    body: EnterReturnsPopup,
    popupdata: form,
    buttons,
    cssClass: 'full-screen',
  }).closed) as ReturnLine[] | undefined
}
