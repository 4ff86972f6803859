import { isAhead } from '@/app/ahead'
import { dialogService } from './dialog.service'

const title = 'Thông báo'
const message = 'Không tải được một phần của ứng dụng. Vui lòng kiểm tra kết nối mạng rồi tải lại.'
let isTold = false

/** One of the app's own files can't be loaded: the line is gone, or a new build has taken the place of the old one. */
export async function tellMissingFile() {
  if (isTold) return
  isTold = true
  const buttons = [{ text: 'Đóng' }, { text: 'Tải lại', main: true, onTap: loadAgain }]
  await dialogService.popup({ title, body: message, notice: true, buttons }).closed
  isTold = false
}

/** Without a line the page would be gone, too: the question stays open until there is one. */
async function loadAgain() {
  const answer = await fetch(location.href, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  if (!answer?.ok) return false
  location.reload()
}

/** The one answer to all loads that fail, wherever they were asked for. */
export const watchMissingFiles = () =>
  window.addEventListener('vite:preloadError', ({ payload }) =>
    // A load ahead of time marks its failure only after this event.
    setTimeout(() => isAhead(payload) || void tellMissingFile()),
  )
