import type { TextKey } from '@/app/texts'
import { orderStatus } from '@/records/customer-orders'

/** The steps of an order, with the texts and colours for dashboard and list. */
export const orderSteps: { ID: number; band: TextKey; name: TextKey; colour: string }[] = [
  { ID: orderStatus.created, band: 'Order_New', name: 'Order_NewNor', colour: '#36c4bf' },
  { ID: orderStatus.scheduled, band: 'Order_Scheduled', name: 'Order_ScheduledNor', colour: '#EEA25C' },
  { ID: orderStatus.moving, band: 'Order_Moving', name: 'Order_MovingNor', colour: '#25B857' },
  { ID: orderStatus.delivered, band: 'Order_Delivered', name: 'Order_DeliveredNor', colour: '#4D70EC' },
]

export const stepOf = (status: unknown) => orderSteps.find(({ ID }) => ID === Number(status))
