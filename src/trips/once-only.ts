import { dialogService } from '@/services/dialogs/dialog.service'

/**
 * For what must not reach the server twice. After a lost answer the same content goes out again only if `hasArrived` finds
 * that it did not arrive; undefined, it could not find out. Answers whether the server has it.
 */
export function onceOnly(hasArrived: () => Promise<boolean | undefined>) {
  let lost: string | undefined
  return async (content: object, post: (failed: (error: unknown) => void) => Promise<object | false | undefined>): Promise<boolean> => {
    const sent = JSON.stringify(content)
    if (lost === sent) {
      const isThere = await hasArrived()
      if (isThere !== false) return !!isThere
    }
    function failed(error: unknown) {
      lost = sent
      void dialogService.alertErr(error, true)
    }
    return !!(await post(failed))
  }
}
