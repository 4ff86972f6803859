import { states, type StateName, type StateRecord } from '@/app/states'
import { text } from '@/app/texts'
import type { UserFunction } from '@/records/user'
import { session } from './session'

export interface Role {
  /** Code of the user's function. */
  code: string
  caption: () => string
  icon: string
  /** The role's first screen. */
  state: StateName
  customer?: true
  /** Matches the states whose screens work with the role's rights. */
  owns: RegExp
}

/** The roles that have a tile on the home screen. */
const roles: Role[] = [
  {
    code: 'MobileDriverTruck',
    caption: () => 'TÀI XẾ PHÂN PHỐI',
    icon: 'logistics',
    state: 'distribution_new',
    owns: /^(distribution(?!_trouble_manager)|list_ran_di|list_ran$)/,
  },
  {
    code: 'MobileDriverContainer',
    caption: () => 'TÀI XẾ CONTAINER',
    icon: 'send-gift-o',
    state: 'container_new',
    owns: /^(container(?!_trouble_manager)|cont_|list_ran_co)/,
  },
  {
    code: 'MobileOPSTruck',
    caption: () => 'GIÁM SÁT TẢI',
    icon: 'chart-trending-o',
    state: 'main_manager_distribution',
    owns: /^(main_manager_dist|manager_dist|manager_dashboard_dist|distribution_trouble_manager)/,
  },
  {
    code: 'MobileOPSContainer',
    caption: () => 'GIÁM SÁT CONTAINER',
    icon: 'bar-chart-o',
    state: 'main_manager_container',
    owns: /^(main_manager_cont|manager_cont|manager_dashboard_cont|container_trouble_manager)/,
  },
  {
    code: 'MobileCustomer',
    caption: () => text('Main_Customer'),
    icon: 'friends-o',
    state: 'dashboard_customer_order',
    customer: true,
    owns: /customer/,
  },
  {
    code: 'MobileOPSForwarder',
    caption: () => 'DỊCH VỤ',
    icon: 'description-o',
    state: 'fwd_orderServiceDocument',
    owns: /^fwd_/,
  },
]

/** The roles among the user's functions. */
export const rolesOf = (functions: UserFunction[]) =>
  roles.filter(({ code }) => functions.some(({ Code }) => Code === code))

/**
 * The rights with which a screen works, and which go out with its requests, and whether it shows the customer's view.
 */
export type RoleInForce = Pick<typeof session, 'rights' | 'tileRights' | 'customer'>

/** The role that a state belongs to. A user with a single role always works in it. */
export function roleFor(state: StateName): RoleInForce | undefined {
  const { ListFunction } = session.userInfo
  const heldRoles = rolesOf(ListFunction)
  const role = heldRoles.find(({ owns }) => owns.test(state)) ?? (heldRoles.length === 1 ? heldRoles[0] : undefined)
  if (!role) return undefined
  const rights = ListFunction.findLast(({ Code }) => Code === role.code)!.ListAction ?? []
  return { rights, tileRights: rights, customer: role.customer === true }
}

/** The screens that the user will open: those of his roles, with their tabs and footers. */
export const screensOf = (functions: UserFunction[]) =>
  (Object.entries(states) as [string, StateRecord][])
    .filter(([name]) => rolesOf(functions).some(({ owns }) => owns.test(name)))
    .flatMap(([, { screen, inner = [], tabs = [], footer }]) =>
      [screen, ...inner, ...tabs.map(tab => tab.screen), footer?.screen].filter(tag => tag !== undefined),
    )

/** The state that lists the driver's completed trips: deliveries, container trips or both. */
export function completedTrips(functions: UserFunction[] = []): StateName {
  const holds = (code: string) => functions.some(({ Code }) => Code === code)
  const [delivery, container] = [holds('MobileDriverTruck'), holds('MobileDriverContainer')]
  return delivery === container ? 'list_ran' : delivery ? 'list_ran_di' : 'list_ran_co'
}
