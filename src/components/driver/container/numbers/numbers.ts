import { reactive } from 'vue'
import { stopStatus } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { AtContainerStop, ContainerSession } from '../stop/container-kind'
import { statusOf } from '../stop/facts'
import { copiesOf, type ContainerCopies } from './copies'
import NumbersPopup from './numbers.popup.vue'
import { updateOrderCont } from './update-order-cont'

export interface NumbersForm extends ContainerCopies {
  isLocked: boolean
  /** Shown in capitals, as the server wants them. */
  isUppercase: boolean
  /** The server can read the numbers from photos. */
  canRead: boolean
}

/** Asks for the numbers of the containers at a stop, and of their seals. */
export function inputInfomation(session: AtContainerStop, byHand = false) {
  if (!session.containers.length) return dialogService.tell('Không tìm thấy cont ở điểm này!')
  // Only a tap by the driver is refused: a guard may need the numbers before the arrival.
  if (byHand && statusOf(session) <= stopStatus.planned)
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này!!!')
  return enterNumbers(session)
}

/** Asks for the numbers of all containers of a trip that has not begun. */
export const inputContInformationBeforeStartTrip = (session: ContainerSession) => enterNumbers(session)

async function enterNumbers(session: ContainerSession) {
  const { trip, settings, tenant, reload } = session
  const form: NumbersForm = reactive({
    ...copiesOf(() => session.containers),
    isLocked: !!trip.IsMobileContNotAllowInputContainerInfo,
    isUppercase: !!tenant.isUppercase,
    canRead: !!settings.IsMobileAllowUploadContNumberOrSeal,
  })
  const save = { text: 'Lưu', main: true, onTap: () => updateOrderCont(trip, form) }
  const saved = await dialogService.popup({
    title: `${form.isLocked ? 'Xem' : 'Nhập'} số Cont/Seal`,
    body: NumbersPopup,
    popupdata: form,
    buttons: form.isLocked ? [{ text: 'Đóng' }] : [{ text: 'Hủy bỏ' }, save],
  }).closed
  if (saved) await reload()
}
