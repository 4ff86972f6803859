/*
 * Checks that the manager's pages still work when replies lack fields or carry them under other
 * names. Each row of the table has a title and a function that opens a page, thins out a reply
 * with `alter` and then acts as a dispatcher. What counts is mostly the post that results: an ID
 * must survive although nothing on the page can name it, and nothing may be sent twice.
 * `joinsUnseen` serves the two rows in which a load joins a trip that does not list it.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { tripID } from '../../../server/data/trips'
import { handOf } from '../../../tests/lost-posts'
import { closed, openManaged } from '../../../tests/managed-trip'
import { openApp, type TestTenant } from '../../../tests/open-app'
import type { Operation } from '@/app/endpoints'
import type { ParamsOf } from '@/app/states'
import type { ManagerDITOMaster } from '@/records/managed-trips'
import { settingService } from '@/services/session/setting.service'
import { renewScreen } from '@/services/unsent'

/** An answer without some fields, and with others in their place. */
const alter = (server: TestTenant, operation: Operation, without: string[], more: object = {}) => {
  // `more` is spread last, so its values win over those of the record. Only top-level fields are
  // reached; nested ones need a change of their own.
  const change = (record: object) => ({
    ...Object.fromEntries(Object.entries(record).filter(([field]) => !without.includes(field))),
    ...more,
  })
  // A list is changed record by record, a single record directly.
  server.alter<object>(operation, reply => (Array.isArray(reply) ? reply.map(change) : change(reply)))
}
/**
 * A driver's ID that is meant to be in no list, so that it can reach a post only from the trip
 * itself.
 */
const unlisted = 4711

/** Something joins a trip that does not list it, and the answer is lost. */
async function joinsUnseen<
  Name extends 'manager_container_detail_add_container' | 'manager_distribution_detail_add_group_product',
>(state: Name, params: ParamsOf<Name>, [trip, list]: [Operation, string], send: string[], post: Operation) {
  const { tenant, user } = await openApp(state, {
    as: 'dispatcher',
    params,
    // The trip loses its list of loads, and a page of candidates without rows comes without `Data`
    // too. So neither place can tell whether the load has arrived.
    prepare(_, server) {
      alter(server, trip, [list])
      server.alter<{ Data: object[] }>('Manager_Container_AddContainer_ListData', reply =>
        reply.Data.length ? reply : {},
      )
    },
  })
  const { tap } = handOf({ user })
  // The names begin with the code of an order or a container, which leaves out other checkboxes.
  await user.click((await screen.findAllByRole('checkbox', { name: /^(DH|SC|TCLU)/ }))[0])
  tenant.answer(post, { fault: 'lost', times: 1 })
  // `OK` closes the message about the lost answer, then the same load is sent again. As its fate
  // cannot be found out, the user is told so and the count of posts stays at one.
  await tap(...send, 'OK', ...send)
  await screen.findByText(/^Không rõ nội dung gửi lần trước/)
  expect(tenant.calls(post)).toHaveLength(1)
}

