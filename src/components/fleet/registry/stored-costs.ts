import type { RegistryCost, RegistryReceipt } from '@/records/fleet-requests'
import { apiService } from '@/services/api/api.service'
import { read } from '@/services/api/read'
import type { WriteOptions } from '@/services/api/write'
import { actOnFleetRequest, type FleetReply } from '../receipts/fleet-requests'

/** The cost lines that the server has for a request. Undefined: they could not be read. */

const linesOf = async (receiptID: number) => {
  const url = apiService.url.DOD.Mobile_Driver_FleetRequest_Item
  const now = await read<RegistryReceipt>(url, { receiptID })
  return now === undefined ? undefined : (now?.ListCost ?? [])
}

/** A request in the form in which it is sent, with all its lines. */
type Item = object & { ID: number; ListCost: RegistryCost[] }

/** Fills in the IDs of lines that were filed with the request: see `RecordKind`. */
export async function withLineIDs(sent: object): Promise<object | undefined> {
  const item = sent as Item
  if (item.ListCost.every(({ ID }) => ID! > 0)) return item
  const now = await linesOf(item.ID)
  const idOf = ({ ID, CostID }: RegistryCost) => now?.find(cost => cost.CostID === CostID)?.ID ?? ID
  return now && { ...item, ListCost: item.ListCost.map(cost => ({ ...cost, ID: idOf(cost) })) }
}

interface Saved {
  action: string
  item: Item
  /** The line that was added or changed. */
  cost: RegistryCost
  done: string
}

export function saveCost({ action, item, cost, done }: Saved) {
  const post = (ListCost: RegistryCost[], how?: WriteOptions<FleetReply>) =>
    actOnFleetRequest(action, { ...item, ListCost }, how)
  const isAdded = !(cost.ID! > 0)
  return post(item.ListCost, {
    done,
    once: isAdded
      ? {
          subject: `cost ${cost.LocalID}`,
          sent: cost,
          find: async lost => {
            const now = await linesOf(item.ID)
            const made = now?.find(({ CostID }) => CostID === (lost as RegistryCost).CostID)
            return made ? { ID: made.ID } : now && null
          },
          amend: ({ ID }) => post(item.ListCost.map(other => (other === cost ? { ...cost, ID } : other))),
        }
      : undefined,
  })
}

export const deleteCost = (receiptID: number, { ID }: RegistryCost) =>
  actOnFleetRequest(
    'deleteCostRegistry',
    { ID: receiptID, Cost: { ID } },
    {
      once: {
        subject: `cost ${ID} of ${receiptID} removed`,
        sent: {},
        find: async () => {
          const now = await linesOf(receiptID)
          return now && (now.some(cost => cost.ID === ID) ? null : {})
        },
      },
    },
  )
