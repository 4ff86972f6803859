import { dialogService } from '@/services/dialogs/dialog.service'
import type { Text } from '@/services/dialogs/layers'

/** Tells why a code was refused, and offers to scan another one. If the driver has left the stop, he is only told. */
export async function offerScan(
  { isInSight }: { isInSight(): boolean },
  why: Text,
  scan: () => unknown,
  cancelText = 'Đóng',
  okText = 'Quét lại',
) {
  if (!isInSight()) return dialogService.tell(why)
  if (await dialogService.confirm({ title: 'Thông báo', message: why, cancelText, okText })) await scan()
}
