import { reactive } from 'vue'
import type { PODFile } from '@/records/files'
import type { ServerReply } from '@/records/reply'
import { alreadyTold } from '../dialogs/dialog.service'
import { openLayer } from '../dialogs/layers'
import { underOverlay } from '../dialogs/loading.service'
import ProgressPopup from '../dialogs/progress.popup.vue'
import { Failure, reasonOf } from './failure'
import { readBody, succeeded, type Answer } from './request'
import { replyFrom } from './reply-from'
import { mgr } from '../session/sign-in-client'
import { forUser } from '../session/signed-in-again'
import { tenantHeaders } from './tenant-request'

const failed = 'Upload file thất bại!'
const heicRefused =
  'Không thể tải ảnh này lên (định dạng HEIC không được hỗ trợ). Vui lòng chọn ảnh khác hoặc chụp ảnh mới.'

/** How many milliseconds a transfer may stand still before it counts as lost. */
const standstill = 180_000

interface Sending {
  headers: Record<string, string>
  body: FormData
  progress?: (event: ProgressEvent) => void
}

interface Sent extends Answer {
  /** The body as it came. */
  text: string
}

/** Posts a form and tells the progress, which `fetch` can't. Like `exchange` it never rejects. */
function send(address: string, { headers, body, progress }: Sending): Promise<Sent> {
  return new Promise(resolve => {
    const request = new XMLHttpRequest()
    request.open('POST', address)
    for (const [name, value] of Object.entries({ 'Accept-Language': 'vi-VN', ...headers }))
      request.setRequestHeader(name, value)
    const started = performance.now()
    request.timeout = standstill
    request.upload.onprogress = event => {
      // The time limit counts from the start of the request, so it moves on with each progress.
      request.timeout = performance.now() - started + standstill
      progress?.(event)
    }
    request.onloadend = () =>
      resolve({ status: request.status, body: readBody(request.responseText), text: request.responseText })
    request.send(body)
  })
}

interface Upload {
  /** A path of the endpoint table. */
  url: string
  file: Blob
  /** Further fields of the form. */
  params?: Record<string, string>
}

/**
 * Stores one picture on the tenant server and shows how far it is. Rejects with the reason; the caller keeps the
 * picture and may send it again.
 */
export const uploadFile = (upload: Upload): Promise<PODFile> =>
  underOverlay(
    transfer(upload).then(({ body }) => {
      if (!body || typeof body !== 'object') throw new Failure({ ErrorMessage: 'Parse upload response error' })
      return body as PODFile
    }),
  )

/**
 * Asks the server to read a text from a picture. Undefined: it found none. If the answer is a record or no JSON, the
 * promise rejects.
 */
export const readPicture = (upload: Upload): Promise<string | undefined> =>
  underOverlay(
    transfer(upload).then(({ text }) => {
      const found: unknown = text && JSON.parse(text)
      if (found && typeof found === 'object') throw new Failure()
      return found ? String(found) : undefined
    }),
  )

async function transfer({ url, file, params = {} }: Upload): Promise<Sent> {
  const auth = mgr.getUser()
  if (!auth) throw alreadyTold
  const picture = await sendable(file)
  const body = new FormData()
  for (const [name, value] of Object.entries(params)) body.append(name, value)
  // The server looks at this name and type, not at the file's own.
  body.append('file', picture.slice(0, picture.size, 'image/jpeg'), 'img.jpg')

  const popupdata = reactive({ percent: 0 })
  const popup = openLayer('alert', { title: 'Đang upload hình ảnh lên', body: ProgressPopup, popupdata, fixed: true })
  const sent = send(`${auth.Domain}/${url}`, {
    headers: { Authorization: auth.HeaderKey, k: auth.HeaderKey, d: auth.Domain },
    body,
    progress({ lengthComputable, loaded, total }) {
      popupdata.percent = lengthComputable ? Math.floor((loaded / total) * 100) : 100
      // All is sent: the overlay below the popup shows that the answer is still to come.
      if (popupdata.percent >= 99) popup.close()
    },
  })
  void sent.then(() => popup.close())
  const answer = await forUser(auth, sent, true)
  if (answer.status === 401) await replyFrom(Promise.resolve(answer), 'files', auth)
  const reply = answer.body as ServerReply | undefined
  if (!succeeded(answer) || reply?.Error) throw new Failure({ ErrorMessage: reasonOf(reply) || reply?.Error || failed })
  return answer
}

/** Turns a HEIC photo, which the server can't read, into a JPEG. Throws the message for the user if that fails. */
async function sendable(file: Blob): Promise<Blob> {
  // If the file can't be read, the transfer will fail and say so.
  const box = await file
    .slice(4, 8)
    .text()
    .catch(() => '')
  if (box !== 'ftyp') return file
  try {
    const { preparePhoto } = await import('../photo/prepare-photo')
    return await preparePhoto(file, { quality: 90 })
  } catch {
    throw new Failure({ ErrorMessage: heicRefused })
  }
}

/** Stores the files of a form, in which each is a part named "file". */
export async function uploadFiles({ url, data }: { url: string; data: FormData }): Promise<PODFile[]> {
  const auth = mgr.getUser()
  if (!auth) throw alreadyTold
  const answer = forUser(auth, send(`${auth.Domain}/${url}`, { headers: tenantHeaders(auth), body: data }), true)
  const reply = await replyFrom<PODFile[] | (ServerReply & { ListFile?: PODFile[] }) | undefined>(answer, 'files', auth)
  const files = Array.isArray(reply) ? reply : reply?.ListFile
  if (!files?.length) throw new Failure({ ErrorMessage: (!Array.isArray(reply) && reply?.Error) || failed })
  return files
}
