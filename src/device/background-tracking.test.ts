import { expect, test, vi } from 'vitest'

type Tell = (
  location?: { latitude: number; longitude: number; time: number },
  error?: { code: string; message: string },
) => void
const phone = vi.hoisted(() => ({
  tell: (() => {}) as Tell,
  /** As on a phone: one watch at a time, and errors go to its callback. */
  watches: false,
  servicesOn: true,
  start: vi.fn(async (_: object, callback: Tell) => {
    const refuse = (code: string) => void setTimeout(() => callback(undefined, { code, message: 'refused' }))
    if (!phone.servicesOn) return refuse('NOT_AUTHORIZED')
    if (phone.watches) return refuse('ALREADY_STARTED')
    phone.watches = true
    phone.tell = callback
  }),
  stop: vi.fn(async () => void (phone.watches = false)),
  openSettings: vi.fn(),
  leave: () => {},
  return: () => {},
}))
vi.mock('@capacitor/core', async original => {
  const core = await original<typeof import('@capacitor/core')>()
  return {
    ...core,
    registerPlugin: (name: string, ...rest: []) =>
      name === 'BackgroundGeolocation' ? phone : core.registerPlugin(name, ...rest),
  }
})
vi.mock('./app-events', () => ({
  onLeave: (handler: () => void) => (phone.leave = handler),
  onReturn: (handler: () => void) => (phone.return = handler),
}))

// The app is loaded afresh, on the phone above.
vi.resetModules()
const { activeRunBackground, stopRunBackground } = await import('./background-tracking')
const { Common } = await import('@/app/log')
const { platform } = await import('./platform')
const { position } = await import('./position')
const store = await import('./position-store')
const { apiService } = await import('@/services/api/api.service')
const { loginService } = await import('@/services/session/login.service')
const { session } = await import('@/services/session/session')

test('without the permission the user is asked once, and the tracking begins when it has been given', async () => {
  vi.spyOn(platform, 'name').mockReturnValue('android')
  const allowed = vi.spyOn(position, 'allowed').mockResolvedValue(false)
  const ask = vi.spyOn(position, 'ask').mockResolvedValue(false)
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(true)
  const load = async () => {
    activeRunBackground('M1')
    for (let turn = 0; turn < 20; turn++) await null
  }
  await load()
  vi.advanceTimersByTime(1000)
  expect(phone.openSettings).toHaveBeenCalledOnce()
  await load()
  expect([ask.mock.calls.length, confirm.mock.calls.length, phone.start.mock.calls.length]).toEqual([1, 1, 0])
  allowed.mockResolvedValue(true)
  await load()
  expect(phone.start).toHaveBeenCalledOnce()
  await stopRunBackground()
})

test('a watch that the phone refused, or that a reload left behind, does not stand in the way of the next one', async () => {
  vi.spyOn(platform, 'name').mockReturnValue('android')
  vi.spyOn(position, 'allowed').mockRejectedValue(new Error('off'))
  phone.start.mockClear()
  Object.assign(phone, { watches: true, servicesOn: false })
  activeRunBackground('M1')
  await vi.waitFor(() => expect(Common.LogHistory.at(-1)).toContain('NOT_AUTHORIZED'))
  Object.assign(phone, { watches: true, servicesOn: true })
  activeRunBackground('M1')
  await vi.waitFor(() => expect(phone.start).toHaveBeenCalledTimes(2))
  expect(phone.start.mock.lastCall![0]).toMatchObject({ minIntervalMs: 10_000, distanceFilter: 10 })
  await new Promise(resolve => setTimeout(resolve))
  activeRunBackground('M1')
  await stopRunBackground()
  expect([phone.start.mock.calls.length, phone.watches]).toEqual([2, false])
})

test('positions are queued while the app is in the background, for the vehicle of the running trip', async () => {
  phone.start.mockClear()
  const add = vi.fn()
  vi.spyOn(store, 'positionStore').mockResolvedValue({ add, all: vi.fn(), remove: vi.fn() })
  activeRunBackground('M1')
  expect(phone.start).not.toHaveBeenCalled()

  vi.spyOn(platform, 'name').mockReturnValue('android')
  vi.spyOn(position, 'allowed').mockResolvedValue(true)
  activeRunBackground('M1')
  await vi.waitFor(() => expect(phone.start).toHaveBeenCalled())
  const move = (latitude: number) => phone.tell({ latitude, longitude: 106, time: 1_700_000_000_000 + latitude })
  move(1)
  phone.leave()
  move(2)
  activeRunBackground('M2')
  move(3)
  phone.return()
  move(4)
  await vi.waitFor(() => expect(add).toHaveBeenCalledTimes(2))
  expect(add.mock.calls).toEqual([
    [{ VehicleCode: 'M1', Lat: 2, Lng: 106, GpsDate: 1_700_000_000_002, Note: '[MA] Background mode' }],
    [{ VehicleCode: 'M2', Lat: 3, Lng: 106, GpsDate: 1_700_000_000_003, Note: '[MA] Background mode' }],
  ])
  expect(phone.start).toHaveBeenCalledTimes(1)
})

test('whatever ends the trip ends the tracking: its completion, and another user', async () => {
  vi.spyOn(platform, 'name').mockReturnValue('android')
  session.email = 'driver@mekong.example'
  for (const end of [
    apiService.setComplete,
    () =>
      loginService.setInfo({ UserID: 2, Email: 'other@mekong.example', FirstName: '', LastName: '', ListFunction: [] }),
  ]) {
    activeRunBackground('M1')
    apiService.setRunning({ gpscodemobile: 'M1', regNo: '51C-1' })
    await vi.waitFor(() => expect(phone.watches).toBe(true))
    end()
    expect(session.trip).toMatchObject({ running: false, gpscodemobile: undefined, regNo: undefined })
    await vi.waitFor(() => expect(phone.watches).toBe(false))
  }
})
