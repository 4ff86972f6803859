import { stopType } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import { isOpen } from '@/trips/container/stop-words'
import type { Rule } from '../../trip/stop/controls'
import { atDistance, missing, refuseStep } from '../../trip/stop/guard-kit'
import type { AtContainerStop, Container, ContainerGuard, ContainerTasks } from './container-kind'
import { countsTons, demandsKM, isLastComplete, lacksNumber, photographsContainers, unscannedGoods } from './facts'
import { isHub, isTractorStand } from './stop-kinds'

/** The rules between a tap on a step of a container stop and its post. */

const unknown = 'Vui lòng bật GPS để thực hiện thao tác này!!!'

export const nearEnough = atDistance<Container>({
  checked: ({ trip }) => trip.IsMobileContConstraintDistance,
  fits: (metres, { trip }) => metres <= (trip.GPSContainerKMCome ?? 0) * 1000,
  text: 'Bạn chưa tới vị trí này, vui lòng tới đúng điểm để vào!!!',
  short: true,
  unknown,
})

export const farEnough = atDistance<Container>({
  checked: ({ trip }) => trip.IsMobileContConstraintDistance,
  fits: (metres, { trip }) => metres >= (trip.GPSContainerKMOut ?? 0) * 1000,
  text: 'Bạn chưa rời vị trí này, vui lòng ra khỏi điểm để rời!!!',
  short: true,
  unknown,
})

export const noOtherOpen: ContainerGuard = ({ session: { trip, stop } }) =>
  !stop.DateCome && trip.ListLocation.some(isOpen) ? refuseStep('Vui lòng hoàn tất điểm đã tới trước đó.') : 'next'

/** Some stops want a scan instead of a confirmation. The arrival is posted as soon as the code is accepted. */
export const qrMatched: ContainerGuard = async ({ session }) => {
  const { scanQRCodeCome } = session.profile.tasks
  if (!scanQRCodeCome || !session.stop.IsQRCodeComeConstraint) return 'next'
  return (await scanQRCodeCome(session)) ? 'post' : 'stop'
}

/** A guard that opens a task if something is missing. */
const owes = (isOwed: Rule<Container>, task: keyof ContainerTasks, message?: string) =>
  missing<Container>(isOwed, task, message)
/** The same for goods. Repair trips carry none. */
const owesGoods = (isOwed: Rule<Container>, task: keyof ContainerTasks, message?: string) =>
  owes(session => !session.trip.IsMasterRepair && isOwed(session), task, message)

export const photographed = owes(
  ({ trip, stop, containers }) =>
    trip.IsMobilePODLocationLeave && !stop.IsSkipPOD && containers.length && !stop.IsPODUploaded && !isHub(stop),
  'makeImage_Click',
)

export const tonsEntered = owesGoods(session => {
  const { trip, stop, isDelivery, isNotDelivery } = session
  if (!countsTons(session) || !stop.IsGroupProduct || isDelivery || isNotDelivery) return false
  return trip.ListGroupProduct.some(line => line.LocationToID === stop.LocationID && !line.TonBBGN)
}, 'inputQuantityMaster_Click')

export const received = owesGoods(
  ({ stop }) => stop.IsGroupProductLoad,
  'onInputGroupProductLoad_Click',
  'Cần nhập sản lượng nhận trước khi rời kho',
)
export const delivered = owesGoods(
  ({ stop }) => stop.IsGroupProductUnLoad,
  'onInputGroupProductUnLoad_Click',
  'Cần nhập sản lượng giao trước khi rời kho',
)
export const goodsScanned = owesGoods(session => !!unscannedGoods(session), 'showBarcodeConstraintPopup')

/** Only tells the driver that the container's number is missing. He enters it with a button of the stop. */
export const exportNumbered: ContainerGuard = async ({ session: { trip, stop, profile } }) => {
  if (!profile.tasks.inputInfomation || trip.IsMasterRepair || !stop.IsMobileContConstraintContainerNoLeaveDepotExport)
    return 'next'
  await dialogService.alert({ title: 'Cảnh báo', message: 'Chưa nhập số cont' })
  return 'stop'
}

export const inspected = owes(
  ({ trip, stop }) => trip.IsMobileInspectionCheck && stop.IsInspectionStand && !stop.HubStatusID,
  'updateStandInspection',
)
export const portConfirmed = owes(
  ({ trip, stop }) => trip.IsMobileContDeliveryConfirm && stop.IsUpdateDeliveryStatus && !stop.DeliveryStatusID,
  'updateDeliveryStatus',
)

export const containersPhotographed = owes(
  session =>
    photographsContainers(session) &&
    (session.trip.MobileContAllowLocationEmptyPODFile_NumOfFiles ?? 0) > (session.stop.NumOfPODUploaded ?? 0),
  'camera_Click',
  'Vui lòng chụp đầy đủ hình ảnh container trước khi rời điểm.',
)

// Conditions for the end of a trip

export const lacksKMEnd = (session: Pick<AtContainerStop, 'trip' | 'settings'>) =>
  demandsKM(session) && !((session.trip.KMEnd ?? 0) > 0)
export const needsKMEnd = 'Vui lòng nhập số KM kết thúc trước khi kết thúc chuyến.'
export const endOdometer = owes(lacksKMEnd, 'inputKMEnd', needsKMEnd)

export const endPhoto: ContainerGuard = async ({ session, step }) => {
  if (!session.trip.IsMobileContConstraintTakePictureKMEndTrip) return 'next'
  await dialogService.tell('Vui lòng chụp hình KM kết thúc')
  void session.profile.tasks.takePictureKMEndTrip?.(session, step)
  return 'stop'
}

export const numbered = owes(
  session => session.settings.IsMobileContConstraintContainerNoEndTrip && lacksNumber(session),
  'inputInfomation',
  'Vui lòng nhập số cont trước khi hoàn thành chuyến.',
)

export const numberedUnlessRepair: ContainerGuard = run => (run.session.trip.IsMasterRepair ? 'next' : numbered(run))

/** Runs guards one after the other, until one does not answer 'next'. */
export const inTurn =
  (...guards: ContainerGuard[]): ContainerGuard =>
  async run => {
    for (const guard of guards) {
      const verdict = await guard(run)
      if (verdict !== 'next') return verdict
    }
    return 'next'
  }

const onlyIf =
  (isMeant: Rule<Container>, ...guards: ContainerGuard[]): ContainerGuard =>
  run =>
    isMeant(run.session) ? inTurn(...guards)(run) : 'next'

/** The last step of a trip. Not of an empty run: that asks where it ends, with guards of its own. */
const endsHere: Rule<Container> = session => !session.trip.IsMobileContEmpty && isLastComplete(session)

export const readAtLastStop = onlyIf(endsHere, endOdometer, endPhoto)
export const numberedAtLastStop = onlyIf(endsHere, numberedUnlessRepair)
export const settledAtStand = onlyIf(({ stop }) => isTractorStand(stop), endOdometer, numbered, endPhoto)

/** One tenant's trailers are left at a point that the driver has added. */
export const isTenantBreak = ({ stop, tenant }: AtContainerStop) =>
  !!tenant.IsWembrix && !!stop.IsBreakRomooc && stop.TypeOfTOLocationID === stopType.trailerBreak
