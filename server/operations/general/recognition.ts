import type { PODFile } from '../../../src/records/files.ts'
import type { Operations, Request } from '../../tenant.ts'
import { checkDigit } from '../../container-actions/numbers.ts'
import { storedFiles } from './files.ts'

interface Body {
  request: {
    ActionTypeID: number
    TripTypeID?: number
    MasterID?: number
    ReceiptID?: number
    OpsGroupID?: number
    File?: PODFile & { ID?: number }
  }
}

interface Photo {
  ID: number
  FilePath: string
  /** The figure or text that was read from it. */
  Value?: number
}

/** The photo that is registered for a reading, by what it belongs to. */
const photos = () => new Map<string, Photo>()

/** Which reading an operation works on, and what it does there. */
const actions: Record<number, [reading: string, does: 'read' | 'remove' | 'register']> = {
  1: ['start', 'read'],
  3: ['start', 'remove'],
  5: ['start', 'register'],
  2: ['end', 'read'],
  4: ['end', 'remove'],
  6: ['end', 'register'],
  7: ['fuel', 'read'],
  8: ['fuel', 'remove'],
  9: ['fuel', 'register'],
  10: ['slip', 'read'],
  11: ['slip', 'remove'],
  12: ['slip', 'register'],
}

export const recognition: Operations = {
  MobileDriver_OCRAction({ body: { request }, tenant }: Request<Body>) {
    const action = actions[request.ActionTypeID]
    if (!action) return { Error: `Không có thao tác ${request.ActionTypeID}` }
    const [reading, does] = action
    const registered = tenant.data(photos)
    const owner = request.ReceiptID ?? `${request.TripTypeID}/${request.MasterID}`
    const key = `${reading}/${owner}/${request.OpsGroupID ?? ''}`
    const photo = registered.get(key)

    if (does === 'remove') {
      const found = [...registered].find(([, { ID }]) => ID === request.File?.ID)
      if (!found) return { Error: 'Không tìm thấy hình ảnh.' }
      registered.delete(found[0])
      return { Data: { Message: 'Đã xóa hình ảnh.' } }
    }
    // An issue slip is registered and read in one step.
    if (request.File && (does === 'register' || reading === 'slip'))
      registered.set(key, { ID: Date.now(), FilePath: request.File.FilePath })
    if (does === 'register') return { Data: registered.get(key) ?? null }
    const figures = read(reading, tenant.data(storedFiles).get(request.File!.FilePath.split('/').pop()!)?.size ?? 0)
    if (photo) photo.Value = figures.KMValue ?? figures.LitValue
    return { Data: figures }
  },
  /** The number on a container or on its seal. */
  App_UploadFileContOrSeal({ body }: Request<FormData>) {
    const { size } = body.get('file') as File
    if (size < tooSmall) return undefined
    const number = `TCLU${String(100_000 + (size % 900_000))}`
    return body.get('type') === 'container' ? number + checkDigit(number) : `VN${size % 100_000}`
  },
}

/** A picture of a few kilobytes shows nothing that could be read. */
const tooSmall = 20_000

/** What is read from a photo. It follows from the file's size, so that the same photo always gives the same figures. */
function read(reading: string, size: number): { KMValue?: number; LitValue?: number } & Record<string, unknown> {
  if (size < tooSmall) return {}
  if (reading === 'fuel') return { LitValue: 60 + (size % 2400) / 10 }
  if (reading === 'slip')
    return {
      ActualLiters: 8000 + (size % 900),
      Liters15: 7950 + (size % 900),
      VcfRate: 0.9938,
      DocumentNumber: `PXK${size % 100_000}`,
    }
  return { KMValue: 128_000 + (size % 900) + (reading === 'end' ? 1000 : 0) }
}
