import { siteTrips, type Trip } from '../data/distribution.ts'
import { refuse, type Asked, type Rules } from './rules.ts'

type Bags = Asked<{ ListString1?: string[] }>

const onBoard = 1
const handedOn = 3
const unconnected = 'Chuyến không còn kết nối chuyến đối tác.'

/** The trip at the other end of the connection. */
const partnerOf = ({ tenant, trip }: Asked) =>
  siteTrips(tenant).find(({ record }) => record.ID === trip.record.ParentID)

/** Bags that have left a vehicle and are on no other one yet. */
const underWay = (trip?: Trip) =>
  trip?.record.ListBD10?.filter(({ StatusID, SortOrder }) => StatusID === handedOn && (SortOrder || 1) === 1) ?? []

/** Ends the connection for both trips. */
function disconnect(asked: Asked) {
  for (const trip of [partnerOf(asked), asked.trip]) if (trip) trip.record.ParentID = 0
}

/**
 * Bags that change the vehicle on the road: one driver hands them on, the other takes them over, and with the last of
 * them the connection of the two trips ends.
 */
export const transfers: Rules = {
  checkConnectBD10: ({ trip }) => ({ OutputString1: trip.record.ParentID ? String(trip.record.ParentID) : '' }),
  setConnectBD10: ({ tenant, trip, action: { InputString1 } }: Asked<{ InputString1?: string }>) => {
    const partner = siteTrips(tenant).find(({ record }) => record.Code === InputString1)
    if (!partner) return { OutputString1: '' }
    if (partner.state !== 'running') return refuse(`Chuyến <b>${InputString1}</b> chưa chạy.`)
    const { ParentID } = partner.record
    if (ParentID && ParentID !== trip.record.ID)
      return refuse(`Chuyến <b>${InputString1}</b> đang kết nối chuyến khác.`)
    trip.record.ParentID = partner.record.ID
    partner.record.ParentID = trip.record.ID
    return { OutputString1: String(partner.record.ID) }
  },
  cancelConnectBD10: asked => {
    if (underWay(asked.trip).length) return refuse('BD10 đã chuyển tải, chờ chuyến đối tác nhận.')
    disconnect(asked)
  },

  confirmScanBD10Unload: ({ trip, action: { ListString1 = [] } }: Bags) => {
    if (!trip.record.ParentID) return refuse(unconnected)
    for (const bag of trip.record.ListBD10 ?? [])
      if (ListString1.includes(bag.Code)) Object.assign(bag, { StatusID: handedOn, SortOrder: 1 })
  },
  confirmScanBD10Load: (asked: Bags) => {
    const { ListString1 = [] } = asked.action
    const { record } = asked.trip
    if (!record.ParentID) return refuse(unconnected)
    const partner = partnerOf(asked)
    const offered = underWay(partner)
    const missing = partner && ListString1.find(code => !offered.some(({ Code }) => Code === code))
    if (missing) return refuse(`BD10 [${missing}] chưa được chuyến đối tác chuyển tải.`)
    const others = record.ListBD10?.filter(({ Code }) => !ListString1.includes(Code)) ?? []
    const taken = ListString1.map(Code => ({
      LocationToCode: Code.slice(6, 12),
      ...offered.find(bag => bag.Code === Code),
      Code,
      StatusID: onBoard,
      SortOrder: undefined,
    }))
    record.ListBD10 = [...others, ...taken]
    for (const bag of offered) if (ListString1.includes(bag.Code)) bag.SortOrder = 2
    if (!underWay(partner).length) disconnect(asked)
  },
}
