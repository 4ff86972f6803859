import type { Component } from 'vue'
import type { TroubleItem } from '@/records/costs'
import { dialogService } from '@/services/dialogs/dialog.service'

interface CostView {
  title: string
  body: Component
  close: string
}

/** One cost, with the choices to change or delete it. Costs that the office has defined can only be read. */
export async function showCost(
  cost: TroubleItem,
  { title, body, close }: CostView,
): Promise<'edit' | 'delete' | undefined> {
  const isOwn = !((cost.GroupOfTroubleDefindCostID ?? 0) > 0)
  const change = [
    { text: 'Xóa', takesAway: true, onTap: () => 'delete' },
    { text: 'Sửa', main: true, onTap: () => 'edit' },
  ]
  const buttons = [{ text: close }, ...(isOwn ? change : [])]
  return (await dialogService.popup({ title, body, popupdata: cost, buttons }).closed) as 'edit' | 'delete' | undefined
}
