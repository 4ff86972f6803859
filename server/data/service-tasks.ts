/*
 * Supplies sample service tasks, each a bundle of papers with their own status, photos and costs,
 * and the lookups that work on them. serviceTasks builds the tasks from a compact table, and
 * papersOf flattens a tenant's tasks into papers, which costOf then searches. Statuses are stored
 * on papers alone.
 */
import type { TroubleItem } from '../../src/records/costs.ts'
import { serviceStatus, type DocumentPhoto, type ServiceDocument } from '../../src/records/service-tasks.ts'
import type { Tenant } from '../tenant.ts'
import { customers } from './company.ts'

export type HeldPhoto = DocumentPhoto & { ID: number }

/** A paper with its photos and costs. */
export interface HeldDocument extends ServiceDocument {
  photos: HeldPhoto[]
  costs: (TroubleItem & { photos: HeldPhoto[] })[]
}

/**
 * There is no status field here: statusOf derives it, so a change to a paper cannot leave the task
 * out of step.
 */
export interface HeldTask {
  ID: number
  Code: string
  Note1: string
  Note2: string
  RequestDate: string | null
  documents: HeldDocument[]
}

const { planned, running, warning, completed, rejected } = serviceStatus

/**
 * The cast lets any number be looked up, but a status outside these five yields undefined despite
 * the type.
 */
export const statusNames = {
  [planned]: 'Chưa thực hiện',
  [running]: 'Đang thực hiện',
  [warning]: 'Cảnh báo',
  [completed]: 'Hoàn thành',
  [rejected]: 'Từ chối',
} as Record<number, string>

/** The status of a task follows from those of its papers. */
export function statusOf({ documents }: HeldTask): number {
  const is = (status: number) => (paper: HeldDocument) => paper.OrderServiceDocumentStatusID === status
  // The order of the checks matters. All rejected must come first, since such a task would also
  // pass the test for completed below. A task without papers ends here too, because every holds
  // for an empty list.
  if (documents.every(is(rejected))) return rejected
  // One warning outweighs whatever the other papers say: running, planned and warning together
  // give warning.
  if (documents.some(is(warning))) return warning
  // Rejected papers do not hold a task back: completed with rejected is completed, while completed
  // with planned falls through to running.
  if (documents.every(paper => is(completed)(paper) || is(rejected)(paper))) return completed
  return documents.every(is(planned)) ? planned : running
}

/**
 * Task and paper index together pick the entry, wrapping after four, so neighbouring papers of a
 * task differ in service.
 */
const services = ['Khai báo hải quan', 'Lấy lệnh giao hàng', 'Kiểm dịch thực vật', 'Xin giấy phép nhập khẩu']

/** A row for each task: how its papers stand, and how many hours ago it was asked for. */
const samples: { papers: number[]; ago?: number; note?: string; containers?: number }[] = [
  { papers: [planned], ago: 1, note: 'Nộp tại chi cục Cát Lái trước 16:00' },
  { papers: [planned, planned], ago: 3, containers: 2 },
  { papers: [running, planned, warning], ago: 5, note: 'Liên hệ anh Hải, cửa số 4', containers: 3 },
  { papers: [running, running, completed], ago: 8, containers: 1 },
  { papers: [running], ago: 10, containers: 14 },
  { papers: [completed, completed], ago: 20 },
  { papers: [completed, rejected], ago: 22 },
  { papers: [rejected] },
  { papers: [completed], ago: 100 },
]

const hours = 3_600_000

/** Papers for customs, on their way from office to office. */
export const serviceTasks = (): HeldTask[] =>
  samples.map(({ papers, ago = 2, note = '', containers = 0 }, i) => ({
    ID: 5200 + i,
    Code: `DV-${5200 + i}`,
    Note1: note,
    Note2: '',
    RequestDate: new Date(Date.now() - ago * hours).toISOString(),
    documents: papers.map((status, j) => ({
      ID: (5200 + i) * 10 + j,
      OrderServiceName: `${services[(i + j) % services.length]} - ${j % 2 ? 'xuất' : 'nhập'}`,
      ServiceName: services[(i + j) % services.length],
      OrderCode: `XNK-${3100 + i * 3 + j}`,
      CustomerName: customers[i % customers.length].name,
      Note1: status === planned ? '' : `1042${i}77${j}4510`,
      ReasonNote: status === warning ? 'Thiếu giấy chứng nhận xuất xứ' : '',
      ListContainerNo: Array.from({ length: containers }, (_, at) => `SHGU${410_2270 + i * 311 + at * 17}`),
      OrderServiceDocumentStatusID: status,
      OrderServiceDocumentStatusName: statusNames[status],
      photos: [],
      costs: [],
    })),
  }))

/**
 * The array is new on each call, but its papers are the tasks' own objects, so changing one
 * changes its task.
 */
export const papersOf = (tenant: Tenant) => tenant.data(serviceTasks).flatMap(({ documents }) => documents)

/** A cost, with the paper that it was paid for. */
export function costOf(tenant: Tenant, id?: number) {
  const paper = papersOf(tenant).find(({ costs }) => costs.some(({ ID }) => ID === id))
  // The second search cannot miss, as the paper was chosen by the same test. When no paper holds
  // the cost, the result is undefined.
  return paper && { paper, cost: paper.costs.find(({ ID }) => ID === id)! }
}

export const isRejected = ({ OrderServiceDocumentStatusID }: ServiceDocument) =>
  OrderServiceDocumentStatusID === rejected

/**
 * One counter serves all tenants. It is raised before it is returned, so the first ID is 61001.
 */
let ids = 61_000
export const nextID = () => ++ids
