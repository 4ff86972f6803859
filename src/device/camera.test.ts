/*
 * Drives the exported functions of `./camera` through each way a picture can arrive: the browser's
 * file chooser, the plug-in's `takePhoto` and `chooseFromGallery`, and Android's `getPhoto` with
 * its late delivery. `platform` decides the branch, so the tests replace its answers, while the
 * camera stubs give only what a test has queued for the next call. Files are told apart by their
 * name or their text.
 */
import { App } from '@capacitor/app'
import { Camera } from '@capacitor/camera'
import { Filesystem } from '@capacitor/filesystem'
import { expect, test, vi } from 'vitest'
import { isAway } from './away'
import { onPhotoOfLastRun, pickPhotos, takePhoto } from './camera'
import { platform } from './platform'

vi.unmock('@/device/camera')
vi.mock('@capacitor/camera', async original => ({
  ...(await original()),
  Camera: { getPhoto: vi.fn(), takePhoto: vi.fn(), chooseFromGallery: vi.fn() },
}))
vi.mock('@capacitor/app', () => ({ App: { addListener: vi.fn() } }))
// `Directory` stays real, which gives the 'EXTERNAL' expected below. `deleteFile` has to answer a
// promise, because `clearAway` chains `.catch` on it.
vi.mock('@capacitor/filesystem', async original => ({
  ...(await original()),
  Filesystem: { deleteFile: vi.fn(async () => {}) },
}))

const chosen = (count: number) => Array.from({ length: count }, (_, i) => new File(['photo'], `${i}.jpg`))

/** The browser's chooser as the user leaves it: with files, or without a choice. */
async function answerChooser(files?: File[]) {
  const input = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('input[type=file]'))
  // An own property hides the element's built-in `files`. A plain array will do, since
  // `chooseFiles` only spreads it.
  if (files) Object.defineProperty(input, 'files', { value: files })
  input.dispatchEvent(new Event(files ? 'change' : 'cancel'))
  return input
}

test('in a browser a file chooser stands for camera and library', async () => {
  const taken = takePhoto({ front: true })
  // `away` counts the task before its first await, so this holds at once.
  expect(isAway()).toBe(true)
  expect((await answerChooser(chosen(1))).getAttribute('capture')).toBe('user')
  expect(await taken).toMatchObject({ name: '0.jpg' })

  // 25 files exceed each limit: undefined and -1 both fall back to 20, 5 stays 5, and `tooMany` is
  // told that number once.
  for (const [limit, expected] of [
    [undefined, 20],
    [-1, 20],
    [5, 5],
  ]) {
    const tooMany = vi.fn()
    const picked = pickPhotos({ many: true, limit, tooMany })
    await answerChooser(chosen(25))
    expect(await picked).toHaveLength(expected!)
    expect(tooMany.mock.calls).toEqual([[expected]])
  }

  const [none, nothing] = [takePhoto(), answerChooser()]
  await nothing
  // A cancelled chooser gives an empty list, whose first entry is undefined.
  expect(await none).toBeUndefined()
  expect(document.querySelector('input')).toBeNull()
})

test('on a phone the pictures arrive as files; leaving is an answer, a failure is none', async () => {
  vi.spyOn(platform, 'native').mockReturnValue(true)
  // The body repeats the address, so a file's text shows which picture was read; the header
  // becomes the file's type.
  vi.stubGlobal(
    'fetch',
    async (address: string) => new Response(`bytes of ${address}`, { headers: { 'Content-Type': 'image/jpeg' } }),
  )
  const stored = (name: string) => ({ type: 0, saved: false, webPath: `https://localhost/_file_/cache/${name}?t=1` })
  // Three results for a limit of 2: `c.jpg` is cut off before it is read. The `?t=1` of the
  // address must not end up in the name.
  vi.mocked(Camera.chooseFromGallery).mockResolvedValueOnce({ results: ['a.jpg', 'b.jpg', 'c.jpg'].map(stored) })
  const files = await pickPhotos({ many: true, limit: 2 })
  expect(files.map(({ name, type }) => [name, type])).toEqual([
    ['a.jpg', 'image/jpeg'],
    ['b.jpg', 'image/jpeg'],
  ])
  expect(await files[1].text()).toContain('b.jpg')

  vi.mocked(Camera.takePhoto).mockRejectedValueOnce({ code: 'OS-PLUG-CAMR-0006' })
  expect(await takePhoto()).toBeUndefined()
  vi.mocked(Camera.chooseFromGallery).mockRejectedValueOnce({ code: 'OS-PLUG-CAMR-0020' })
  expect(await pickPhotos({ many: false })).toEqual([])
  // This code is not in the `cancelled` list, so the same object is thrown on to the caller.
  vi.mocked(Camera.takePhoto).mockRejectedValueOnce({ code: 'OS-PLUG-CAMR-0003' })
  await expect(takePhoto()).rejects.toEqual({ code: 'OS-PLUG-CAMR-0003' })
})

test('Android hands a photo to the next start, and its folder is emptied once the photo is safe', async () => {
  vi.spyOn(platform, 'native').mockReturnValue(true)
  vi.spyOn(platform, 'name').mockReturnValue('android')
  vi.stubGlobal('fetch', async () => new Response('a photo', { headers: { 'Content-Type': 'image/jpeg' } }))
  const data = { webPath: 'https://localhost/_file_/Pictures/a.jpg' }
  vi.mocked(Camera.getPhoto).mockRejectedValueOnce(new Error('User cancelled photos app'))
  expect(await takePhoto()).toBeUndefined()
  vi.mocked(Camera.getPhoto).mockResolvedValueOnce(data as never)
  expect(await (await takePhoto())!.text()).toBe('a photo')
  // `takePhoto` doesn't wait for the deletion, so the test has to.
  await vi.waitFor(() =>
    expect(Filesystem.deleteFile).toHaveBeenCalledWith({ directory: 'EXTERNAL', path: 'Pictures/a.jpg' }),
  )

  vi.mocked(Filesystem.deleteFile).mockClear()
  // The check sits in the handler to prove the order: were the photo deleted first, this would
  // throw and `tell` would reject.
  const handler = vi.fn(async () => void expect(Filesystem.deleteFile).not.toHaveBeenCalled())
  await onPhotoOfLastRun(handler)
  const [event, tell] = vi.mocked(App.addListener).mock.calls[0] as unknown as [
    string,
    (result: object) => Promise<void>,
  ]
  expect(event).toBe('appRestoredResult')
  await tell({ pluginId: 'Camera', success: false, error: { message: 'User cancelled photos app' } })
  expect(handler).not.toHaveBeenCalled()
  // `tell` resolves after both the handler and the deletion, so the count needs no waiting.
  await tell({ pluginId: 'Camera', success: true, data })
  expect(handler).toHaveBeenCalledWith(expect.objectContaining({ name: 'a.jpg' }))
  expect(Filesystem.deleteFile).toHaveBeenCalledOnce()
})
