import { layers, tapButton, type OpenLayer } from '@/services/dialogs/layers'

const textOf = ({ title, body }: OpenLayer) =>
  typeof body === 'string' ? body : body && 'markup' in body ? String(body.markup) : String(title)

/** Agrees to all that is asked until a flow is over, and notes it. A list is answered with its last row, `button` wherever there is one of this name. */
export async function sayYes(flow: Promise<unknown>, note: (text: string) => void, button?: string) {
  let over = false
  void flow.finally(() => (over = true))
  while (!over) {
    await new Promise(resolve => setTimeout(resolve))
    const layer = layers.findLast(({ kind }) => kind !== 'overlay')
    if (!layer) continue
    note(textOf(layer))
    if (layer.popupdata && 'rows' in layer.popupdata)
      Object.assign(layer.popupdata, { chosen: (layer.popupdata.rows as object[]).slice(-1) })
    await tapButton(
      layer,
      layer.buttons!.find(({ text }) => text === button) ?? layer.buttons!.find(({ main }) => main)!,
    )
  }
  await flow
}
