/*
 * Shows the site's postal trips to those who follow them, and checks package photos sent by a
 * driver. The following operations search the sample trips of the whole site and do not look at
 * the account, while the photo check looks up the trip through the account. Rows get their arrival
 * status when asked, from the stops as they are then.
 */
import { isOpen } from '../../actions/rules.ts'
import type { PODFile } from '../../../src/records/files.ts'
import { tripStatus } from '../../../src/records/distribution.ts'
import { findTrip, siteTrips, within, type Trip } from '../../data/distribution.ts'
import { sampleTrips } from '../../data/trips/index.ts'
import type { Operations, Request, Tenant } from '../../tenant.ts'

/** The site's sample trips carry its post. */
const postalTrips = (tenant: Tenant): Trip[] =>
  siteTrips(tenant).filter(({ record }) => sampleTrips.some(({ id }) => id === record.ID))

/**
 * Compares numbers because the filter may carry the id as text. Gives undefined if the id belongs
 * to no postal trip.
 */
const followed = ({ body, tenant }: Request<{ filter: { DITOMasterID: number | string } }>) =>
  postalTrips(tenant).find(({ record }) => record.ID === Number(body.filter.DITOMasterID))

/** 1: on its way to the next stop, 2: there. */
const arrivalOf = ({ record: { ListLocation } }: Trip) => (ListLocation.some(isOpen) ? 2 : 1)

/**
 * PageIndex counts from 1. A LocationToStatusID of 0 means no filter by arrival.
 */
interface TripFilter {
  DateFrom: string
  DateTo: string
  PageIndex: number
  PageSize: number
  RoutingName: string
  LocationToStatusID: number
}

/** Trips of the post, for those who follow them, and what is made on the way. */
export const postal: Operations = {
  // The arrival filter has to follow the map, which computes the status it compares. Paging comes
  // last so that pages count matching rows only: page 2 of size 20 takes rows 20 to 39, counted
  // from 0. ListBD10 is set after the spread so that null replaces the stored list.
  Manager_List_Distribution_Oraxel_Trips: ({ body: { filter }, tenant }: Request<{ filter: TripFilter }>) =>
    postalTrips(tenant)
      .filter(
        trip => trip.record.StatusOfDITOMasterID < tripStatus.completed && within(trip, filter.DateFrom, filter.DateTo),
      )
      .filter(({ record }) => record.CATRoutingName!.toLowerCase().includes(filter.RoutingName.toLowerCase()))
      .map(trip => ({
        ...trip.record,
        ListBD10: null,
        DITOMasterID: trip.record.ID,
        LocationToStatusID: arrivalOf(trip),
      }))
      .filter(row => !filter.LocationToStatusID || row.LocationToStatusID === filter.LocationToStatusID)
      .slice((filter.PageIndex - 1) * filter.PageSize, filter.PageIndex * filter.PageSize),
  // A trip that is not found is answered with null, not with an error.
  Manager_List_Distribution_Oraxel_GetItem: (request: Request<{ filter: { DITOMasterID: string } }>) =>
    followed(request)?.record ?? null,
  Distribution_GetRoutingLocationHub: (request: Request<{ filter: { DITOMasterID: string } }>) => ({
    ListRoutingLocationHub:
      followed(request)?.record.ListLocationHub?.map(({ LocationHubCode }) => ({ Code: LocationHubCode })) ?? null,
  }),

  Distribution_DITOPackage_FileAction: ({
    body,
    tenant,
    account,
  }: Request<{ ID: number; MasterID: number; files?: PODFile[] }>) => {
    // The entry must belong to the named trip. This is checked before the files, so a wrong id is
    // reported even if the photos are missing too.
    const trip = findTrip({ tenant, account }, body.MasterID)
    if (!trip?.record.ListBD10?.some(({ ID }) => ID === body.ID)) return { Error: 'BD10 không còn tồn tại.' }
    return body.files?.length ? {} : { Error: 'Thiếu hình kiện hàng.' }
  },
}
