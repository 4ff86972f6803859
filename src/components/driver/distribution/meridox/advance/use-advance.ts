/*
 * Turns the stage of an advance into a form, a photo list and the buttons a page shows. While the
 * stage is 'due' the driver fills in the form and adds photos; at a later stage the record is read
 * from the server instead. Sending starts from the photo view, or directly where 0 may be
 * declared, and ends by writing the declared status into the stop, from which the stage is worked
 * out again. The form outlives the page, so an accepted advance has to empty it.
 */
import { computed, reactive, shallowRef, watch, watchEffect } from 'vue'
import { photosOf } from '@/flows/photos/use-photos'
import { advanceStatus, type CODAdvance } from '@/records/money'
import type { StoredPhoto } from '@/records/files'
import { read } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { useVisit } from '@/services/navigation'
import { money } from '@/services/numbers'
import { useUnsent } from '@/services/unsent'
import { when } from '@/services/values'
import type { ShownControl } from '@/trips/stop/shown-control'
import { changedAtStop } from '../../../trip/stop/made-at-stop'
import { ifAsSeen } from '../../../trip/stop/stop-now'
import { isSending, actOnOrders } from '../../stop/order-actions'
import type { AtStop } from '../../../trip/stop/stop-session'
import { advancePhotos, advanceRecord, advanceStage } from './advance'

/** The ways to pay an advance, with the server's numbers. */
export const advanceTypes = [
  { ID: 11, Name: 'Tiền mặt' },
  { ID: 22, Name: 'Zalo' },
  { ID: 33, Name: 'Momo' },
]
/**
 * Must stay equal to the ID of the first entry in `advanceTypes`, as it is sent as `AdvanceTypeID`
 * when 0 is declared.
 */
const cash = 11

/** Vehicles of this kind may declare an advance of 0, without a photo. */
const mayBringNothing = 956

/**
 * Used for a new form and for the reset after sending. An amount of null is sent as 0; a typeID of
 * 0 matches none of the types, so it means that nothing is chosen.
 */
const nothingTyped = { amount: 0 as number | null, typeID: 0 }
const newForm = () => reactive({ ...nothingTyped, showsPhotos: false, isClosed: false })

