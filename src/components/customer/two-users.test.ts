/*
 * Hands testMeetings three cases in which the server's record of a trip changes while a driver has
 * a step open. Every case gives `open` and `begin` for the way to that step, `meanwhile` for the
 * change, `send` for the buttons and `told` for the expected messages. The two cases about
 * returned goods share onReturn, and their changes reach the same line of goods through
 * `returned`.
 */
import { screen } from '@testing-library/dom'
import { expect } from 'vitest'
import type { Tenant } from '../../../server/tenant'
import { openOwnTrip, ownTrip } from '../../../tests/customer-trip'
import { testMeetings, type Meeting } from '../../../tests/two-users'
import { stopKind, stopStatus } from '@/records/distribution'

/**
 * Looks the record up anew at each call. The `!` relies on onReturn having filled the list.
 */
const returned = (site: Tenant) => ownTrip(site).ListGroupProductReturn![0]
/** A line of goods that go back, and one of the things that can be done with it. */
const onReturn = (entry: string): Pick<Meeting, 'open' | 'begin'> => ({
  open: () =>
    openOwnTrip({
      settings: { IsMobileTruckUseEPOD: true },
      // The copy starts with a returned quantity of 5, so setting it to 4 in `meanwhile` is a real
      // change.
      change: trip => void (trip.ListGroupProductReturn = [{ ...trip.ListGroupProduct[0], ID: 1, QuantityReturn: 5 }]),
    }),
  async begin({ tap, user }) {
    await user.click(await screen.findByRole('tab', { name: /^HÀNG TRẢ VỀ/ }))
    await tap(/^Sửa /, entry)
  },
})

testMeetings({
  'a returned quantity that the driver has counted is not replaced unread': {
    ...onReturn('Chỉnh sửa sản lượng'),
    meanwhile: site => void (returned(site).QuantityReturn = 4),
    send: ['Lưu'],
    told: [/vừa được người khác thay đổi.*Sản lượng trả về 4$/],
    posted: { action: { ActionType: 'saveGroupReturn', ObjGroupProduct: { ProductionReturn: 4 } } },
  },
  'goods that are signed by now stay on the trip': {
    ...onReturn('Xóa chi tiết đơn'),
    meanwhile: site => Object.assign(returned(site), { DITOPODStatusID: 2 }),
    send: ['Đồng ý'],
    told: ['Không được phép chỉnh sửa đơn đã ký điện tử'],
  },
  'a receipt is saved though the driver has left by himself, and his truck is not sent off once more': {
    open: () => openOwnTrip(),
    begin: ({ tap }) => tap('Nhận hàng'),
    meanwhile: site =>
      ownTrip(site)
        .ListLocation.filter(({ LocationType }) => LocationType === stopKind.delivery)
        .forEach(stop => (stop.DITOLocationStatusID = stopStatus.left)),
    send: ['Lưu'],
    told: [],
    posted: { products: [{ OrderCode: expect.any(String) as string }] },
  },
})
