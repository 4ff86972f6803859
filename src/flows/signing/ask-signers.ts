import { reactive } from 'vue'
import { askSignature, type Stroke } from '../ask-signature'
import type { Receiver } from '@/records/epod'
import { dialogService } from '@/services/dialogs/dialog.service'
import { drawsName, givesDetails, type PlaceToSign } from './places-to-sign'
import ReceiverPopup from './receiver.popup.vue'

/**
 * The signatures and details given so far, by the id of their place. They are kept while the list of documents is open,
 * so that nobody has to sign again after a lost answer.
 */
export interface Given {
  details: Map<number, Receiver>
  strokes: Map<number, Stroke[]>
}

/** Pictures of the signatures, by the ids of their places. */
export type Signatures = Map<number, Blob>

/** Asks one signer after the other, each once for all of his places. Undefined: somebody tapped "Quay lại". */
export async function askSigners(signers: PlaceToSign[][], given: Given): Promise<Signatures | undefined> {
  const signatures: Signatures = new Map()
  for (const places of signers) {
    const [
      {
        receiver: { ID, GroupName },
        receiver,
      },
    ] = places
    const keep = <Value>(kept: Map<number, Value>, value: Value) =>
      places.forEach(place => kept.set(place.receiver.ID, value))
    if (givesDetails(places[0])) {
      const details = await askDetails(GroupName ?? '', given.details.get(ID) ?? receiver)
      if (!details) return goBack(given)
      keep(given.details, details)
    }
    if (drawsName(places[0])) {
      const strokes = [...(given.strokes.get(ID) ?? [])]
      const picture = await askSignature(GroupName ?? '', strokes)
      if (!picture) return goBack(given)
      keep(given.strokes, strokes)
      keep(signatures, picture)
    }
  }
  return signatures
}

/** After this, everybody has to sign anew. The details stay. */
const goBack = ({ strokes }: Given) => void strokes.clear()

function askDetails(name: string, { LocationToReceiveBy, LocationToCellphone, LocationToCardNumber }: Receiver) {
  const form = reactive({
    LocationToReceiveBy: LocationToReceiveBy ?? '',
    LocationToCellphone: LocationToCellphone ?? '',
    LocationToCardNumber: LocationToCardNumber ?? '',
  })
  const buttons = [{ text: 'Quay lại' }, { text: 'Xác nhận', main: true, onTap: () => form }]
  return dialogService.popup({ title: `Thông tin ${name} ký nhận`, body: ReceiverPopup, popupdata: form, buttons })
    .closed as Promise<Receiver | undefined>
}
