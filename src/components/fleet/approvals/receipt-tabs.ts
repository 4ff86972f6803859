import { receiptView, type ReceiptView } from './decisions'

/**
 * The tabs of a manager's list, with the statuses that each shows if the filter names none. An empty list means all.
 */
export const tabs = [
  { name: 'Mới tạo', statuses: [1] },
  { name: 'Đã duyệt', statuses: [2, 4], isApproved: true },
  { name: 'Tất cả', statuses: [] },
]

const statuses = [
  { ID: 1, Name: 'Mới tạo', colour: '#138FE9' },
  { ID: 2, Name: 'Đã duyệt yêu cầu', colour: '#F7B20C' },
  { ID: 4, Name: 'Đã duyệt', colour: '#48BA52' },
  { ID: 3, Name: 'Hủy duyệt yêu cầu', colour: '#ff0000' },
  { ID: 5, Name: 'Yêu cầu sửa', colour: '#ff0000' },
]
const filled = { ID: 6, Name: 'Đã thực hiện', colour: '#B365DA' }

/** The statuses that the filter offers on a tab. */
export const statusesOn = (tab: number, view: ReceiptView) => [
  ...statuses.filter(({ ID }) => !tabs[tab].isApproved || tabs[tab].statuses.includes(ID)),
  ...(view === receiptView.fuel ? [filled] : []),
]
