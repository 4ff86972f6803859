/*
 * Checks the path of a label from picture to printer: turning it into command bytes, finding
 * devices, and sending the bytes in parts. The Bluetooth plug-in is replaced by mocks that keep
 * their calls from one test to the next. The platform is fixed to Android, so the search also asks
 * to switch Bluetooth on and reads the bonded devices.
 */
import { expect, test, vi } from 'vitest'
import { connectPrinter, findPrinters } from './printer'
import { inPrinterLanguage } from './printer-language'

const bluetooth = vi.hoisted(() => ({
  initialize: vi.fn(),
  isEnabled: vi.fn(async () => false),
  requestEnable: vi.fn(),
  getBondedDevices: vi.fn(),
  requestLEScan: vi.fn(),
  stopLEScan: vi.fn(),
  connect: vi.fn(),
  disconnect: vi.fn(),
  getServices: vi.fn(),
  getMtu: vi.fn(async () => 103),
  write: vi.fn(),
  writeWithoutResponse: vi.fn(),
}))
vi.mock('@capacitor-community/bluetooth-le', () => ({ BleClient: bluetooth }))
vi.mock('./platform', () => ({ platform: { name: () => 'android' } }))

const id = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`
const place = (uuid: string, ...ways: string[]) => ({
  uuid,
  properties: Object.fromEntries(ways.map(way => [way, true])),
})

/** A white picture with these dots. */
function picture(width: number, height: number, ...dots: [x: number, y: number][]): ImageData {
  const data = new Uint8ClampedArray(width * height * 4).fill(255)
  // Only the three colours become 0. The fourth byte stays 255, since a transparent dot would not
  // count as black.
  for (const [x, y] of dots) data.fill(0, (y * width + x) * 4, (y * width + x) * 4 + 3)
  return { width, height, data } as ImageData
}

test('a picture goes out as rows of dots, in pieces that small printers hold', () => {
  // Ten dots need two bytes a row, with the leftmost dot in the highest bit. Dot 9 is thus the
  // second bit of the second byte, and the six bits past the edge stay white.
  expect([...inPrinterLanguage(picture(10, 2, [0, 0], [9, 0], [7, 1]), 1)]).toEqual([
    0x1b, 0x40, 0x1b, 0x61, 1, 0x1d, 0x76, 0x30, 0, 2, 0, 2, 0, 0b1000_0000, 0b0100_0000, 0b0000_0001, 0, 0x1b, 0x64, 4,
  ])
  const long = [...inPrinterLanguage(picture(8, 200), 1)]
  expect(long.slice(5, 13)).toEqual([0x1d, 0x76, 0x30, 0, 1, 0, 128, 0])
  // The second band follows 5 opening bytes, 8 of the first band's header and its 128 rows of one
  // byte. It holds the remaining 200 - 128 = 72 rows.
  expect(long.slice(13 + 128, 13 + 136)).toEqual([0x1d, 0x76, 0x30, 0, 1, 0, 72, 0])
})

test('printers are found among those that the phone knows and those near it, each once', async () => {
  bluetooth.getBondedDevices.mockResolvedValue([{ deviceId: 'A', name: 'Máy in kho' }])
  bluetooth.requestLEScan.mockImplementation(async (_, tell) => {
    // A is already known from the bonded devices and keeps that name, B is reported twice, and C
    // has no name, so only B is added.
    for (const deviceId of ['A', 'B', 'B', 'C'])
      tell({ device: { deviceId }, localName: deviceId === 'C' ? undefined : `In ${deviceId}` })
  })
  const found: string[] = []
  const stop = await findPrinters(({ name }) => found.push(name))
  expect(found).toEqual(['Máy in kho', 'In B'])
  expect(bluetooth.requestEnable).toHaveBeenCalled()
  await stop()
  expect(bluetooth.stopLEScan).toHaveBeenCalled()
})

test('a picture goes where the printer takes it, also after the printer has slept', async () => {
  // The first service is left out as a general one, although it can be written. Of the rest,
  // 'paper' ranks highest with 3 points, before 'settings' with 2 and 'other' with 1.
  bluetooth.getServices.mockResolvedValue([
    { uuid: id('1800'), characteristics: [place('name', 'write')] },
    { uuid: id('abcd'), characteristics: [place('other', 'write', 'writeWithoutResponse')] },
    {
      uuid: id('18f0'),
      characteristics: [
        place('settings', 'write'),
        place('paper', 'write', 'writeWithoutResponse'),
        place('answers', 'notify'),
      ],
    },
  ])
  const line = await connectPrinter({ deviceId: 'A', name: 'In A' })
  const sent = () =>
    bluetooth.write.mock.calls.map(([device, service, place, { byteLength }]) => [device, service, place, byteLength])
  await line.print(picture(8, 200), 1)
  // 224 bytes, in as many at once as the line takes.
  expect(sent()).toEqual([100, 100, 24].map(size => ['A', id('18f0'), 'paper', size]))

  // Calls the callback that connect was given for a lost connection. It clears the line's write
  // function, so the next print has to connect again.
  bluetooth.connect.mock.lastCall![1]()
  await line.print(picture(8, 1), 1)
  expect(bluetooth.connect).toHaveBeenCalledTimes(2)
  await line.close()
  expect(bluetooth.disconnect).toHaveBeenCalledWith('A')
})

test('a device that takes no pictures is none', async () => {
  // This characteristic can be written, but its service is a general one, so no target is left and
  // the device is disconnected before the error is thrown.
  bluetooth.getServices.mockResolvedValue([{ uuid: id('180f'), characteristics: [place('battery', 'write')] }])
  await expect(connectPrinter({ deviceId: 'C', name: 'Tai nghe' })).rejects.toThrow(
    'Thiết bị này không phải là máy in.',
  )
  expect(bluetooth.disconnect).toHaveBeenCalledWith('C')
})
