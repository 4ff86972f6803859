import { h, type Component } from 'vue'
import SelectField from '@/controls/SelectField.vue'
import { chooseRow, type Reason } from '@/flows/ask'
import { enterQuantities, type QuantityColumn, type QuantityView } from '@/flows/quantities/enter-quantities'
import { attempt } from '@/services/api/read'
import { grouped } from '@/services/numbers'
import { settingService } from '@/services/session/setting.service'
import { reasonsOf } from '@/trips/reasons'
import { changeLoad, nameOf, type Line, type Page } from './change-load'
import { productChoice, type ProductChoice } from './product-choice'
import { limitCarried, limitDelivered, limitReturned } from './quantity-rules'

const title = 'Chỉnh sửa sản lượng'
const close = 'Hủy Bỏ'
const as = { grouped: true, positive: true }
const order: QuantityColumn<Line> = { caption: 'Đơn hàng', text: nameOf }
const planned: QuantityColumn<Line> = { caption: 'SL kế hoạch', text: line => grouped(line.QuantityPlan) }

/** Reads the line again before it is saved, because the driver may change its quantities as well. */
const lineNow =
  (page: Page, { OPSProductID }: Line, list: 'ListGroupProduct' | 'ListGroupProductReturn') =>
  async () =>
    (await page.find())?.trip[list].filter(line => line.OPSProductID === OPSProductID)

/** Edits the quantity of a line of returned goods. */
export async function editReturned(page: Page, line: Line) {
  const saved = await enterQuantities([line], {
    title,
    close,
    view: {
      columns: [
        order,
        planned,
        { caption: 'Đơn vị', text: ({ Unit }) => Unit },
        { caption: 'SL trả về', edit: 'QuantityReturn', as },
      ],
    },
    now: lineNow(page, line, 'ListGroupProductReturn'),
    save: ([{ OPSProductID, QuantityReturn: ProductionReturn }]) =>
      changeLoad(page, [], { ActionType: 'saveGroupReturn', ObjGroupProduct: { OPSProductID, ProductionReturn } }),
  })
  if (saved) await page.reload()
}

/** Edits the quantities of an order line, the reason for a difference and, if that is allowed, the product. */
export async function editQuantities(page: Page, line: Line) {
  const reasons = await reasonsOf('App_GroupDeliveryReason_List')
  if (!reasons) return
  // If the lists of products can't be loaded, the quantities can still be edited.
  const choice = line.IsAllowChangeProduct ? await attempt(productChoice(line).catch(() => null)) : null
  if (choice === undefined) return
  const saved = await enterQuantities([line], {
    title,
    close,
    view: viewOf(line, reasons, choice),
    now: lineNow(page, line, 'ListGroupProduct'),
    save: ([entered]) => save(page, entered, choice?.changes),
  })
  if (saved) await page.reload()
}

const difference = 'Nguyên nhân chênh lệch sản lượng giao'

function viewOf({ Unit }: Line, reasons: Reason[], choice: ProductChoice | null): QuantityView<Line> {
  const reasonOf = ({ ReasonDeliveryID }: Line) => reasons.find(({ ID }) => ID === ReasonDeliveryID)

  async function giveReason(line: Line) {
    const selected = reasonOf(line)
    const reason = await chooseRow({
      title: difference,
      rows: reasons,
      lines: ({ Name }) => [Name],
      selected,
      close: 'Đóng',
    })
    if (reason) line.ReasonDeliveryID = reason === selected ? -1 : reason.ID
  }

  return {
    above: choice
      ? () =>
          h(
            'div',
            { class: 'form' },
            choice.selects.map(options => h(SelectField as Component, { options })),
          )
      : undefined,
    columns: [
      // The product itself is shown in the select field above.
      choice ? { ...order, text: ({ OrderCode }) => OrderCode } : order,
      planned,
      { caption: 'Đơn vị', text: () => (choice ? choice.unit : Unit) },
      {
        caption: 'SL chở',
        edit: 'QuantityTranfer',
        as,
        limit: (line, stored) => limitCarried(line, stored, settingService.data),
      },
      { caption: 'SL giao', edit: 'QuantityBBGN', as, limit: (line, _, entered) => limitDelivered(line, entered) },
      { caption: 'SL trả về', edit: 'QuantityReturn', as, limit: (line, _, entered) => limitReturned(line, entered) },
      { caption: difference, text: line => reasonOf(line)?.Name ?? 'Chưa chọn' },
    ],
    tools: line => [{ text: 'Chọn nguyên nhân', run: () => giveReason(line) }],
  }
}

function save(page: Page, line: Line, product: ProductChoice['changes']) {
  const { OPSProductID, QuantityPlan: Quantity, QuantityTranfer, QuantityBBGN, QuantityReturn } = line
  const reasonID = line.ReasonDeliveryID ?? -1
  return changeLoad(page, [], {
    ActionType: 'saveGroup',
    ObjGroupProduct: {
      OPSProductID,
      ReasonDeliveryID: reasonID > 0 ? reasonID : null,
      ListOrderPlanningProductID: line.ListOrderPlanningProductID ?? [],
      Quantity,
      QuantityTranfer,
      QuantityBBGN,
      QuantityReturn,
      ...product,
    },
    ...(product && { MasterID: page.id, IsChangeProduct: true }),
  })
}
