import { FileOpener } from '@capacitor-community/file-opener'
import { Media } from '@capacitor-community/media'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { away } from './away'

const office = 'application/vnd.openxmlformats-officedocument'
const types: Record<string, string> = {
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: `${office}.wordprocessingml.document`,
  xls: 'application/vnd.ms-excel',
  xlsx: `${office}.spreadsheetml.sheet`,
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${office}.presentationml.presentation`,
  tif: 'image/tiff',
  tiff: 'image/tiff',
  txt: 'text/plain',
  csv: 'text/csv',
  zip: 'application/zip',
  rar: 'application/x-rar-compressed',
  mp4: 'video/mp4',
  avi: 'video/x-msvideo',
  mov: 'video/quicktime',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
}

/** The type for the ending of a file's name, if the app knows it. */
export const typeOfFile = (name: string): string | undefined =>
  types[name.slice(name.lastIndexOf('.') + 1).toLowerCase()]

/** The folders of the phone for downloads. */
export const folders = {
  /** The folder that all apps can read (Android only). */
  downloads: { directory: Directory.ExternalStorage, path: 'Download/' },
  documents: { directory: Directory.Documents, path: '' },
  /** For files that the app opens or shares at once: the app's folder on Android, the documents on iOS. */
  own: { directory: Directory.External, path: '' },
  temporary: { directory: Directory.Cache, path: '' },
}

/**
 * Downloads a file without the web view, which would hold all of it in memory. Answers the file's address on the phone.
 */
export async function downloadTo(
  { directory, path: folder }: (typeof folders)[keyof typeof folders],
  url: string,
  name: string,
): Promise<string> {
  const { path } = await Filesystem.downloadFile({ url, directory, path: folder + name })
  // Android answers a path, not an address: a "#" or "%" in the file's name has to be encoded.
  return path!.startsWith('file:') ? path! : `file://${path!.split('/').map(encodeURIComponent).join('/')}`
}

/** Saves the picture at an address in an album of the phone's photo library. */
export async function saveToAlbum(album: string, url: string) {
  const find = async () => (await Media.getAlbums()).albums.find(({ name }) => name === album)?.identifier
  let albumIdentifier = await find()
  if (!albumIdentifier) {
    await Media.createAlbum({ name: album })
    albumIdentifier = await find()
  }
  await Media.savePhoto({ path: url, albumIdentifier })
}

/** Opens a file of the phone in the app for its type. If the type is "", the system goes by the file's name. */
export const viewFile = (filePath: string, contentType = typeOfFile(filePath) ?? 'application/octet-stream') =>
  FileOpener.open({ filePath, contentType })

/** Shares a file with another app. Rejects if the user picks none. */
export const shareFile = (file: string, title: string, text: string) =>
  away(() => Share.share({ files: [file], title, text }))

/** Saves a file as a download of the browser. */
export function saveInBrowser(file: Blob, name: string) {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  // The browser reads the file only a moment later.
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
