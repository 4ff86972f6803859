import { lineStatus, onLines, refuse, type OnLines, type Rules } from './rules.ts'

type Scan = OnLines<{ IsStock?: boolean; Barcode?: string }>

const stateOf = (IsStock?: boolean) => (IsStock ? 'ConstraintBarCodeStatusID' : 'ConstraintBarCodeDeliveryStatusID')

const confirm = onLines(({ lines, action: { IsStock, Barcode } }: Scan) => {
  const state = stateOf(IsStock)
  const [before, after] = IsStock ? [lineStatus.waiting, lineStatus.picked] : [lineStatus.picked, lineStatus.delivered]
  // Some goods need no scan of their own.
  const open = lines.filter(line => line[state] === 1 || (!line[state] && line.DITOGroupProductStatusID === before))
  if (!open.length) return refuse('Hàng hóa đã được <i>xác nhận</i> trước đó.')
  for (const line of open)
    Object.assign(line, { [state]: Barcode ? 2 : IsStock ? 3 : 4, DITOGroupProductStatusID: after })
  return { ListUpdated: open.map(({ ID }) => ID) }
})

/** Goods that are confirmed line by line, taken back, or left out. */
export const barcodes: Rules = {
  barcodescan(asked) {
    const { DITOGroupProductID = -1, ListID = [], Barcode } = asked.action as Scan['action']
    // The code fits no goods of the trip. It could belong to an order that joins the trip now, but there is none here.
    return DITOGroupProductID < 0 && !ListID.length
      ? refuse(`Không có đơn hàng nào mang mã ${Barcode}.`)
      : confirm(asked)
  },
  revertgroup: onLines(({ lines }) => {
    for (const line of lines) line.ConstraintBarCodeDeliveryStatusID = 1
  }),
  deletegroup: onLines(
    ({ lines, trip: { record } }) =>
      void (record.ListGroupProduct = record.ListGroupProduct.filter(line => !lines.includes(line))),
  ),
  cancelgroup: onLines(({ lines }) => {
    for (const line of lines)
      Object.assign(line, {
        ConstraintBarCodeDeliveryStatusID: 0,
        QuantityBBGN: 0,
        QuantityReturn: line.QuantityTranfer,
      })
  }),
}
