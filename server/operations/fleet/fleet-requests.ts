/*
 * Serves the requests that drivers make to the fleet, such as repairs, insurance and registration,
 * and supplies the ownership, period and openness checks that the neighbouring operations use too.
 * Every operation on existing receipts starts from the signed-in driver's own ones. Changes arrive
 * through one action whose type joins a verb and a subject; act takes it apart, checks the
 * receipt's state and then changes the tenant's list. Fuel receipts live in the same list but are
 * left out of the types and rows given here.
 */
import type { RegistryReceipt } from '../../../src/records/fleet-requests.ts'
import type { FleetRequestReceipt, FleetRequestRow } from '../../../src/records/receipts.ts'
import { dates } from '../../../src/services/dates.ts'
import { trailers, vehicles } from '../../data/company.ts'
import {
  blank,
  codeOf,
  receiptKinds,
  receiptsOf,
  receiptStates,
  type Receipt,
  type ReceiptKind,
} from '../../data/receipts.ts'
import { withLines } from '../../data/receipt-lines.ts'
import { isChosen } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'

/**
 * An asset found in neither list gives an empty plate, so callers can search and show the result
 * without a check.
 */
export const plateOf = ({ AssetID }: FleetRequestReceipt) =>
  [...vehicles, ...trailers].find(({ id }) => id === AssetID)?.plate ?? ''

/** Whether a day lies within a period. The hours of its two ends do not matter. */
export const isWithin = (day: string | null | undefined, { DateFrom, DateTo }: { DateFrom: string; DateTo: string }) =>
  !day ||
  (new Date(day) >= dates.getDate(new Date(DateFrom)) &&
    new Date(day) < dates.addDay(dates.getDate(new Date(DateTo)), 1))

/**
 * This returns a new array holding the same receipt objects: changing a receipt takes effect, but
 * removing one must be done on the list from receiptsOf.
 */
export const ownReceipts = ({ tenant, account }: Pick<Request, 'tenant' | 'account'>) =>
  receiptsOf(tenant).filter(({ driver }) => driver.userName === account.userName)

const isRepair = ({ kind }: Receipt) => receiptKinds[kind].view === 2

function rowOf(receipt: Receipt): FleetRequestRow {
  const { kind, state, item, reason = '' } = receipt
  const { driver: StatusID, name: StatusName } = receiptStates[state]
  // Until the office has approved a receipt, its row shows an amount of 0 and no actual date; the
  // sum asked for stands in AmountRequested from the start.
  const isApproved = state === 'requestApproved' || state === 'approved'
  return {
    ID: item.ID,
    ReceiptCode: item.ReceiptCode ?? '',
    TypeOfReceiptCode: kind,
    TypeOfReceiptName: receiptKinds[kind].name,
    StatusID,
    StatusName,
    DateReceipt: item.DateReceipt,
    RequestDate: item.DateReceipt,
    ActualDate: isRepair(receipt) && isApproved ? item.DateReceipt : null,
    AssetCode: plateOf(item),
    ReasonName: kind === 'TypeOfReceiptRepairSmall_Custom' ? 'Hư đột xuất' : '',
    Note1: item.Note1,
    ActionReason: reason,
    ActionReasonNote: '',
    AmountRequested: item.Amount,
    Amount: isApproved ? item.Amount : 0,
  }
}

interface ListFilter {
  DateFrom: string
  DateTo: string
  ListStatusID: number[]
  /** The receipt's own day, that of the request, that of the repair. */
  TypeOfDate: 1 | 2 | 3
}

/**
 * Turns the filter's TypeOfDate into the row's field to compare. ActualDate is often null, and
 * isWithin lets a missing day pass, so choosing 3 does not hide repairs still waiting for
 * approval.
 */
const dayFields = { 1: 'DateReceipt', 2: 'RequestDate', 3: 'ActualDate' } as const

const verbs = ['add', 'edit', 'save', 'delete']
/**
 * Both registry subjects lead to the same kind; whether costs may be entered depends on the
 * receipt's state, not on the subject.
 */
const subjects: Record<string, ReceiptKind> = {
  Repair: 'TypeOfReceiptRepairSmall',
  Insurance: 'TypeOfReceiptInsurance',
  Registry: 'TypeOfReceiptRegistry',
  RegistryWithCost: 'TypeOfReceiptRegistry',
}

/** The costs of a registration are entered after the request has been approved. */
const takesCosts = ({ kind, state }: Receipt) => kind === 'TypeOfReceiptRegistry' && state === 'requestApproved'

/** Whether the driver can still change a receipt: nobody has approved it yet. */
export const isOpen = ({ state }: Receipt) => state === 'new' || state === 'toCorrect' || state === 'corrected'

