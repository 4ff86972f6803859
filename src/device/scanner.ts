import { away } from './away'
import { platform } from './platform'

/** Which codes are looked for: lines alone or squares alone. Absent: all. */
export type CodeKind = 'lines' | 'square'

const plugin = () => import('@capacitor-mlkit/barcode-scanning')

/** The camera that reads codes by itself. */
export const scanner = {
  /** Whether the phone has one. An Android phone without it fetches it for the next time. */
  async ready(): Promise<boolean> {
    if (!platform.native()) return false
    if (platform.name() === 'ios') return true
    try {
      const { BarcodeScanner } = await plugin()
      const { available } = await BarcodeScanner.isGoogleBarcodeScannerModuleAvailable()
      if (!available) await BarcodeScanner.installGoogleBarcodeScannerModule()
      return available
    } catch (error) {
      console.error('The phone has no scanner of its own:', error)
      return false
    }
  },

  /** The text of one code. It rejects when the user leaves it, as when it fails. */
  async scan(kind?: CodeKind): Promise<string | undefined> {
    const { BarcodeScanner, BarcodeFormat: Format } = await plugin()
    const formats = {
      lines: [Format.UpcA, Format.UpcE, Format.Ean8, Format.Ean13, Format.Code39, Format.Code93, Format.Code128],
      square: [Format.QrCode],
    }
    const { barcodes } = await away(() => BarcodeScanner.scan({ formats: kind && formats[kind] }))
    return barcodes[0]?.rawValue
  },

  /** The live picture of a camera, for where the phone itself reads no codes, or opens the wrong one. */
  picture: (camera: 'environment' | 'user') =>
    away(() =>
      navigator.mediaDevices.getUserMedia({
        video: { facingMode: camera, width: { ideal: 1920 }, height: { ideal: 1080 } },
      }),
    ),

  async hasSeveralCameras(): Promise<boolean> {
    const devices = await navigator.mediaDevices.enumerateDevices()
    return devices.filter(({ kind }) => kind === 'videoinput').length > 1
  },
}
