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
  /** Set by a screen whose state has no title. */
  title?: string
  /** While this is set, the bar shows no back button, and the back key calls this. */
  ownBack?: () => void
  /** Values for the screen when it is built again, such as its scroll position: see `useKeptPlace`. */
  kept: Record<string, unknown>
}

/** A visit as the browser's history keeps it. */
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
/** Marks the history steps since the last sign-out or reload: the user can't return to those before it. */
let run = Date.now()

export const top = computed(() => visits.at(-1))

// A screen that comes into sight puts its role in force. Home has none: its menu goes on with the last one.
watch(top, current => current && current.state !== 'main' && Object.assign(session, copyOf(current.role)), {
  flush: 'sync',
})

/** A plain copy: the browser's history takes no reactive records. */
const copyOf = ({ rights, tileRights, customer }: RoleInForce): RoleInForce => ({
  rights: [...rights],
  tileRights: [...tileRights],
  customer,
})

/** The visits whose screens exist: the one in sight, and the latest of each cached state. */
export const drawn = computed(() => [
  ...parked.value.drawn,
  ...visits.filter(
    (visit, i) =>
      visit === top.value ||
      (states[visit.state].cached && !visits.some((later, j) => j > i && later.state === visit.state)),
  ),
])

const none = { visits: [] as Visit[], drawn: [] as Visit[] }
/** The screens of a user whose session has expired. They stay as they were until he has signed in again. */
const parked = shallowRef(none)
export const parkScreens = () => void (parked.value = { visits: [...visits], drawn: drawn.value })
export const dropScreens = () => void (parked.value = none)

export function takeUpScreens() {
  const returning = parked.value.visits
  // Only the last ones: an iPhone allows a hundred such steps in half a minute, and then throws.
  record(returning.slice(-50))
  visits.splice(0, visits.length, ...returning)
  // Only now: a form that is gone for a moment would pass for closed.
  parked.value = none
}

export const visitKey: InjectionKey<Visit> = Symbol('visit')

/** The visit for which a screen was built. The screen may set its title. */
export function useVisit(): Visit {
  const visit = inject(visitKey)
  if (!visit) throw new Error('Only a screen has a visit')
  return visit
}

interface Opening {
  /** Takes the present screen out of the way back, for a screen that only leads on to another one. */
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
  const current = top.value
  const replaces = replace || !current || addressOf(current.state, current.params) === address
  const position = (current?.position ?? 0) + (replaces ? 0 : 1)
  const step: Step = { run, position, state, params: given, role: copyOf({ ...session, ...role }) }
  if (!steps) history[replaces ? 'replaceState' : 'pushState'](step, '', address)
  // The same screen built anew takes over what was kept, so that it shows the same place.
  enter(step, replaces, current && addressOf(current.state, current.params) === address ? current.kept : undefined)
  if (replaces && current && guarded === current) guarded = top.value
}

/** Opens a state in its own role, not in the present screen's. */
export const goInRole = <Name extends StateName>(name: Name, params?: ParamsOf<Name>, how?: Pick<Opening, 'replace'>) =>
  goState(name, params, { ...how, role: roleFor(name) })

/** When the user's roles have arrived, gives each open screen its own. */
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
 * How many times the app has asked the browser to go back, and it has not done so yet. The app itself shows the earlier
 * screen at once. Screens opened in the meantime are written into the browser's history only when that has
 * arrived at the position `landing`: before that they would be lost.
 */
let steps = 0
let landing = 0
/** Calls that have to wait until then. */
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

/** An absent parameter is written as "~": with an empty part in the address, the next ones would be misread. */
function addressOf(state: StateName, params: Params) {
  const path = states[state].address.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(params[name] ?? '~'))
  const extra = states[state].extra
  return `#${path}${extra && params[extra] ? `?${extra}=${encodeURIComponent(params[extra])}` : ''}`
}

