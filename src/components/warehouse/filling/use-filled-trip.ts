import { computed, shallowRef, watch } from 'vue'
import type { FilledTrip, OrderLine, StockReply } from '@/records/warehouse'
import { isInDoubt, tellStored, type Once } from '@/services/api/once'
import { useVisit } from '@/services/navigation'
import { useUnsent } from '@/services/unsent'
import { withMore } from '@/trips/building/put-chosen'
import { useStockTrip } from '../use-stock-trip'

/** A trip and the goods that have been gathered for it. They stay until the server has them. */
export function useFilledTrip() {
  const { kept } = useVisit()
  const { id, trip, isMissing, reload, post, shows } = useStockTrip<FilledTrip>('filling')
  const lines = shallowRef((kept.gathered ?? []) as OrderLine[])
  const put = (now: OrderLine[]) => void (kept.gathered = lines.value = now)
  useUnsent(() => lines.value.length)
  void reload()

  const subject = `orders for trip ${id}`
  /** As it was before anything was sent. */
  let before: FilledTrip | undefined
  watch(trip, now => isInDoubt(subject) || (before = now), { flush: 'sync' })

  /** What has joined the trip since. */
  function joined({ ListDetails }: FilledTrip): OrderLine[] {
    const had = (ID: number) => before?.ListDetails?.find(line => line.ID === ID)?.QuantityPlan ?? 0
    return (ListDetails ?? [])
      .map(line => ({ ...line, QuantityPlan: line.QuantityPlan - had(line.ID) }))
      .filter(({ QuantityPlan }) => QuantityPlan > 0)
  }
  const has = (list: OrderLine[], line: OrderLine) => list.some(({ ID }) => ID === line.ID)

  const send = (ListDetails: OrderLine[], once?: Once<StockReply>) =>
    post(
      'saveMaster',
      { MasterItem: { ...trip.value, ListDetails } },
      { once, accepted: () => put([]), done: 'Thêm đơn vào chuyến thành công.' },
    )

  /** After a lost answer the goods are looked for on the trip, and those alone go out that are not there. */
  async function sendRest(made: StockReply, now: OrderLine[]) {
    let stored: OrderLine[] = []
    if (!(await shows(held => (stored = joined(held)))())) return undefined
    const missing = now.filter(line => !has(stored, line))
    const reply = missing.length ? await send(missing) : made
    const isAsWanted = stored.every(line =>
      now.some(({ ID, QuantityPlan }) => ID === line.ID && QuantityPlan === line.QuantityPlan),
    )
    if (reply && !isAsWanted) await tellStored()
    return reply
  }
  const once = (): Once<StockReply, OrderLine[]> => ({
    subject,
    sent: lines.value,
    find: sent => shows(held => sent.every(line => has(joined(held), line)))(),
    amend: sendRest,
  })

  return computed(() => ({
    trip: trip.value,
    isMissing: isMissing.value,
    lines: lines.value,
    reload,
    async search(OrderCode: string) {
      const reply = await post('listOPSGroup', { OrderCode }, { refusal: 'alert' })
      return reply && (reply.ListOPSGroupProduct ?? [])
    },
    add: (more: OrderLine[]) => put(withMore(lines.value, more)),
    remove: (gone: OrderLine) => put(lines.value.filter(line => line !== gone)),
    save: () => send(lines.value, once() as Once<StockReply>),
  }))
}
