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
  /** Settles when the printer has taken the whole picture. One that has gone to sleep meanwhile is called again. */
  print(picture: ImageData, where: Alignment): Promise<void>
  /** Waits until everything has been printed. Before that nobody else can print. */
  close(): Promise<void>
}

const plugin = async () => (await import('@capacitor-community/bluetooth-le')).BleClient

/** Services under which printers take their pictures, by how their names begin. */
const usual = /^0000(18f0|ff00)|^49535343|^e7810a71/
/** Names, batteries and the like, which every device has. */
const general = /^0000(1800|1801|180a|180f)/

/** Where a device most likely takes pictures: beside that place there may be others, for its settings. */
function placeFor(services: BleService[]) {
  const places = services
    .filter(({ uuid }) => !general.test(uuid))
    .flatMap(({ uuid: service, characteristics }) =>
      characteristics.map(({ uuid: name, properties: { write, writeWithoutResponse: quick } }) => ({
        service,
        name,
        write,
        isOpen: write || quick,
        isFree: write && quick,
      })),
    )
  const rank = ({ service, isFree }: (typeof places)[0]) => (usual.test(service) ? 2 : 0) + (isFree ? 1 : 0)
  return places
    .filter(({ isOpen }) => isOpen)
    .sort((a, b) => rank(b) - rank(a))
    .at(0)
}

/** Tells of each device as it is found, those first that the phone knows already. Answers how to stop looking, which it does by itself after half a minute. */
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
    const found = placeFor(await bluetooth.getServices(deviceId))
    if (!found) {
      await bluetooth.disconnect(deviceId)
      throw new Error('Thiết bị này không phải là máy in.')
    }
    // With an answer to each part a printer is not sent more than it can hold.
    const way = found.write ? 'write' : 'writeWithoutResponse'
    return (write = bytes => bluetooth[way](deviceId, found.service, found.name, bytes))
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
    print: (picture, where) => (work = send(inPrinterLanguage(picture, where))),
    close: () => work.catch(() => {}).then(() => bluetooth.disconnect(deviceId)),
  }
}

/** Hands a picture to the browser's print dialog, by itself on its page. */
export const printInBrowser = (address: string) => printPage(Object.assign(new Image(), { src: address }))
