import { write } from '@/services/api/write'
import { computed, watch, watchEffect } from 'vue'
import { dialogService } from '@/services/dialogs/dialog.service'
import SelectsPopup from '../selects.popup.vue'
import type { ManagedRecord, TripPage } from '../use-managed-trip'
import { resourceForm, type Complaints, type PartName, type ResourceForm, type Resources } from './resource-form'

/** Who drives a trip and with what, and how its manager changes that. */
export interface ResourceKind<Trip extends ManagedRecord> {
  resources: Resources<Trip>
  onPage: Complaints
  inPopup: Complaints
  isLocked: (page: TripPage<Trip>, select: PartName | 'vendor') => boolean
  /** The popup that changes vendor, vehicle and driver in one step. */
  title: string
  mayChange: (page: TripPage<Trip>) => boolean
  /** Refuses, asks and writes; false keeps the popup open. */
  save: (page: TripPage<Trip>, form: ResourceForm<Trip>) => Promise<boolean>
}

export function useResources<Trip extends ManagedRecord>(page: () => TripPage<Trip>, kind: ResourceKind<Trip>) {
  const { resources, title } = kind
  const form = resourceForm(resources, () => page().trip)
  watch(
    () => page().trip,
    () => void form.fill(kind.onPage),
    { immediate: true },
  )
  /** Another vendor is only looked at: his vehicles and drivers are none of this trip's. */
  const isOwn = computed(() => {
    const [shown] = form.vendor.lstSelected
    return !shown || shown.key === (page().trip.VendorID || -1)
  })

  watchEffect(() => {
    form.vendor.isDisabled = kind.isLocked(page(), 'vendor')
    for (const { part, select } of form.parts) select.isDisabled = kind.isLocked(page(), part.name)
  })
  for (const entry of form.parts) {
    entry.select.onSelect = async ([choice]) => {
      if (!isOwn.value) return
      const { url, data } = entry.part.write(page(), choice)
      if (await write(url, data!)) await page().reload()
      else form.showHeld(entry)
    }
  }

  async function change() {
    const own = resourceForm(resources, () => page().trip)
    if (!(await own.fill(kind.inPopup))) return
    const shown = own.parts.filter(({ part }) => part.together)
    if (resources.bringsDriver) shown.find(({ part }) => part.name === 'vehicle')!.select.onSelect = own.takeDriver
    const changed = await dialogService.popup({
      title,
      body: SelectsPopup,
      popupdata: { selects: [own.vendor, ...shown.map(({ select }) => select)] },
      buttons: [{ text: 'Hủy Bỏ' }, { text: 'Lưu', main: true, onTap: () => kind.save(page(), own) }],
    }).closed
    if (changed) await page().reload()
  }

  return {
    selects: [form.vendor, ...form.parts.map(({ select }) => select)],
    isOwn,
    title,
    change: computed(() => (kind.mayChange(page()) ? change : undefined)),
  }
}
