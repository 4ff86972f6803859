/*
 * Keeps the photos of forwarders' papers and those of the costs that belong to them. Files sent by
 * the client become held photos through stored, which gives them an ID and a time, and without
 * leaves out the ones to delete. Both actions build a new array from these two and assign it to
 * the paper or cost, which must exist already.
 */
import type { PODFile } from '../../../src/records/files.ts'
import { costOf, nextID, papersOf, type HeldPhoto } from '../../data/service-tasks.ts'
import type { Operations, Request } from '../../tenant.ts'

const stored = ({ FilePath }: PODFile): HeldPhoto => ({
  ID: nextID(),
  AttachmentFile: FilePath,
  CreatedDate: new Date().toISOString(),
})
const without = (photos: HeldPhoto[], ids: number[]) => photos.filter(({ ID }) => !ids.includes(ID))

interface PaperAction {
  ActionType: 'add' | 'delete'
  OrderServiceDocumentID: number
  ListFile?: PODFile[]
  ListFileID?: number[]
}
interface CostAction {
  ActionType: 'add' | 'delete'
  TroubleID: number
  ID?: number
  item: PODFile | ''
}

/** Pictures of the papers, and of the receipts for what they have cost. */
export const documentPhotos: Operations = {
  Forwarder_OrderServiceDocument_FileList: ({ tenant, body }: Request<{ orderServiceDocumentID: number }>) =>
    papersOf(tenant).find(({ ID }) => ID === body.orderServiceDocumentID)?.photos ?? [],
  // Deletion and addition happen in one step, and a list that is absent counts as empty, so a
  // request may carry either or both.
  Forwarder_OrderServiceDocument_FileAction({ tenant, body: { action } }: Request<{ action: PaperAction }>) {
    const paper = papersOf(tenant).find(({ ID }) => ID === action.OrderServiceDocumentID)
    if (!paper) return { Error: 'Chứng từ không còn tồn tại.' }
    paper.photos = [...without(paper.photos, action.ListFileID ?? []), ...(action.ListFile ?? []).map(stored)]
    // ActionType affects nothing but the answer: an addition returns the full list, with the IDs
    // that later deletions need.
    return action.ActionType === 'add' ? paper.photos : {}
  },
  FWDOrderServiceDocument_TroubleFileList: ({ tenant, body }: Request<{ troubleid: number }>) =>
    costOf(tenant, body.troubleid)?.cost.photos ?? [],
  FWDOrderServiceDocument_ActionTroubleFile({ tenant, body }: Request<CostAction>) {
    const cost = costOf(tenant, body.TroubleID)?.cost
    if (!cost) return { Error: 'Phí phát sinh không còn tồn tại.' }
    // With a file the photo is appended; with an empty string as item, just the photo named by ID
    // is dropped.
    cost.photos = [...without(cost.photos, [body.ID ?? 0]), ...(body.item ? [stored(body.item)] : [])]
    return {}
  },
}
