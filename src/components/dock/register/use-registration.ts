import { computed, nextTick, reactive, ref, shallowReactive, watch } from 'vue'
import { scanCode } from '@/flows/scan-code'
import {
  searchKind,
  type ItemRegister,
  type RegisteredData,
  type RegisterReply,
  type SearchKind,
  type Warehouse,
} from '@/records/dock-registration'
import type { ErrorReply } from '@/records/reply'
import type { SysSetting } from '@/records/settings'
import { apiService } from '@/services/api/api.service'
import { attempt, read, unrefused, whileLoading } from '@/services/api/read'
import { refuse } from '@/services/api/refuse'
import { write } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { markup } from '@/services/dialogs/layers'
import { renameVisit, top, useVisit } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { cookiesService } from '@/services/storage/cookies.service'
import { tapTimer } from '@/services/tap-timer'
import { holdsUnsent, useUnsent } from '@/services/unsent'
import { offerTrips } from './combine-trips'
import { showRegistrationCode } from './external-registration'
import { listsAt, type Situation } from './form-rows'
import { useRegistrationLists } from './lists'
import { missingIn, newItem, registrationOf, type Demand, type RegistrationForm } from './registration'
import { ticketsOf, type Ticket } from './ticket'

const { DOD } = apiService.url
const { plate, trip, registration } = searchKind

/** Makes a request that several steps share. It is sent once, and again only after a failure. */
function shareRequest<Answer>(ask: () => Promise<Answer>) {
  let answer: Promise<Answer> | undefined
  return () =>
    (answer ??= ask().catch(error => {
      answer = undefined
      throw error
    }))
}

interface Start {
  isVendor: boolean
  /** The driver opened the form from a stop of his trip. */
  isFromStop: boolean
  tenant: { IsQuillbert?: boolean }
  settings: Pick<SysSetting, 'SetUpTypeOfRegisterDock'>
  /** The kind of text in the last registration on this phone. */
  last?: SearchKind | null
}

/** The kind of text in the main field until the driver chooses another one. */
function firstKind({ isVendor, isFromStop, tenant, settings, last }: Start): SearchKind {
  if (isVendor) return tenant.IsQuillbert ? registration : plate
  if (isFromStop || tenant.IsQuillbert) return trip
  const usual = settings.SetUpTypeOfRegisterDock
  return (usual ? usual.includes(2) : last === trip) ? trip : plate
}

/** Why a registration is refused. Undefined: it is accepted, which the server says with an empty `Error`. */
const refusalOf = ({ Error: refusal }: { Error?: string | null }) =>
  refusal === '' ? undefined : refusal || 'Không xác định'

