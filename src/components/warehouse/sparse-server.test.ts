/*
 * Runs three warehouse scenarios in the opened app against a test server whose replies lack fields
 * or keep stale ones, and checks what the screens make of them. Each row pairs a title with a
 * function that opens one screen, bends the server's answers and then acts as the user. An answer
 * has to be bent before the tap that requests it, so the overrides stand between the steps.
 * Closure variables such as `objection` let a row change the server's behaviour halfway through.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import type { HeldLine } from '../../../server/data/stock-trips'
import { vehicles } from '../../../server/data/company'
import { tripID } from '../../../server/data/trips'
import { emptyTrips } from '../../../server/operations/warehouse/empty-trips'
import { tripCheck } from '../../../server/operations/warehouse/trip-check'
import { driversTrips } from '../../../tests/delivery'
import { handOf } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'
import { stopStatus } from '@/records/distribution'
import { handOver } from '@/records/warehouse'
import { top } from '@/services/navigation'

/** Other companies' servers send fewer fields than ours, and keep what ours forgets. */
test.each<[string, () => Promise<void>]>([
  [
    'a trip that does not say what is on it: nobody can tell whether goods got there',
    async () => {
      const { tenant, user } = await openApp('stock_add_order_into_master', {
        as: 'warehouse',
        params: { masterID: tripID('KHO-RONG-1') },
      })
      const { tap } = handOf({ user })
      tenant.answer('StockAddOrderIntoMaster_Action', request => {
        // The ordinary handler does its work first, and only then is the list removed from its
        // reply. A reply without a `MasterItem` passes unchanged.
        const reply = emptyTrips.StockAddOrderIntoMaster_Action!(request) as { MasterItem?: { ListDetails?: object[] } }
        delete reply.MasterItem?.ListDetails
        return reply
      })
      await tap('Thêm đơn')
      await user.type(await screen.findByPlaceholderText('Nhập mã đơn hàng'), 'DH-102{Enter}')
      await screen.findByRole('cell', { name: 'DH-102' })
      // Set once the order's cell is shown, so the steps up to there run without the fault.
      // `times: 1` limits it to one write.
      tenant.answer('writes', { fault: 'lost', times: 1 })
      // 'Lưu' and 'Đồng ý' come twice: the first round meets the lost answer, the second is the
      // retry. The retry has to find out whether the first write arrived, which a trip without
      // `ListDetails` cannot tell.
      await tap('Đồng ý', 'Lưu', 'Đồng ý', 'OK', 'Lưu', 'Đồng ý')
      await screen.findByText(/^Không rõ nội dung gửi lần trước/)
    },
  ],
  [
    'a trip that still lists an order that was taken off it is handed over without that order',
    async () => {
      const masterID = tripID('KHO-40')
      let cancelled: HeldLine
      const { tenant, user } = await openApp('stock_check_master', {
        as: 'warehouse',
        params: { masterID },
        prepare(site) {
          const trip = driversTrips(site, 'loading').find(({ record }) => record.ID === masterID)!.record
          trip.ListGroupProduct = trip.ListGroupProduct.slice(0, 1)
          // `slice` copies the list but not its lines, so this is the very object in the trip's
          // list: a status set on it later shows there too.
          cancelled = trip.ListGroupProduct[0]
          trip.ListLocation[0].DITOLocationStatusID = stopStatus.arrived
        },
      })
      let objection: object | undefined = { Error: 'Đơn chưa được kiểm', ErrorCode: 'ShippedStatusError' }
      tenant.answer('StockCheckMaster_Action', request => {
        const { ActionType } = request.body.action
        if (ActionType === 'confirmMasterSO' && objection) return objection
        if (ActionType !== 'cancelPickup') return tripCheck.StockCheckMaster_Action!(request)
        // The line is only marked, not removed, so the trip goes on listing the order after it was
        // taken off.
        cancelled.ConfirmStatusID = handOver.cancelled
        return {}
      })
      const { tap } = handOf({ user })
      await tap(/^Hủy đơn/, 'Đồng ý', 'Bàn giao', 'Đồng ý')
      await screen.findByText('Đơn chưa được kiểm')
      // The refusal must not bring the cancelled order back as one that can still be cancelled.
      expect(screen.queryByRole('button', { name: /^Hủy đơn/ })).toBeNull()
      // The server's list counts again for whoever wants to check it.
      objection = undefined
      await tap('Kiểm tra lại', /^Hủy đơn/, 'Đồng ý', 'Bàn giao', 'Đồng ý')
      await waitFor(() => expect(top.value?.state).toBe('stock_list_check_master'))
      // The trip had a single order, so the last confirmation must carry an empty list although
      // the server still holds the line.
      expect(tenant.calls('StockCheckMaster_Action').at(-1)).toMatchObject({
        action: { ActionType: 'confirmMasterSO', MasterItem: { ListOPSGroup: [] } },
      })
    },
  ],
  [
    'trips and vehicles of which only the IDs are known can be told apart',
    async () => {
      const { user } = await openApp('stock_list_check_master', {
        as: 'warehouse',
        prepare(_, server) {
          server.alter<{ ID: number }[]>('Stock_List_Check_Master_PageLoadingFull', rows =>
            rows.map(({ ID }) => ({ ID })),
          )
          server.alter<{ VehicleID: number }[]>('App_CUSVehicle_List', rows =>
            rows.map(({ VehicleID }) => ({ VehicleID })),
          )
        },
      })
      // Rows are cut down to their IDs, so the ID itself has to serve as the button's name.
      await screen.findByRole('button', { name: String(tripID('KHO-40')) })
      await handOf({ user }).tap(/BỘ LỌC/, /^Theo xe/)
      await screen.findByRole('option', { name: String(vehicles[0].id) })
    },
  ],
])('%s', (_, run) => run())
