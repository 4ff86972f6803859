/*
 * Turns the flags of the running trip into the entries of its tool menu, with the travel papers
 * gathered at the end through `papersEntry`. The entries made here only hold a `run` callback, so
 * building the menu opens nothing and posts nothing. Tools that act on the board get the whole
 * `board`, while the lists of files need only IDs from the trip.
 */
import type { COTOMaster } from '@/records/container'
import { openReport } from '@/services/files/report'
import { goState } from '@/services/navigation'
import { when } from '@/services/values'
import { goToMasterOrderFileList } from '../order-files'
import { papersEntry, type MenuAction } from '../../travel-papers'
import { changeRomooc } from './change-trailer'
import { noteMaster } from './notes'
import { allowToStop } from './pause'
import type { RunningBoard } from './running-board'

/** The tools of the running trip, in the menu's order. */
export function containerMenu(board: RunningBoard): MenuAction[] {
  const { trip } = board
  // False is an answer of its own here, so only null and undefined hide the trailer entry. A plain
  // truth test would take it away from trips whose flag is false.
  const hasTrailerList = trip.IsRunningMaster1 !== undefined && trip.IsRunningMaster1 !== null
  return [
    { text: 'Ghi chú chuyến', run: () => noteMaster(board) },
    ...when(trip.IsMobileContAllowToChangeRomooc && hasTrailerList, {
      text: 'Đổi mooc',
      run: () => changeRomooc(board),
    }),
    ...when(trip.IsMobileContAllowToStop, { text: 'Tạm dừng chuyến', run: () => allowToStop(board) }),
    ...when(trip.IsHasOrderDocument, { text: 'Chứng từ đính kèm', run: () => goToMasterOrderFileList(trip) }),
    ...papersEntry(travelPapers(trip)),
  ]
}

/** The papers that the driver has to show on the road. */
function travelPapers(trip: COTOMaster): MenuAction[] {
  const files = (viewTitle: string, typeID: string, travelID?: number, romoocID?: number) => ({
    text: viewTitle,
    run: () => goState('container_master_order_file_list', { viewTitle, typeID, travelID, romoocID }),
  })
  // Arguments are evaluated before `when` decides. The contract's ID is therefore read even if its
  // flag is off, and `?.` keeps a trip with no containers from throwing.
  return [
    ...when(trip.IsMobileShowDrivingLicence, files('Giấy tờ tài xế', 'Driver', trip.CUSDriverID)),
    ...when(
      trip.IsMobileShowAssetLicence,
      files('Giấy tờ phương tiện', 'CATVehicleRegister', trip.CUSVehicleID, trip.CUSRomoocID),
    ),
    ...when(
      trip.IsMobileShowCustomerContract,
      files('Hợp đồng khách hàng', 'CATContract', trip.ListContainer[0]?.ContractID),
    ),
    ...when(trip.TypeOfPrintTOMaster, {
      text: 'Giấy vận tải',
      run: () => openReport(trip.TypeOfPrintTOMaster!, trip.ID),
    }),
  ]
}
