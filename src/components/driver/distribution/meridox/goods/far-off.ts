import { dialogService } from '@/services/dialogs/dialog.service'

/**
 * Whether a quantity is at least three times the expected one, or above 0 if none was expected. Half a thousandth is
 * tolerance.
 */
export const isFarOff = (typed = 0, expected = 0) => typed > 0 && typed - 3 * expected > -0.0005

/** Asks whether a figure far from the planned one is right. */
export const isMeant = (what: 'thực giao' | 'thực nhận') =>
  dialogService.confirm({
    title: 'Xác nhận',
    message: `Sản lượng ${what} chênh lệch nhiều so với kế hoạch. Bạn có chắc chắn muốn lưu xác nhận số vừa nhập này?`,
    okText: 'Lưu',
  })
