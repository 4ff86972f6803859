import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { attempt, unrefused } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { unseen } from '@/services/dialogs/loading.service'
import { settingService } from '@/services/session/setting.service'
import { isNews, tellNews } from '@/trips/if-seen'
import { complain } from '../resources/resource-form'
import SelectsPopup from '../selects.popup.vue'
import { ifStill } from '../use-managed-trip'
import { lineIn, type Line, type Page } from './change-load'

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

/** One end of the transport: where a line has it. */
interface End {
  caption: string
  partner: 'CusPartFromID' | 'CusPartToID'
  point: 'CusLocationFromID' | 'CusLocationToID'
  name: 'LocationFromName' | 'LocationToName'
}
const pickUp: End = {
  caption: 'nhận',
  partner: 'CusPartFromID',
  point: 'CusLocationFromID',
  name: 'LocationFromName',
}
const delivery: End = { caption: 'giao', partner: 'CusPartToID', point: 'CusLocationToID', name: 'LocationToName' }

/** The select fields for one end: a partner of the customer, and one of his places. */
function endOf({ caption, partner, point, name }: End, line: Line, partners: Partner[]) {
  const pointsOf = ({ CusPartID: cusPartID }: Partner) =>
    rowsOf<Point>(DOD.Manager_OPSGroupProduct_ListLocation, { customerID: line.CustomerID, cusPartID })
  const partnerSelect: SelectOptions<Partner> = reactive({
    ...selectOne(`Đối tác ${caption}`, 'PartnerName', 'CusPartID', partners),
    isDisabled: settingService.data.IsQuillbert === true,
    onSelect: () => void change(),
  })
  const pointSelect: SelectOptions<Point> = reactive({
    ...selectOne<Point>(`Điểm ${caption}`, 'LocationName', 'CusLocationID'),
    isRequire: true,
    // Its list waits by itself, and can be closed meanwhile.
    refill: () => unseen(change),
  })

  /** Loads the partner's places, and selects the one with this ID, or else the first. */
  async function fill(id?: number | null) {
    const points = await pointsOf(partnerSelect.lstSelected[0])
    pointSelect.data = points
    pointSelect.lstSelected = [points.find(({ CusLocationID }) => CusLocationID === id) ?? points[0]].filter(Boolean)
  }
  /** Replaces the places after a change of partner. */
  async function change() {
    const [chosen] = partnerSelect.lstSelected
    Object.assign(pointSelect, { data: [], lstSelected: [] })
    const points = await attempt(pointsOf(chosen))
    // Meanwhile the user may have chosen another partner, or another load may have filled the list.
    if (!points || partnerSelect.lstSelected[0] !== chosen || pointSelect.data.length) return
    Object.assign(pointSelect, { data: points, lstSelected: points.slice(0, 1) })
  }

  const known = new Set([line[point]])
  let shown: Point | undefined
  const end = {
    selects: [partnerSelect, pointSelect],
    partner: () => partnerSelect.lstSelected[0] as Partner | undefined,
    point: () => pointSelect.lstSelected[0] as Point | undefined,
    async show(now: Line) {
      partnerSelect.lstSelected = partners.filter(({ CusPartID }) => CusPartID === now[partner])
      if (!end.partner()) throw new Error(noPoints)
      await fill(now[point])
      shown = end.point()
    },
    /** Names the place if others have changed it. It shows then, unless the user has chosen one himself. */
    async changes(now: Line): Promise<string | undefined> {
      if (!isNews(known, now[point], end.point()?.CusLocationID)) return undefined
      if (shown === end.point()) await end.show(now)
      const place =
        now[name] ?? pointSelect.data.find(({ CusLocationID }) => CusLocationID === now[point])?.LocationName
      return [`Điểm ${caption}`, place].filter(Boolean).join(' · ')
    },
  }
  return end
}

/** Changes the places of pick-up and delivery of a line. */
export async function changePoints(page: Page, line: Line) {
  const failed = () => complain('Lỗi lấy thông tin điểm')
  const asked = rowsOf<Partner>(DOD.Manager_OPSGroupProduct_ListPartner, { customerID: line.CustomerID })
  const partners = await attempt(asked, failed)
  if (!partners) return
  if (!partners.length) return complain('Không có dữ liệu đối tác')
  const [from, to] = [pickUp, delivery].map(end => endOf(end, line, partners))
  if (!(await attempt(Promise.all([from.show(line), to.show(line)]), failed))) return
  if (!from.point() || !to.point()) return complain(noPoints)

  async function save() {
    const [start, goal] = [from.point(), to.point()]
    if (!start || !goal) return dialogService.deny(noPoints)
    if (start.CusLocationID === goal.CusLocationID)
      return dialogService.deny('Điểm nhận trùng điểm giao. Vui lòng chọn lại')
    const request = {
      OPSGroupID: line.OPSGroupProductID,
      CusPartFromID: from.partner()!.CusPartID,
      CusPartToID: to.partner()!.CusPartID,
      CusLocationFromID: start.CusLocationID,
      CatLocationFromID: start.CatLocationID,
      CusLocationToID: goal.CusLocationID,
      CatLocationToID: goal.CatLocationID,
    }
    const body = ifStill(page, async ({ trip }) => {
      const now = lineIn(trip, line)
      const changes = now && (await Promise.all([from.changes(now), to.changes(now)])).filter(Boolean)
      if (changes?.length) tellNews('thông tin điểm', [changes.join('\n')])
      return now && { request }
    })
    const done = 'Đổi thông tin điểm thành công'
    return !!(await write(DOD.Manager_OPSGroupProduct_UpdateLocation, body, { done }))
  }

  const changed = await dialogService.popup({
    title: 'Đổi thông tin điểm',
    body: SelectsPopup,
    popupdata: { selects: [...from.selects, ...to.selects] },
    buttons: [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: save }],
  }).closed
  if (changed) await page.reload()
}
