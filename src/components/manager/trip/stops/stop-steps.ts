import type { ManagerDITOLocation, ManagerDITOMaster } from '@/records/managed-trips'
import { apiService } from '@/services/api/api.service'
import { takeStep } from '../steps/take-step'
import type { TripPage } from '../use-managed-trip'

type Page = TripPage<ManagerDITOMaster>
type Stop = ManagerDITOLocation
const { DOD } = apiService.url

/** Whether the stop has another status by now, or is gone. */
const hasMoved = (stop: Stop) => (now: ManagerDITOMaster) =>
  now.ListLocation.find(({ ID }) => ID === stop.ID)?.DITOLocationStatusID !== stop.DITOLocationStatusID

const move = (page: Page, stop: Stop, ActionType: 'locationCome' | 'locationLeave', question: string, done: string) =>
  takeStep(page, {
    name: `${ActionType} ${stop.ID}`,
    title: 'Thông báo',
    question,
    url: DOD.Manager_Distribution_LocationAction,
    data: () => ({ data: { ActionType, MasterID: page.id, ListID: [stop.ID] } }),
    done,
    shows: hasMoved(stop),
  })

export const enterStop = (page: Page, stop: Stop) =>
  move(page, stop, 'locationCome', 'Xác nhận vào điểm?', 'Vào điểm thành công')
export const leaveStop = (page: Page, stop: Stop) =>
  move(page, stop, 'locationLeave', 'Xác nhận Ra điểm?', 'Ra điểm thành công')

export const cancelStop = (page: Page, stop: Stop) =>
  takeStep(page, {
    name: `cancelLocation ${stop.ID}`,
    title: 'Thông báo',
    question: 'Xác nhận hủy điểm?',
    takesAway: true,
    url: DOD.Manager_Distribution_Action,
    data: () => ({
      action: {
        ActionType: 'cancelLocation',
        DITOMasterID: page.id,
        DistributionItem: { ListLocation: [stop] },
      },
    }),
    done: 'Hủy điểm thành công',
    shows: hasMoved(stop),
  })
