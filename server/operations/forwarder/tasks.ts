/*
 * Lists the forwarders' tasks and records what they report about each paper: its status and the
 * extra costs. The status of a task is not stored by these operations but worked out from the held
 * task each time it is shown. An action first looks for a handler in onPaper, which works on one
 * paper; any other type is taken as a change to a cost, or its deletion. The held objects are
 * changed in place, and photos are stripped from what is sent out.
 */
import type { TroubleItem } from '../../../src/records/costs.ts'
import { serviceStatus, type ServiceTask, type ServiceTaskDetail } from '../../../src/records/service-tasks.ts'
import { distinct } from '../../../src/services/values.ts'
import { isBetween } from '../../data/distribution.ts'
import {
  costOf,
  isRejected,
  nextID,
  papersOf,
  serviceTasks,
  statusNames,
  statusOf,
  type HeldDocument,
  type HeldTask,
} from '../../data/service-tasks.ts'
import type { Operations, Request } from '../../tenant.ts'

const { planned, running, warning, completed, rejected } = serviceStatus
/** What each button of the list stands for. */
const groups: Record<number, number[]> = { 1: [planned], 2: [running, warning], 3: [completed, rejected] }

/**
 * The customer is read from the first paper, so a task must have at least one.
 */
const listed = (task: HeldTask): ServiceTask => ({
  ID: task.ID,
  Code: task.Code,
  TypeOfTaskStatusID: statusOf(task),
  TaskStatusValue: statusOf(task),
  OrderName: distinct(task.documents.map(({ OrderCode }) => OrderCode)).join(','),
  CustomerName: task.documents[0].CustomerName,
  ListService: distinct(task.documents.map(({ ServiceName }) => ServiceName!)).map(ServiceName => {
    const papers = task.documents.filter(paper => paper.ServiceName === ServiceName)
    // Rejected papers count towards the total but not as done: a service with two completed papers
    // and one rejected shows 2 of 3.
    const done = papers.filter(({ OrderServiceDocumentStatusID }) => OrderServiceDocumentStatusID === completed)
    return { ServiceName, CountComplete: done.length, Count: papers.length }
  }),
  RequestDate: task.RequestDate,
})

const detailOf = (task: HeldTask): ServiceTaskDetail => ({
  Code: task.Code,
  TypeOfTaskStatusID: statusOf(task),
  Note1: task.Note1,
  Note2: task.Note2,
  ListOrderServiceDocument: task.documents.map(({ photos: _, costs: __, ...paper }) => paper),
})

interface Action {
  ActionType: string
  /** Of the paper, or of the cost that is deleted. */
  ID: number
  statusID?: number
  ReasonNote?: string
  TroubleItem?: TroubleItem
}

const isGone = (what: string) => ({ Error: `${what} không còn tồn tại.` })
const isClosed = { Error: 'Chứng từ đã bị từ chối.' }

/**
 * The keys are the ActionType values as the client sends them, so a renamed key would send its
 * action on to the cost branch.
 */
const onPaper: Record<string, (paper: HeldDocument, action: Action) => object> = {
  changestatus(paper, { statusID = 0, ReasonNote }) {
    // Completed and rejected are final: no later status change is accepted.
    if (paper.OrderServiceDocumentStatusID === completed || isRejected(paper))
      return { Error: `Chứng từ ${paper.OrderCode} đã kết thúc.` }
    // The reason is written with a warning alone. For other statuses the spread of false adds
    // nothing, and an earlier reason stays on the paper.
    Object.assign(paper, {
      OrderServiceDocumentStatusID: statusID,
      OrderServiceDocumentStatusName: statusNames[statusID],
      ...(statusID === warning && { ReasonNote }),
    })
    return {}
  },
  getlisttrouble: ({ costs }) => ({ ListTrouble: costs.map(({ photos: _, ...cost }) => cost) }),
  addtrouble(paper, { TroubleItem }) {
    // Just rejection blocks new costs; a completed paper still takes them.
    if (isRejected(paper)) return isClosed
    // ID and photos come last so that they replace any values sent with the item.
    paper.costs.push({ ...TroubleItem!, ID: nextID(), photos: [] })
    return {}
  },
}

/** What forwarders have to do, and what they report of each paper. */
export const tasks: Operations = {
  FWDOrderServiceDocument_GetTaskList({
    tenant,
    body: { filter },
  }: Request<{ filter: { DateFrom: string; DateTo: string; ListTaskStatusID: number[] } }>) {
    // Buttons are widened to the statuses they cover: 1 and 3 together give planned, completed and
    // rejected. An empty choice therefore lists nothing.
    const wanted = filter.ListTaskStatusID.flatMap(group => groups[group])
    return tenant
      .data(serviceTasks)
      .filter(({ RequestDate }) => isBetween(RequestDate, filter.DateFrom, filter.DateTo))
      .map(listed)
      .filter(({ TypeOfTaskStatusID }) => wanted.includes(TypeOfTaskStatusID))
  },
  FWDOrderServiceDocument_GetTaskDetail({ tenant, body }: Request<{ taskID: number }>) {
    const task = tenant.data(serviceTasks).find(({ ID }) => ID === body.taskID)
    return task ? detailOf(task) : isGone('Công việc')
  },
  FWDOrderServiceDocument_Action({ tenant, body: { action } }: Request<{ action: Action }>) {
    const { ActionType, ID, TroubleItem } = action
    if (onPaper[ActionType]) {
      const paper = papersOf(tenant).find(paper => paper.ID === ID)
      return paper ? onPaper[ActionType](paper, action) : isGone('Chứng từ')
    }
    // An edit names its cost inside TroubleItem, whereas a deletion has no TroubleItem and uses
    // the action's ID.
    const found = costOf(tenant, TroubleItem?.ID ?? ID)
    if (!found) return isGone('Phí phát sinh')
    if (isRejected(found.paper)) return isClosed
    // The fields sent are laid over the stored cost, so those that TroubleItem lacks keep their
    // values.
    if (TroubleItem) Object.assign(found.cost, TroubleItem)
    else found.paper.costs = found.paper.costs.filter(cost => cost !== found.cost)
    return {}
  },
}
