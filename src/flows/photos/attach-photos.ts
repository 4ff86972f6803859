import type { PODFile, StoredPhoto } from '@/records/files'
import type { ServerReply } from '@/records/reply'
import { apiService, type Call } from '@/services/api/api.service'
import { whileLoading } from '@/services/api/read'
import { refuse } from '@/services/api/refuse'
import { write } from '@/services/api/write'
import { alreadyTold } from '@/services/dialogs/dialog.service'
import { located, tellPlainly, untilSent } from '@/services/photo/upload-photo'
import type { PhotoOwner } from './photo-owner'

/**
 * The parts of an owner that are needed to attach photos. After a lost answer, `list` tells which photos have arrived.
 * Without it all are sent again.
 */
export type Attaching = Pick<PhotoOwner, 'add' | 'accepted' | 'singly'> & Partial<Pick<PhotoOwner, 'list'>>

interface Attachment {
  files: PODFile[]
  /** All files are attached with one request, unless the owner wants them `singly`. */
  several: boolean
  takenFor?: number[]
  /** The photos themselves, if there is no other copy of them. */
  taken?: Blob[]
  /** An earlier request may have attached them, and only its answer was lost. */
  isRepeated?: boolean
}

/** Attaches stored files to their owner. False: the user has given up. Undefined: his session has ended. */
export async function attach(
  owner: Attaching,
  { files, several, takenFor = [], taken, isRepeated = false }: Attachment,
): Promise<boolean | undefined> {
  let missing = files.map(located)
  const accepted = (reply?: object) => owner.accepted?.('added', takenFor, reply)
  return untilSent(
    async () => {
      if (isRepeated) missing = await notAttached(owner, missing)
      isRepeated = true
      const together = several && !owner.singly
      if (!missing.length) accepted()
      for (const batch of together && missing.length ? [missing] : missing.map(file => [file]))
        if (!(await post(owner.add!(batch, together, takenFor), accepted))) return false
      return true
    },
    { tell: several ? tellPlainly : undefined, taken },
  )
}

/** The files that the owner's list does not have yet: after a lost answer, some may have been attached. */
async function notAttached({ list }: Attaching, files: PODFile[]): Promise<PODFile[]> {
  if (!list) return files
  const photos = (await whileLoading(apiService.call<StoredPhoto[] | undefined>(list()))) ?? []
  return files.filter(file => !isListed(file, photos))
}

/** Whether a stored file is among the photos of its record. */
export const isListed = ({ FilePath }: PODFile, photos: StoredPhoto[]) =>
  !!FilePath && photos.some(({ AttachmentFile }) => AttachmentFile?.endsWith(FilePath))

/**
 * Posts a change, even if the user leaves the screen meanwhile. False: the server has refused, and the user has read
 * why. Rejects if the request fails.
 */
export async function post({ url, data }: Call, accepted?: (reply: ServerReply) => unknown): Promise<boolean> {
  const reply = await write(url, data ?? {}, {
    accepted,
    anywhere: true,
    refusal: 'caller',
    failed: error => {
      throw error
    },
  })
  if (!reply) throw alreadyTold
  if (reply.Error) await refuse(reply.Error)
  return !reply.Error
}