/** The advance that the driver reports at a pick-up, and the dispatcher's decision. Its stage follows from the stop. */
export function useAdvance(session: AtStop) {
  const visit = useVisit()
  // Kept with the visit: after a look at another screen the driver's entries are still there.
  const form = (visit.kept.advance ??= newForm()) as ReturnType<typeof newForm>
  const stage = computed(() => advanceStage(session))
  const record = shallowRef<CODAdvance>({})
  const photos = photosOf(
    {
      ...advancePhotos(session),
      // An added photo just opens the photo view. Any other accepted change loads the stop again.
      accepted(change) {
        if (change !== 'added') return session.reload()
        form.showsPhotos = true
      },
    },
    true,
  )
  // The kept form may still say true after the advance has been declared; the check of the stage
  // hides the photos then.
  const showsPhotos = computed(() => stage.value === 'due' && form.showsPhotos)

  // The stop is watched as well as the stage, so the record is read again when the stop is
  // replaced while its stage stays the same.
  watch(
    () => [stage.value, session.stop],
    async () => {
      if (!stage.value || stage.value === 'due') return
      const { url, data } = advanceRecord(session)
      // A read that brings nothing leaves the earlier record in place instead of blanking it.
      record.value = (await read<CODAdvance>(url, data, { loads: true, quiet: true })) ?? record.value
    },
    { immediate: true },
  )
  // On a return to a form that already shows photos nobody presses the button that fills the list,
  // so it is loaded here.
  if (showsPhotos.value) void photos.reload()
  watchEffect(() => void (visit.ownBack = showsPhotos.value ? onGoBackCODView : undefined))
  useUnsent(() => stage.value === 'due' && (form.amount || form.typeID))

  async function onMakeImageConfirmCOD() {
    // Comes before the photos are looked at: an amount of null or 0 is enough for this kind of
    // vehicle.
    if (!form.amount && session.trip.TypeOfVehicleID === mayBringNothing) return declareNothing()
    if (showsPhotos.value) return photos.add()
    const { url, data } = advancePhotos(session).list()
    const taken = await read<StoredPhoto[]>(url, data!)
    // Undefined means there was no answer, which must not pass for "no photos yet". Null or an
    // empty list goes on to adding the first photo.
    if (taken === undefined) return
    if (!taken?.length) return photos.add()
    photos.photos = taken
    form.showsPhotos = true
  }

  async function declareNothing() {
    const message = markup('Tài xế xác nhận tạm ứng COD với số tiền là <b>0 VNĐ</b> ?')
    if (!(await dialogService.confirm({ title: 'Thông báo', message }))) return
    form.typeID = cash
    await onCompleteConfirmCOD()
  }

  // Type and amount are taken out of the form before the first wait, because `accepted` empties it
  // and the closing message still needs the amount sent.
  async function onCompleteConfirmCOD() {
    const { typeID: AdvanceTypeID, amount } = form
    const CODDriver = amount ?? 0
    /**
     * True: an earlier answer was lost and the amount has been changed since, so only the record tells which one the
     * dispatcher sees.
     */
    let isAnother = false
    function accepted(_: object, isAsSent: boolean) {
      isAnother = !isAsSent
      Object.assign(form, nothingTyped, { showsPhotos: false })
      // A new object instead of a changed field, so that whatever watches `session.stop` notices.
      session.stop = { ...session.stop, CODAdvanceStatusID: advanceStatus.declared }
    }
    const once = {
      sent: { AdvanceTypeID, CODDriver },
      find: changedAtStop(session, {
        part: ({ stop }) => stop?.CODAdvanceStatusID ?? advanceStatus.none,
        isMade: status => status >= advanceStatus.declared,
      }),
      stands: () => stage.value === 'due',
    }
    const fields = { ActionCODAdvance: { AdvanceTypeID, CODDriver } }
    // The office may have recorded the advance meanwhile.
    const body = ifAsSeen(session, advanceStage, fields)
    const how = { done: undefined, refusal: 'close', accepted, once } as const
    if (!(await actOnOrders(session, 'codAdvance', session.lines, body, how))) return
    // The message below would name the amount typed last, which may not be the one recorded, so
    // the stop is loaded without it.
    if (isAnother) return session.reload()
    const message = markup(
      `Tài Xế đã xác nhận thành công nộp tạm ứng COD cho Meridox với số tiền: <b>${money(CODDriver, 'VNĐ')}</b>`,
    )
    await dialogService.alert({ title: 'THÔNG BÁO ĐÃ NỘP COD', message })
    await session.reload()
  }

  function onGoBackCODView() {
    form.showsPhotos = false
  }
  function close() {
    form.isClosed = true
    return session.reload()
  }

  const button = (text: string, run: () => unknown): ShownControl => ({
    text,
    run,
    enabled: !isSending(session.lines),
    done: false,
  })
  const isPlain = () => !session.stop.ScheduleRun

  return reactive({
    form,
    stage,
    record,
    photos,
    showsPhotos,
    /** The dispatcher's answer stands above the orders until the driver has read it. */
    isShown: computed(() => !!stage.value && !(stage.value === 'approved' && form.isClosed)),
    add: computed(() => (isPlain() ? onMakeImageConfirmCOD : undefined)),
    tools: computed(() => [
      ...when(showsPhotos.value, button('Quay lại', onGoBackCODView)),
      ...when(stage.value === 'approved' && !form.isClosed, button('Đóng', close)),
    ]),
    steps: computed(() => {
      // In the photo view the one step is to send; asking for photos again would lead nowhere new.
      if (showsPhotos.value) return [button('Hoàn thành', onCompleteConfirmCOD)]
      return when(stage.value === 'due' && isPlain(), button('Xác Nhận Nộp COD', onMakeImageConfirmCOD))
    }),
  })
}
export type Advance = ReturnType<typeof useAdvance>