/** The parameters of the screen in sight. A screen reads them once, while it is set up. */
export const getParams = (): Params => top.value?.params ?? {}

/** Builds the screen in sight anew. */
export function reloadState() {
  if (top.value) goState(top.value.state, top.value.params)
}

/** Builds the screen in sight anew with other parameters, for instance to show another record. */
export function replaceParams(params: Record<string, string | number>) {
  if (top.value) goState(top.value.state, { ...top.value.params, ...params }, { replace: true })
}

/** Changes the parameters of a visit, as when a new record gets its number. The screen stays as it is. */
export function renameVisit(visit: Visit, params: Params) {
  visit.params = { ...visit.params, ...params }
  if (visit === top.value && !steps) history.replaceState(stepOf(visit), '', addressOf(visit.state, visit.params))
}

/** Forgets the way back and everything that was kept for its screens. */
export function clearHistory() {
  visits.length = 0
  landing = 0
  run = Date.now() + ++keys
}

/** Opens home as the only screen, in the role of the user who has come. */
export function openHome() {
  clearHistory()
  goState('main')
  assignRoles()
}

/** Whether "back" leads to another screen. */
export const canGoBack = () => visits.length > 1

export function goBack() {
  const before = visits.at(-2)
  if (before) returnTo(before)
}

/**
 * Close what lies over the screen: the uppermost popup, or the side menu. "back" calls them first, and leaves the
 * screen only if all of them answer false.
 */
const covers: (() => boolean)[] = []
export const closesOnBack = (close: () => boolean) => covers.push(close)

export function closeCover(): boolean {
  if (covers.some(close => close())) return true
  const ownBack = top.value?.ownBack
  ownBack?.()
  return !!ownBack
}

/** The first screen, if it has a second step in the browser's history. */
let guarded: Visit | undefined

/**
 * From the first screen, a browser's "back" would leave the app even if a popup is open. A second step in the history
 * for the same screen lets "back" close the popup first.
 */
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
/** Writes the visits into the browser's history: the first replaces the present step, the others follow. */
const record = (shown: Visit[]) =>
  shown.forEach((visit, i) =>
    history[i ? 'pushState' : 'replaceState'](stepOf(visit), '', addressOf(visit.state, visit.params)),
  )
/** Adds a step for the screen in sight, so that "back" does not leave it. */
const stay = (visit: Visit) => history.pushState(stepOf(visit), '', addressOf(visit.state, visit.params))

/**
 * The user has entered an address himself, for which the browser has made a step of its own. Only a signed-in user opens
 * a state in this way, and only one that allows it.
 */
function takeUpAddress(current: Visit) {
  const entered = (Object.keys(states) as StateName[]).find(
    name => states[name].opensByAddress && addressOf(name, {}) === location.hash,
  )
  const opens = entered && entered !== current.state && mgr.getUser()
  const step = stepOf(opens ? { ...current, position: current.position + 1, state: entered, params: {} } : current)
  history.replaceState(step, '', addressOf(step.state, step.params))
  if (opens) enter(step, false)
}

window.addEventListener('popstate', ({ state }) => {
  const step = state as Step | null
  const current = top.value
  // The app's own steps are counted even if a sign-out has closed all screens meanwhile.
  if (steps > 0) {
    if (--steps) return
    record(visits.filter(({ position }) => position >= landing))
    return landed.splice(0).forEach(enter => enter())
  }
  if (!current) return
  if (!step) return takeUpAddress(current)
  const isAhead = step.run === run && step.position > current.position
  if (guarded === current && !isAhead) {
    guarded = undefined
    return closeCover() ? guardFirstScreen() : history.back()
  }
  if (step.run !== run || (step.position < current.position && closeCover())) return stay(current)
  if (allowed(step.state, step.params)[0] !== step.state) {
    clearHistory()
    return goState('login')
  }
  leaveUntil(step.position)
  if (top.value?.position !== step.position) enter(step, false)
})
