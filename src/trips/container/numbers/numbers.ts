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
  /** They can be read from photos. */
  isRead: boolean
}

/** The numbers of the containers at a stop, and of their seals. */
export function inputInfomation(session: AtContainerStop, byHand = false) {
  if (!session.containers.length) return dialogService.tell('Không tìm thấy cont ở điểm này!')
  // A guard that asks for them before the arrival has to get them.
  if (byHand && statusOf(session) <= stopStatus.planned)
    return dialogService.tell('Cần tới điểm mới thực hiện được thao tác này!!!')
  return enterNumbers(session)
}

/** The same for all containers of a trip that has not begun. */
export const inputContInformationBeforeStartTrip = (session: ContainerSession) => enterNumbers(session)

async function enterNumbers(session: ContainerSession) {
  const { trip, settings, tenant, reload } = session
  const form: NumbersForm = reactive({
    ...copiesOf(() => session.containers),
    isLocked: !!trip.IsMobileContNotAllowInputContainerInfo,
    isUppercase: !!tenant.isUppercase,
    isRead: !!settings.IsMobileAllowUploadContNumberOrSeal,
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
