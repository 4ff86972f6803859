/*
 * Looks up a stop by its ID among the account's own trips and returns its advance, or undefined
 * when no such stop is there.
 */
import { advanceOf } from '../../actions/meridox.ts'
import { tripsOf } from '../../data/distribution.ts'
import type { Operations, Request } from '../../tenant.ts'

/** What drivers have advanced at their pick-ups. */
export const advance: Operations = {
  Distribution_CODAdvance_Item({ body, tenant, account }: Request<{ OPSLocationID: number }>) {
    const stop = tripsOf(tenant, account)
      .flatMap(({ record }) => record.ListLocation)
      .find(({ ID }) => ID === body.OPSLocationID)
    return stop && advanceOf(stop)
  },
}
