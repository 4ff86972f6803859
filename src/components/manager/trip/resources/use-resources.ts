import { computed, ref, watch, watchEffect } from 'vue'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { unseen } from '@/services/dialogs/loading.service'
import { ifOffered } from '@/trips/if-offered'
import SelectsPopup from '../selects.popup.vue'
import type { ManagedRecord, TripPage } from '../use-managed-trip'
import { resourceForm, type Complaints, type PartName, type ResourceForm, type Resources } from './resource-form'

/** Vendor, vehicle and crew of one kind of trip: how they are shown, and how the manager changes them. */
export interface ResourceKind<Trip extends ManagedRecord> {
  resources: Resources<Trip>
  onPage: Complaints
  inPopup: Complaints
  isLocked: (page: TripPage<Trip>, select: PartName) => boolean
  /** The popup that changes vendor, vehicle and driver in one step. */
  title: string
  mayChange: (page: TripPage<Trip>) => boolean
  /** Checks and saves the entries of the popup. False keeps it open. */
  save: (page: TripPage<Trip>, form: ResourceForm<Trip>) => Promise<boolean>
}

export function useResources<Trip extends ManagedRecord>(page: () => TripPage<Trip>, kind: ResourceKind<Trip>) {
  const { resources, title } = kind
  const form = resourceForm(resources)
  /**
   * False while the page shows the lists of another vendor. Choices there are not saved, as they don't belong to the
   * trip.
   */
  const isOwn = computed(() => {
    const [shown] = form.vendor.lstSelected
    return !shown || shown.key === (page().trip.VendorID || -1)
  })
  /** Nobody waits for the lists, but the fields can't be used before the first ones of the trip's vendor have come. */
  const isFilled = ref(false)
  async function fill(failed = kind.onPage.failed) {
    const { trip } = page()
    if (!isOwn.value) isFilled.value = false
    await unseen(() => form.fill(trip, { ...kind.onPage, failed }))
    // If the trip has been read again meanwhile, so are the lists.
    isFilled.value ||= trip === page().trip
  }
  watch(
    () => page().trip,
    () => void fill(),
    { immediate: true },
  )

  watchEffect(() => {
    for (const { part, select } of form.parts) select.isDisabled = !isFilled.value || kind.isLocked(page(), part.name)
  })
  for (const entry of form.parts) {
    const { part, select } = entry
    select.refill = () => isOwn.value && fill(kind.inPopup.failed)
    if (!part.write) continue
    const post = part.write
    select.onSelect = async ([choice]) => {
      if (!isOwn.value) return
      const { find, trip } = page()
      const body = ifOffered(async () => {
        const now = await find()
        if (!now || kind.isLocked(now, part.name)) return undefined
        form.refuseIfNew(now.trip, part.name)
        // The choice is from the lists of the vendor in sight, also for a user who has just read of another one.
        return now.trip.VendorID === trip.VendorID && post(now, choice).data
      })
      if (await write(post(page(), choice).url, body)) await page().reload()
      else form.showHeld(entry)
    }
  }

  async function change() {
    const popupForm = resourceForm(resources)
    const show = (trip: Trip) => popupForm.fill(trip, kind.inPopup)
    if (!(await show(page().trip))) return
    async function save() {
      let refused: Trip | undefined
      function mayGoOut(now: TripPage<Trip>) {
        if (!kind.mayChange(now)) return false
        refused = now.trip
        popupForm.refuseIfNew(now.trip)
        refused = undefined
        return true
      }
      const isSaved = await kind.save(page().only(mayGoOut), popupForm)
      // The user chooses again, from what the trip has now.
      if (refused) await show(refused)
      return isSaved
    }
    const changed = await dialogService.popup({
      title,
      body: SelectsPopup,
      popupdata: { selects: popupForm.parts.filter(({ part }) => part.together).map(({ select }) => select) },
      buttons: [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: save }],
    }).closed
    if (changed) await page().reload()
  }

  return {
    selects: form.parts.map(({ select }) => select),
    isOwn,
    title,
    change: computed(() => (kind.mayChange(page()) ? change : undefined)),
  }
}
