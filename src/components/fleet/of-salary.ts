import type { Visit } from '@/services/navigation'

/** Whether a list was opened from the salary: then it shows the salary's days, and only receipts that it pays. */
export const isOfSalary = ({ state, params }: Visit) =>
  state === 'driverSalaryDetailReceipt' || params.isInsideSalaryReceiptTabs === 'true'
