/** Records in an address: one screen hands them to the next. */
export const packed = (rows: object[]) => btoa(encodeURIComponent(JSON.stringify(rows)))
export const unpacked = <Row>(text?: string): Row[] =>
  text ? (JSON.parse(decodeURIComponent(atob(text))) as Row[]) : []
