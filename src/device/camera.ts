import type { MediaResult } from '@capacitor/camera'
import { away } from './away'
import { platform } from './platform'

interface PhotoOptions {
  /** The camera that looks at the user. */
  front?: boolean
}

interface PickOptions {
  many: boolean
  /** The most pictures that come back; 20 when it is missing or not above 0. */
  limit?: number
}

const plugin = () => import('@capacitor/camera')

/** A photo as the camera took it, upright. Undefined: the user left the camera. */
export const takePhoto = ({ front = false }: PhotoOptions = {}): Promise<Blob | undefined> =>
  away(async () => {
    if (!platform.native()) return (await chooseFiles({ capture: front ? 'user' : 'environment' }))[0]
    const { Camera, CameraDirection } = await plugin()
    const photo = await unlessCancelled(Camera.takePhoto({ quality: 100, cameraDirection: front ? CameraDirection.Front : CameraDirection.Rear }))
    return photo && readFile(photo)
  })

/** Pictures of the phone's library as they are stored there. Empty: the user chose none. */
export const pickPhotos = ({ many, limit = 0 }: PickOptions): Promise<File[]> =>
  away(async () => {
    const most = many ? (limit > 0 ? limit : 20) : 1
    if (!platform.native()) return (await chooseFiles({ multiple: many })).slice(0, most)
    const { Camera, MediaTypeSelection } = await plugin()
    const choice = { mediaType: MediaTypeSelection.Photo, allowMultipleSelection: many, limit: most, quality: 100 }
    const chosen = await unlessCancelled(Camera.chooseFromGallery(choice))
    const files: File[] = []
    // Older phones ignore the limit.
    for (const photo of chosen?.results.slice(0, most) ?? []) files.push(await readFile(photo))
    return files
  })

/** What the plug-in rejects with when the user leaves the camera, and the gallery. */
const cancelled = ['OS-PLUG-CAMR-0006', 'OS-PLUG-CAMR-0020']

const unlessCancelled = <Result>(result: Promise<Result>): Promise<Result | undefined> =>
  result.catch((error: { code?: string }) => {
    if (cancelled.includes(error.code ?? '')) return undefined
    throw error
  })

async function readFile({ webPath }: MediaResult): Promise<File> {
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
