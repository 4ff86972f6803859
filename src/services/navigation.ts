import { computed, inject, reactive, shallowReactive, shallowRef, watch, type InjectionKey } from 'vue'
import { states, type Params, type ParamsOf, type StateName } from '@/app/states'
import { roleFor, type RoleInForce } from './session/roles'
import { session } from './session/session'
import { mgr } from './session/sign-in-client'

/** One showing of a screen. Opening a state again is a new visit: its screen starts afresh. */
export interface Visit {
  key: number
  /** Place in the browser's history. */
  position: number
  state: StateName
  params: Params
  role: RoleInForce
  openedAt: number
  /** Set by the screens whose state has no title of its own. */
  title?: string
  /** Its screen has a way back of its own just now: the bar offers none, and "back" takes this one. */
  ownBack?: () => void
  /** Kept for the screen when it is built again: see `useKeptPlace`. */
  kept: Record<string, unknown>
}

interface Step {
  run: number
  position: number
  state: StateName
  params: Params
  role: RoleInForce
}

/** The screens behind one another, the one in sight last. */
const visits = shallowReactive<Visit[]>([])
let keys = 0
/** Steps of the browser's history from before a sign-out or a reload are not ours to return to. */
let run = Date.now()

export const top = computed(() => visits.at(-1))

/** A screen that is in sight again works as it did. Home has no role of its own: its menu goes on with the last one. */
watch(top, here => here && here.state !== 'main' && Object.assign(session, copyOf(here.role)), { flush: 'sync' })

/** The browser's history takes plain records alone. */
const copyOf = ({ rights, customer }: RoleInForce): RoleInForce => ({ rights: [...rights], customer })

/** The one in sight, and behind it the cached states as they were left, each once. */
export const drawn = computed(() => [
  ...parked.value.drawn,
  ...visits.filter(
    (visit, i) =>
      visit === top.value ||
      (states[visit.state].cached && !visits.some((later, j) => j > i && later.state === visit.state)),
  ),
])

const none = { visits: [] as Visit[], drawn: [] as Visit[] }
/** Screens that wait behind the sign-in, as they were left, until their user is back. */
const parked = shallowRef(none)
export const parkScreens = () => void (parked.value = { visits: [...visits], drawn: drawn.value })
export const dropScreens = () => void (parked.value = none)

export function takeUpScreens() {
  const back = parked.value.visits
  parked.value = none
  record(back)
  visits.splice(0, visits.length, ...back)
}

export const visitKey: InjectionKey<Visit> = Symbol('visit')

/** The visit that a screen belongs to; its title can be set. */
export function useVisit(): Visit {
  const visit = inject(visitKey)
  if (!visit) throw new Error('Only a screen has a visit')
  return visit
}

interface Opening {
  /** Leaves the present screen out of the way back: a screen that only leads on to another one goes so. */
  replace?: boolean
  /** Changes to the role in force. */
  role?: Partial<RoleInForce>
}

/** Opens a state; its screen is built anew, also when it is the one in sight. */
export function goState<Name extends StateName>(
  name: Name,
  params: ParamsOf<Name> = {},
  { replace = false, role }: Opening = {},
) {
  const [state, given] = allowed(name, textOf(params))
  const address = addressOf(state, given)
  const here = top.value
  const replaces = replace || !here || addressOf(here.state, here.params) === address
  const position = (here?.position ?? 0) + (replaces ? 0 : 1)
  const step: Step = { run, position, state, params: given, role: copyOf({ ...session, ...role }) }
  if (!steps) history[replaces ? 'replaceState' : 'pushState'](step, '', address)
  // The same screen, afresh: it stands where it stood.
  enter(step, replaces, here && addressOf(here.state, here.params) === address ? here.kept : undefined)
}

/** Opens a state in the role that it belongs to, not in the present screen's. */
export const goInRole = <Name extends StateName>(name: Name, params?: ParamsOf<Name>, how?: Pick<Opening, 'replace'>) =>
  goState(name, params, { ...how, role: roleFor(name) })

/** The user's roles have just come: screens that he has opened in the meantime get theirs. */
export function assignRoles() {
  for (const visit of visits) visit.role = roleFor(visit.state) ?? visit.role
  if (top.value) Object.assign(session, copyOf(top.value.role))
}

/**
 * Leads back to a state. The screens that were opened from it leave the way back. If it was not on the way, it replaces
 * the present screen.
 */
export function backTo<Name extends StateName>(name: Name, params: ParamsOf<Name> = {}) {
  const behind = visits.findLast((visit, i) => visit.state === name && i < visits.length - 1)
  if (behind) returnTo(behind)
  goState(name, params, { replace: true })
}

/**
 * Our own steps back that the browser has not taken yet. The app shows the screen at once. Screens opened in the
 * meantime enter the browser's history only when it has arrived at `landing`: before that they would be lost.
 */
