import { standFor } from '@/records/container'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { ContainerGuard, ContainerRun } from './container-kind'
import { isLastComplete } from './facts'
import { endOdometer, endPhoto, inTurn, numbered, numberedUnlessRepair } from './guards'
import { toYard } from './stands'
import { isTrailerStand } from './stop-kinds'

/** A possible end of an empty run, with the guard that follows. */
type Choice = [text: string, follows: ContainerGuard]

const completes = (numbers: ContainerGuard): Choice => [
  'Hoàn thành chuyến',
  inTurn(endOdometer, numbers, endPhoto, () => 'post'),
]
const goes = (text: string, to: number): Choice => [text, inTurn(numbered, toYard(to))]

const withTrailer = [
  completes(numberedUnlessRepair),
  goes('Mooc về bãi', standFor.trailer),
  goes('Đầu về bãi', standFor.tractor),
  goes('Đầu và mooc về bãi', standFor.both),
]
const usual = [completes(numbered), goes('Về bãi xe', standFor.tractor)]

/** Whether the trailer is free once one of the containers here is done with. */
const releasesTrailer = ({ session: { stop, containers } }: ContainerRun) =>
  !isTrailerStand(stop) && containers.some(({ IsRomoocRelease }) => IsRomoocRelease)

/** At the last stop of an empty run, every step first asks the driver where the run ends. */
export const endPointChosen: ContainerGuard = async run => {
  if (!run.session.trip.IsMobileContEmpty || !isLastComplete(run.session)) return 'next'
  const choices = releasesTrailer(run) ? withTrailer : usual
  const chosen = await dialogService.popup({
    title: 'Thông báo',
    body: 'Xác nhận điểm cuối',
    closeMark: true,
    buttons: choices.map(([text, follows], i) => ({ text, main: !i, onTap: () => follows })),
  }).closed
  return chosen ? (chosen as ContainerGuard)(run) : 'stop'
}
