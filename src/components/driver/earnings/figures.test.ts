/*
 * Drives the fuel tracking and KPI screens as a driver would, with answers set per operation, and
 * then compares both the words on the page and the requests that were sent. The fuel tests share a
 * helper that opens the screen and picks a period by its place in the options.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp, type OpenOptions } from '../../../../tests/open-app'

type Prepare = OpenOptions<'tracking_fuel'>['prepare']
const words = () => screen.getByRole('main').textContent

/**
 * The answers are set in prepare, so they are there when the screen first asks.
 */
async function openTracking(prepare: Prepare) {
  const { tenant, user } = await openApp('tracking_fuel', { as: 'driver', prepare })
  const choose = async (place: number) => {
    await user.click(await screen.findByRole('button', { name: /^Kỳ tính phí/ }))
    await user.click((await screen.findAllByRole('option'))[place])
  }
  return { tenant, user, choose }
}

test('fuel is read for the chosen period and the own vehicle, and never stands under another period', async () => {
  const { tenant, user, choose } = await openTracking((_, server) => {
    // Period 3 comes first, so choose(0) asks for ScheduleID 3 and choose(1) for ScheduleID 2.
    server.answer('App_Schedule_List', () => [3, 2].map(ValueInt => ({ Text: `Kỳ ${ValueInt}`, ValueInt })))
    server.answer('App_GetVehicleDefault', () => ({ ID: 8, VehicleCode: '51C-1' }))
    server.answer('Mobile_Driver_TrackingFuel', () => ({ QuantityByQuota: 1234.5, QuantityByReceipt: 0 }))
  })
  await screen.findByText('51C-1')
  expect(words()).not.toContain('CHI TIẾT')
  await choose(0)
  await screen.findByText('1,234.5')
  // A quantity of 0 has to be shown as 0, not left blank.
  expect(words()).toContain('Số lít dầu thực tế theo phiếu:0')

  // The second period is refused, so the new period must stand in the field without the 1,234.5 of
  // the first one.
  tenant.answer('Mobile_Driver_TrackingFuel', { fault: 'refused', text: 'Kỳ đã khóa' })
  await choose(1)
  await screen.findByText(/Kỳ đã khóa/)
  await user.click(screen.getByRole('button', { name: 'OK' }))
  expect(words()).toContain('Kỳ 2')
  expect(words()).not.toContain('1,234.5')
  expect(tenant.calls('Mobile_Driver_TrackingFuel')).toEqual([
    { ScheduleID: 3, VehicleID: 8 },
    { ScheduleID: 2, VehicleID: 8 },
  ])
})

test('a tenant may keep each fuel by itself; who has no vehicle asks without one', async () => {
  const { tenant, choose } = await openTracking((_, server) => {
    server.answer('App_SYSSettingSystem', () => ({ IsMobileShowTrackingFuelByOwnerMaterialAudit: true }))
    // The vehicle has an ID but an empty code. That counts as no default vehicle, so ID 8 must not
    // turn up in the request below.
    server.answer('App_GetVehicleDefault', () => ({ ID: 8, VehicleCode: '' }))
    server.answer('Mobile_Driver_TrackingFuel_New', () => [
      { MaterialName: 'Dầu DO', QuantityRemain: 1, QuantityTOMaster: 2, QuantityReceipt: 3, QuantityTotal: 4 },
    ])
  })
  await screen.findByText('Chưa có xe mặc định')
  await choose(0)
  await screen.findByText('Dầu DO')
  expect(words()).toMatch(/đầu kỳ:1.*định mức:2.*theo phiếu:3.*cuối kỳ:4/)
  expect(tenant.calls('Mobile_Driver_TrackingFuel_New')).toEqual([{ ScheduleID: expect.any(Number) }])
})

test('the KPI are those of the present month, to the start of its last day', async () => {
  // Months count from 0, so this is 10 February 2028, a leap year whose last day is the 29th. Only
  // Date is faked; real timers keep the waiting queries running.
  vi.useFakeTimers({ now: new Date(2028, 1, 10), toFake: ['Date'] })
  const { tenant } = await openApp('KPI', {
    as: 'driver',
    prepare: (_, server) =>
      server.answer('KPI_Action', () => ({ TotalAccept: 12, TotalReject: 0, TotalReject_Accepted: 3 })),
  })
  await screen.findByText('12')
  expect(words()).toMatch(/KPI Tài Xế Tháng 2.*lệnh mới:12.*lệnh mới:0.*đã nhận:3/)
  // The end is midnight at the start of the 29th, not the end of that day.
  const [dtfrom, dtto] = [new Date(2028, 1, 1), new Date(2028, 1, 29)].map(day => day.toISOString())
  expect(tenant.calls('KPI_Action')).toEqual([{ dtfrom, dtto }])
})
