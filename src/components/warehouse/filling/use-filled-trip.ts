import { computed, shallowRef, watch } from 'vue'
import type { FilledTrip, OrderLine, StockReply } from '@/records/warehouse'
import { isInDoubt, tellStored, type Once } from '@/services/api/once'
import { useVisit } from '@/services/navigation'
import { useUnsent } from '@/services/unsent'
import { withMore } from '@/trips/building/put-chosen'
import { useStockTrip } from '../use-stock-trip'

/** A trip and the goods that are gathered for it. They are kept until the server has accepted them. */
export function useFilledTrip() {
  const { kept } = useVisit()
  const { id, trip, isMissing, reload, post, shows } = useStockTrip<FilledTrip>('filling')
  const lines = shallowRef((kept.gathered ?? []) as OrderLine[])
  const setLines = (now: OrderLine[]) => void (kept.gathered = lines.value = now)
  useUnsent(() => lines.value.length)
  void reload()

  const subject = `orders for trip ${id}`
  /** The trip as it was before anything was sent. */
  let before: FilledTrip | undefined
  function note(now?: FilledTrip) {
    if (!isInDoubt(subject)) before = now
  }
  watch(trip, note, { flush: 'sync' })

  /** Goods that have been added to the trip since then. */
  function joined({ ListDetails }: FilledTrip): OrderLine[] {
    const earlier = (ID: number) => before?.ListDetails?.find(line => line.ID === ID)?.QuantityPlan ?? 0
    return (ListDetails ?? [])
      .map(line => ({ ...line, QuantityPlan: line.QuantityPlan - earlier(line.ID) }))
      .filter(({ QuantityPlan }) => QuantityPlan > 0)
  }
  const has = (list: OrderLine[], line: OrderLine) => list.some(({ ID }) => ID === line.ID)

  const send = (ListDetails: OrderLine[], once?: Once<StockReply, OrderLine[]>) =>
    post(
      'saveMaster',
      { MasterItem: { ...trip.value, ListDetails } },
      { once: once as Once<StockReply>, accepted: () => setLines([]), done: 'Thêm đơn vào chuyến thành công.' },
    )

  /** After a lost answer only those goods are sent again that have not reached the trip. */
  const once = (): Once<StockReply, OrderLine[]> => ({
    subject,
    sent: lines.value,
    find: sent =>
      shows(
        now => sent.every(line => has(joined(now), line)),
        now => ({ Data: joined(now) }),
      )(),
    async amend(made, wanted) {
      const stored = made.Data as OrderLine[]
      const missing = wanted.filter(line => !has(stored, line))
      const reply = missing.length ? await send(missing) : made
      const isWanted = ({ ID, QuantityPlan }: OrderLine) =>
        wanted.some(line => line.ID === ID && line.QuantityPlan === QuantityPlan)
      if (reply && !stored.every(isWanted)) await tellStored()
      return reply
    },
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
    add: (more: OrderLine[]) => setLines(withMore(lines.value, more)),
    remove: (gone: OrderLine) => setLines(lines.value.filter(line => line !== gone)),
    save: () => send(lines.value, once()),
  }))
}
