/*
 * Lets drivers ask for equipment, with each request held as a receipt of one fixed kind among all
 * the tenant's receipts. The general fields go into the receipt's item, where the common list of
 * requests finds them, while stock and lines are kept beside it as equipment. itemOf splits an
 * incoming record and recordOf joins the two halves again. Changes are limited to the driver's own
 * receipts that are still open.
 */
import type { EquipmentRequest } from '../../../src/records/fleet-requests.ts'
import { sampleEquipment } from '../../data/receipt-lines.ts'
import { blank, codeOf, receiptsOf, receiptStates, type Receipt } from '../../data/receipts.ts'
import type { Operations, Request } from '../../tenant.ts'
import { isOpen } from './fleet-requests.ts'

const kind = 'TypeOfReceiptTransferSuggest'

/**
 * Kind, owner and ID must all match, so another driver's receipt looks the same as one that does
 * not exist. The ID may come as text, hence the conversion.
 */
const findOwn = ({ tenant, account }: Pick<Request, 'tenant' | 'account'>, id: unknown) =>
  receiptsOf(tenant).find(
    receipt => receipt.kind === kind && receipt.driver.userName === account.userName && receipt.item.ID === Number(id),
  )

/** The fields that the list of all requests shows. */
const itemOf = ({ ID, ReceiptCode, DateReceipt, VehicleID, Note }: EquipmentRequest): Receipt['item'] => ({
  ...blank(),
  ID,
  ReceiptCode,
  DateReceipt,
  AssetID: VehicleID!,
  Note,
})

/**
 * Receipts that carry no equipment of their own show the sample instead.
 */
const recordOf = ({ item, state, equipment = sampleEquipment }: Receipt): EquipmentRequest => ({
  ID: item.ID,
  ReceiptCode: item.ReceiptCode,
  DateReceipt: item.DateReceipt,
  StatusID: receiptStates[state].driver,
  VehicleID: item.AssetID,
  Note: item.Note,
  ...equipment,
})

/** Devices that drivers ask the stock for. */
export const equipment: Operations = {
  Mobile_Driver_ReceiptExportSuggest_Item({ body, ...request }: Request<{ receiptID: number | string }>) {
    // Written as a negation so that text which is no number, and so becomes NaN, also gets the
    // empty form, just as 0 does.
    if (!(Number(body.receiptID) > 0)) {
      const { ID, StatusID, DateReceipt } = blank()
      return { ID, StatusID, DateReceipt, VehicleID: 0, StockID: 0, Note: '', ListDetail: null }
    }
    const receipt = findOwn(request, body.receiptID)
    return receipt ? recordOf(receipt) : { Error: 'Phiếu không còn tồn tại.' }
  },
  Mobile_Driver_ReceiptExportSuggest_Action({
    body: { ActionType, Item },
    ...request
  }: Request<{ ActionType: string; Item: EquipmentRequest }>) {
    const all = receiptsOf(request.tenant)
    const { StockID, ListDetail } = Item
    const equipment = { StockID, ListDetail }
    if (ActionType === 'add') {
      // IDs are counted over receipts of every kind, since they share one list. The leading 0
      // makes the first ID 1 when the list is empty.
      const ID = Math.max(0, ...all.map(({ item }) => item.ID)) + 1
      // ID and code come after the spread so that they replace whatever the request carried.
      const item = { ...itemOf(Item), ID, ReceiptCode: codeOf(kind, ID) }
      all.push({ kind, state: 'new', driver: request.account, photos: [], item, equipment })
      return {}
    }
    const receipt = findOwn(request, Item.ID)
    if (!receipt) return { Error: 'Phiếu không còn tồn tại.' }
    if (!isOpen(receipt)) return { Error: 'Phiếu đã được duyệt hoặc đã hủy, không thể thay đổi.' }
    // Any action other than add and delete ends as an edit, which rebuilds the item from blank
    // values; fields that itemOf does not copy are therefore reset.
    if (ActionType === 'delete') all.splice(all.indexOf(receipt), 1)
    else Object.assign(receipt, { equipment, item: itemOf(Item) })
    return {}
  },
}
