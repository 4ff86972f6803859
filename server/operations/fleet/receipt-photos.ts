/*
 * Lists, adds and deletes photos of receipts of any kind, all through photosOf, which returns the
 * receipt's own array so that changes to it last.
 */
import type { PODFile } from '../../../src/records/files.ts'
import { receiptsOf } from '../../data/receipts.ts'
import type { Operations, Request } from '../../tenant.ts'

let photoIDs = 95_000

/** Receipts from before the server's start have two photos. */
function photosOf({ tenant, origin }: Pick<Request, 'tenant' | 'origin'>, id: number) {
  const receipt = receiptsOf(tenant).find(({ item }) => item.ID === id)
  // Filled in just when photos is unset. New receipts begin with an empty array, and one emptied
  // by deletions stays empty, so neither gets the samples.
  if (receipt)
    receipt.photos ??= ['bao-gia', 'hien-truong'].map(name => ({
      ID: ++photoIDs,
      AttachmentFile: `${origin}/dev/files/sample/${name}-${id}.jpg`,
    }))
  return receipt?.photos
}

interface Change {
  ActionType: 'add' | 'delete'
  ReceiptID: number
  ID?: number
  item: PODFile | ''
}

/** The photos of receipts of every kind. */
export const receiptPhotos: Operations = {
  Mobile_Driver_FLMReceipt_FileList: ({ body, ...request }: Request<{ filter: { ReceiptID: number } }>) =>
    photosOf(request, Number(body.filter.ReceiptID)) ?? [],
  Mobile_Driver_FLMReceipt_ActionFile({ body, ...request }: Request<Change>) {
    const photos = photosOf(request, Number(body.ReceiptID))
    if (!photos) return { Error: 'Phiếu không còn tồn tại.' }
    // The presence of an item decides between adding and deleting, and ActionType is not
    // consulted. An empty string as item means deletion by ID.
    if (body.item) return void photos.push({ ID: ++photoIDs, AttachmentFile: body.item.FilePath })
    const place = photos.findIndex(({ ID }) => ID === body.ID)
    if (place < 0) return { Error: 'Hình ảnh không còn tồn tại.' }
    photos.splice(place, 1)
  },
}
