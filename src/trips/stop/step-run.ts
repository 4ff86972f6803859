import type { Stand } from '../stands'
import type { AtStop } from './stop-session'

export type StopStep = 'locationcome' | 'locationComeUndo' | 'locationloadingstart' | 'locationloadingend' | 'locationleave'

/** One try of a step, on its way through the guards. */
export interface StepRun {
  step: StopStep
  session: AtStop
  /** The stand that the step leads to. */
  stand?: Stand
}

/** Go on with the next guard, end here, or post the step without a further question. */
export type Verdict = 'next' | 'stop' | 'post'
export type Guard = (run: StepRun) => Verdict | Promise<Verdict>
