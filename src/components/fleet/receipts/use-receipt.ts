import { computed, markRaw, reactive, ref, type ComputedRef } from 'vue'
import { selectOne, type SelectOptions } from '@/controls/select'
import type { PhotoChoice } from '@/flows/photos/photo-owner'
import { photosOf, showPhotos } from '@/flows/photos/use-photos'
import type { Asset, FleetRequestReceipt, FleetRequestRow, ManagerReceipt } from '@/records/receipts'
import { apiService } from '@/services/api/api.service'
import { attempt, read } from '@/services/api/read'
import { dates } from '@/services/dates'
import { dialogService } from '@/services/dialogs/dialog.service'
import { backTo, goState, useVisit } from '@/services/navigation'
import { loginService } from '@/services/session/login.service'
import { useSysSetting } from '@/services/session/sys-setting'
import { when } from '@/services/values'
import { decisionsOn, type ReceiptView } from '../approvals/decisions'
import { actOnFleetRequest, askForRecord, fleetScreens, listRequests, openAt, type FleetKind } from './fleet-requests'
import { formPhotos } from './receipt-photos'
import { useRecord } from './use-record'

const { DOD } = apiService.url

/** A kind of request to the fleet: what its form does differently from the others. */
interface ReceiptKind<Receipt extends FleetRequestReceipt = FleetRequestReceipt> {
  kind: FleetKind
  /** The office's list that shows such requests. */
  view: ReceiptView
  /** The name of the request, at the end of each heading. */
  name: string
  actions: { add: string; edit: string }
  /** The statuses at which nothing can be changed any more. */
  readOnlyAt: number[]
  /** See `RecordKind`. The vehicle is always one. */
  entries(receipt: Receipt): object
  /** Why the request can't be saved as it is. `stored` is what the server has. */
  check(receipt: Receipt, stored: Receipt): string | undefined
  /** The heading of a new request, if it is not "TẠO MỚI" and the name. */
  heading?: string
  /** A new request starts without a vehicle, unless the server names one, and needs no photo. */
  beginsBare?: true
  /** Loads further lists for the form. Undefined: that failed, and the user knows. */
  lists?(): Promise<true | undefined>
  /** The record as its form needs it. */
  prepare?(receipt: Receipt): Receipt
  /** Further fields to send, or changed ones. `isGone`: the request is about to be deleted. */
  besides?(receipt: Receipt, asset?: Asset, isGone?: boolean): object
  /** True if some entries are still open at a status of `readOnlyAt`. */
  takesMore?(receipt: Receipt): boolean
  /** How photos are taken and picked, if that differs. */
  photos?: PhotoChoice
  /** Leads on once a new request is stored with all its photos. Without it the user stays in the form. */
  created?(): unknown
  /** Runs after a change. Without it the form opens anew. */
  edited?(): unknown
  texts: {
    created?: string
    edited: string
    /** The question before the request is deleted. */
    remove: string
    removed: string
    lastPhoto: string
    /** Why no photo can be deleted once the request is closed. */
    keptPhoto?: string
  }
}

export type ReceiptForm = ReturnType<typeof useReceipt>

/** The vehicle of a stored request, as far as the request or its row in the list tells it. */
const storedAsset = ({ AssetID, itemAsset, VehicleNo }: FleetRequestReceipt, row?: FleetRequestRow): Asset[] =>
  when(AssetID, { AssetCode: VehicleNo ?? row?.AssetCode ?? '', ...itemAsset, ID: AssetID! })

