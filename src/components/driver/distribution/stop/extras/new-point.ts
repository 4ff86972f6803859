/*
 * Reads a distributor's delivery points and makes new ones. `pointMaker` returns a function that
 * takes an address through a confirmation, the loading of provinces and districts, and a form, and
 * resolves to the new point, or to `undefined` if none was made. The form is saved so that a
 * creation whose answer got lost is found again rather than repeated.
 */
import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { addedTo } from '@/trips/made'
import NewPointPopup from './new-point.popup.vue'

const { DOD } = apiService.url

export interface DeliveryPoint {
  LocationID: number
  LocationName?: string
  LocationAddress?: string | null
}

interface Province {
  ID: number
  ProvinceName: string
}
interface District {
  ID: number
  DistrictName: string
  ProvinceID: number
}

export interface NewPoint {
  LocationName: string
  LocationAddress: string
  province: SelectOptions<Province>
  district: SelectOptions<District>
}

/**
 * Also read again on saving, to look for a point that was already made.
 */
const url = DOD.App_CUSLocationByPartner_List
/** The points that a distributor has. */
export const pointsOf = (cusPartID: number) => read<DeliveryPoint[]>(url, { cusPartID })

/** Makes new points of a distributor. Provinces and districts are loaded once, with the first point. */
export function pointMaker(CusPartID: number, known: () => DeliveryPoint[]) {
  // Kept for as long as the returned function is in use, and shared by its calls.
  let regions: { provinces: Province[]; districts: District[] } | undefined
  return async (address: string): Promise<DeliveryPoint | undefined> => {
    if (!address) return void dialogService.tell('Chỉ được tạo mới nếu tìm theo địa chỉ trước!')
    if (
      !(await dialogService.confirm({
        title: 'Xác nhận',
        message: 'Tạo mới điểm và tự động chọn điểm mới vào nhà phân phối?',
      }))
    )
      return undefined
    // A failed load leaves this `undefined`, so the next call loads again; after a success nothing
    // more is fetched.
    regions ??= await attempt(loadRegions())
    return regions && askPoint(newPoint(address, regions), CusPartID, known)
  }
}

async function loadRegions() {
  // If either request fails, both count as failed, so provinces are never kept without their
  // districts.
  const [provinces, districts] = await Promise.all([
    apiService.call<Province[] | null>({ url: DOD.App_Province_List }),
    apiService.call<District[] | null>({ url: DOD.App_District_List }),
  ])
  return { provinces: provinces ?? [], districts: districts ?? [] }
}

function newPoint(
  LocationAddress: string,
  { provinces, districts }: Awaited<ReturnType<typeof loadRegions>>,
): NewPoint {
  const form: NewPoint = reactive({
    LocationName: '',
    LocationAddress,
    province: {
      ...selectOne('Chọn tỉnh thành', 'ProvinceName', 'ID', provinces),
      onSelect: showDistricts,
    },
    district: {
      ...selectOne<District>('Chọn quận huyện', 'DistrictName', 'ID'),
      // The list of districts stays shut until a province is chosen, and the driver is told why.
      mayOpen: () => !!form.province.lstSelected.length || dialogService.deny(missing.province),
    },
  })
  // Runs on each choice of a province. Province 5 leaves only districts whose `ProvinceID` is 5,
  // and the chosen district is cleared because it may belong to another province. Without a
  // province the list is empty.
  function showDistricts([province]: Province[]) {
    Object.assign(form.district, {
      data: districts.filter(({ ProvinceID }) => ProvinceID === province?.ID),
      lstSelected: [],
    })
  }
  return form
}

/**
 * The keys are the values that `lacks` can take in `askPoint`.
 */
const missing = {
  name: 'Vui lòng nhập tên điểm',
  address: 'Vui lòng nhập địa chỉ',
  province: 'Vui lòng chọn tỉnh thành',
  district: 'Vui lòng chọn quận huyện',
}

type Numbered = DeliveryPoint & { ID: number }
/**
 * Gives each point its `LocationID` as `ID` too, as the `Numbered` type used with `addedTo`
 * demands. `null` becomes an empty list.
 */
const numbered = (points: DeliveryPoint[] | null) => (points ?? []).map(point => ({ ...point, ID: point.LocationID }))

async function askPoint(form: NewPoint, CusPartID: number, known: () => DeliveryPoint[]) {
  async function save() {
    const [LocationName, LocationAddress] = [form.LocationName.trim(), form.LocationAddress.trim()]
    const [[province], [district]] = [form.province.lstSelected, form.district.lstSelected]
    // Names the first gap only, in the order of the form, so the driver gets one message at a
    // time.
    const lacks = !LocationName
      ? 'name'
      : !LocationAddress
        ? 'address'
        : !province
          ? 'province'
          : !district
            ? 'district'
            : undefined
    if (lacks) return dialogService.deny(missing[lacks])
    const data = { LocationName, LocationAddress, CusPartID, ProvinceID: province.ID, DistrictID: district.ID }
    // Tells whether an earlier try did make the point: it compares a fresh list with the points
    // known before, by name and address. If 'Kho phụ' was stored but the answer was lost, the next
    // save finds it there.
    const find = addedTo<Numbered, typeof data>({
      load: () => apiService.call<DeliveryPoint[] | null>({ url, data: { cusPartID: CusPartID } }).then(numbered),
      before: numbered(known()),
      sent: [data],
      by: ['LocationName', 'LocationAddress'],
      // The point found stands in for the server's reply, so both ways end with the same kind of
      // result.
      reply: ([point]): object => point,
    })
    const once = { subject: `new point of ${CusPartID}`, sent: data, find }
    // Without a result, `false` keeps the form open with what was typed. Otherwise the point
    // closes the popup and becomes the value of `closed` below.
    return (await write(DOD.App_CUSLocationByPartner_Create, { data }, { once })) ?? false
  }
  const buttons = [{ text: 'Hủy bỏ' }, { text: 'Đồng ý', main: true, onTap: save }]
  return (await dialogService.popup({ title: 'Nhập thông tin điểm', body: NewPointPopup, popupdata: form, buttons })
    .closed) as DeliveryPoint | undefined
}
