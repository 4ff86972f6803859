import type { EPOD } from '@/records/epod'
import { loading } from '@/services/dialogs/toast'
import { downloadFile } from '@/services/files/download'
import { openReport } from '@/services/files/report'

/** Opens the signed file, or a preview of what will be signed. */
export function openPreviewFile({ ID, FileSignature, LinkPreviewFile, FilePath }: EPOD) {
  if (FileSignature || !LinkPreviewFile) return save(FileSignature || FilePath)
  return openReport(LinkPreviewFile, ID, () => save(FilePath))
}

export const save = (address?: string | null) =>
  address ? downloadFile(address) : loading.show({ template: 'Download file thất bại!' })
