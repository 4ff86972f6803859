import type { PODFile } from '@/records/files'
import type { ServerReply } from '@/records/reply'
import { apiService } from '@/services/api/api.service'
import { attempt, whileLoading } from '@/services/api/read'
import { refuse } from '@/services/api/refuse'
import { openCodeReader } from '@/services/code/read-code'
import { dialogService } from '@/services/dialogs/dialog.service'
import { located, untilSent } from '@/services/photo/upload-photo'
import { session } from '@/services/session/session'

const { DOD } = apiService.url

/** Stores the photo of a paper, with the place where it was taken. Rejects with the reason. */
const storePaper = async (picture: Blob): Promise<PODFile> =>
  located(await apiService.file({ url: DOD.App_UploadFile, file: picture }))

/**
 * One quick look at the whole picture. If it finds nothing the server looks again, since the photo is uploaded anyway.
 */
async function readSquare(picture: Blob): Promise<string | undefined> {
  const reader = openCodeReader()
  try {
    const reading = await reader.frame(await createImageBitmap(picture), 'square')
    return 'text' in reading ? reading.text : undefined
  } finally {
    reader.close()
  }
}

/**
 * Looks for the trip's code on a photo: first the phone, for a square one, then the server, which reads letters too and
 * keeps the file. Undefined: it is not there, and the driver has been told.
 */
export async function showsTripCode(picture: Blob, code: string): Promise<{ file?: PODFile } | undefined> {
  const isSeen = await attempt(
    readSquare(picture).then(
      text => text === code,
      () => false,
    ),
  )
  if (isSeen !== false) return isSeen && {}
  let file: PODFile | undefined
  const seen = await attempt(untilSent(ask), undefined, { quiet: true })
  if (!seen) return undefined
  if (seen.text === code) return { file: { ...file!, ImgID: file!.FilePath.split('/').pop() } }
  await dialogService.tell('Mã sai, vui lòng chụp lại')
  return undefined

  async function ask() {
    file ??= await storePaper(picture)
    const data = { userName: session.userInfo.Email, url: file.FilePath }
    const reply = await whileLoading(apiService.call<string | ServerReply>({ url: DOD.App_OcrTripCode, data }))
    if (typeof reply !== 'object' || !reply?.Error) return { text: reply }
    await refuse(reply.Error)
    return false
  }
}
