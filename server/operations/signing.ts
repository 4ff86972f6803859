/*
 * Handles the signing of electronic proofs of delivery: a check of the signer's face photo, and
 * the signing itself. The ids of signed documents are kept per tenant.
 */
import type { Operations, Request, Tenant } from '../tenant.ts'
import { storedFiles } from './files.ts'

const signedDocuments = () => new Set<number>()

/** The face that is checked: a photo that is too small shows none. */
function showsFace(tenant: Tenant, path: string) {
  // Files are looked up by the decoded last part of the path. A file that is not stored shows no
  // face either.
  const photo = tenant.data(storedFiles).get(decodeURIComponent(path.split('/').pop()!))
  return !!photo && photo.size > 10_000
}

interface FaceCheck {
  request: { FilePath: string }
}

interface Signing {
  request: { Action: number; EPODs: { ID: number }[] }
}

/** Signing the electronic proofs of delivery. */
export const signing: Operations = {
  DistributionEPODDI_EKYCCheck: ({ tenant, body }: Request<FaceCheck>) => ({
    ErrorMessage: showsFace(tenant, body.request.FilePath) ? '' : 'Không nhận diện được khuôn mặt trong ảnh.',
  }),

  DistributionEPODDI_Action: ({ tenant, body }: Request<Signing>) => {
    const signed = tenant.data(signedDocuments)
    const { Action, EPODs } = body.request
    // All documents are tested before the first is added, so one that is already signed stops the
    // whole batch. Other actions change nothing and answer without an error.
    if (Action === 1 && EPODs.some(({ ID }) => signed.has(ID))) return { Error: 'Chứng từ đã được ký.' }
    if (Action === 1) EPODs.forEach(({ ID }) => signed.add(ID))
    return { Error: '' }
  },
}
