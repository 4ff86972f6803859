import { expect } from 'vitest'
import { openOwnTrip, ownTrip } from '../../../tests/customer-trip'
import { testMeetings } from '../../../tests/two-users'
import { stopKind, stopStatus } from '@/records/distribution'

testMeetings({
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
