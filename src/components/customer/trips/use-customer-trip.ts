import { onScopeDispose, shallowReactive } from 'vue'
import type { CustomerCOTOMaster, CustomerDITOMaster } from '@/records/customer-trips'
import type { StoredPhoto } from '@/records/files'
import { photosOf } from '@/flows/photos/use-photos'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused, whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { unseen } from '@/services/dialogs/loading.service'
import { useVisit, type Visit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import { tripKinds, type CustomerRecord, type CustomerTripKind, type TripView } from './trip-kinds'

/** A trip on the customer's page. All flows of the page take it. */
export interface CustomerTripPage<Trip = CustomerRecord> {
  kind: CustomerTripKind<Trip>
  /** The screen's parameters. Without an order the page shows all of the customer's goods on the trip. */
  masterID: string
  orderID?: string
  /** The trip with its settings. Undefined until both are loaded; null if there is no such trip. */
  view?: TripView<Trip> | null
  papers: { photos: StoredPhoto[]; loaded: boolean; view(photo: StoredPhoto): void }
  photos: CustomerTripPage['papers']
  /** Reads trip, papers and photos again, after a change to them. */
  reload(): Promise<unknown>
  /** Asks the server for the trip's present state, without changing what the page shows. */
  find(): Promise<Trip | undefined>
}

const pages = new WeakMap<Visit, CustomerTripPage>()

/** The trip that the screen's parameters name. All parts of the screen share it, and the first one loads it. */
export function useCustomerTrip(): CustomerTripPage {
  const visit = useVisit()
  const page = pages.get(visit) ?? openPage(visit)
  pages.set(visit, page)
  // Whoever comes back to the screen finds the trip as it is by then.
  onScopeDispose(() => pages.delete(visit))
  return page
}

function openPage({ state, params: { masterID = '', orderID } }: Visit): CustomerTripPage {
  const kind = tripKinds[state]!
  const data = { masterID, ...(orderID && { orderID }) }
  const settings = useSysSetting()
  settings.ready.catch(dialogService.alertErr)
  const papers = photosOf({ list: () => ({ url: apiService.url.DOD[kind.papers], data }) })
  const photos = photosOf({ list: () => ({ url: apiService.url.DOD[kind.photos], data: { masterID } }) })

  async function find() {
    const trip = await apiService.call<CustomerRecord | undefined>({ url: apiService.url.DOD[kind.item], data })
    return trip && withLists(unrefused(trip))
  }
  async function load() {
    const [trip] = await whileLoading(Promise.all([find(), settings.answered]))
    page.view = trip ? { trip, settings: settings.value.value, tenant: settingService.data } : null
    return !!trip
  }
  async function reload() {
    if (!(await attempt(load(), dialogService.alertErr, { quiet: true }))) return
    for (const album of [papers, photos]) void unseen(album.reload)
  }
  const page: CustomerTripPage = shallowReactive({ kind, masterID, orderID, papers, photos, reload, find })
  useRenewal(() => Promise.all([load(), papers.load(), photos.load()]))
  if (Number(masterID) > 0) void reload()
  else page.view = null
  return page
}

/** The trip with empty lists in place of those that the server has left out. */
const withLists = (trip: CustomerRecord) =>
  ({
    ...trip,
    ListLocation: trip.ListLocation ?? [],
    ListGroupProduct: trip.ListGroupProduct ?? [],
    ListGroupProductReturn: (trip as CustomerDITOMaster).ListGroupProductReturn ?? [],
    ListContainer: (trip as CustomerCOTOMaster).ListContainer ?? [],
  }) as CustomerRecord
