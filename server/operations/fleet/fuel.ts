/*
 * Handles fuel receipts from the driver's request to the report of what was filled. They lie in
 * the same tenant list as other receipts, with the full fuel record in fuel and a version for the
 * office in item. keep writes both halves, so every change to the record goes through it. A
 * receipt can be edited while it is open, must be in requestApproved to be completed, and then
 * becomes done.
 */
import { fuelStatus, type FuelReceipt, type FuelRow } from '../../../src/records/fuel.ts'
import { fuelNames, fuels, fuelsOf, fuelStates, officeFuel, placesOf, stationCode } from '../../data/fuel.ts'
import { blank, codeOf, receiptsOf, type Receipt } from '../../data/receipts.ts'
import { isChosen } from '../../data/searched.ts'
import type { Operations, Request } from '../../tenant.ts'
import { isOpen, isWithin, ownReceipts } from './fleet-requests.ts'

const fuelOf = (request: Pick<Request, 'tenant' | 'account'>) =>
  ownReceipts(request).filter(({ kind }) => kind === 'fuel')

/** A receipt for fuel as its driver sees it. */
function rowOf({ item, fuel = {}, state, reason = '' }: Receipt): FuelRow {
  const { ID: StatusID, Name: StatusName } = fuelStates[state]
  // The stored record is spread first so that the receipt's own ID, code, date and status win over
  // values that the driver's record may hold.
  return {
    ...fuel,
    ...fuelNames(fuel),
    ID: item.ID,
    ReceiptCode: item.ReceiptCode,
    DateReceipt: item.DateReceipt,
    StatusID,
    StatusName,
    ConfirmCode: StatusID === fuelStatus.requestApproved ? stationCode(item.ID) : '',
    RejectReasonName1: reason,
    RejectReasonNote1: '',
    AmountRequested: fuel.Amount,
    AmountVAT: StatusID === fuelStatus.approved ? fuel.Amount : 0,
  }
}

interface ListFilter {
  DateFrom: string
  DateTo: string
  ListStatusID: number[]
  ListSupplierID: number[]
}

/**
 * Serves both the current list and the history, which differ by nothing but the filter sent.
 * Status and supplier are compared after rowOf has worked out the row.
 */
const list = ({ body: { filter }, ...request }: Request<{ filter: ListFilter }>) =>
  fuelOf(request)
    .map(rowOf)
    .filter(({ StatusID }) => isChosen(filter.ListStatusID, StatusID))
    .filter(({ SupplierID }) => isChosen(filter.ListSupplierID, SupplierID))
    .filter(({ DateReceipt }) => isWithin(DateReceipt, filter))

interface Change {
  ActionType: 'add' | 'edit' | 'complete' | 'delete' | 'updateDriverNote'
  Item: FuelReceipt
}

/**
 * Replaces the whole fuel record and carries its values over to the item that the office reads. An
 * empty or missing ReceiptCode adds nothing, so the item's existing code survives.
 */
function keep(receipt: Receipt, fuel: Partial<FuelReceipt>) {
  Object.assign(receipt, { fuel })
  Object.assign(receipt.item, officeFuel(fuel), fuel.ReceiptCode && { ReceiptCode: fuel.ReceiptCode })
}

function act({ body, tenant, account }: Request<{ action: Change }>) {
  const { ActionType, Item } = body.action
  const all = receiptsOf(tenant)
  if (ActionType === 'add') {
    const ID = Math.max(0, ...all.map(({ item }) => item.ID)) + 1
    const receipt: Receipt = { kind: 'fuel', state: 'new', driver: account, photos: [], item: { ...blank(), ID } }
    // A code typed by the driver is kept; an empty one is replaced by a code made from the new ID.
    keep(receipt, { ...Item, ReceiptCode: Item.ReceiptCode || codeOf('fuel', ID) })
    all.push(receipt)
    return { ID }
  }
  const receipt = fuelOf({ tenant, account }).find(({ item }) => item.ID === Item.ID)
  if (!receipt) return { Error: 'Phiếu không còn tồn tại.' }
  // Completion is handled before the check for openness, because a receipt in requestApproved is
  // no longer open and would be refused there.
  if (ActionType === 'complete') {
    if (receipt.state !== 'requestApproved') return { Error: 'Phiếu chưa được duyệt hoặc đã đổ.' }
    // The time of filling defaults to now when the driver gives none.
    keep(receipt, { ...Item, DateMaterial: Item.DateMaterial ?? new Date().toISOString() })
    receipt.state = 'done'
    return { ID: Item.ID }
  }
  if (!isOpen(receipt)) return { Error: 'Phiếu đã được duyệt hoặc đã hủy, không thể thay đổi.' }
  // A deletion returns nothing, unlike the other actions, which answer with the ID.
  if (ActionType === 'delete') return void all.splice(all.indexOf(receipt), 1)
  // An edit replaces the record with the one sent. Otherwise just the note is taken from the
  // request, laid over a copy of the stored record, so the other fields sent along have no effect.
  keep(receipt, ActionType === 'edit' ? Item : { ...receipt.fuel, DriverNote: Item.DriverNote })
  if (receipt.state === 'toCorrect') receipt.state = 'corrected'
  return { ID: Item.ID }
}

/** Fuel: asked for, filled, and found again. */
export const fuel: Operations = {
  App_Material_List: () => fuels,
  App_Material_SortByQuota_All_List: ({ body }: Request<{ vehicleID: number }>) => fuelsOf(body.vehicleID),
  App_SupplierLocationBySupplierID: ({ body }: Request<{ supplierID: number }>) => placesOf(body.supplierID),
  Mobile_Driver_ReceiptMaterial_Item({ body, ...request }: Request<{ receiptID: number | string }>) {
    const receipt = fuelOf(request).find(({ item }) => item.ID === Number(body.receiptID))
    if (receipt) return rowOf(receipt)
    if (Number(body.receiptID) > 0) return { Error: 'Phiếu không còn tồn tại.' }
    // An ID that is not positive asks for a new receipt; -1 marks the draft, which is not stored
    // until it is added.
    return { ID: -1, StatusID: fuelStatus.new, DateReceipt: new Date().toISOString() } satisfies FuelReceipt
  },
  Mobile_Driver_ReceiptMaterial_List: list,
  Mobile_Driver_ReceiptMaterial_HistoryList: list,
  Mobile_Driver_ReceiptMaterial_Action: act,
}
