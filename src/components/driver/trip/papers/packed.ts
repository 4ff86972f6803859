/** Records as text, for the parameters with which a screen is opened. */
export const packed = (rows: object[]) => btoa(encodeURIComponent(JSON.stringify(rows)))
export const unpacked = <Row>(text?: string): Row[] =>
  text ? (JSON.parse(decodeURIComponent(atob(text))) as Row[]) : []