/** The form that registers a vehicle for a turn at a dock, and the resulting tickets. */
export function useRegistration(isVendor: boolean) {
  const visit = useVisit()
  const tenant = settingService.data
  visit.title = tenant.IsRWQVixta ? 'Quản lý đăng ký vào cổng' : 'Đăng tài'
  const { masterCode, opsLocationID, locationID, autoRegister } = visit.params
  const isFromStop = !isVendor && !!(masterCode && opsLocationID && autoRegister)
  const isAutomatic = isFromStop && autoRegister === 'true'
  const isBegun = ref(false)

  /** Tells of a failure to load. Its OK restarts the screen, unless the driver has filled in something. */
  function tellFailure(error: unknown) {
    if (top.value === visit) void dialogService.alertErr(error, holdsUnsent())
  }

  const item = reactive(newItem(isVendor))
  if (isFromStop) item.RegNoInput = masterCode
  const held = useSysSetting()
  const settings = shareRequest(() => held.ready.catch(() => useSysSetting().ready))
  const { lists, load, picksVehicle, typePlate, complete } = useRegistrationLists({
    isVendor,
    tenant,
    locationID,
    item,
    tellFailure,
  })

  const last = cookiesService.get<SearchKind>('dockConfigs', 'currentFilterOptionID')
  const chosenKind = ref<SearchKind>()
  const kind = computed({
    get: () => chosenKind.value ?? firstKind({ isVendor, isFromStop, tenant, settings: held.value.value, last }),
    set: chosen => (chosenKind.value = chosen),
  })
  // Once the driver has begun to type, settings that come late do not change the kind of his text.
  watch(isBegun, begun => begun && (chosenKind.value ??= kind.value), { flush: 'sync' })

  const at = computed((): Situation => ({
    ...tenant,
    isVendor,
    kind: kind.value,
    severalDocks: lists.dock.data.length > 1,
    registersOnly: !!held.value.value.IsMobileDistributionOnlyUsesMobileDriverReceiveTripAndRegister,
    picksVehicle: picksVehicle.value,
  }))
  watch(() => listsAt(at.value), load, { immediate: true })
  const form = (): RegistrationForm => ({ at: at.value, item, lists, opsLocationID })

  // For drivers from outside: the warehouse's position, and its code in the link for their own phones.
  const warehouse = shareRequest(async () =>
    unrefused((await apiService.call<Warehouse | null>({ url: DOD.DockVehicleManage_WareHouseInfo, data: {} })) ?? {}),
  )
  async function begin() {
    const { IsDockConstraintGPSForVendorDriver, AllowScanQrCodeForExternalRegistrationPublicLink } = await settings()
    if (isVendor && (IsDockConstraintGPSForVendorDriver || AllowScanQrCodeForExternalRegistrationPublicLink))
      await warehouse()
  }

  const result = shallowReactive({
    tickets: [] as Ticket[],
    error: undefined as string | undefined,
    /** Scrolls the result into sight. */
    show: () => {},
  })
  const clear = () => Object.assign(result, { tickets: [], error: undefined })
  // A ticket in sight counts as unsent, too: it may not be printed yet.
  useUnsent(() => isBegun.value || result.tickets.length)

  const isRegistering = ref(false)

  async function register() {
    if (isRegistering.value || tapTimer.isTapped) return
    tapTimer.count()
    await submit()
  }

  async function submit() {
    chosenKind.value = kind.value
    cookiesService.put('dockConfigs', 'currentFilterOptionID', kind.value)
    isRegistering.value = true
    try {
      const position = await checkPosition()
      if (!position || !(await attempt(complete()))) return
      const missing = missingIn(form())
      if (missing) return void tellMissing(missing)
      await send({ ...registrationOf(form()), ...position })
    } finally {
      isRegistering.value = false
    }
  }

  /** Tells what is missing. If its list could not be loaded, the driver is told why instead. */
  function tellMissing(missing: Demand) {
    const failure = 'list' in missing && lists[missing.list].failure
    return failure ? dialogService.alertErr(failure, true) : dialogService.deny(missing.says, 'Cảnh báo')
  }

  /**
   * Checks whether the phone may register where it is. Answers its position, if the registration has to include it.
   * Undefined: it may not register, and the driver knows.
   */
  async function checkPosition(): Promise<Pick<ItemRegister, 'Lat' | 'Lng'> | undefined> {
    const rules = await attempt(settings())
    if (!rules) return undefined
    const refuseWithoutGPS = () => void dialogService.tell('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
    if (isVendor && rules.IsDockConstraintGPSForVendorDriver) {
      const place = await attempt(warehouse())
      if (!place) return undefined
      const metres = apiService.checkDistance(place.LocationLat, place.LocationLng)
      if (metres < 0) return refuseWithoutGPS()
      if (metres > (rules.DockConstraintGPSForVendorDriverRadius ?? Infinity))
        return void dialogService.tell(
          'Không thể thao tác đăng tài vì xe không nằm trong bán kính đã thiết lập so với kho',
        )
    }
    if (!rules.IsDockNoteLatLngWhenDockRegister) return {}
    const { Lat = -1, Lng = -1 } = apiService.getGPS() ?? {}
    return Lat < 0 || Lng < 0 ? refuseWithoutGPS() : { Lat, Lng }
  }

  /** Vehicles and trips whose registration got no answer. */
  const unanswered = new Set<string>()
  const post = (filter: ItemRegister) =>
    write<RegisterReply>(
      DOD.DockScheduling_Register,
      { filter },
      {
        refusal: 'caller',
        failed(error) {
          if ((error as ErrorReply | undefined)?.Reload) unanswered.add(filter.RegNoInput.trim())
          void dialogService.alertErr(error, true)
        },
      },
    )

  /** The server knows what it has registered already, but a plate that was corrected since then has a turn of its own. */
  function tellUnanswered() {
    unanswered.delete(item.RegNoInput.trim())
    const others = [...unanswered].filter(Boolean).join(', ')
    unanswered.clear()
    if (others) void dialogService.tell(`Có thể ${others} cũng đã được đăng tài. Vui lòng báo bảo vệ nếu cần hủy.`)
  }

  async function send(record: ItemRegister) {
    const reply = await post(record)
    // An earlier ticket must not be mistaken for this one's.
    if (!reply) return void clear()
    if (!reply.ListTrip?.length) {
      show(reply)
      if (reply.IsShowPopupNote && reply.TextPopupNote) void dialogService.tell(markup(reply.TextPopupNote))
      return
    }
    const decided = await offerTrips({
      item: record,
      offer: reply,
      dock: lists.dock,
      settings: held.value.value,
      async send(answer) {
        const taken = await post(answer)
        const refusal = taken && refusalOf(taken)
        if (!refusal || taken.ErrorCode === 'Registered') return taken
        await refuse(refusal)
        return undefined
      },
    })
    if (decided) show(decided)
  }

  /** Shows the tickets, or the refusal. For a vehicle that already has a turn, the server sends both. */
  function show(reply: RegisterReply) {
    result.error = refusalOf(reply)
    const isThere = !result.error || reply.ErrorCode === 'Registered'
    result.tickets = isThere ? ticketsOf(reply, tenant, isVendor) : []
    if (isThere) {
      isBegun.value = false
      tellUnanswered()
    }
    void nextTick(result.show)
  }

  function clearResult() {
    clear()
    item.RegNo = ''
  }

  async function scan() {
    const code = await scanCode({ front: tenant.IsCaldemiroMN })
    if (!code) return
    isBegun.value = true
    if (isVendor && tenant.IsRWQVixta) item.MasterCodeInput = code
    else item.RegNoInput = code
    if (!isVendor || !tenant.IsQuillbert) return
    // With `AllowUpdateDockRegister` false the request only reads the data behind the code. Nothing is registered yet.
    const filter = { ...item, QRCodeDockRegister: code, AllowUpdateDockRegister: false }
    const data = await read<RegisteredData>(DOD.DockScheduling_Register, { filter })
    if (data === undefined) return
    const refusal = refusalOf(data ?? {})
    if (refusal) await refuse(refusal)
    else await fillIn(data!)
  }

  async function searchTrip() {
    const { MasterCodeInput: MasterCode } = item
    if (!MasterCode?.trim()) return void dialogService.tell('Vui lòng nhập mã chuyến!')
    const data = await read<RegisteredData>(DOD.DockScheduling_GetTripInfo, { filter: { MasterCode } })
    if (data) await fillIn(data)
  }

  async function fillIn(data: RegisteredData) {
    // The data names rows of the lists, so these have to be loaded first.
    await whileLoading(complete())
    const { TypeOfDockID, CategoryBusinessID, VendorID } = data
    if (TypeOfDockID) lists.dock.choose(lists.dock.data.find(({ ID }) => ID === TypeOfDockID))
    if (CategoryBusinessID) lists.business.choose(lists.business.data.find(({ ID }) => ID === CategoryBusinessID))
    if (VendorID) lists.carrier.choose(lists.carrier.data.find(({ ID }) => ID === VendorID))
    typePlate()
    const { RegNo = '', DriverName = '', DriverTel = '', LocationToName = '', Note1 = '' } = data
    Object.assign(item, { RegNo, DriverName, DriverTel, LocationToName, Note1 })
    if (tenant.IsRWQVixta)
      Object.assign(item, { RegNoInput: RegNo, ContainerNo: data.ContainerNo ?? '', Note2: data.Note2 ?? '' })
  }

  async function showCode() {
    const known = await attempt(Promise.all([warehouse(), settings()]), undefined, { reads: true })
    if (known) showRegistrationCode(...known)
  }

  if (isAutomatic) {
    // Registers by itself once for each arrival: at a later restart of the screen the vehicle may have left.
    renameVisit(visit, { autoRegister: 'false' })
    void submit()
  } else begin().catch(tellFailure)

  return reactive({
    at,
    item,
    lists,
    kind,
    settings: held.value,
    tenant,
    result,
    isBegun,
    isRegistering,
    register,
    clearResult,
    scan,
    searchTrip,
    showCode,
  })
}
