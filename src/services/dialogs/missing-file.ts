import { isAhead } from '@/app/ahead'
import { dialogService } from './dialog.service'

const title = 'Thông báo'
const message = 'Không tải được một phần của ứng dụng. Vui lòng kiểm tra kết nối mạng rồi tải lại.'
let isTold = false

/** Tells that one of the app's files can't be loaded: the connection is gone, or a new build has replaced the files. */
export async function tellMissingFile() {
  if (isTold) return
  isTold = true
  const buttons = [{ text: 'Đóng' }, { text: 'Tải lại', main: true, onTap: loadAgain }]
  await dialogService.popup({ title, body: message, notice: true, buttons }).closed
  isTold = false
}

/** Reloads the page once the server answers: without a connection the page itself would be lost. */
async function loadAgain() {
  const answer = await fetch(location.href, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  if (!answer?.ok) return false
  location.reload()
}

/** Tells of every part of the app that fails to load, whatever asked for it. */
export const watchMissingFiles = () =>
  window.addEventListener('vite:preloadError', ({ payload }) =>
    // A load ahead of time marks its failure only after this event.
    setTimeout(() => isAhead(payload) || void tellMissingFile()),
  )
