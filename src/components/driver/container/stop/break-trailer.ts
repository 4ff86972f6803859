/*
 * Asks the driver to agree before an arrival at a stop where the trailer is left or containers are
 * put down. `breakAgreed` passes other stops on at once; otherwise it shows the question, and on
 * agreement puts the trailer fields on the run before letting it post.
 */
import { dialogService } from '@/services/dialogs/dialog.service'
import { when } from '@/services/values'
import type { AtContainerStop, ContainerGuard } from './container-kind'
import { isTenantBreak, lacksKMEnd, needsKMEnd, numbered } from './guards'

/**
 * Empty when the setting is off or the stop lists nothing, so callers can count on an array.
 */
const putDown = ({ stop, settings }: AtContainerStop) =>
  (settings.IsContainerAllowHewContByCont && stop.ListContainerBreakHew) || []

/** The question that names what stays here: the trailer, or containers. */
function breakQuestion(session: AtContainerStop): string {
  if (isTenantBreak(session)) return 'Cắt mooc thôi nào anh đẹp trai ơi !!'
  const listed = putDown(session)
  if (listed.length > 1) return `Đồng ý hạ cả ${listed.length} cont?`
  const [only] = listed
  // With nothing listed, `only` is undefined and no name results, so the general question below is
  // asked. Place 2 and number ABC give `2 - ABC`.
  const place = session.containers.find(({ ID }) => ID === only?.OPSContainerID)?.STTCont
  const name = [place, only?.ContainerNo].filter(Boolean).join(' - ')
  if (name) return `Đồng ý hạ Cont ${name}?`
  return session.stop.IsHewDown ? 'Đồng ý hạ cont?' : 'Đồng ý cắt romooc?'
}

/** The arrival's fields about the trailer, in place of the goods. */
function breakFields(session: AtContainerStop) {
  const { IsHewDown, IsBreakRomooc } = session.stop
  const ids = IsHewDown ? putDown(session).map(({ OPSContainerID }) => OPSContainerID) : []
  return {
    IsNotDelivery: undefined,
    IsHewDown: !!IsHewDown,
    ...(isTenantBreak(session) ? { IsBreakRomoocNext: true } : { IsBreakRomooc: !!IsBreakRomooc }),
    ...(ids.length && { OpsContBreakIds: ids }),
  }
}

/**
 * Where the plan leaves the trailer, or puts containers down, the driver says whether he does. The arrival goes out
 * with either answer.
 */
export const breakAgreed: ContainerGuard = async run => {
  const { session } = run
  const { stop, trip, profile } = session
  if (!stop.IsBreakRomooc && !stop.IsHewDown) return 'next'
  const isTenants = isTenantBreak(session)
  // The tenant's cancel button does not return `declined`, so it stops the arrival instead of
  // posting it.
  const declines = isTenants ? { text: 'Hủy' } : { text: 'Không đồng ý', onTap: () => 'declined' }
  const answer = await dialogService.popup({
    title: 'Thông báo',
    body: breakQuestion(session),
    closeMark: !isTenants,
    buttons: [
      ...when(isTenants || !trip.IsMobileContNotAllowToRejectBreakMooc, declines),
      { text: 'Đồng ý', main: true, onTap: () => 'agreed' },
    ],
  }).closed
  if (answer === 'declined') return 'post'
  // Closing the popup counts as no agreement. `numbered` runs only after the driver has agreed.
  if (answer !== 'agreed' || (await numbered(run)) === 'stop') return 'stop'
  run.fields = breakFields(session)
  if (isTenants || !profile.tasks.inputKMEnd || !lacksKMEnd(session)) return 'post'
  await dialogService.tell(needsKMEnd)
  // Returning `stop` leaves the post to this callback; returning `post` as well would send the
  // arrival twice.
  void profile.tasks.inputKMEnd(session, () => profile.post(run))
  return 'stop'
}
