import { downloadTo, folders, saveInBrowser, saveToAlbum, shareFile, viewFile } from '@/device/files'
import { openUrlSafely } from '@/device/links'
import { platform } from '@/device/platform'
import { dialogService } from '../dialogs/dialog.service'
import ProgressPopup from '../dialogs/progress.popup.vue'
import { loading } from '../dialogs/toast'

const done = 'Download file thành công!'
const say = (template: string) => loading.show({ template, timehide: 700 })

/** Saves a file from the server: a picture in the photo album, any other file where the platform keeps documents. */
export async function downloadFile(src: string): Promise<void> {
  const popup = dialogService.popup({ title: 'Đang download file về', body: ProgressPopup, popupdata: {} })
  try {
    const finish = await save(encoded(src))
    popup.close()
    await finish()
  } catch (error) {
    popup.close()
    say('Download file thất bại!')
    console.error('Download error:', error)
  }
}

/** Encodes an address, unless the server has done so. A "%" without two hex digits belongs to the file's name. */
const encoded = (src: string) => new URL(src.replace(/%(?![\da-f]{2})/gi, '%25'), location.href).href

/** What follows once the file is saved: it tells the user, or opens the file. */
type Finish = () => unknown

async function save(href: string): Promise<Finish> {
  if (!platform.native()) return saveFromBrowser(href)
  if (/\.(jpe?g|png|gif|bmp)$/i.test(href)) {
    try {
      await saveToAlbum('PLX', href)
      return () => say('Download hình thành công!')
    } catch (error) {
      console.error('Not saved in the album, kept as a file:', error)
    }
  }
  const name = href.slice(href.lastIndexOf('/') + 1)
  if (platform.name() === 'android') {
    await downloadTo(folders.downloads, href, name)
    return () => say(done)
  }
  const file = await downloadTo(folders.documents, href, name).catch(() => downloadTo(folders.temporary, href, name))
  return () => show(file, name)
}

/**
 * For iOS, where the user may not know in which folder to look: opens the file, or shares it with another app, or tells
 * where it is.
 */
async function show(file: string, name: string) {
  try {
    await viewFile(file)
    return say(done)
  } catch (error) {
    console.error('Not opened:', error)
  }
  try {
    await shareFile(file, 'Downloaded File', `File: ${name}`)
    return say('File đã được chia sẻ thành công!')
  } catch (error) {
    console.error('Not shared:', error)
  }
  say(done)
  await new Promise(resolve => setTimeout(resolve, 1000))
  await dialogService.alert({
    title: 'File đã được tải xuống',
    message: `File "${name}" đã được lưu vào thiết bị. Bạn có thể tìm thấy file trong ứng dụng Files của iOS.`,
  })
}

async function saveFromBrowser(href: string): Promise<Finish> {
  const reply = await fetch(href).catch(error => {
    if (!navigator.onLine) throw error
  })
  // The file's server forbids pages to read it, or does not answer. In a tab of its own the browser shows which.
  if (!reply) return () => openUrlSafely(href)
  if (!reply.ok) throw new Error(`${reply.status} ${href}`)
  saveInBrowser(await reply.blob(), decodeURIComponent(new URL(href).pathname.split('/').pop()!))
  return () => say(done)
}
