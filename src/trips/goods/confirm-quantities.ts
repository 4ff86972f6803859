import { enterQuantities, type QuantityColumn } from '@/flows/quantities/enter-quantities'
import type { Shortage } from '@/flows/quantities/shortage'
import type { DITOLocation, DITOMaster } from '@/records/distribution'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import type { Once } from '@/services/api/once'
import { whileLoading } from '@/services/api/read'
import { write, type Making } from '@/services/api/write'
import { asker } from '@/services/dialogs/layers'
import { top } from '@/services/navigation'
import { settingService } from '@/services/session/setting.service'
import { pause, renewScreen } from '@/services/unsent'
import { act, reportMissingPosition } from '../actions'
import { stepTaken } from '../made'
import { askReasonOf } from '../reasons'

/** A goods line that office or customer confirm in the driver's place. It is sent back with all its fields. */
export interface ConfirmedLine {
  OrderCode?: string
  GroupOfProductCode?: string
  ProductCode?: string
  UOM?: string
  /** Planned, handed over, received. */
  Volume?: number | null
  VolumeTranfer?: number | null
  VolumeBBGN?: number | null
  /** The user has lowered the quantity. */
  isNotDeliveryEnough?: boolean
  ReasonDeliveryID?: number
  ReasonDeliveryNote?: string
}

type Confirmation = ServerReply & { IsAllConfirmed?: boolean }
type Confirmed = 'VolumeBBGN' | 'VolumeTranfer'

const isBelow = (value: number | null | undefined, limit: number | null | undefined) => (value ?? 0) < (limit ?? 0)

/** Marks a line whose quantity has been lowered. Runs with each key. */
export const markShort = (field: Confirmed) => (line: ConfirmedLine, loaded: ConfirmedLine) =>
  void (line.isNotDeliveryEnough = isBelow(line[field], loaded[field]))

/** A lowered quantity needs a reason. It is written to all lines that are below their plan. */
const explained = (field: Confirmed): Shortage<ConfirmedLine> => ({
  isShort: line => line.isNotDeliveryEnough === true,
  concerns: line => line.isNotDeliveryEnough || isBelow(line[field], line.Volume),
  ask: save =>
    askReasonOf('App_GroupDeliveryReason_List', {
      title: 'Lý do nhận hàng không đủ',
      agree: 'Lưu',
      missing: 'Vui lòng chọn lý do nhận hàng không đủ trước.',
      noteMissing: 'Vui lòng nhập ghi chú thêm.',
      completes: true,
      save,
    }),
})

export const receiptTitle = () => (settingService.data.IsJexlar ? 'Nhập sản lượng giao' : 'Xác nhận sản lượng nhận')

interface Confirming<Line> {
  title: string
  columns: QuantityColumn<Line>[]
  /** The quantity that is confirmed. */
  field: Confirmed
  needsReason?: boolean
  check?: (line: Line) => string | undefined
  /** See `enterQuantities`. */
  now: () => Promise<Line[] | undefined>
  /** The request for saving, and its fields beside `products`. */
  url: string
  about: object
  /** The order's code, where a stop's orders are confirmed one by one. */
  order?: string
  /** Makes the body of the request just before it goes out, see `write`. */
  body?: (fields: object) => Making
  done: string
  /** Once all is confirmed the truck leaves the stop. */
  leave?: () => Promise<object | undefined>
  /** Whether the stop's record shows that all is confirmed. */
  isAllConfirmed?: () => Promise<unknown>
}

/**
 * Lets the user confirm the quantities at a stop. Answers the outcome: "held" means that the truck was not let go, and
 * the user knows why. Undefined: nothing was confirmed.
 */
export async function confirmQuantities<Line extends ConfirmedLine>(
  lines: Line[],
  {
    title,
    columns,
    field,
    needsReason,
    check,
    now,
    url,
    about,
    order,
    body,
    done,
    leave,
    isAllConfirmed,
  }: Confirming<Line>,
): Promise<'saved' | 'held' | undefined> {
  const { kept } = top.value!
  const underWay = `quantities under way ${JSON.stringify(about)}`
  if (kept[underWay]) {
    // He has closed the popup before its answer came. These lines are old, and the truck may be leaving.
    await whileLoading(kept[underWay] as Promise<unknown>)
    return 'saved'
  }
  let departure: Promise<object | undefined> | undefined
  /** He has closed the popup himself, and nobody waits for the departure. */
  let isClosed = false
  const { hasLeft } = asker()
  /**
   * Runs even if the user has gone elsewhere: nobody else would post the departure. It begins as the popup closes, so the
   * overlay shows before another tap, and its toasts come after that of the lines.
   */
  async function depart() {
    await Promise.race([entered, pause(0)])
    const reply = await leave!()
    // Otherwise the caller reads the trip again.
    if (!reply || isClosed || hasLeft()) void renewScreen()
    return reply
  }
  function accepted({ IsAllConfirmed }: Confirmation) {
    if (IsAllConfirmed && leave) departure = depart()
  }
  const figuresOf = (products?: Line[]) => JSON.stringify(products?.map(line => line[field]))
  /** The same quantities can be sent again. But if their answer was lost, the truck must not stay for ever. */
  const once = (sent: Line[]): Once<Confirmation> => ({
    subject: `quantities ${JSON.stringify([about, order])}`,
    sent,
    find: async (lost: Line[]) =>
      figuresOf(await now()) === figuresOf(lost) && (await isAllConfirmed!()) ? { IsAllConfirmed: true } : null,
    amend: (_, products) => write(url, { ...about, products }),
  })
  async function send(products: Line[]) {
    const fields = { ...about, products }
    const how = { done, accepted, once: isAllConfirmed && once(products) }
    const reply = await write<Confirmation>(url, body?.(fields) ?? fields, how)
    // For whoever has closed the popup its work ends with the departure.
    if (isClosed) await departure
    return reply
  }
  const entered = enterQuantities(lines, {
    title,
    view: { columns },
    check,
    now,
    close: 'Đóng',
    shortage: needsReason ? explained(field) : undefined,
    save: products => (kept[underWay] = send(products).finally(() => delete kept[underWay])),
  })
  isClosed = !(await entered)
  if (isClosed) return undefined
  return !departure || (await departure) ? 'saved' : 'held'
}

/** Loads the trip again, as the user's own screen has it. */
type TripNow = () => Promise<Pick<DITOMaster, 'ListLocation'> | undefined>

/** Has the truck leave a confirmed stop. Undefined: it is still there, and the user has been told. */
export async function leaveConfirmed(
  trip: Pick<DITOMaster, 'ID' | 'Code' | 'VehicleGPSCodeMobile'>,
  stop: DITOLocation,
  fields: { DITOMasterID?: number | string; IsConfirmStockProductRequired?: boolean },
  tripNow: TripNow,
) {
  // The driver may have left by himself. If the trip does not load, the post tells of the bad line.
  const now = await whileLoading(tripNow()).catch(() => undefined)
  if (now && stepTaken(stop, 'locationleave')(now)) return {}
  if (!apiService.getGPS()) reportMissingPosition(trip, `DITOMaster: ${trip.Code}, Location: ${stop.LocationName}`)
  const sent = () => ({ StandID: 0, TypeOfStandID: 2, ...fields })
  return act(trip, 'locationleave', sent, { stop, refusal: 'ok', once: {} })
}
