import type { PODFile } from '../../../src/records/files.ts'
import { Refusal, type Operations, type Request } from '../../tenant.ts'

/** Uploaded files by their name in `/dev/files/<tenant>/`. */
export const storedFiles = () => new Map<string, File>()

/** Keeps a file and answers its record. */
function store({ tenant, origin }: Request<FormData>, file: File): PODFile {
  const files = tenant.data(storedFiles)
  const [, name, extension = ''] = file.name.match(/^(.*?)(\.\w+)?$/)!
  const path = `${name}-${files.size + 1}${extension}`
  files.set(path, file)
  return {
    FileName: name,
    FileExt: extension,
    FilePath: `${origin}/dev/files/${tenant.id}/${encodeURIComponent(path)}`,
  }
}

/** The parts named "file"; a form without any is refused. */
function filesOf({ body }: Request<FormData>) {
  const files = body.getAll('file').filter(part => typeof part !== 'string')
  if (!files.length) throw new Refusal(400, { ErrorMessage: 'Không có file để tải lên.' })
  return files
}

const storeOne = (request: Request<FormData>) => store(request, filesOf(request)[0])

export const files: Operations = {
  App_UploadFile: storeOne,
  App_UploadFiles: (request: Request<FormData>) => filesOf(request).map(file => store(request, file)),
}
