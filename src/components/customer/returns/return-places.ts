import { reactive } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { CustomerDITOMaster } from '@/records/customer-trips'
import { apiService } from '@/services/api/api.service'
import { read, unrefused } from '@/services/api/read'

interface Partner {
  CUSPartnerID: number
  PartnerName: string
}
/** A partner's place. `CUSLocationID` is its ID with the customer, `LocationID` the ID that stops use. */
interface Point {
  CUSLocationID: number
  LocationID: number
  LocationName: string
  Address?: string
}

/** The partner and the place where returned goods are picked up, or to which they are brought. */
export interface ReturnPlace {
  partner: SelectOptions<Partner>
  point: SelectOptions<Point>
}

interface Known {
  isStock: boolean
  titles: [partner: string, point: string]
  /** The partner and the place of the trip's own goods, which are chosen to start with. */
  partnerID?: number
  placeID?: number
  isFixed?: boolean
}

const { DOD } = apiService.url
const ask = async <Row>(url: string, data: object) =>
  unrefused(await apiService.call<Row[] | undefined>({ url, data })) ?? []

/** Loads partners and places to choose from, and starts with those of the trip's own goods. */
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
    refill: () => renew(),
  })
  const partner: SelectOptions<Partner> = reactive({
    ...selectOne(titles[0], 'PartnerName', 'CUSPartnerID', partners, first),
    isDisabled: isFixed,
    onSelect: () => void renew(() => {}),
  })

  /**
   * Loads the places of the chosen partner. Until then none is chosen. The user hears of a failure only if he has
   * opened the list of places himself.
   */
  async function renew(failed?: () => void) {
    const [chosen] = partner.lstSelected
    Object.assign(point, { data: [], lstSelected: [] })
    if (!chosen) return
    const url = DOD.Customer_Distribution_ListLocation
    const found = await read<Point[]>(url, pointsOf(chosen), { failed, quiet: true })
    // Meanwhile the user may have changed the partner, or another load may have filled the list.
    if (!found?.length || partner.lstSelected[0] !== chosen || point.data.length) return
    Object.assign(point, { data: found, lstSelected: found.slice(0, 1) })
  }
  return { partner, point }
}