interface Change {
  /** "addRepair", "editInsurance", "delete" … */
  ActionType: string
  Item: FleetRequestReceipt & { IsCustom?: boolean; Cost?: { ID: number } }
}

function act({ body, tenant, account }: Request<{ action: Change }>) {
  const { ActionType, Item } = body.action
  // This must come before the type is split: the pattern would read it as the verb delete, and an
  // open receipt would be removed whole instead of losing one cost.
  if (ActionType === 'deleteCostRegistry') return deleteCost({ tenant, account }, Item)
  // "addRepair" gives add and Repair, while a plain "delete" leaves the subject undefined. A type
  // that does not fit the pattern leaves the verb undefined too and is refused below.
  const [, verb, subject] = ActionType.match(/^([a-z]+)([A-Z]\w*)?$/) ?? []
  const kind = Item.IsCustom ? 'TypeOfReceiptRepairSmall_Custom' : subjects[subject]
  // A deletion needs no kind because the receipt is found by its ID; the other verbs must name a
  // known subject or be marked as custom.
  if (!verbs.includes(verb) || (verb !== 'delete' && !kind)) return { Error: `Không có thao tác ${ActionType}.` }
  if (verb === 'add') {
    const all = receiptsOf(tenant)
    // The highest ID among all the tenant's receipts plus one, not just among this driver's,
    // because the list is shared.
    const ID = Math.max(0, ...all.map(({ item }) => item.ID)) + 1
    const Code = codeOf(kind, ID)
    all.push({ kind, state: 'new', driver: account, photos: [], item: withLines({ ...Item, ID, ReceiptCode: Code }) })
    return { ID, Code }
  }
  const receipt = ownReceipts({ tenant, account }).find(({ item }) => item.ID === Item.ID)
  if (!receipt) return { Error: 'Phiếu không còn tồn tại.' }
  // A registration approved as a request is no longer open, yet it must still accept its costs.
  // The exception covers saving but not deletion.
  const isEnding = takesCosts(receipt) && verb !== 'delete'
  if (!isOpen(receipt) && !isEnding) return { Error: 'Phiếu đã được duyệt hoặc đã hủy, không thể thay đổi.' }
  if (verb === 'delete') receiptsOf(tenant).splice(receiptsOf(tenant).indexOf(receipt), 1)
  else {
    // The item is replaced as a whole, while kind, driver, photos and reason stay as they were.
    receipt.item = withLines(Item)
    // Saving a returned receipt marks it as corrected, which still counts as open, so the driver
    // can go on changing it.
    if (receipt.state === 'toCorrect') receipt.state = 'corrected'
  }
  return { ID: Item.ID, Code: Item.ReceiptCode }
}

function deleteCost(request: Pick<Request, 'tenant' | 'account'>, { ID, Cost }: Change['Item']) {
  const item = ownReceipts(request).find(receipt => receipt.item.ID === ID && takesCosts(receipt))
    ?.item as RegistryReceipt
  // A receipt that is missing, or not in the state that takes costs, ends up with an empty list
  // here and so gets the same error as an unknown cost.
  const costs = item?.ListCost ?? []
  if (!costs.some(cost => cost.ID === Cost?.ID)) return { Error: 'Chi phí không còn tồn tại.' }
  item.ListCost = costs.filter(cost => cost.ID !== Cost?.ID)
  return {}
}

/** What drivers ask the fleet for. */
export const fleetRequests: Operations = {
  App_FleetRequestType_List: () =>
    Object.entries(receiptKinds)
      .filter(([kind]) => kind !== 'fuel')
      .map(([TypeOfReceiptCode, { name }]) => ({ TypeOfReceiptCode, TypeOfReceiptName: name })),
  Mobile_Driver_FleetRequest_List: ({ body: { filter }, ...request }: Request<{ filter: ListFilter }>) =>
    ownReceipts(request)
      .filter(({ kind }) => kind !== 'fuel')
      .map(rowOf)
      .filter(row => isChosen(filter.ListStatusID, row.StatusID))
      .filter(row => isWithin(row[dayFields[filter.TypeOfDate]], filter))
      .reverse(),
  Mobile_Driver_FleetRequest_Item({ body, ...request }: Request<{ receiptID: number | string }>) {
    const receipt = ownReceipts(request).find(({ item }) => item.ID === Number(body.receiptID))
    // Photos that are still undefined count as present, since they are filled in when first asked
    // for; just an empty array gives false.
    if (receipt)
      return {
        ...receipt.item,
        StatusID: receiptStates[receipt.state].driver,
        HasUploadPriceImage: receipt.photos?.length !== 0,
      }
    // A positive number that matches nothing is an error, while 0 or text that is no number asks
    // for an empty form.
    return Number(body.receiptID) > 0 ? { Error: 'Phiếu không còn tồn tại.' } : blank()
  },
  Mobile_Driver_FleetRequest_Action: act,
}
