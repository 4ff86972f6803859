import { shallowReactive } from 'vue'
import type { CustomerCOTOMaster, CustomerDITOMaster } from '@/records/customer-trips'
import type { StoredPhoto } from '@/records/files'
import { photosOf } from '@/flows/photos/use-photos'
import { apiService } from '@/services/api/api.service'
import { attempt, unrefused, whileLoading } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { useVisit, type Visit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { useRenewal } from '@/services/unsent'
import { tripKinds, type CustomerRecord, type CustomerTripKind, type TripView } from './trip-kinds'

/** A trip on the page of its customer. Every flow there takes it. */
export interface CustomerTripPage<Trip = CustomerRecord> {
  kind: CustomerTripKind<Trip>
  /** As the address has them. Without an order the trip shows with all that the customer has on it. */
  masterID: string
  orderID?: string
  /** The trip with the settings of system and tenant. Undefined until all of them are there, null if there is no such trip. */
  view?: TripView<Trip> | null
  papers: { photos: StoredPhoto[]; view(photo: StoredPhoto): void }
  photos: { photos: StoredPhoto[]; view(photo: StoredPhoto): void }
  /** Reads trip, papers and photos again, after a change to them. */
  reload(): Promise<unknown>
  /** The trip as the server has it now. What the page shows stays as it is. */
  find(): Promise<Trip | undefined>
}

const pages = new WeakMap<Visit, CustomerTripPage>()

/** The trip that the address names, for all parts of its state: the first part that is built loads it. */
export function useCustomerTrip(): CustomerTripPage {
  const visit = useVisit()
  const page = pages.get(visit) ?? openPage(visit)
  pages.set(visit, page)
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
    return trip && whole(unrefused(trip))
  }
  async function load() {
    const [trip] = await whileLoading(Promise.all([find(), settings.answered]))
    page.view = trip ? { trip, settings: settings.value.value, tenant: settingService.data } : null
    return !!trip
  }
  async function reload() {
    if (!(await attempt(load(), dialogService.alertErr, { quiet: true }))) return
    void papers.reload()
    void photos.reload()
  }
  const page: CustomerTripPage = shallowReactive({ kind, masterID, orderID, papers, photos, reload, find })
  useRenewal(() => Promise.all([load(), papers.load(), photos.load()]))
  if (Number(masterID) > 0) void reload()
  else page.view = null
  return page
}

/** Lists that a server leaves out are empty. */
const whole = (trip: CustomerRecord) =>
  ({
    ...trip,
    ListLocation: trip.ListLocation ?? [],
    ListGroupProduct: trip.ListGroupProduct ?? [],
    ListGroupProductReturn: (trip as CustomerDITOMaster).ListGroupProductReturn ?? [],
    ListContainer: (trip as CustomerCOTOMaster).ListContainer ?? [],
  }) as CustomerRecord
