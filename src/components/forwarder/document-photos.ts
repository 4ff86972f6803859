/*
 * Builds the request descriptions from which the photo flow lists, adds and removes pictures, for
 * a paper and for one extra cost of it. Both spread the same base choice first, so that later keys
 * can override it. A rejected paper can still list its pictures: for those of the paper itself
 * `add` and `remove` are left out altogether, while those of a cost refuse removal through
 * `mayRemove`.
 */
import { photoRequests, type PhotoChoice, type PhotoOwner } from '@/flows/photos/photo-owner'
import type { DocumentPhoto } from '@/records/service-tasks'
import { apiService } from '@/services/api/api.service'
import type { OpenedDocument } from './service-document'

const { DOD } = apiService.url

/** One photo at a time, without the tenant's rules for other photos. */
const choice: PhotoChoice = {
  sources: { library: 'Chọn hình ảnh', camera: 'Chụp hình' },
  rule: () => ({ quality: 100 }),
  asItIs: true,
  texts: { library: 'Lấy hình không thành công', camera: 'Chụp hình không thành công' },
}

/** The pictures of a paper. */
export const documentPhotos = ({ id, taskID, isRejected }: OpenedDocument): PhotoOwner<DocumentPhoto> => ({
  ...choice,
  texts: { ...choice.texts, taken: 'Chụp hình thành công !!!' },
  list: () => ({
    url: DOD.Forwarder_OrderServiceDocument_FileList,
    data: { orderServiceDocumentID: id, taskID },
  }),
  answersList: true,
  ...(!isRejected && {
    add: ListFile => ({
      url: DOD.Forwarder_OrderServiceDocument_FileAction,
      data: { action: { ActionType: 'add', OrderServiceDocumentID: id, TaskID: taskID, ListFile } },
    }),
    // The request takes a list of IDs, but pictures are removed singly, so it holds exactly one.
    remove: ({ ID }) => ({
      url: DOD.Forwarder_OrderServiceDocument_FileAction,
      data: { action: { ActionType: 'delete', ListFileID: [ID], OrderServiceDocumentID: id } },
    }),
  }),
})

/** The pictures of one extra cost of a paper. */
export const documentCostPhotos = ({ isRejected }: OpenedDocument, TroubleID: number): PhotoOwner => ({
  ...choice,
  ...photoRequests(
    {
      list: 'FWDOrderServiceDocument_TroubleFileList',
      one: 'FWDOrderServiceDocument_ActionTroubleFile',
      several: 'FWDOrderServiceDocument_ActionTroubleFile',
    },
    { list: () => ({ troubleid: TroubleID }), owner: () => ({ TroubleID }) },
  ),
  mayRemove: () => !isRejected,
})
