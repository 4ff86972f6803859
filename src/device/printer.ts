import type { BleService } from '@capacitor-community/bluetooth-le'
import { away } from './away'
import { printPage } from './paper'
import { platform } from './platform'
import { inPrinterLanguage, type Alignment } from './printer-language'

/** A label printer that the phone reaches by Bluetooth. */
export interface Printer {
  deviceId: string
  name: string
}

export interface PrinterLine {
  /** Settles when the printer has received the whole picture. If it has gone to sleep, it is connected again first. */
  print(picture: ImageData, alignment: Alignment): Promise<void>
  /** Disconnects, once everything has been sent. Until then no other phone can print. */
  close(): Promise<void>
}

const plugin = async () => (await import('@capacitor-community/bluetooth-le')).BleClient

/** The ids of Bluetooth services under which most printers receive pictures begin like this. */
const printerServices = /^0000(18f0|ff00)|^49535343|^e7810a71/
/** The ids of services that every device has, such as its name and its battery. */
const generalServices = /^0000(1800|1801|180a|180f)/

/** The characteristic to which a picture most likely has to be written. A printer may have others, for its settings. */
function findCharacteristic(services: BleService[]) {
  const characteristics = services
    .filter(({ uuid }) => !generalServices.test(uuid))
    .flatMap(({ uuid: service, characteristics }) =>
      characteristics.map(({ uuid: name, properties: { write, writeWithoutResponse: quick } }) => ({
        service,
        name,
        write,
        isWritable: write || quick,
        takesBoth: write && quick,
      })),
    )
  const rank = ({ service, takesBoth }: (typeof characteristics)[0]) =>
    (printerServices.test(service) ? 2 : 0) + (takesBoth ? 1 : 0)
  return characteristics
    .filter(({ isWritable }) => isWritable)
    .sort((a, b) => rank(b) - rank(a))
    .at(0)
}

/**
 * Looks for Bluetooth devices for half a minute, and calls `found` with each; first with those that the phone knows
 * already. Call the function that it answers to stop earlier.
 */
export async function findPrinters(found: (printer: Printer) => void): Promise<() => Promise<void>> {
  const bluetooth = await plugin()
  const isAndroid = platform.name() === 'android'
  await away(async () => {
    await bluetooth.initialize()
    if (isAndroid && !(await bluetooth.isEnabled())) await bluetooth.requestEnable()
  })
  const known = new Set<string>()
  function add(deviceId: string, name?: string) {
    if (!name || known.has(deviceId)) return
    known.add(deviceId)
    found({ deviceId, name })
  }
  if (isAndroid) for (const { deviceId, name } of await bluetooth.getBondedDevices()) add(deviceId, name)
  await bluetooth.requestLEScan({}, ({ device, localName }) => add(device.deviceId, localName ?? device.name))
  const timer = setTimeout(() => void stop(), 30_000)
  function stop() {
    clearTimeout(timer)
    return bluetooth.stopLEScan()
  }
  return stop
}

export async function connectPrinter({ deviceId }: Printer): Promise<PrinterLine> {
  const bluetooth = await plugin()
  let write: ((bytes: DataView) => Promise<void>) | undefined

  async function open() {
    await bluetooth.connect(deviceId, () => (write = undefined))
    const target = findCharacteristic(await bluetooth.getServices(deviceId))
    if (!target) {
      await bluetooth.disconnect(deviceId)
      throw new Error('Thiết bị này không phải là máy in.')
    }
    // If possible the printer confirms each part, so that it never gets more than it can hold.
    const method = target.write ? 'write' : 'writeWithoutResponse'
    return (write = bytes => bluetooth[method](deviceId, target.service, target.name, bytes))
  }

  async function send({ buffer }: Uint8Array<ArrayBuffer>) {
    const sendPart = write ?? (await open())
    const size = Math.min(Math.max((await bluetooth.getMtu(deviceId)) - 3, 20), 180)
    for (let from = 0; from < buffer.byteLength; from += size)
      await sendPart(new DataView(buffer, from, Math.min(size, buffer.byteLength - from)))
  }

  await open()
  let work = Promise.resolve()
  return {
    print: (picture, alignment) => (work = send(inPrinterLanguage(picture, alignment))),
    close: () => work.catch(() => {}).then(() => bluetooth.disconnect(deviceId)),
  }
}

/** Opens the browser's print dialog for a page with nothing but this picture. */
export const printInBrowser = (address: string) => printPage(Object.assign(new Image(), { src: address }))
