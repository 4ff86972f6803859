/*
 * Lets a customer record goods that go back with a trip, in a new return order or as lines of an
 * existing one. The places, the goods group and the products are loaded first, and a gap in them
 * ends the flow with a message. A full-screen popup then works on one reactive form, whose goods
 * are chosen and recounted through callbacks on the form itself. Saving turns the form into lines
 * and posts them, together with a search that can recognise those lines on the trip if the answer
 * is lost. The page is reloaded after a successful save.
 */
import { reactive } from 'vue'
import type { CustomerDITOMaster, CustomerGoodsLine } from '@/records/customer-trips'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { escaped, markup } from '@/services/dialogs/layers'
import { loading } from '@/services/dialogs/toast'
import type { TenantSettings } from '@/services/session/setting.service'
import { fromNow } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import type { CustomerTripPage } from '../trips/use-customer-trip'
import { chooseGoods, countAgain, type ReturnGoods, type ReturnProduct } from './return-goods'
import { loadPlace, type ReturnPlace } from './return-places'
import SendBackPopup from './send-back.popup.vue'

/** The form for returned goods, with the places of pick-up and delivery. */
export interface ReturnForm {
  /** The code of the existing return order to which goods are added. */
  orderCode?: string
  from: ReturnPlace
  to: ReturnPlace
  goods: ReturnGoods[]
  tenant: TenantSettings
  choose(): unknown
  count(goods: ReturnGoods): unknown
}

const { DOD } = apiService.url

async function loadChoices(trip: CustomerDITOMaster, isFixed: boolean) {
  // The first goods line supplies the preset partners and places. On a trip without lines it is
  // undefined, and `loadPlace` then gets undefined ids.
  const [line] = trip.ListGroupProduct as Partial<CustomerGoodsLine>[]
  const data = { customerID: trip.CustomerID, isReturn: true }
  const ask = async <Row>(url: string) => unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []
  // The four requests run side by side. If one rejects, the whole load rejects, so `attempt` has a
  // single failure to report.
  const [from, to, groups, products] = await Promise.all([
    // Goods are returned the way they came: from the trip's receiver to its sender.
    loadPlace(trip, {
      isStock: false,
      titles: ['Đối tác nhận', 'Tên điểm nhận'],
      partnerID: line?.PartnerID,
      placeID: line?.CATLocationToID,
      isFixed,
    }),
    loadPlace(trip, {
      isStock: true,
      titles: ['Đối tác giao', 'Tên điểm giao'],
      partnerID: line?.PartnerFromID,
      placeID: line?.CATLocationFromID,
      isFixed,
    }),
    ask<{ ID: number }>(DOD.Customer_Distribution_ListGroupProduct),
    ask<ReturnProduct>(DOD.Customer_Distribution_ListProductByGroupID),
  ])
  // The cast brings back the `undefined` that indexing an empty list yields, so `sendBack` has to
  // check for it.
  return { from, to, group: groups[0] as { ID: number } | undefined, products }
}

const wrong = (message: string) => dialogService.deny(message, 'Lỗi')

