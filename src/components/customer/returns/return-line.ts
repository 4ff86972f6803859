import { chooseAction } from '@/flows/choose-action'
import { enterQuantities } from '@/flows/quantities/enter-quantities'
import type { CustomerDITOMaster, CustomerGoodsLine } from '@/records/customer-trips'
import { apiService } from '@/services/api/api.service'
import { write, type WriteOptions } from '@/services/api/write'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import type { CustomerTripPage } from '../trips/use-customer-trip'
import { sendBack } from './send-back'

type Page = CustomerTripPage<CustomerDITOMaster>
type Line = CustomerGoodsLine

const { DOD } = apiService.url
const done = 'Thao tác thành công !!!'
/** The status of a line whose electronic document exists but is not signed. */
const documentMade = 1

/** Refuses changes to a line whose electronic document is signed. */
function validateEPODPermission({ view }: Page, { DITOPODStatusID }: Line): boolean {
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
  if (chosen && validateEPODPermission(page, line)) await chosen.run(page, line)
}

const post = ({ view }: Page, ActionType: string, fields: object, how: WriteOptions) =>
  write(
    DOD.Customer_Distribution_GroupReturn_Action,
    { action: { ActionType, MasterID: view!.trip.ID, ...fields } },
    { done, ...how },
  )

async function removeGroupReturn(page: Page, { ID, DITOPODStatusID }: Line) {
  const hasPaper = page.view!.settings.IsMobileTruckUseEPOD && DITOPODStatusID === documentMade
  const message = hasPaper
    ? 'Đơn đã tạo chứng từ điện tử, nếu xóa chi tiết đơn này sẽ xóa thông tin chi tiết trong chứng từ điện tử hiện tại. Bạn có chắc chắn muốn xóa chi tiết đơn này? Chi tiết đơn này sẽ bị xóa vĩnh viễn'
    : 'Bạn chắc chắn muốn xóa chi tiết đơn này? Chi tiết đơn này sẽ bị xóa vĩnh viễn'
  if (!(await dialogService.confirm({ title: 'Xác nhận', message, takesAway: true }))) return
  const once = { subject: `return line ${ID} deleted` }
  if (await post(page, 'deleteGroupReturn', { ListID: [ID] }, { once })) await page.reload()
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
    save: ([{ OPSProductID, QuantityReturn: ProductionReturn, VCFTransfer }]) =>
      post(page, 'saveGroupReturn', { ObjGroupProduct: { OPSProductID, ProductionReturn, VCFTransfer } }, {}),
  })
  if (isSaved) await page.reload()
}
