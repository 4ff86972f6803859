import type { TroubleItem } from '@/records/costs'
import { attempt } from '@/services/api/read'
import { dialogService } from '@/services/dialogs/dialog.service'
import { grouped } from '@/services/numbers'
import { renewScreen } from '@/services/unsent'

type Entry = Pick<TroubleItem, 'GroupOfTroubleID' | 'Cost' | 'Description'>

const entryOf = ({ GroupOfTroubleID, Cost, Description }: Entry) =>
  JSON.stringify([GroupOfTroubleID, Cost ?? null, Description ?? ''])
/** What the user has changed in a form that was opened with `cost`. What he has left alone stays as others see to it. */
export const changesTo = (cost: TroubleItem, entered: Partial<TroubleItem>): Partial<TroubleItem> =>
  Object.fromEntries(
    Object.entries(entered).filter(([field, value]) => (value ?? '') !== (cost[field as keyof TroubleItem] ?? '')),
  )

/** All that others may change of a cost. */
export const stateOf = (cost: TroubleItem) => `${cost.ID} ${entryOf(cost)} ${cost.TroubleCostStatusID}`

/**
 * The driver and the office change the same costs. So before a post about some of them, call the function that this one
 * returns: it loads them again. Undefined: they are not as the user has seen them, or did not load. He has been told,
 * and may tap again. `wanted`: what he is about to post. An earlier try may have arrived, so a cost with these values
 * is no news.
 */
export function asSeen(costs: TroubleItem[], load: () => Promise<TroubleItem[] | null | undefined>) {
  let seen = costs
  return async (wanted?: Partial<Entry>): Promise<TroubleItem[] | undefined> => {
    // What he has confirmed goes out, even if he opens another screen meanwhile.
    const listed = await attempt(
      load().then(rows => rows ?? []),
      undefined,
      { anywhere: true },
    )
    if (!listed) return undefined
    // If a cost is gone, the server will refuse the post.
    const now = seen.map(cost => listed.find(({ ID }) => ID === cost.ID) ?? cost)
    const changed = now.filter(
      (cost, i) => stateOf(cost) !== stateOf(seen[i]) && !(wanted && entryOf({ ...cost, ...wanted }) === entryOf(cost)),
    )
    seen = now
    if (!changed.length) return now
    void renewScreen()
    const texts = changed.map(({ GroupOfTroubleName, Cost, Description, TroubleCostStatusName }) =>
      [GroupOfTroubleName, grouped(Cost), Description, TroubleCostStatusName].filter(Boolean).join(' · '),
    )
    dialogService.deny(['Chi phí vừa được người khác thay đổi, vui lòng kiểm tra lại:', ...texts].join('\n'))
    return undefined
  }
}
