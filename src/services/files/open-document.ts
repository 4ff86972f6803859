import { downloadTo, folders, typeOfFile, viewFile } from '@/device/files'
import { openExternalUrl } from '@/device/links'
import { platform } from '@/device/platform'
import { attempt } from '../api/read'
import { dialogService } from '../dialogs/dialog.service'

/** Whether the address is that of a picture, which the app shows itself. Other files open in the phone's viewers. */
export const isImgLink = (address: unknown) =>
  typeof address === 'string' && /^http[^?]+(jpe?g|gif|png|bmp)(\?|$)/i.test(address)

const lastPart = (path?: string | null) => (path ?? '').split(/[\\/]/).pop()!

/**
 * The name under which the phone keeps a file: only the last part of the server's name, which must not choose a folder.
 * Without a known ending no viewer would open the file, so it gets that of its address.
 */
function nameOf(address: string, fileName: string) {
  const stored = lastPart(address?.split(/[?#]/)[0])
  const name = lastPart(fileName) || stored
  return typeOfFile(name) || !typeOfFile(stored) ? name : name + stored.slice(stored.lastIndexOf('.'))
}

/** Opens a paper with the phone's viewer for its kind. A browser shows it in a tab. */
export async function openDocument(address = '', fileName = '') {
  if (address && !platform.native()) return openExternalUrl(address)
  const failed = (error: unknown) => {
    console.error('Not opened:', address, error)
    return dialogService.tell('Không thể mở file')
  }
  const name = nameOf(address, fileName)
  const file = await attempt(downloadTo(folders.own, address, name), failed)
  if (file) await attempt(viewFile(file, typeOfFile(name) ?? ''), failed)
}
