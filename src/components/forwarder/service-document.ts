import { serviceStatus } from '@/records/service-tasks'
import { getParams } from '@/services/navigation'

/** The paper for which the screen was opened. A rejected paper can only be looked at. */
export function openedDocument() {
  const { id, taskID, orderServiceDocumentStatusID } = getParams()
  return {
    id: Number(id),
    taskID: Number(taskID),
    isRejected: Number(orderServiceDocumentStatusID) === serviceStatus.rejected,
  }
}
export type OpenedDocument = ReturnType<typeof openedDocument>
