/*
 * Takes goods through two steps before they leave the warehouse: the checker confirms open lines
 * with their amounts, places and days, and confirmed lines are then verified. Both steps filter
 * `check.lines` by status, ask for consent, compare the chosen lines with a fresh reading of the
 * trip and go out through `post`, as Action 2 or 3. Afterwards the trip is loaded again, so that
 * the page shows the new statuses. `check.splits` decides whether amounts can be edited and which
 * of the two date fields is used.
 */
import { enterQuantities, type QuantityColumn } from '@/flows/quantities/enter-quantities'
import { signDocuments } from '@/flows/signing/sign-documents'
import { dispatch, type CheckedTrip, type StockLine } from '@/records/warehouse'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { wrapped, write, type Making } from '@/services/api/write'
import { toDate } from '@/services/dates'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { escaped, markup, type Text } from '@/services/dialogs/layers'
import { grouped } from '@/services/numbers'
import { settingService } from '@/services/session/setting.service'
import { when } from '@/services/values'
import { fromNow, ifOffered } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import TickAll from './TickAll.vue'
import type { TripCheck } from './use-trip-check'

/**
 * A line without a status counts as open, so it is offered for confirmation like one that carries
 * `dispatch.open`.
 */
const statusOf = ({ DeliveryConfirmedStatusID }: StockLine) => DeliveryConfirmedStatusID ?? dispatch.open
export const isOpen = (line: StockLine) => statusOf(line) === dispatch.open
export const isConfirmed = (line: StockLine) => statusOf(line) === dispatch.confirmed

/** Signs the trip's papers in the warehouse's name. Nobody has to draw a signature. */
export async function signTrip(check: TripCheck) {
  if (await signDocuments({ event: 0, masterId: check.id, hiddenRows: ['PreviewEpod'] })) await check.reload()
}

/** A line that can be ticked in the popup. */
interface Choosable extends StockLine {
  /**
   * Absent until the line is ticked, hence the `!!` in `isTicked`.
   */
  isCheck?: boolean
}
const isTicked = ({ isCheck }: Choosable) => !!isCheck

/** The checker ticks the goods that may leave, and adds the entries for the papers. */
export async function confirmDispatch(check: TripCheck) {
  const open = check.lines.filter(isOpen)
  if (!open.length) return dialogService.deny('Không có hàng hóa nào cần xác nhận')
  const isDone = await enterQuantities<Choosable>(open, {
    title: 'Xác nhận xuất hàng',
    view: { tick: 'isCheck', above: TickAll, columns: columns(check) },
    // The refusal is worked out over the ticked lines together, but returned just for the line at
    // fault. Lines without a tick may stay incomplete.
    check(line, lines) {
      const refusal = refusalOf(lines.filter(isTicked), check.splits)
      return refusal?.line === line ? refusal.text : undefined
    },
    agree: 'Xác nhận',
    async save(lines) {
      const chosen = lines.filter(isTicked)
      if (!chosen.length) return dialogService.deny('Bạn chưa chọn hàng hóa')
      // A no to the question about amounts gives `false` here, and nothing is posted.
      return (await confirmAmounts(check, chosen)) && confirmLines(check, chosen)
    },
  })
  if (isDone) await check.reload()
}

/**
 * With `splits` the amount is editable and the day is a real date in `ManufactureDate`; without it
 * the day is free text in `ManufactureDateText`. `refusalOf` has to look at the same field that is
 * edited here.
 */
const columns = ({ splits }: TripCheck): QuantityColumn<Choosable>[] => [
  { caption: 'Hàng hóa', text: ({ ProductName, ProductCode }) => ProductName || ProductCode },
  { caption: 'Đơn hàng', text: ({ OrderCode }) => OrderCode },
  { caption: 'Kế hoạch', text: ({ Quantity, Unit }) => `${grouped(Quantity ?? 0)} ${Unit ?? ''}` },
  ...when<QuantityColumn<Choosable>>(splits, { caption: 'Số lượng xuất', edit: 'QuantityExport' }),
  { caption: 'Vị trí hàng', edit: 'ProductLocation', as: 'text' },
  splits
    ? { caption: 'Ngày sản xuất', edit: 'ManufactureDate', as: 'day' }
    : { caption: 'Ngày sản xuất', edit: 'ManufactureDateText', as: 'text' },
]

/** Why the ticked lines can't leave the warehouse, with the first line at fault. */
function refusalOf(lines: StockLine[], splits: boolean): { line: StockLine; text: Text } | undefined {
  // Text of nothing but spaces counts as blank, just like null or undefined.
  const isBlank = (text?: string | null) => !text?.trim()
  // Packages have neither a production date nor a place in the warehouse.
  const isPackage = ({ TypeOfProductID }: StockLine) => splits && (TypeOfProductID ?? 0) > 0
  const hasDay = (line: StockLine) => (splits ? !!line.ManufactureDate : !isBlank(line.ManufactureDateText))
  // Under this setting a missing day is reported before a missing place, and both before an excess
  // amount. If the first line lacks its day and the second has 11 of 10, the checker hears of the
  // day first.
  if (settingService.data.IsTivernald) {
    const goods = lines.filter(line => !isPackage(line))
    const undated = goods.find(line => !hasDay(line))
    if (undated) return { line: undated, text: 'Bạn chưa nhập ngày sản xuất' }
    const unplaced = goods.find(({ ProductLocation }) => isBlank(ProductLocation))
    if (unplaced) return { line: unplaced, text: 'Bạn chưa nhập vị trí hàng' }
  }
  // Applies with or without the setting above, and to packages too. Missing amounts count as 0, so
  // 1 exported without a planned quantity is refused.
  const over = splits && lines.find(line => exported(line) > planned(line))
  return over ? { line: over, text: markup(`Hàng hóa ${nameOf(over)} có số lượng xuất lớn hơn kế hoạch`) } : undefined
}

