import { dialogService } from '@/services/dialogs/dialog.service'

/**
 * For what must not reach the server twice. After a lost answer nothing goes out again, changed or not, until `hasArrived`
 * finds that it did not arrive; undefined, it could not find out. Answers whether the server has it.
 */
export function onceOnly(hasArrived: () => Promise<boolean | undefined>) {
  let lost: string | undefined
  return async (
    content: object,
    post: (failed: (error: unknown) => void) => Promise<object | false | undefined>,
  ): Promise<boolean> => {
    const sent = JSON.stringify(content)
    if (lost) {
      const isThere = await hasArrived()
      if (isThere && lost !== sent)
        await dialogService.tell('Nội dung gửi lần trước đã được lưu. Vui lòng kiểm tra lại.')
      if (isThere !== false) return !!isThere
    }
    function failed(error: unknown) {
      lost = sent
      void dialogService.alertErr(error, true)
    }
    return !!(await post(failed))
  }
}
