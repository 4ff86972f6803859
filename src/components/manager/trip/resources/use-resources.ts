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
  isLocked: (page: TripPage<Trip>, select: PartName | 'vendor') => boolean
  /** The popup that changes vendor, vehicle and driver in one step. */
  title: string
  mayChange: (page: TripPage<Trip>) => boolean
  /** Checks and saves the entries of the popup. False keeps it open. */
  save: (page: TripPage<Trip>, form: ResourceForm<Trip>) => Promise<boolean>
}

export function useResources<Trip extends ManagedRecord>(page: () => TripPage<Trip>, kind: ResourceKind<Trip>) {
  const { resources, title } = kind
  const form = resourceForm(resources, () => page().trip)
  /** The lists have come, without which the page can't name all choices. The user does not wait for them. */
  const isFilled = ref(false)
  watch(
    () => page().trip,
    () => void unseen(() => form.fill(kind.onPage)).then(() => (isFilled.value = true)),
    { immediate: true },
  )
  /**
   * False while the page shows the lists of another vendor. Choices there are not saved, as they don't belong to the
   * trip.
   */
  const isOwn = computed(() => {
    const [shown] = form.vendor.lstSelected
    return !shown || shown.key === (page().trip.VendorID || -1)
  })

  watchEffect(() => {
    form.vendor.isDisabled = kind.isLocked(page(), 'vendor')
    for (const { part, select } of form.parts) select.isDisabled = kind.isLocked(page(), part.name)
  })
  for (const entry of form.parts) {
    const { part } = entry
    entry.select.onSelect = async ([choice]) => {
      if (!isOwn.value) return
      const { trip, find } = page()
      const body = ifOffered(async () => {
        const now = await find()
        const isOffered = now && now.trip.VendorID === trip.VendorID && !kind.isLocked(now, part.name)
        return isOffered && part.write(now, choice).data
      })
      if (await write(part.write(page(), choice).url, body)) await page().reload()
      else form.showHeld(entry)
    }
  }

  async function change() {
    const popupForm = resourceForm(resources, () => page().trip)
    if (!(await popupForm.fill(kind.inPopup))) return
    const shown = popupForm.parts.filter(({ part }) => part.together)
    if (resources.bringsDriver)
      shown.find(({ part }) => part.name === 'vehicle')!.select.onSelect = popupForm.takeDriver
    const changed = await dialogService.popup({
      title,
      body: SelectsPopup,
      popupdata: { selects: [popupForm.vendor, ...shown.map(({ select }) => select)] },
      buttons: [
        { text: 'Hủy Bỏ' },
        { text: 'Lưu', main: true, onTap: () => kind.save(page().only(kind.mayChange), popupForm) },
      ],
    }).closed
    if (changed) await page().reload()
  }

  return {
    selects: [form.vendor, ...form.parts.map(({ select }) => select)],
    isFilled,
    isOwn,
    title,
    change: computed(() => (kind.mayChange(page()) ? change : undefined)),
  }
}
