import { away } from './away'
import { platform } from './platform'

/** Bar codes alone, or QR codes alone. */
export type CodeKind = 'lines' | 'square'

const plugin = () => import('@capacitor-mlkit/barcode-scanning')

/** The phone's own scanner, and the picture of its cameras for the app's. */
export const scanner = {
  /** Whether the phone has a scanner. An Android phone without one downloads it for the next time. */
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

  /** Reads one code, and answers its text. Rejects if that fails, and also if the user closes the scanner. */
  async scan(kind?: CodeKind): Promise<string | undefined> {
    const { BarcodeScanner, BarcodeFormat: Format } = await plugin()
    const formats = {
      lines: [Format.UpcA, Format.UpcE, Format.Ean8, Format.Ean13, Format.Code39, Format.Code93, Format.Code128],
      square: [Format.QrCode],
    }
    const { barcodes } = await away(() => BarcodeScanner.scan({ formats: kind && formats[kind] }))
    return barcodes[0]?.rawValue
  },

  /** The live picture of a camera, for when the phone has no scanner, or one that opens the wrong camera. */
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
