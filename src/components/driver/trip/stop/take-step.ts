import { refuse, type RefusalLook } from '@/services/api/refuse'
import { dialogService } from '@/services/dialogs/dialog.service'
import type { AtStop, Delivery, StepRun, StopKind } from './stop-session'

/** The beginning of a step, or of another way out of the stop that the guards of its departure judge. */
export const runOf = <Kind extends StopKind = Delivery>(
  session: AtStop<Kind>,
  step: Kind['step'] = session.profile.leaving,
): StepRun<Kind> => ({ step, session, seen: { ...session }, fields: {} })

/**
 * One step at a stop: its guards in order, the question, the post, and the way on. After an accepted scan there is no
 * question.
 */
export async function takeStep<Kind extends StopKind = Delivery>(
  session: AtStop<Kind>,
  step: Kind['step'],
  { asks = true } = {},
) {
  const { profile, leavesByItself, stop } = session as AtStop<StopKind>
  const run = runOf(session as AtStop<StopKind>, step)
  for (const guard of profile.guards[step]) {
    const verdict = await guard(run)
    if (verdict === 'stop') return
    if (verdict === 'post') return profile.post(run)
  }
  const question =
    asks && !(step === profile.leaving && leavesByItself === stop.ID) && profile.question(run.session, run.step)
  if (!question || (await dialogService.confirm(question))) await profile.post(run)
}

/** After a refusal the stop is no longer left by itself. If a post never reached the server, it still is. */
export const refusedStep = (session: { leavesByItself?: number }, look?: RefusalLook) => (error: string) => {
  session.leavesByItself = undefined
  return refuse(error, look)
}
