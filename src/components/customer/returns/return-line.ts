/*
 * Lets a customer delete, recount or add to the returned goods of his trip. changeReturnLine asks
 * for the action, checks the signature on the line as the page holds it, and then runs the chosen
 * function. Deleting and recounting check once more on a freshly read line, because the document
 * may be signed while a dialog is open. Both post to the same URL with their own ActionType and
 * reload the page only after success.
 */
import { chooseAction } from '@/flows/choose-action'
import { enterQuantities } from '@/flows/quantities/enter-quantities'
import type { CustomerDITOMaster, CustomerGoodsLine } from '@/records/customer-trips'
import { apiService } from '@/services/api/api.service'
import { write } from '@/services/api/write'
import { alreadyTold, dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { ifOffered } from '@/trips/if-offered'
import type { CustomerTripPage } from '../trips/use-customer-trip'
import { sendBack } from './send-back'

type Page = CustomerTripPage<CustomerDITOMaster>
type Line = CustomerGoodsLine

const url = apiService.url.DOD.Customer_Distribution_GroupReturn_Action
const done = 'Thao tác thành công !!!'
/** The status of a line whose electronic document exists but is not signed. */
const documentMade = 1

/** Refuses changes to a line whose electronic document is signed. */
function validateEPODPermission({ view }: Page, { DITOPODStatusID }: Line): boolean {
  // The status counts only where electronic documents are in use. A missing status is taken as 0
  // and passes, as does 1; 2 is refused.
  const isSigned = view!.settings.IsMobileTruckUseEPOD && (DITOPODStatusID ?? 0) > documentMade
  return !isSigned || dialogService.deny('Không được phép chỉnh sửa đơn đã ký điện tử')
}

/** Asks what to do with a line of returned goods, and does it. */
export async function changeReturnLine(page: Page, line: Line) {
  const chosen = await chooseAction([
    { text: 'Xóa chi tiết đơn', run: removeGroupReturn },
    { text: 'Chỉnh sửa sản lượng', run: updateQuantityReturn },
    { text: 'Thêm chi tiết đơn', run: sendBack },
  ])
  // The check comes after the choice, so the menu opens for a signed line too, but none of the
  // three actions, sendBack included, starts on it.
  if (chosen && validateEPODPermission(page, line)) await chosen.run(page, line)
}

/** Reads a line again just before a post about it. No row: it is gone. If it is signed by now, nothing goes out. */
async function lineNow(page: Page, { ID }: Line) {
  const lines = (await page.find())?.ListGroupProductReturn.filter(line => line.ID === ID) ?? []
  // `every` passes on an empty list, so a line that is gone comes back as no rows and not as an
  // error. The check has already shown its message, hence the throw of `alreadyTold`.
  if (!lines.every(line => validateEPODPermission(page, line))) throw alreadyTold
  return lines
}

async function removeGroupReturn(page: Page, line: Line) {
  const { ID, DITOPODStatusID } = line
  // This changes only the wording of the question; the posted action is the same with or without a
  // document.
  const hasPaper = page.view!.settings.IsMobileTruckUseEPOD && DITOPODStatusID === documentMade
  const message = hasPaper
    ? 'Đơn đã tạo chứng từ điện tử, nếu xóa chi tiết đơn này sẽ xóa thông tin chi tiết trong chứng từ điện tử hiện tại. Bạn có chắc chắn muốn xóa chi tiết đơn này? Chi tiết đơn này sẽ bị xóa vĩnh viễn'
    : 'Bạn chắc chắn muốn xóa chi tiết đơn này? Chi tiết đơn này sẽ bị xóa vĩnh viễn'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message, takesAway: true }))) return
  const action = { ActionType: 'deleteGroupReturn', MasterID: page.view!.trip.ID, ListID: [ID] }
  // The line is read inside the callback, after the user has confirmed. If it is gone, the
  // callback gives false in place of a request body.
  const deletion = ifOffered(async () => (await lineNow(page, line)).length > 0 && { action }, 'đơn hàng')
  if (await write(url, deletion, { done, once: { subject: `return line ${ID} deleted` } })) await page.reload()
}

async function updateQuantityReturn(page: Page, line: Line) {
  const isSaved = await enterQuantities([line], {
    title: 'Chỉnh sửa sản lượng',
    view: {
      columns: [
        { caption: 'Tên hàng', text: ({ ProductName, ProductCode }) => ProductName || ProductCode },
        { caption: 'Sản lượng chở', text: ({ QuantityBBGN }) => grouped(QuantityBBGN) },
        { caption: 'Đơn vị tính', text: ({ Unit }) => Unit },
        { caption: 'Sản lượng trả về', edit: 'QuantityReturn' },
      ],
    },
    close: 'Hủy Bỏ',
    now: () => lineNow(page, line),
    // One line went into the dialog, so the first entry is the whole result. The post carries its
    // `QuantityReturn` under the name `ProductionReturn`, and `VCFTransfer` goes along although no
    // column here edits it.
    save([{ OPSProductID, QuantityReturn: ProductionReturn, VCFTransfer }]) {
      const ObjGroupProduct = { OPSProductID, ProductionReturn, VCFTransfer }
      const action = { ActionType: 'saveGroupReturn', MasterID: page.view!.trip.ID, ObjGroupProduct }
      return write(url, { action }, { done })
    },
  })
  if (isSaved) await page.reload()
}
