import { serviceStatus } from '@/records/service-tasks'
import { getParams } from '@/services/navigation'

/** The paper that a screen was opened for. One that was rejected is only looked at. */
export function openedDocument() {
  const { id, taskID, orderServiceDocumentStatusID } = getParams()
  return {
    id: Number(id),
    taskID: Number(taskID),
    isRejected: Number(orderServiceDocumentStatusID) === serviceStatus.rejected,
  }
}
export type OpenedDocument = ReturnType<typeof openedDocument>
