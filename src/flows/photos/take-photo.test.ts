/*
 * Checks what `takePhoto` does when an earlier photo still waits on the phone: whom it is offered
 * to, and what each answer does with it. The photo store and the camera are replaced by `phone`,
 * an object in memory that the tests read and through which they hand back a photo. Waiting photos
 * have the text "kept" and those from the camera "new", so the text of a result tells where it
 * came from.
 */
import { screen } from '@testing-library/dom'
import { beforeEach, expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { takePhoto as openCamera } from '@/device/camera'
import type { WaitingPhoto } from '@/device/photo-store'
import { alreadyTold } from '@/services/dialogs/dialog.service'
import { storePhoto } from '@/services/photo/upload-photo'
import { installWaitingPhotos } from '@/services/photo/waiting-photos'
import { loginService } from '@/services/session/login.service'
import { tellSession } from '@/services/session/session-events'
import { takePhoto } from './take-photo'

/**
 * `vi.mock` is hoisted above ordinary constants, so what its factories use has to be hoisted too.
 */
const phone = vi.hoisted(() => ({ photos: [] as WaitingPhoto[], handBack: (_: Blob): unknown => undefined }))
vi.mock('@/device/photo-store', () => ({
  photoStore: {
    add: async (photo: Omit<WaitingPhoto, 'id'>) => void phone.photos.push({ ...photo, id: phone.photos.length + 1 }),
    all: async () => phone.photos,
    remove: async (id: number) => void (phone.photos = phone.photos.filter(photo => photo.id !== id)),
  },
}))
vi.mock('@/device/camera', () => ({
  takePhoto: vi.fn(async () => new Blob(['new'])),
  // Keeps the handler instead of calling it, so that a test can deliver the photo at a moment of
  // its choice.
  onPhotoOfLastRun: async (handler: typeof phone.handBack) => void (phone.handBack = handler),
}))
Object.assign(URL, { createObjectURL: () => 'blob:photo', revokeObjectURL: () => {} })
beforeEach(() => {
  phone.photos = []
  // Clears the recorded calls but leaves the fake camera's implementation in place.
  vi.mocked(openCamera).mockClear()
})

async function open() {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  return { tenant, tap: async (name: string) => user.click(await screen.findByRole('button', { name })) }
}

test('a photo under which the session ended is offered where its user photographs next', async () => {
  const { tenant, tap } = await open()
  // With its sessions gone the server no longer knows the user, so the upload below fails, and the
  // photo stays on the phone.
  tenant.sessions.clear()
  await expect(storePhoto(new Blob(['kept']))).rejects.toBe(alreadyTold)
  // Awaiting this here would hang, since the promise waits for the answer to the popup.
  const offered = takePhoto()
  await screen.findByText('Hình chưa được gửi')
  await tap('Dùng hình')
  expect(await (await offered)!.text()).toBe('kept')
  // Using the waiting photo removes it from the store and doesn't open the camera. The next call
  // finds nothing waiting and does.
  expect([phone.photos, vi.mocked(openCamera).mock.calls]).toEqual([[], []])
  expect(await (await takePhoto())!.text()).toBe('new')
})

test('a photo that Android hands to the next start is for whoever took it, and he is told', async () => {
  const { tap } = await open()
  installWaitingPhotos()
  // Nothing waits yet, so this goes straight to the camera, after `noteUser` has noted who is
  // photographing.
  await takePhoto()
  const driver = { ...loginService.userInfo }
  loginService.setInfo({ ...driver, Email: 'another@example.test' })
  await phone.handBack(new Blob(['kept']))
  // Another user is logged in by now, so the photo is not offered to him, and the camera opens at
  // once.
  expect(await (await takePhoto())!.text()).toBe('new')
  expect(screen.queryByRole('dialog')).toBeNull()

  loginService.setInfo(driver)
  tellSession('started')
  await screen.findByText(/Hình bạn chụp trước đó chưa được gửi/)
  await tap('OK')
  const offered = takePhoto()
  await tap('Chụp mới')
  expect(await (await offered)!.text()).toBe('new')
  // Taking a new photo leaves the old one waiting, so it is offered again by the next call.
  expect(phone.photos).toHaveLength(1)
  const deleted = takePhoto()
  await tap('Xóa')
  // Deleting doesn't end the call: it drops the waiting photo and goes on to the camera, so this
  // still resolves.
  await deleted
  expect(phone.photos).toEqual([])
})
