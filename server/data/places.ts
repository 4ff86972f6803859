/** Places of the sample fleet, near real ones of Ho Chi Minh City and the Mekong delta. */
export interface Place {
  id: number
  code: string
  name: string
  address: string
  lat: number
  lng: number
  phone: string
}

/** The fields by which a stop names its place. */
export const placeFields = ({ id, code, name, address, lat, lng }: Place) => ({
  LocationID: id,
  LocationCode: code,
  LocationName: name,
  LocationAddress: address,
  Lat: lat,
  Lng: lng,
})

/**
 * One counter serves all three lists below, so an id is unique across them. Ids follow the order
 * of the calls: a place inserted in the middle shifts the id and phone of each one after it.
 */
let ids = 500
/**
 * The id is raised before the phone is built, so the phone uses the new number: the first place
 * gets 501, and 501 * 617 = 309117 supplies the six digits after the prefix.
 */
const place = (code: string, name: string, address: string, lat: number, lng: number): Place => ({
  id: ++ids,
  code,
  name,
  address,
  lat,
  lng,
  phone: `0908${String(ids * 617)
    .padStart(6, '0')
    .slice(0, 6)}`,
})

/**
 * These get ids 501 to 504. Goods lines name their places by such ids, so keep this list ahead of
 * the others.
 */
export const warehouses = [
  place('K01', 'Kho Bình Dương 2', 'Số 8 đường Thống Nhất, Dĩ An, Bình Dương', 10.9069, 106.7692),
  place('K02', 'Kho Tân Tạo', 'Lô 16 đường số 2, KCN Tân Tạo, Bình Tân, TP. Hồ Chí Minh', 10.7437, 106.5878),
  place('K03', 'Kho Cát Lái', '1295 Nguyễn Thị Định, TP. Thủ Đức, TP. Hồ Chí Minh', 10.7715, 106.7862),
  place('K04', 'Kho Trà Nóc', 'KCN Trà Nóc 1, Bình Thủy, Cần Thơ', 10.0952, 105.7136),
]

/**
 * Ids 505 to 507.
 */
export const stands = [
  place('B01', 'Bãi xe An Sương', 'Quốc lộ 22, Quận 12, TP. Hồ Chí Minh', 10.8443, 106.6136),
  place('B02', 'Bãi xe Bến Lức', 'Quốc lộ 1A, Bến Lức, Long An', 10.6419, 106.4867),
  place('B03', 'Bãi xe Hưng Phú', 'Quốc lộ Nam Sông Hậu, Cái Răng, Cần Thơ', 10.0128, 105.7995),
]

/**
 * Ids 508 to 519. Add new shops at the end to leave the existing ids as they are.
 */
export const shops = [
  place('D01', 'Đại lý Minh Phát', '215 Nguyễn Văn Linh, Quận 7, TP. Hồ Chí Minh', 10.7296, 106.7215),
  place('D02', 'Siêu thị Bình An Quận 8', '77 Phạm Hùng, Quận 8, TP. Hồ Chí Minh', 10.7362, 106.6703),
  place('D03', 'Cửa hàng Thanh Hà', '32 Hùng Vương, Tân An, Long An', 10.5359, 106.4113),
  place('D04', 'Nhà phân phối Tiền Giang', '145 Ấp Bắc, Mỹ Tho, Tiền Giang', 10.3602, 106.3553),
  place('D05', 'Đại lý Hồng Phúc', '18 Đồng Khởi, Bến Tre', 10.2415, 106.3759),
  place('D06', 'Tạp hóa Út Mười', '9 Phạm Thái Bường, Vĩnh Long', 10.2537, 105.9722),
  place('D07', 'Siêu thị Bình An Ninh Kiều', '1 Hòa Bình, Ninh Kiều, Cần Thơ', 10.0334, 105.7868),
  place('D08', 'Nhà phân phối Sóc Trăng', '220 Trần Hưng Đạo, Sóc Trăng', 9.6025, 105.9739),
  place('D09', 'Đại lý Kim Loan', '51 Nguyễn Huệ, Sa Đéc, Đồng Tháp', 10.2926, 105.7569),
  place('D10', 'Cửa hàng Sáu Nhỏ', '88 Trần Hưng Đạo, Long Xuyên, An Giang', 10.3797, 105.4355),
  place('D11', 'Đại lý Bảy Thành', '12 Lê Lợi, Trà Vinh', 9.9347, 106.3453),
  place('D12', 'Nhà phân phối Gò Vấp', '402 Quang Trung, Gò Vấp, TP. Hồ Chí Minh', 10.8354, 106.6659),
]
