import { away } from './away'
import { platform } from './platform'

interface PhotoOptions {
  /** Opens the camera that faces the user. On Android this has no effect. */
  front?: boolean
}

interface PickOptions {
  many: boolean
  /** How many pictures come back at the most; 20 if it is absent or not above 0. */
  limit?: number
  /** Called with that number if the user has picked more. */
  tooMany?: (most: number) => void
}

const plugin = () => import('@capacitor/camera')

/**
 * A photo as the camera took it: it may lie on its side, with a mark that says so. Undefined: the user left the camera.
 */
export const takePhoto = ({ front = false }: PhotoOptions = {}): Promise<Blob | undefined> =>
  away(async () => {
    if (!platform.native()) return (await chooseFiles({ capture: front ? 'user' : 'environment' }))[0]
    if (platform.name() === 'android') return takeOnAndroid()
    const { Camera, CameraDirection } = await plugin()
    const photo = await unlessCancelled(
      Camera.takePhoto({ quality: 100, cameraDirection: front ? CameraDirection.Front : CameraDirection.Rear }),
    )
    return photo && readFile(photo)
  })

/**
 * Uses the older of the plug-in's two functions: only its photos can be had if the app ends while the camera is open.
 */
async function takeOnAndroid(): Promise<Blob | undefined> {
  const { Camera, CameraResultType, CameraSource } = await plugin()
  // `correctOrientation` would need twice the memory for a large photo.
  const photo = await unlessCancelled(
    Camera.getPhoto({
      source: CameraSource.Camera,
      resultType: CameraResultType.Uri,
      quality: 100,
      correctOrientation: false,
    }),
  )
  if (!photo) return undefined
  const file = await readFile(photo)
  void clearAway(file)
  return file
}

/**
 * Android may end the app while the camera is open. The photo then arrives at the next start. It is deleted from the
 * camera's folder once the handler has stored it.
 */
export async function onPhotoOfLastRun(handler: (photo: File) => Promise<unknown>) {
  if (platform.name() !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.addListener('appRestoredResult', async ({ pluginId, success, data }) => {
    if (pluginId !== 'Camera' || !success) return
    const photo = await readFile(data)
    await handler(photo)
    await clearAway(photo)
  })
}

/** Deletes the copy that the camera leaves in a folder of the app: these would fill the phone. */
async function clearAway({ name }: File) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  await Filesystem.deleteFile({ directory: Directory.External, path: `Pictures/${name}` }).catch(error =>
    console.error('A photo was left behind:', error),
  )
}

/** Lets the user choose pictures from the phone's library. They come as they are stored. Empty: he chose none. */
export const pickPhotos = ({ many, limit = 0, tooMany }: PickOptions): Promise<File[]> =>
  away(async () => {
    const most = many ? (limit > 0 ? limit : 20) : 1
    const cutToLimit = <Photo>(photos: Photo[]) => {
      if (photos.length > most) tooMany?.(most)
      return photos.slice(0, most)
    }
    if (!platform.native()) return cutToLimit(await chooseFiles({ multiple: many }))
    const { Camera, MediaTypeSelection } = await plugin()
    const choice = { mediaType: MediaTypeSelection.Photo, allowMultipleSelection: many, limit: most, quality: 100 }
    const chosen = await unlessCancelled(Camera.chooseFromGallery(choice))
    const files: File[] = []
    // Older phones ignore the limit.
    for (const photo of cutToLimit(chosen?.results ?? [])) files.push(await readFile(photo))
    return files
  })

/** The plug-in's codes and messages for a user who has left the camera or the gallery. */
const cancelled = ['OS-PLUG-CAMR-0006', 'OS-PLUG-CAMR-0020', 'User cancelled photos app']

const unlessCancelled = <Result>(result: Promise<Result>): Promise<Result | undefined> =>
  result.catch((error: { code?: string; message?: string }) => {
    if ([error.code, error.message].some(reason => reason && cancelled.includes(reason))) return undefined
    throw error
  })

async function readFile({ webPath }: { webPath?: string }): Promise<File> {
  const picture = await (await fetch(webPath!)).blob()
  return new File([picture], webPath!.split(/[?#]/)[0].split('/').pop()!, { type: picture.type })
}

/** Opens the browser's file chooser. On a phone `capture` opens the camera instead; a desktop ignores it. */
function chooseFiles({ multiple = false, capture = '' }): Promise<File[]> {
  const input = document.createElement('input')
  // Some systems don't count HEIC among the images.
  Object.assign(input, { type: 'file', accept: 'image/*,.heic,.heif', hidden: true, multiple })
  if (capture) input.setAttribute('capture', capture)
  document.body.append(input)
  return new Promise<File[]>(resolve => {
    input.onchange = () => resolve([...input.files!])
    input.oncancel = () => resolve([])
    input.click()
  }).finally(() => input.remove())
}
