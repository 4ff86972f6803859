import { away } from './away'
import { platform } from './platform'

interface PhotoOptions {
  /** The camera that looks at the user. Android's is not told which one to open. */
  front?: boolean
}

interface PickOptions {
  many: boolean
  /** The most pictures that come back; 20 when it is missing or not above 0. */
  limit?: number
  /** Told how many come back, where the user has picked more. */
  tooMany?: (most: number) => void
}

const plugin = () => import('@capacitor/camera')

/** A photo as the camera took it; a mark may tell how it is turned. Undefined: the user left the camera. */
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

/** The older of the plug-in's two ways: only its photos come back to an app that has ended meanwhile. */
async function takeOnAndroid(): Promise<Blob | undefined> {
  const { Camera, CameraResultType, CameraSource } = await plugin()
  // Turned here, a photo of a large camera would need twice the memory.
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

/** Android may end the app while the camera is open. Its photo comes with the next start, and stays until the handler has it safe. */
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

/** The camera leaves its photos in a folder of the app, where they would fill the phone. */
async function clearAway({ name }: File) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  await Filesystem.deleteFile({ directory: Directory.External, path: `Pictures/${name}` }).catch(error =>
    console.error('A photo was left behind:', error),
  )
}

/** Pictures of the phone's library as they are stored there. Empty: the user chose none. */
export const pickPhotos = ({ many, limit = 0, tooMany }: PickOptions): Promise<File[]> =>
  away(async () => {
    const most = many ? (limit > 0 ? limit : 20) : 1
    const fitting = <Photo>(photos: Photo[]) => {
      if (photos.length > most) tooMany?.(most)
      return photos.slice(0, most)
    }
    if (!platform.native()) return fitting(await chooseFiles({ multiple: many }))
    const { Camera, MediaTypeSelection } = await plugin()
    const choice = { mediaType: MediaTypeSelection.Photo, allowMultipleSelection: many, limit: most, quality: 100 }
    const chosen = await unlessCancelled(Camera.chooseFromGallery(choice))
    const files: File[] = []
    // Older phones ignore the limit.
    for (const photo of fitting(chosen?.results ?? [])) files.push(await readFile(photo))
    return files
  })

/** The plug-in's messages when the user leaves the camera or the gallery. */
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

/** The browser's own chooser. On a phone `capture` opens the camera, on a desktop it is ignored. */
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
