import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { CustomerDITOMaster } from '@/records/customer-trips'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'

interface Partner {
  CUSPartnerID: number
  PartnerName: string
}
/** A place of a partner, by its number with the customer and by the one that stops have. */
interface Point {
  CUSLocationID: number
  LocationID: number
  LocationName: string
  Address?: string
}

/** Where goods are taken over, or brought to. */
export interface ReturnPlace {
  partner: SelectOptions<Partner>
  point: SelectOptions<Point>
}

interface Known {
  isStock: boolean
  titles: [partner: string, point: string]
  /** Whom the trip's goods have come from or gone to, and where. */
  partnerID?: number
  placeID?: number
  isFixed?: boolean
}

const { DOD } = apiService.url
const ask = async <Row>(url: string, data: object) =>
  unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []

/** Starts with the partner and the point that the trip's own goods have. */
export async function loadPlace(
  { CustomerID: customerID }: CustomerDITOMaster,
  { isStock, titles, partnerID, placeID, isFixed }: Known,
): Promise<ReturnPlace> {
  const pointsOf = ({ CUSPartnerID: cusPartID }: Partner) => ({ customerID, cusPartID })

  const partners = await ask<Partner>(DOD.Customer_Distribution_ListDistributor, { customerID, isStock })
  const first = partners.find(({ CUSPartnerID }) => CUSPartnerID === partnerID) ?? partners[0]
  const points = first ? await ask<Point>(DOD.Customer_Distribution_ListLocation, pointsOf(first)) : []
  const point: SelectOptions<Point> = reactive({
    ...selectOne(
      titles[1],
      'LocationName',
      'CUSLocationID',
      points,
      points.find(({ LocationID }) => LocationID === placeID) ?? points[0],
    ),
    subDataTextField: 'Address',
    isDisabled: isFixed,
    mayOpen() {
      if (!point.data.length && !isFixed) void renew()
      return true
    },
  })
  const partner: SelectOptions<Partner> = reactive({
    ...selectOne(titles[0], 'PartnerName', 'CUSPartnerID', partners, first),
    isDisabled: isFixed,
    onSelect: () => void renew(() => {}),
  })

  /**
   * Another partner has other points: none is chosen until they have come. The user only hears of a failure if he opens
   * the list of points himself.
   */
  async function renew(failed?: () => void) {
    const [chosen] = partner.lstSelected
    Object.assign(point, { data: [], lstSelected: [] })
    if (!chosen) return
    const url = DOD.Customer_Distribution_ListLocation
    const found = await read<Point[]>(url, pointsOf(chosen), { failed, quiet: true })
    // He may have another partner by now, or have chosen from points that came sooner.
    if (!found?.length || partner.lstSelected[0] !== chosen || point.data.length) return
    Object.assign(point, { data: found, lstSelected: found.slice(0, 1) })
  }
  return { partner, point }
}