type Page = CustomerTripPage<CustomerDITOMaster>
/** Returns goods with the trip, in a new order, or as further lines of an existing `order`. */
export async function sendBack(page: Page, order?: CustomerGoodsLine) {
  const { trip, tenant } = page.view!
  // The places are fixed when lines are added to an existing order, and for tenants with
  // `IsRusko`.
  const choices = await attempt(loadChoices(trip, !!order || !!tenant.IsRusko), () => wrong('Lỗi lấy dữ liệu'), {
    reads: true,
  })
  if (!choices) return
  const { from, to, group, products } = choices
  if (!from.partner.data.length) return wrong('Không có dữ liệu đối tác nhận')
  if (!to.partner.data.length) return wrong('Không có dữ liệu đối tác giao')
  if (!group) return wrong('Không có dữ liệu nhóm hàng')

  const form: ReturnForm = reactive({
    orderCode: order?.OrderCode,
    from,
    to,
    goods: [],
    tenant,
    // A nullish result from `chooseGoods` keeps the goods already in the form.
    choose: async () => void (form.goods = (await chooseGoods(products, form.goods, tenant)) ?? form.goods),
    async count(goods) {
      // `countAgain` works on a shallow copy, so the row in the form stays as it is until a result
      // comes back. The row is then replaced by identity: `goods` must be the object read from
      // `form.goods`, since a copy would match nothing.
      const counted = await countAgain({ ...goods }, tenant)
      if (counted) form.goods = form.goods.map(other => (other === goods ? counted : other))
    },
  })
  const subject = `goods sent back on trip ${trip.ID} ${order?.OrderID ?? ''}`

  async function save() {
    if (!form.goods.length) {
      const body = 'Tạo đơn hàng phải có ít nhất 1 hàng hóa trả về'
      dialogService.popup({ title: 'Xác nhận', body, buttons: [{ text: 'Quay lại' }] })
      return false
    }
    // `reactive` wraps the same `from` and `to` objects, so what is selected through the form can
    // be read here directly.
    if (!from.point.lstSelected[0]?.CUSLocationID) return wrong('Bạn phải chọn tên điểm nhận')
    if (!to.point.lstSelected[0]?.CUSLocationID) return wrong('Bạn phải chọn tên điểm giao')
    // `linesOf` reads the selected points without a check of its own, so both checks above must
    // come first.
    const ListObjGroupProduct = linesOf(form, group!.ID)
    const action = order
      ? { ActionType: 'createGroupReturn', MasterID: trip.ID, OrderID: order.OrderID, ListObjGroupProduct }
      : { ActionType: 'createOrderReturn', MasterID: trip.ID, ListObjGroupProduct }
    // `choose` and `count` assign a new array instead of changing this one, so the search for a
    // lost post keeps to the list that was sent.
    const { goods } = form
    const { fields, once } = fromNow({
      load: page.find,
      sent: ListObjGroupProduct,
      fields: { action },
      find: before => findIn(page, goods, before, order?.OrderID),
    })
    // The order code goes into markup and is therefore escaped.
    const tell = ({ OutputString1 = '' }: ServerReply) =>
      order
        ? loading.show({ template: 'Đã thêm thành công chi tiết đơn' })
        : loading.show({
            template: markup(`Đã tạo thành công đơn hàng <b>${escaped(OutputString1)}</b>`),
            timehide: 2000,
          })
    return !!(await write(DOD.Customer_Distribution_GroupReturn_Action, fields, {
      accepted: (reply, isAsSent) => isAsSent && tell(reply),
      once: { subject, ...once },
    }))
  }

  async function leave() {
    const message = markup(
      'Khi <b>HỦY BỎ</b> thì sẽ mất thông tin đã nhập/chỉnh sửa nếu chưa lưu, anh/chị vẫn muốn Hủy bỏ chứ?',
    )
    const how = { title: 'Xác nhận', okText: 'Xác nhận', cancelText: 'Quay lại', takesAway: true }
    // Asks only if goods have been chosen. Both possible results are falsy, so leaving does not
    // count as saved.
    return form.goods.length && !(await dialogService.confirm({ ...how, message })) ? false : undefined
  }
  const isSaved = await dialogService.popup({
    title: order ? 'Thêm chi tiết đơn hàng' : 'Tạo đơn hàng trả về',
    body: SendBackPopup,
    popupdata: form,
    buttons: [
      { text: 'Hủy Bỏ', onTap: leave, closes: true },
      { text: 'Lưu', main: true, onTap: save },
    ],
    cssClass: 'full-screen',
  }).closed
  if (isSaved) await page.reload()
}

/**
 * Makes one line per product. Partners, places and the goods group are the same on all of them.
 */
function linesOf({ from, to, goods }: ReturnForm, GroupProductID: number) {
  const [sender, receiver] = [from, to].map(({ partner }) => partner.lstSelected[0])
  const [origin, target] = [from, to].map(({ point }) => point.lstSelected[0])
  return goods.map(({ ProductID, Quantity, VCFTransfer, CBM, Ton }) => ({
    CusPartID: receiver.CUSPartnerID,
    CusPartFromID: sender.CUSPartnerID,
    LocationFromID: origin.CUSLocationID,
    LocationToID: target.CUSLocationID,
    CatLocationFromID: origin.LocationID,
    CatLocationToID: target.LocationID,
    GroupProductID,
    ProductID,
    ...{ Quantity, VCFTransfer, CBM, Ton },
  }))
}

const entered = ['Quantity', 'VCFTransfer', 'CBM', 'Ton'] as const

/**
 * Finds the goods on the trip after a lost answer: in the given order, or in a new one. Where a new line of the same
 * goods lacks a figure that was entered, or has another one, nobody can tell whose it is.
 */
function findIn(page: Page, goods: ReturnGoods[], before: CustomerDITOMaster, orderID?: number) {
  const known = before.ListGroupProductReturn
  const isNew = ({ ID, OrderID }: CustomerGoodsLine) =>
    orderID ? OrderID === orderID && !known.some(line => line.ID === ID) : !known.some(line => line.OrderID === OrderID)
  const linesOf = (trip: CustomerDITOMaster) =>
    trip.ListGroupProductReturn.filter(
      line => isNew(line) && goods.some(({ ProductCode }) => ProductCode === line.ProductCode),
    )
  // A figure that is empty or 0 is not compared. If only `Ton` 0.5 was entered, a line with `Ton`
  // 0.5 and `Quantity` 12 matches, while one without `Ton` does not.
  const holds = (product: ReturnGoods) => (line: CustomerGoodsLine) =>
    line.ProductCode === product.ProductCode &&
    entered.every(field => !product[field] || product[field] === (line as Partial<ReturnGoods>)[field])
  return changedIn({
    load: async () => (await page.find()) ?? null,
    part: linesOf,
    before: [],
    isMade: lines => goods.every(product => lines.some(holds(product))),
    // The first product has a line here because `isMade` demands one for all goods, and `save`
    // refuses an empty list. The order code takes the place of the server's `OutputString1`, so
    // `tell` can use either reply.
    reply: trip => ({ OutputString1: linesOf(trip).find(holds(goods[0]))!.OrderCode }),
  })
}
