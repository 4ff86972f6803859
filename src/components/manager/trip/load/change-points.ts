import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { attempt, unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { settingService } from '@/services/session/setting.service'
import { complain } from '../resources/resource-form'
import SelectsPopup from '../selects.popup.vue'
import type { Line, Page } from './change-load'

interface Partner {
  CusPartID: number
  PartnerName: string
}
/** A place, with its ID for the customer and its general ID. */
interface Point {
  CusLocationID: number
  CatLocationID: number
  LocationName: string
}
const { DOD } = apiService.url
const rowsOf = async <Row>(url: string, data: object) =>
  unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []

const noPoints = 'Không có dữ liệu điểm'

/** The select fields for one end of the transport: a partner of the customer, and one of his places. */
function endOf(caption: string, customerID: number | undefined, partners: Partner[], partner: Partner) {
  const pointsOf = ({ CusPartID: cusPartID }: Partner) =>
    rowsOf<Point>(DOD.Manager_OPSGroupProduct_ListLocation, { customerID, cusPartID })
  const partnerSelect: SelectOptions<Partner> = reactive({
    ...selectOne(`Đối tác ${caption}`, 'PartnerName', 'CusPartID', partners, partner),
    isDisabled: settingService.data.IsQuillbert === true,
    onSelect: () => void change(),
  })
  const pointSelect: SelectOptions<Point> = reactive({
    ...selectOne<Point>(`Điểm ${caption}`, 'LocationName', 'CusLocationID'),
    isRequire: true,
    mayOpen() {
      if (!pointSelect.data.length) void change()
      return true
    },
  })

  /** Loads the partner's places, and selects the one with this ID, or else the first. */
  async function fill(id?: number | null) {
    const points = await pointsOf(partnerSelect.lstSelected[0])
    pointSelect.data = points
    pointSelect.lstSelected = [points.find(({ CusLocationID }) => CusLocationID === id) ?? points[0]].filter(Boolean)
  }
  /** Replaces the places after a change of partner. */
  async function change() {
    Object.assign(pointSelect, { data: [], lstSelected: [] })
    await attempt(fill())
  }
  return {
    selects: [partnerSelect, pointSelect],
    fill,
    chosen: () => ({ partner: partnerSelect.lstSelected[0], point: pointSelect.lstSelected[0] as Point | undefined }),
  }
}

/** Changes the places of pick-up and delivery of a line. */
export async function changePoints(page: Page, line: Line) {
  const customerID = line.CustomerID
  const failed = () => complain('Lỗi lấy thông tin điểm')
  const partners = await attempt(rowsOf<Partner>(DOD.Manager_OPSGroupProduct_ListPartner, { customerID }), failed)
  if (!partners) return
  if (!partners.length) return complain('Không có dữ liệu đối tác')
  const [sender, receiver] = [line.CusPartFromID, line.CusPartToID].map(id =>
    partners.find(({ CusPartID }) => CusPartID === id),
  )
  if (!sender || !receiver) return failed()
  const from = endOf('nhận', customerID, partners, sender)
  const to = endOf('giao', customerID, partners, receiver)
  const filled = await attempt(Promise.all([from.fill(line.CusLocationFromID), to.fill(line.CusLocationToID)]), failed)
  if (!filled) return
  if (!from.chosen().point || !to.chosen().point) return complain(noPoints)

  const changed = await dialogService.popup({
    title: 'Đổi thông tin điểm',
    body: SelectsPopup,
    popupdata: { selects: [...from.selects, ...to.selects] },
    buttons: [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: () => save(line, from.chosen(), to.chosen()) }],
  }).closed
  if (changed) await page.reload()
}

type Chosen = ReturnType<ReturnType<typeof endOf>['chosen']>

async function save({ OPSGroupProductID: OPSGroupID }: Line, from: Chosen, to: Chosen) {
  if (!from.point || !to.point) return dialogService.deny(noPoints)
  if (from.point.CusLocationID === to.point.CusLocationID)
    return dialogService.deny('Điểm nhận trùng điểm giao. Vui lòng chọn lại')
  const request = {
    OPSGroupID,
    CusPartFromID: from.partner.CusPartID,
    CusPartToID: to.partner.CusPartID,
    CusLocationFromID: from.point.CusLocationID,
    CatLocationFromID: from.point.CatLocationID,
    CusLocationToID: to.point.CusLocationID,
    CatLocationToID: to.point.CatLocationID,
  }
  const done = 'Đổi thông tin điểm thành công'
  return !!(await write(DOD.Manager_OPSGroupProduct_UpdateLocation, { request }, { done }))
}
