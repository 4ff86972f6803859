import type { ShownControl } from '@/trips/stop/shown-control'
import type { AtStop, Delivery, StopKind, StopSession } from './stop-session'

/** No function or object: a rule that is only named in another one, not called, would always hold. */
type Answer = boolean | number | string | null | undefined
export type Rule<Kind extends StopKind = Delivery> = (session: AtStop<Kind>) => Answer

/** A button of the page. `Row` is the record beside which it stands, if there is one. */
export interface Control<Kind extends StopKind = Delivery, Row = unknown> {
  label: string | ((session: AtStop<Kind>) => string)
  /** The present value, where the control changes one that the page shows. */
  value?: (session: AtStop<Kind>) => string | undefined
  /** Without these rules the control is always there, and always enabled. */
  shown?: Rule<Kind>
  enabled?: Rule<Kind>
  /** While this holds, the control has a tick. */
  done?: Rule<Kind>
  /** The control refuses, deletes or cancels something. It stands last, in a colour of its own. */
  takesAway?: boolean
  icon?: string
  run: (session: AtStop<Kind>, row?: Row) => unknown
}

/** A place of the page, with the condition for all of its controls. */
export interface ControlPlace<Kind extends StopKind = Delivery> {
  shown: Rule<Kind>
  controls: Control<Kind>[]
}

/**
 * The controls that show at one place of the page. Before the start there is no stop: only places whose rules need none
 * are drawn.
 */
export function controlsOf<Kind extends StopKind>(given: StopSession<Kind>, place: Kind['place']): ShownControl[] {
  const session = given as AtStop<Kind>
  const { shown, controls } = (session.profile as AtStop<Kind>['profile']).controls[place]
  if (!shown(session)) return []
  return controls
    .filter(control => !control.shown || control.shown(session))
    .map(({ label, icon, value, enabled, done, takesAway, run }) => ({
      text: typeof label === 'string' ? label : label(session),
      icon,
      value: value?.(session),
      enabled: !enabled || !!enabled(session),
      done: !!done?.(session),
      takesAway,
      run: row => run(session, row),
    }))
}

type TaskOf<Kind extends StopKind, Name extends keyof Kind['tasks']> = Kind['tasks'][Name]
/** What a task takes besides the session. */
type FurtherOf<Task> = Task extends (session: never, ...further: infer Further) => unknown ? Further : never

/** Opens a task of the stop. Only profiles that have the task may offer it. */
export const taskOf =
  <Kind extends StopKind>() =>
  <Name extends keyof Kind['tasks']>(name: Name, ...further: FurtherOf<TaskOf<Kind, Name>>) =>
  (session: AtStop<Kind>) => {
    const open = (session.profile as AtStop<Kind>['profile']).tasks[name] as
      ((session: AtStop<Kind>, ...further: unknown[]) => unknown) | undefined
    if (!open) throw new Error(`Nothing does ${String(name)} at this stop`)
    return open(session, ...further)
  }
