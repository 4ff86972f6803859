/*
 * Gathers order lines for one trip and adds them to it on the server. Lines wait in `lines`,
 * mirrored in the visit's `kept`, until `save` has them accepted and takes them out. If an earlier
 * attempt got no answer, the quantities before it and those stored now tell whether its goods have
 * arrived.
 */
import { computed, shallowRef } from 'vue'
import type { FilledTrip, OrderLine, StockReply } from '@/records/warehouse'
import { useVisit } from '@/services/navigation'
import { useUnsent } from '@/services/unsent'
import { exact } from '@/services/values'
import { withMore } from '@/trips/building/put-chosen'
import { fromNow } from '@/trips/if-offered'
import { changedIn } from '@/trips/made'
import { useStockTrip } from '../use-stock-trip'

/** A trip and the goods that are gathered for it. They are kept until the server has accepted them. */
export function useFilledTrip() {
  const { kept } = useVisit()
  const { id, trip, isMissing, reload, post, present, stored } = useStockTrip<FilledTrip>('filling')
  const lines = shallowRef((kept.gathered ?? []) as OrderLine[])
  // Takes a new array each time: a `shallowRef` doesn't notice changes inside the old one.
  const setLines = (now: OrderLine[]) => void (kept.gathered = lines.value = now)
  useUnsent(() => lines.value.length)
  void reload()

  /** Adds the goods to those that the trip has. */
  function save() {
    // Held fast for this attempt, since `lines` may be replaced while the request is under way.
    const sent = lines.value
    /** How much of each line the trip has. Undefined: the server doesn't say. */
    const quantities = ({ ListDetails }: FilledTrip) =>
      ListDetails && sent.map(({ ID }) => ListDetails.find(line => line.ID === ID)?.QuantityPlan ?? 0)
    const { fields, once } = fromNow({
      load: present,
      sent,
      fields: now => ({ MasterItem: { ...now, ListDetails: sent } }),
      find(before) {
        // Without a list from the server, the trip counts as having had 0 of each line.
        const earlier = quantities(before) ?? sent.map(() => 0)
        return changedIn({
          load: stored,
          part: quantities,
          before: earlier,
          // Compares the increase, not the total: 5 before and 3 sent is made at 8. One line that
          // differs, or an unknown list, means not made.
          isMade: now => now?.every((all, i) => exact(all - earlier[i]) === sent[i].QuantityPlan),
          reply: () => ({ Data: sent }),
        })
      },
    })
    return post<StockReply>('saveMaster', fields, {
      done: 'Thêm đơn vào chuyến thành công.',
      accepted({ Data }, isAsSent) {
        // If the answer is for other goods than the present ones, just the lines it names leave,
        // and those gathered since stay.
        const added = isAsSent ? lines.value : (Data as OrderLine[])
        setLines(lines.value.filter(line => !added.some(({ ID }) => ID === line.ID)))
      },
      once: { subject: `orders for trip ${id}`, ...once },
    })
  }

  return computed(() => ({
    trip: trip.value,
    isMissing: isMissing.value,
    lines: lines.value,
    reload,
    async search(OrderCode: string) {
      const reply = await post('listOPSGroup', { OrderCode }, { refusal: 'alert', reads: true })
      // A failed search passes its empty reply on, so it differs from a search that found nothing,
      // which gives [].
      return reply && (reply.ListOPSGroupProduct ?? [])
    },
    add: (more: OrderLine[]) => setLines(withMore(lines.value, more)),
    // Compares objects, not IDs: `gone` must come from the current `lines`.
    remove: (gone: OrderLine) => setLines(lines.value.filter(line => line !== gone)),
    save,
  }))
}
