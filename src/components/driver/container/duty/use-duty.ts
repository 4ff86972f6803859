import { reactive } from 'vue'
import { stopRunBackground } from '@/device/background-tracking'
import { askText } from '@/flows/ask'
import { tripStatus, type DutyContainer, type DutyOrder } from '@/records/container'
import type { ServerReply } from '@/records/reply'
import { apiService, type Call } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loading } from '@/services/dialogs/toast'
import { goState, useVisit } from '@/services/navigation'
import { useRenewal, useUnsent } from '@/services/unsent'
import { useDutyPhotos } from './duty-photos'
import { actOnDuty, dutyKind, dutyList, noteOnDuty, type DutyReply } from './duty-requests'
import WatchedPopup from './watched.popup.vue'

interface ContainersReply extends ServerReply {
  ListContainerNotDuty?: DutyContainer[] | null
  ListContainerHasDuty?: DutyContainer[] | null
}

/** The driver's running duty, with the containers that are still free and those that he has watched. */
export function useDuty() {
  const visit = useVisit()
  const state = reactive({
    duty: undefined as DutyOrder | undefined,
    free: [] as DutyContainer[],
    watched: [] as DutyContainer[],
    /** The `OPSContainerID` of the ticked containers. */
    ticked: new Set<number>(),
  })
  const photos = useDutyPhotos({
    duty: () => state.duty!,
    watched: async () => (await listContainers(state.duty!))?.ListContainerHasDuty ?? [],
  })
  const chosen = (containers: DutyContainer[]) =>
    containers.filter(({ OPSContainerID }) => state.ticked.has(OPSContainerID))
  let loads = 0

  /** Loads the duty again. The ticks stay on containers that have not moved. */
  async function renew() {
    const asked = ++loads
    const reply = await ask<DutyReply>(dutyList(dutyKind.running))
    if (reply === undefined || asked !== loads) return
    const duty = reply?.Data?.[0]
    if (!duty) return leave('container_duty_new', 'Chưa có chuyến nào đang trực !!!', reply)
    if ((reply.StatusOfCOTOMasterID ?? 0) >= tripStatus.completed) {
      apiService.setComplete()
      return leave('container_accept', 'Đã hoàn thành chuyến !!!', reply)
    }
    const containers = await listContainers(duty)
    if (containers === undefined || asked !== loads) return
    visit.title = `Lệnh trực ${duty.MasterCode}`
    const { ListContainerNotDuty, ListContainerHasDuty } = containers ?? {}
    const [free, watched] = [ListContainerNotDuty ?? [], ListContainerHasDuty ?? []]
    const kept = [...common(chosen(state.free), free), ...common(chosen(state.watched), watched)]
    Object.assign(state, { duty, free, watched, ticked: new Set(kept.map(({ OPSContainerID }) => OPSContainerID)) })
  }

  const load = () => renew().catch(error => void dialogService.alertErr(error))

  function leave(state: 'container_duty_new' | 'container_accept', template: string, reply: DutyReply | null) {
    if (reply?.IsMobileBackgroundGPS) void stopRunBackground()
    goState(state, {}, { replace: true })
    loading.show({ template })
  }

  /** Enters the ticked containers as watched, and sends their photos, wherever the driver is by then. */
  async function addWatched() {
    const added = chosen(state.free)
    let sending: Promise<void> | undefined
    const accepted = () => (sending = photos.sendFor([...added, ...state.watched]))
    if (!(await actOnDuty('AddDuty', state.duty!, listOf(added), { accepted }))) return
    await sending
    dialogService.closeAllPopup()
    await load()
  }

  /** Takes the ticked containers off the list of watched ones. False keeps that list open. */
  async function removeWatched() {
    const removed = chosen(state.watched)
    if (!removed.length) return dialogService.deny('Vui lòng chọn container cần xóa trước.')
    if (!(await actOnDuty('DeleteDuty', state.duty!, listOf(removed)))) return false
    await load()
  }

  async function complete() {
    if (!(await dialogService.confirm({ title: 'Thông báo', message: 'Bạn muốn hoàn tất lệnh trực?' }))) return
    await photos.sendFor(state.watched)
    // A repeated post does no harm, so it needs no `once`.
    if (!(await actOnDuty('CompleteDuty', state.duty!, { ListOPSContainerID: null }))) return
    photos.end(state.watched)
    goState('container_duty_ran', {}, { replace: true })
    loading.show({ template: 'Hoàn tất lệnh trực !!!', timehide: 2500 })
  }

  async function note({ OPSContainerID, DutyNote }: DutyContainer) {
    const noted = await askText({
      title: 'Nhập ghi chú cho container',
      label: 'Nhập ghi chú: ',
      value: DutyNote ?? '',
      rows: 8,
      agree: 'Lưu',
      close: 'Đóng',
      save: text => noteOnDuty(state.duty!, OPSContainerID, text, { done: 'Thao tác thành công !!!' }),
    })
    if (noted === undefined) return
    dialogService.closeAllPopup()
    await load()
  }

  /** Takes a photo of a container. If that is already watched, the photo is sent at once. */
  async function photograph(container: DutyContainer) {
    if (!(await photos.take(container)) || !common([container], state.watched).length) return
    await photos.sendFor([container])
    if (!photos.waitsFor(container)) loading.show({ template: 'Thao tác thành công !!!' })
    await load()
  }

  function openWatched() {
    const buttons = [{ text: 'Đóng' }, { text: 'Xóa', takesAway: true, onTap: removeWatched }]
    dialogService.popup({ title: 'Danh sách container đã trực', body: WatchedPopup, popupdata: work, buttons })
  }

  const tick = ({ OPSContainerID }: DutyContainer, on: boolean) =>
    void (on ? state.ticked.add(OPSContainerID) : state.ticked.delete(OPSContainerID))

  const work = {
    state,
    chosen,
    tick,
    pictureOf: photos.pictureOf,
    photograph,
    note,
    addWatched,
    complete,
    openWatched,
    load,
  }
  useRenewal(async () => {
    await renew()
    // The lost post may have entered containers as watched, whose photos can now be sent.
    await photos.sendFor(state.watched)
  })
  useUnsent(() => state.ticked.size)
  void load()
  return work
}

export type DutyWork = ReturnType<typeof useDuty>

/** The containers of the first list that are in the second, too. */
const common = (some: DutyContainer[], others: DutyContainer[]) =>
  some.filter(({ OPSContainerID }) => others.some(other => other.OPSContainerID === OPSContainerID))

const listOf = (containers: DutyContainer[]) => ({
  ListOPSContainerID: containers.map(({ OPSContainerID }) => OPSContainerID),
})

/** Like `read`, but a failed or refused request rejects. */
const ask = <Reply>({ url, data }: Call) =>
  read<Reply>(url, data ?? undefined, {
    loads: true,
    failed: error => {
      throw error
    },
  })

const listContainers = ({ MasterID: MasterDutyID, ContainerNo, LocationID }: DutyOrder) =>
  ask<ContainersReply>({
    url: apiService.url.DOD.Manager_MasterContainerDuty_ListContainer,
    data: { filter: { MasterDutyID, ContainerNo, LocationID } },
  })