const exported = ({ QuantityExport }: StockLine) => QuantityExport ?? 0
const planned = ({ Quantity }: StockLine) => Quantity ?? 0
/**
 * The name goes into markup, so it is escaped: a product called `<i>1</i>` is shown with its
 * brackets, not in italics.
 */
const nameOf = ({ ProductName = '' }: StockLine) => `<b>${escaped(ProductName)}</b>`

function confirmAmounts({ splits }: TripCheck, chosen: StockLine[]) {
  // Without `splits` nothing counts as short and the plain question is asked. With it, 4 exported
  // of 10 planned makes the warning say 4/10.
  const short = splits ? chosen.filter(line => exported(line) < planned(line)) : []
  if (!short.length)
    return dialogService.confirm({
      title: 'Xác nhận',
      message: 'Bạn muốn Xác nhận xuất hàng cho các hàng hóa được chọn?',
    })
  const blocks = short.map(line => {
    const amounts = `${grouped(exported(line))}/${grouped(planned(line))}`
    return `<div>Hàng hóa ${nameOf(line)} được xuất <b>${amounts}</b> thùng.</div>`
  })
  return dialogService.confirm({
    title: 'Cảnh báo',
    message: markup(`${blocks.join('')}<div>Xác nhận xuất hàng?</div>`),
  })
}

/** Verifies all confirmed goods, also those that somebody else has confirmed. */
export async function verifyDispatch(check: TripCheck) {
  const confirmed = check.lines.filter(isConfirmed)
  if (!confirmed.length) return dialogService.deny('Chưa có hàng hóa nào đã được xác nhận')
  const message = 'Bạn muốn Xác minh xuất hàng cho các hàng hóa đã được xác nhận?'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message }))) return
  // The comparison runs on the trip as just read. A line that has gone, is no longer confirmed or
  // has another `Quantity` makes this `false`, so the rest isn't verified without it.
  const OPSGroups = ifOffered(
    async () => !changedOf(confirmed, await check.present(), isConfirmed).length && { OPSGroups: confirmed },
    'hàng hóa',
  )
  if (await post(check, 3, OPSGroups)) await check.reload()
}

/** The lines that no longer wait for this step, or have another quantity now: others have changed them. */
const changedOf = (lines: StockLine[], { ListOPSGroup }: CheckedTrip, waits: (line: StockLine) => boolean) =>
  lines.filter(
    ({ ID, Quantity }) => !ListOPSGroup?.some(now => now.ID === ID && waits(now) && now.Quantity === Quantity),
  )

/** Reads the trip again. Rejects if others have changed some of the chosen lines, after the checker has been told. */
async function unchanged(check: TripCheck, lines: StockLine[]) {
  const now = await check.present()
  // If the reply has no `ListOPSGroup`, all chosen lines count as changed.
  const changed = changedOf(lines, now, isOpen)
  if (!changed.length) return now
  const names = changed.map(({ OrderCode, ProductName, ProductCode }) => `${OrderCode} · ${ProductName || ProductCode}`)
  dialogService.deny(['Hàng hóa vừa được người khác thay đổi, vui lòng kiểm tra lại:', ...names].join('\n'))
  throw alreadyTold
}

/**
 * The action and the trip's id form the `subject`, which keeps confirming and verifying the same
 * trip apart. A caller's `once` is spread last and can add to it or replace it.
 */
const post = ({ id }: TripCheck, Action: 2 | 3, request: Making, once?: Partial<Once>) =>
  write(
    apiService.url.DOD.DistributionEPODDI_Action,
    wrapped(request, fields => ({ request: { MasterID: id, Action, ...fields, EventOfEsign: 0 } })),
    { once: { subject: `dispatch ${Action} on trip ${id}`, ...once } },
  )

/** How a line stands, with what the checker has entered. */
const entered = (line: StockLine) =>
  [line.QuantityExport, line.ProductLocation, line.ManufactureDateText, toDate(line.ManufactureDate)?.getTime()].join()

function confirmLines(check: TripCheck, OPSGroups: StockLine[]) {
  const part = ({ ListOPSGroup }: CheckedTrip) =>
    OPSGroups.map(({ ID }) => ListOPSGroup?.find(line => line.ID === ID)).map(
      line => line && [isOpen(line), entered(line)],
    )
  // `unchanged` looks at the trip before the request; `find` describes how to recognise afterwards
  // that the confirmation was made.
  const { fields, once } = fromNow({
    load: () => unchanged(check, OPSGroups),
    sent: OPSGroups,
    fields: () => ({ OPSGroups }),
    find: before =>
      changedIn({
        load: check.stored,
        part,
        before: part(before),
        // Each chosen line must still exist, no longer be open and carry exactly what was entered
        // here. If 4 were entered and a colleague confirmed the line with 10, the joined texts
        // differ and it doesn't count as this request.
        isMade: now => now.every((line, i) => line && !line[0] && line[1] === entered(OPSGroups[i])),
      }),
  })
  return post(check, 2, fields, once)
}