let steps = 0
let landing = 0
const landed: (() => void)[] = []

function returnTo({ position }: Visit) {
  steps++
  landing = position
  history.go(position - top.value!.position)
  leaveUntil(position)
}

function leaveUntil(position: number) {
  const left = visits.findIndex(visit => visit.position > position)
  if (left >= 0) visits.splice(left)
}

function enter({ position, state, params, role }: Step, replaces: boolean, kept: Visit['kept'] = {}) {
  const visit = reactive<Visit>({ key: ++keys, position, state, params, role, openedAt: Date.now(), kept })
  visits.splice(replaces ? visits.length - 1 : visits.length, replaces ? 1 : 0, visit)
}

/** Without a session everything leads to the sign-in, but for the change of a password that the sign-in demands. */
function allowed(name: StateName, params: Params): [StateName, Params] {
  if (name === 'login' || mgr.getUser() || (name === 'change_password' && mgr.getUser(true))) return [name, params]
  return ['login', {}]
}

function textOf(params: object): Params {
  const given = Object.entries(params).filter(([, value]) => value !== undefined && value !== null && value !== '')
  return Object.fromEntries(given.map(([name, value]) => [name, String(value)]))
}

/** Absent parameters stand as "~": an empty segment would shift the next ones. */
function addressOf(state: StateName, params: Params) {
  const path = states[state].address.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(params[name] ?? '~'))
  const extra = states[state].extra
  return `#${path}${extra && params[extra] ? `?${extra}=${encodeURIComponent(params[extra])}` : ''}`
}

/** The parameters of the screen in sight. A screen reads them once, while it is set up. */
export const getParams = (): Params => top.value?.params ?? {}

/** Starts the screen in sight afresh. */
export function reloadState() {
  if (top.value) goState(top.value.state, top.value.params)
}

/** Starts the screen in sight afresh for something else of its kind. */
export function replaceParams(params: Record<string, string | number>) {
  if (top.value) goState(top.value.state, { ...top.value.params, ...params }, { replace: true })
}

/** Changes the parameters of a visit, as when a new record gets its number. The screen stays as it is. */
export function renameVisit(visit: Visit, params: Params) {
  visit.params = { ...visit.params, ...params }
  if (visit === top.value && !steps) history.replaceState(stepOf(visit), '', addressOf(visit.state, visit.params))
}

/** Forgets the way back and everything kept on it. */
export function clearHistory() {
  visits.length = 0
  landing = 0
  run = Date.now() + ++keys
}

/** Whether "back" leads to another screen. */
export const canGoBack = () => visits.length > 1

export function goBack() {
  const before = visits.at(-2)
  if (before) returnTo(before)
}

/** Something that "back" closes before it leaves the screen: a popup, the side menu. */
const covers: (() => boolean)[] = []
export const closesOnBack = (close: () => boolean) => covers.push(close)

export function closeCover(): boolean {
  if (covers.some(close => close())) return true
  const ownBack = top.value?.ownBack
  ownBack?.()
  return !!ownBack
}

/**
 * A browser would leave the app from the first screen even if a popup lies over it. One more step in its history lets
 * "back" close the popup first.
 */
let guarded: Visit | undefined
export function guardFirstScreen() {
  if (steps) return void landed.push(guardFirstScreen)
  if (!top.value || canGoBack() || guarded === top.value) return
  guarded = top.value
  stay(top.value)
}

const stepOf = ({ position, state, params, role }: Visit): Step => ({
  run,
  position,
  state,
  params: { ...params },
  role: copyOf(role),
})
/** The first one in the place of the present step, the others after it. */
const record = (shown: Visit[]) =>
  shown.forEach((visit, i) =>
    history[i ? 'pushState' : 'replaceState'](stepOf(visit), '', addressOf(visit.state, visit.params)),
  )
const stay = (here: Visit) => history.pushState(stepOf(here), '', addressOf(here.state, here.params))

window.addEventListener('popstate', ({ state }) => {
  const step = state as Step | null
  const here = top.value
  // Our own steps are counted also when a sign-out has taken the screens away meanwhile.
  if (steps > 0) {
    if (--steps) return
    record(visits.filter(({ position }) => position >= landing))
    return landed.splice(0).forEach(enter => enter())
  }
  if (!here) return
  const isAhead = step?.run === run && step.position > here.position
  if (guarded === here && !isAhead) {
    guarded = undefined
    return closeCover() ? guardFirstScreen() : history.back()
  }
  if (!step || step.run !== run || (step.position < here.position && closeCover())) return stay(here)
  if (allowed(step.state, step.params)[0] !== step.state) {
    clearHistory()
    return goState('login')
  }
  leaveUntil(step.position)
  if (top.value?.position !== step.position) enter(step, false)
})
