import type { Visit } from '@/services/navigation'

/**
 * Whether a list was opened from the salary screen. It then shows the days of that salary, and only receipts paid with
 * it.
 */
export const isOfSalary = ({ state, params }: Visit) =>
  state === 'driverSalaryDetailReceipt' || params.isInsideSalaryReceiptTabs === 'true'
