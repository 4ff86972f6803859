import type { ManagerDITOLocation, ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { takeStep } from '../steps/take-step'
import type { TripPage } from '../use-managed-trip'

type Page = TripPage<ManagerDITOMaster>
type Stop = ManagerDITOLocation
const { DOD } = apiService.url

const move = (page: Page, stop: Stop, ActionType: 'locationCome' | 'locationLeave', question: string, done: string) =>
  takeStep(page, {
    name: `${ActionType} ${stop.ID}`,
    title: 'Thông báo',
    what: 'điểm',
    question,
    url: DOD.Manager_Distribution_LocationAction,
    data: () => ({ data: { ActionType, MasterID: page.id, ListID: [stop.ID] } }),
    done,
  })

export const enterStop = (page: Page, stop: Stop) =>
  move(page, stop, 'locationCome', 'Xác nhận vào điểm?', 'Vào điểm thành công')
export const leaveStop = (page: Page, stop: Stop) =>
  move(page, stop, 'locationLeave', 'Xác nhận Ra điểm?', 'Ra điểm thành công')

export const cancelStop = (page: Page, stop: Stop) =>
  takeStep(page, {
    name: `cancelLocation ${stop.ID}`,
    title: 'Thông báo',
    what: 'điểm',
    question: 'Xác nhận hủy điểm?',
    takesAway: true,
    url: DOD.Manager_Distribution_Action,
    data: ({ id, trip }) => ({
      action: {
        ActionType: 'cancelLocation',
        DITOMasterID: id,
        DistributionItem: { ListLocation: trip.ListLocation.filter(({ ID }) => ID === stop.ID) },
      },
    }),
    done: 'Hủy điểm thành công',
  })