/** The form of one request to the fleet: a driver fills it in, a manager reads it and decides. */
export function useReceipt<Receipt extends FleetRequestReceipt = FleetRequestReceipt>(own: ReceiptKind<Receipt>) {
  const { kind, view, name, actions, readOnlyAt, texts } = own
  const visit = useVisit()
  const isManager = visit.params.isManager === 'true'
  const { value: settings, ready } = useSysSetting()
  /** Whether the request had photos when they were last listed. */
  const hasPhotos = ref<boolean>()

  const isClosedAt = ({ ID, StatusID }: Receipt) => ID > 0 && readOnlyAt.includes(StatusID)
  const isReadOnly = computed((): boolean => isManager || isClosed.value)
  /** The request in the driver's list, if only that names its vehicle. */
  let itsRow: FleetRequestRow | undefined
  const asset: SelectOptions<Asset> = reactive({
    ...selectOne<Asset>('Số xe / Số Romooc', 'AssetCode', 'ID'),
    isDisabled: isReadOnly,
    /** If the vehicle is no longer in the list, the driver chooses again. Where he can't, the stored one stands. */
    get lstSelected(): Asset[] {
      const offered = offeredTo(receipt.value!)
      return offered.length || !isReadOnly.value ? offered : storedAsset(receipt.value!, itsRow)
    },
    set lstSelected([row]: Asset[]) {
      receipt.value!.AssetID = row?.ID
    },
  }) as SelectOptions<Asset>

  async function load(receiptID: number) {
    if (!isManager) return askForRecord<Receipt>(DOD.Mobile_Driver_FleetRequest_Item, receiptID)
    const found = await askForRecord<Receipt>(DOD.Mobile_ManagerReceipt_Detail, receiptID)
    return { ...found, ID: found.ReceiptID! }
  }
  const offeredTo = ({ AssetID }: Receipt) => asset.data.filter(({ ID }) => ID === AssetID)
  const record = useRecord<Receipt>({
    actions,
    openAt,
    entries: receipt => ({ AssetID: receipt.AssetID, ...own.entries(receipt) }),
    lineID: 'CostID',
    load,
    async offers(receipt) {
      if (isManager || !isClosedAt(receipt) || offeredTo(receipt).length || itsRow) return
      const rows = await listRequests(kind, receipt).catch(() => [])
      itsRow = rows.find(({ ID }) => ID === receipt.ID)
    },
    take: taken => ({
      ...(own.prepare?.(taken) ?? taken),
      ...(!(taken.ID > 0) && !own.beginsBare && { AssetID: asset.data[0]?.ID }),
    }),
    item,
    isReadOnly: receipt => isManager || (isClosedAt(receipt) && !own.takesMore?.(receipt)),
    act: actOnFleetRequest,
    listed: receipt => listRequests(kind, receipt),
    photos: id =>
      formPhotos(id, {
        ...own.photos,
        refusal: photos => (isClosed.value && texts.keptPhoto) || (photos.length === 1 && texts.lastPhoto),
        listed: photos => (hasPhotos.value = photos.length > 0),
      }),
  })
  const { receipt, isNew, waiting } = record
  const owner = record.owner!
  const isClosed: ComputedRef<boolean> = computed(() => !!receipt.value && isClosedAt(receipt.value))

  /** The whole record for the server, with the changes of the form. */
  function item(receipt: Receipt, isGone?: boolean) {
    return {
      ...receipt,
      itemAsset: asset.lstSelected[0],
      DateText: dates.toDMY(receipt.DateReceipt),
      HourText: dates.toHM(receipt.DateReceipt),
      HasUploadPriceImage: hasPhotos.value ?? receipt.HasUploadPriceImage,
      ...(receipt.ID > 0 && { confirmPassword: '' }),
      ...own.besides?.(receipt, asset.lstSelected[0], isGone),
    }
  }

  async function start() {
    const [assets, ...known] = await Promise.all([
      read<Asset[]>(DOD.App_VehicleRomooc_List, {}, { loads: true }),
      attempt(ready, dialogService.alertErr),
      own.lists?.() ?? true,
    ])
    if (assets === undefined || !known.every(Boolean)) return
    asset.data = assets ?? []
    await record.load()
  }

  const refusal = (check = own.check) =>
    asset.lstSelected.length ? check(receipt.value!, record.storedReceipt()) : 'Vui lòng chọn số xe / số romooc.'

  async function confirm() {
    const why = refusal()
    if (why) return dialogService.tell(why)
    if (!isNew.value) return edit()
    const needsPhoto = loginService.userInfo.isHasFleetPODRequest && !own.beginsBare && !waiting.list.length
    if (needsPhoto && !(await waiting.add())) return
    if (await record.create(texts.created)) own.created?.()
  }

  async function addPhoto() {
    if (isNew.value) return void (await waiting.add())
    await photosOf(owner, true).add()
    // The record may depend on its photos.
    await attempt(record.renew())
  }

  async function edit() {
    if (!(await record.save(actions.edit, texts.edited))) return
    if (own.edited) own.edited()
    else goState(fleetScreens[kind], { id: receipt.value!.ID })
  }

  async function remove() {
    if (await record.remove(texts.remove, texts.removed)) backTo('driverFleetRequest')
  }

  /** The record's present state, by which a manager's decision is found after a lost answer. */
  async function now({ ReceiptID }: ManagerReceipt) {
    const found = await load(ReceiptID)
    return found.Error ? undefined : (found as ManagerReceipt)
  }

  void start()
  return reactive({
    receipt,
    asset,
    settings,
    isManager,
    isNew,
    isReadOnly,
    isClosed,
    isEdited: record.isEdited,
    /** There is no vehicle for a new request. */
    isLacking: computed(() => isNew.value && !own.beginsBare && !asset.data.length),
    heading: computed(() =>
      isNew.value ? (own.heading ?? `TẠO MỚI ${name}`) : `${isClosed.value ? 'XEM' : 'CHỈNH SỬA'} ${name}`,
    ),
    /** The buttons of a manager. */
    decisions: computed(() =>
      isManager && receipt.value
        ? decisionsOn(receipt.value as ManagerReceipt, { view, removes: true, reload: record.load, now })
        : [],
    ),
    waiting,
    sendPhotos: record.sendPhotos,
    addPhoto,
    showPhotos: (title: string) => showPhotos(owner, { title }),
    /** Why the request can't be saved as it is. */
    refusal,
    confirm,
    remove,
    record: markRaw(record),
    /** The record in the form in which it is sent. */
    sent: () => item(receipt.value!),
  })
}
