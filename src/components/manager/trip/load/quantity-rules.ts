import type { TenantSettings } from '@/services/session/setting.service'
import { exact } from '@/services/values'
import type { Line } from './change-load'

/** The quantities of an order line. As a rule, carried = delivered + returned. */
type Quantities = Pick<Line, 'QuantityTranfer' | 'QuantityBBGN' | 'QuantityReturn'>
const quantities = ({ QuantityTranfer, QuantityBBGN, QuantityReturn }: Quantities): Quantities => ({
  QuantityTranfer,
  QuantityBBGN,
  QuantityReturn,
})

const zero = '[SL chở] phải khác 0'

/** Checks a changed carried quantity, and adapts the other two. Answers why it was corrected. */
export function limitCarried(
  line: Line,
  stored: Line,
  { IsTransferUnderPlan, IsConstrainQuantityTranferPlan }: TenantSettings,
): string | undefined {
  const { QuantityTranfer: carried = 0, QuantityBBGN = 0, QuantityReturn = 0, Quantity = 0, QuantityPlan = 0 } = line
  const take = (quantity: number) => Object.assign(line, { QuantityBBGN: quantity, QuantityReturn: 0 })
  function cut(why: string) {
    line.QuantityTranfer = QuantityPlan
    take(QuantityPlan)
    return why
  }

  if (IsTransferUnderPlan && !carried && exact(QuantityReturn + QuantityBBGN) > 0) {
    line.QuantityTranfer = Quantity
    return zero
  }
  if (carried < Quantity) {
    if (!IsTransferUnderPlan) return void take(carried)
    if (!carried) {
      Object.assign(line, quantities(stored))
      return zero
    }
  }
  if (carried > QuantityPlan) {
    const unplanned = line.OrderPlanningQuantity ?? -1
    if (unplanned >= 0 ? exact(carried - QuantityPlan) > unplanned : IsConstrainQuantityTranferPlan)
      return cut(
        unplanned >= 0
          ? 'Sản lượng nhập vượt quá sản lượng chưa tạo chuyến còn lại của hàng hóa trong đơn hàng'
          : 'Lỗi [SL chở] > [SL kế hoạch]',
      )
  }
  // If the stored quantity was entered again, the others stay, unless the delivered one has become too large meanwhile.
  const isExceeded = QuantityBBGN > carried && !line.IsOverTransfer
  if (carried !== (stored.QuantityTranfer ?? 0) || isExceeded) take(carried)
}

/** Checks a changed delivered quantity. If it is refused, the former one comes back. */
export function limitDelivered(line: Line, { QuantityBBGN }: Quantities): string | undefined {
  const { QuantityTranfer: carried = 0, QuantityBBGN: delivered = 0, IsOverTransfer } = line
  if (delivered > carried && !IsOverTransfer) {
    line.QuantityBBGN = QuantityBBGN
    return '[SL giao] không được lớn hơn [SL chở]'
  }
  line.QuantityReturn = Math.max(0, exact(carried - delivered))
}

export function limitReturned(line: Line, { QuantityReturn }: Quantities): string | undefined {
  const { QuantityTranfer: carried = 0, QuantityReturn: returned = 0 } = line
  if (returned > carried) {
    line.QuantityReturn = QuantityReturn
    return '[SL trả về] không được lớn hơn [SL chở]'
  }
  line.QuantityBBGN = exact(carried - returned)
}
