import { computed, watch, watchEffect } from 'vue'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { unseen } from '@/services/dialogs/loading.service'
import { ifOffered } from '@/trips/if-offered'
import SelectsPopup from '../selects.popup.vue'
import type { ManagedRecord, TripPage } from '../use-managed-trip'
import {
  complain,
  resourceForm,
  type Complaints,
  type PartName,
  type ResourceForm,
  type Resources,
} from './resource-form'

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

  /** Each step reads the trip again: the user is told once. If he opens an empty list, he is told again. */
  const told = new Set<string>()
  const tellOnce = (complaint: string) => !told.has(complaint) && !!told.add(complaint) && complain(complaint)
  /** The lists on their way. Nobody waits for them until he opens one. */
  let coming: Promise<unknown> | undefined
  const fill = (complaints: Complaints, tell?: (complaint: string) => unknown) =>
    (coming = unseen(() => form.fill(page().trip, complaints, tell)))
  watch(
    () => page().trip,
    () => void fill(kind.onPage, tellOnce),
    { immediate: true },
  )

  watchEffect(() => {
    for (const { part, select } of form.parts) select.isDisabled = kind.isLocked(page(), part.name)
  })
  for (const entry of form.parts) {
    const { part, select } = entry
    select.refill = async () => {
      await coming
      if (form.isOwn.value && !select.data.length) await fill({ ...kind.inPopup, ...kind.onPage })
    }
    if (!part.write) continue
    const post = part.write
    select.onSelect = async ([choice]) => {
      if (!form.isOwn.value) return
      const vendorID = form.vendorID.value
      const { find } = page()
      const body = ifOffered(async () => {
        const now = await find()
        if (!now || kind.isLocked(now, part.name)) return undefined
        form.refuseIfNew(now.trip, part.name)
        // The choice is from the lists of the vendor in sight, also for a user who has just read of another one.
        return (now.trip.VendorID || -1) === vendorID && post(now, choice).data
      })
      if (await write(post(page(), choice).url, body)) await page().reload()
      else form.showHeld(entry)
    }
  }

  async function change() {
    const popupForm = resourceForm(resources)
    // Whoever has read that the vendor or the truck is gone chooses another one.
    const tell = (message: string) => dialogService.alert({ title: 'Lỗi', message })
    if (!(await popupForm.fill(page().trip, kind.inPopup, tell))) return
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
      // The user chooses again, from what the trip has now. If the lists don't come, the popup closes.
      return refused && !(await popupForm.fill(refused, {})) ? undefined : isSaved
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
    isOwn: form.isOwn,
    title,
    change: computed(() => (kind.mayChange(page()) ? change : undefined)),
  }
}
