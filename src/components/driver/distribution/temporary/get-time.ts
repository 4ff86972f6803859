const two = (value: number) => String(Math.floor(value)).padStart(2, '0')

/** How long the vehicle stood: 75 minutes are "01 giờ 15 phút". */
export const getTime = (minutes = 0) => `${two(minutes / 60)} giờ ${two(minutes % 60)} phút`
