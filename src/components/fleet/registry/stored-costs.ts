import type { RegistryCost, RegistryReceipt } from '@/records/fleet-requests'
import { apiService } from '@/services/api/api.service'
import { unrefused } from '@/services/api/read'
import type { Once } from '@/services/api/once'
import { addedTo } from '@/trips/made'
import { actOnFleetRequest, askForRecord, type FleetReply } from '../receipts/fleet-requests'
import type { useReceipt } from '../receipts/use-receipt'

interface Saved {
  action: string
  /** The line that was added or changed. */
  cost: RegistryCost
  done: string
}

/** Saves one line of a stored request. The others go with it as the server has them by then. */
export function saveCost(
  { record, sent }: ReturnType<typeof useReceipt<RegistryReceipt>>,
  { action, cost, done }: Saved,
) {
  const { ID: receiptID } = record.receipt.value!
  const lines = () => record.receipt.value!.ListCost!
  const isFiled = cost.ID! > 0
  let before: RegistryCost[] = []
  /** The line may have been removed meanwhile. */
  const change = (ID: number | undefined) => () =>
    lines().some(line => line.ID === ID) && {
      ...sent(),
      ListCost: lines().map(line => (line.ID === ID ? { ...cost, ID } : line)),
    }
  function add() {
    before = lines()
    return !before.some(({ CostID }) => CostID === cost.CostID) && { ...sent(), ListCost: [...before, cost] }
  }
  const once: Once<FleetReply, RegistryCost> = {
    subject: `cost ${cost.LocalID}`,
    sent: cost,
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
    amend: ({ ID }) => record.change(action, change(ID)),
  }
  return isFiled ? record.change(action, change(cost.ID), { done }) : record.change(action, add, { done, once })
}

export const deleteCost = (receiptID: number, { ID }: RegistryCost) =>
  actOnFleetRequest(
    'deleteCostRegistry',
    { ID: receiptID, Cost: { ID } },
    { once: { subject: `cost ${ID} of ${receiptID} removed` } },
  )
