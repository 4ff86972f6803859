/*
 * Opens the forms in which the quantities of a delivered or a returned line are edited, and saves
 * what was entered. `enterQuantities` gets the columns, a `now` that reads the line again and a
 * `save` that posts the figures. `now` and `post` share the trip read last, so `now` has to run
 * before `post`. For order lines the form can also offer a reason for a difference and another
 * product.
 */
import { h, type Component } from 'vue'
import SelectField from '@/controls/SelectField.vue'
import { chooseRow, type Reason } from '@/flows/ask'
import { enterQuantities, type QuantityColumn, type QuantityView } from '@/flows/quantities/enter-quantities'
import { attempt } from '@/services/api/read'
import { grouped } from '@/services/numbers'
import { settingService } from '@/services/session/setting.service'
import { ifOffered } from '@/trips/if-offered'
import { reasonsOf } from '@/trips/reasons'
import { isStopped, lineIn, nameOf, postLoad, type Line, type LineList, type Page } from './change-load'
import { productChoice, type ProductChoice } from './product-choice'
import { limitCarried, limitDelivered, limitReturned } from './quantity-rules'

const title = 'Chỉnh sửa sản lượng'
const close = 'Hủy Bỏ'
const as = { grouped: true, positive: true }
const order: QuantityColumn<Line> = { caption: 'Đơn hàng', text: nameOf }
const planned: QuantityColumn<Line> = { caption: 'SL kế hoạch', text: line => grouped(line.QuantityPlan) }

/**
 * Reads the line again before it is saved, because the driver may change its quantities as well. `post` needs no other
 * reading, nor a search after a lost answer: it sets the figures, so it may go out twice.
 */
function lineNow(page: Page, line: Line, list?: LineList) {
  // Set by `now` and read by `post`. While it is undefined, because nothing was read or the trip
  // was not found, `post` offers no data. The same holds if the trip has been cancelled since the
  // page was opened.
  let trip: Page['trip'] | undefined
  return {
    async now() {
      trip = (await page.find())?.trip
      const found = trip && lineIn(trip, line, list)
      return found && [found]
    },
    post: (data: object) => postLoad(ifOffered(async () => !!trip && !isStopped(page, trip) && { data })),
  }
}

/** Edits the quantity of a line of returned goods. */
export async function editReturned(page: Page, line: Line) {
  const { now, post } = lineNow(page, line, 'ListGroupProductReturn')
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
    now,
    // The entered `QuantityReturn` goes out under the name `ProductionReturn`, and the line is
    // identified by `OPSProductID` instead of its `ID`.
    save: ([{ OPSProductID, QuantityReturn: ProductionReturn }]) =>
      post({ ActionType: 'saveGroupReturn', ObjGroupProduct: { OPSProductID, ProductionReturn } }),
  })
  if (saved) await page.reload()
}

/** Edits the quantities of an order line, the reason for a difference and, if that is allowed, the product. */
export async function editQuantities(page: Page, line: Line) {
  // If the lists of products can't be loaded, the quantities can still be edited.
  const choosing = line.IsAllowChangeProduct ? attempt(productChoice(line).catch(() => null)) : null
  // The products have been requested already, so both lists load at the same time. `choice` then
  // has three cases: null means editing without a choice of product, undefined ends the action,
  // and an object adds the select fields.
  const reasons = await reasonsOf('App_GroupDeliveryReason_List')
  const choice = await choosing
  if (!reasons || choice === undefined) return
  const { now, post } = lineNow(page, line)
  const saved = await enterQuantities([line], {
    title,
    close,
    view: viewOf(line, reasons, choice),
    now,
    // `changes` is read at the moment of saving, not when the form opens.
    save: ([entered]) => post(actionOf(page, entered, choice?.changes)),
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
    // Choosing the selected reason again takes it away: with reason 7 set, another 7 stores -1,
    // and `actionOf` sends null for that. Closing the list without a choice leaves the reason as
    // it was. The line itself is changed, so the column shows the new reason from there.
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
        // The limit for the carried quantity depends on the stored line and the settings, while
        // those for delivered and returned goods depend on what is being entered.
        limit: (line, stored) => limitCarried(line, stored, settingService.data),
      },
      { caption: 'SL giao', edit: 'QuantityBBGN', as, limit: (line, _, entered) => limitDelivered(line, entered) },
      { caption: 'SL trả về', edit: 'QuantityReturn', as, limit: (line, _, entered) => limitReturned(line, entered) },
      { caption: difference, text: line => reasonOf(line)?.Name ?? 'Chưa chọn' },
    ],
    tools: line => [{ text: 'Chọn nguyên nhân', run: () => giveReason(line) }],
  }
}

/**
 * `product` is spread last, so its fields replace those of the same name taken from the line.
 * Without it, `MasterID` and `IsChangeProduct` are left out altogether and the action concerns
 * quantities and reason only.
 */
function actionOf(page: Page, line: Line, product: ProductChoice['changes']) {
  const { OPSProductID, QuantityPlan: Quantity, QuantityTranfer, QuantityBBGN, QuantityReturn } = line
  // Only a positive ID counts as a reason. A missing one becomes -1, and like 0 it is sent as
  // null.
  const reasonID = line.ReasonDeliveryID ?? -1
  return {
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
  }
}
