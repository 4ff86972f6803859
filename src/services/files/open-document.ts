import { downloadTo, folders, typeOfFile, viewFile } from '@/device/files'
import { openExternalUrl } from '@/device/links'
import { platform } from '@/device/platform'
import { dialogService } from '../dialogs/dialog.service'
import { underOverlay } from '../dialogs/loading.service'

/** What a web view shows by itself; every other file is for the phone's own viewers. */
export const isImgLink = (address: unknown) =>
  typeof address === 'string' && /^http[^?]+(jpe?g|gif|png|bmp)(\?|$)/i.test(address)

/** Opens a paper with the phone's viewer for its kind. A browser shows it in a tab. */
export async function openDocument(address = '', fileName = '') {
  if (address && !platform.native()) return openExternalUrl(address)
  const open = async () => {
    // The server names the file, not its place on the phone.
    const name = fileName.split(/[\\/]/).pop()!
    return viewFile(await downloadTo(folders.own, address, name), typeOfFile(name) ?? '')
  }
  try {
    await underOverlay(open())
  } catch (error) {
    console.error('Not opened:', address, error)
    await dialogService.tell('Không thể mở file')
  }
}