/** Other companies' servers send fewer fields than ours. */
test.each<[string, () => Promise<void>]>([
  [
    'a delivery trip keeps a driver who has no name, and is in no list of the vendor',
    async () => {
      const { tap, last } = await openManaged('DI', {
        state: 'planned',
        prepare: (_, server) => alter(server, 'Manager_Item_Distribution', ['DriverName1'], { CATDriverID: unlisted }),
      })
      // No driver is picked here, so the ID in the post has to be the one that came with the trip.
      await tap('Đổi xe', 'Lưu', 'Hủy')
      await waitFor(() =>
        expect(last('Manager_Distribution_Action')).toMatchObject({
          action: { ActionType: 'changeVendor', DistributionItem: { CATDriverID: unlisted } },
        }),
      )
    },
  ],
  [
    'so does a container trip that gets another trailer',
    async () => {
      const { tap, pick, last } = await openManaged('CO', {
        state: 'planned',
        prepare: (_, server) => alter(server, 'Manager_Item_Cont', ['DriverName1'], { CUSDriverID1: unlisted }),
      })
      // Only the trailer is picked; the driver must go along unchanged, read from `CUSDriverID1`
      // and posted as `DriverID1`.
      await tap('Đổi nhà xe')
      await pick(/^Romooc/, '51R-142.32')
      await tap('Lưu', 'Đồng ý')
      await waitFor(() =>
        expect(last('Manager_Container_MasterUpdateInfo_Action')).toMatchObject({ DriverID1: unlisted }),
      )
    },
  ],
  [
    'the firm’s own trip names its driver in another field, and does not go without one',
    async () => {
      const { tenant, user } = await openApp('manager_container_detail', { as: 'dispatcher', params: { id: 9114 } })
      const { tap } = handOf({ user })
      const posts = () => tenant.calls('Manager_Container_MasterUpdateInfo_Action')
      await tap('Đổi nhà xe', 'Lưu', 'Đồng ý')
      await closed()
      // The trip goes out with -1 as its vendor and with a driver, though none was picked on the
      // page.
      expect(posts()).toMatchObject([{ VendorID: -1, DriverID1: expect.any(Number) }])
      // Now the reply lacks the driver as well. The screen has to be renewed first, since the page
      // still holds the trip as it was loaded before.
      alter(tenant, 'Manager_Item_Cont', ['DriverID1'])
      await renewScreen()
      await tap('Đổi nhà xe', 'Lưu')
      await screen.findByText('Chưa chọn tài xế')
    },
  ],
  [
    'reasons for refusing a cost may have their name in another field',
    async () => {
      const { user } = await openApp('distribution_trouble_manager', {
        as: 'dispatcher',
        params: { id: tripID('PHI-CHANG') },
        // `Name` is dropped and `ReasonName` put in its place, so the option can only get its
        // caption from the second field.
        prepare: (_, server) =>
          alter(server, 'App_GroupTroubleRejectReason_List', ['Name'], { ReasonName: 'Sai định mức' }),
      })
      await user.click(await screen.findByRole('checkbox', { name: /^Vá vỏ/ }))
      await handOf({ user }).tap('Từ chối', 'Đồng ý')
      expect(await screen.findAllByRole('option', { name: 'Sai định mức' })).not.toEqual([])
    },
  ],
  [
    'a trip can be rated where the list does not say how far it is',
    async () => {
      await openApp('manager_distribution', {
        as: 'dispatcher',
        params: { statusId: 3 },
        // `TypeID` is missing from the rows of the list, yet the button for rating must appear.
        prepare: (_, server) => alter(server, 'Manager_List_Distribution_PageLoadingFull_Change', ['TypeID']),
      })
      expect(await screen.findAllByRole('button', { name: 'ĐÁNH GIÁ' })).not.toEqual([])
    },
  ],
  [
    'the road to a stop on the map is measured although the stops have no ID',
    async () => {
      const { tenant, user, tap, driver } = await openManaged('DI', {
        // The stops lie inside the trip, where `alter` does not reach, so each is copied here
        // without its `ID`.
        prepare: (_, server) =>
          server.alter<ManagerDITOMaster>('Distribution_Manager_Item', trip => ({
            ...trip,
            ListLocation: trip.ListLocation.map(({ ID: _, ...stop }) => stop),
          })),
      })
      // Set after the page is open and before the map is used; the test turns the measuring of
      // distances on for itself.
      settingService.data.IsRequestGoogleGetDistance = true
      await user.click(screen.getByRole('tab', { name: 'LỘ TRÌNH' }))
      await screen.findByTitle(driver().VehicleRegNo!)
      await tap('Khoảng cách')
      // With no `ID` to go by, the stop is named by its `LocationID`, here that of the last stop.
      await waitFor(() =>
        expect(tenant.calls('App_GetDistance')).toMatchObject([
          { action: { LocationID: driver().ListLocation.at(-1)!.LocationID } },
        ]),
      )
    },
  ],
  [
    'a container is not taken for missing where the trip does not list it',
    () =>
      joinsUnseen(
        'manager_container_detail_add_container',
        { id: 9100 },
        ['Manager_Item_Cont', 'ListContainer'],
        ['Kẹp', 'Đồng ý'],
        'Manager_Container_AddContainer_Action',
      ),
  ],
  [
    'nor is an order',
    () =>
      joinsUnseen(
        'manager_distribution_detail_add_group_product',
        { id: 101_001, isReturn: false },
        ['Manager_Item_Distribution', 'ListGroupProduct'],
        ['Thêm 1'],
        'Manager_Distribution_GroupProductAction',
      ),
  ],
])('%s', (_, run) => run())
