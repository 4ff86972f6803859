/** The colour of each vehicle status on maps and in lists. Docks and receipts use the same colours for their own. */
export const vehicleColours = {
  GpsOff: '#6C757D',
  GpsOn: '#138FE9',
  GpsNot: '#B365DA',
  Tendered: '#F7B20C',
  Get: '#844e0e',
  Delivery: '#48BA52',
  Loading: '#f7fb09',
  Complete: '#678BFB',
  Closed: '#ff0000',
  DriverReject: '#d3d5d6',
  GateIn: '#6FD5B2',
}

/** The theme's colours for bands and marks under white text, for tables that hold a colour with each status. */
export const deepColours = {
  grey: '#52636f',
  orange: '#985a00',
  red: '#c02c1a',
  green: '#187a42',
  blue: '#0b6bb5',
}
