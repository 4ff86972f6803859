/*
 * Changes, adds or removes one cost line of a request that the server already has. The posted body
 * is built in callbacks that read `record.receipt` when they are called, not when the popup was
 * opened, so the other lines go out in their present state. A callback that answers false has
 * found nothing left to send.
 */
import type { RegistryCost, RegistryReceipt } from '@/records/fleet-requests'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import type { Once } from '@/services/api/once'
import { addedTo } from '@/trips/made'
import { askForRecord, type FleetReply } from '../receipts/fleet-requests'
import type { useReceipt } from '../receipts/use-receipt'

type Form = Pick<ReturnType<typeof useReceipt<RegistryReceipt>>, 'record' | 'sent'>

interface Saved {
  action: string
  /** See `CostKeeper`. */
  line: () => RegistryCost
  cost?: RegistryCost
  done: string
}

/** Saves one line of a stored request. The others go with it as the server has them by then. */
export function saveCost({ record, sent }: Form, { action, line, cost, done }: Saved) {
  const { ID: receiptID } = record.receipt.value!
  const lines = () => record.receipt.value!.ListCost!
  let before: RegistryCost[] = []
  /** The line may have been removed meanwhile. */
  const change = (ID?: number) => () =>
    lines().some(other => other.ID === ID) && {
      ...sent(),
      ListCost: lines().map(other => (other.ID === ID ? { ...line(), ID } : other)),
    }
  if (cost) return record.change(action, change(cost.ID), { done })

  const added = line()
  function add() {
    // Remembered for `find`, which needs the lines from before the post to tell a new one from
    // them.
    before = [...lines()]
    // A fee can be in the list once only: if fee 81 is there by now, the answer is false.
    return !before.some(({ CostID }) => CostID === added.CostID) && { ...sent(), ListCost: [...before, added] }
  }
  const once: Once<FleetReply, RegistryCost> = {
    subject: `cost ${added.LocalID}`,
    sent: added,
    // After a lost answer the lines are read again, and the added one is looked for by `CostID`
    // and `Price`.
    find: lost =>
      addedTo({
        load: async () =>
          unrefused(await askForRecord<RegistryReceipt>(apiService.url.DOD.Mobile_Driver_FleetRequest_Item, receiptID))
            .ListCost ?? [],
        before,
        sent: [lost],
        by: ['CostID', 'Price'],
        reply: ([{ ID }]): FleetReply => ({ ID }),
      })(),
    // Once found, the line is changed under its stored ID with what the popup holds by then,
    // instead of being added again.
    amend: ({ ID }) => record.change(action, change(ID)),
  }
  return record.change(action, add, { done, once })
}

export function deleteCost({ record }: Form, { ID }: RegistryCost) {
  const { ID: receiptID } = record.receipt.value!
  return record.change(
    'deleteCostRegistry',
    () => record.receipt.value!.ListCost!.some(cost => cost.ID === ID) && { ID: receiptID, Cost: { ID } },
    { once: { subject: `cost ${ID} of ${receiptID} removed` } },
  )
}
