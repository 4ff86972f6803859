/*
 * Checks the list of paid trips in its container and delivery tabs: the order and folding of
 * cards, pay lines that the settings hide, the days that are asked for, the way to a trip's fees
 * and back, and loading again after a broken line. The tests read whole cards as text, so their
 * patterns also fix the order of the parts on a card.
 */
import { screen, within } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp, tapper } from '../../../../tests/open-app'
import { apiService } from '@/services/api/api.service'
import { goBack, top } from '@/services/navigation'

const tab = (name: string) => screen.findByRole('tab', { name })
/**
 * Panels hidden by an inline style are skipped, so that only the cards of the open tab count.
 */
const cards = () => [...document.querySelectorAll<HTMLElement>('.panel:not([style*=none]) .card')]
/**
 * It has no date of leaving or coming, so a stop made from it shows the ETD of its trip unless a
 * test adds one.
 */
const stop = { ID: 1, LocationName: 'Cảng', TypeOfTOLocationName: 'Giao hàng', isCheck: 2, WarningLevel: 2 }

test('container trips come newest first, and fold to where they begin and end', async () => {
  const { user } = await openApp('driverSalaryDetail', {
    as: 'everyone',
    params: { TabIndex: -1 },
    prepare: (_, server) =>
      server.answer('Mobile_Driver_COTOMasterSalary', () => [
        { ID: 1, Code: 'CŨ', ListLocation: null },
        {
          ID: 2,
          Code: 'MỚI',
          ETD: '2027-01-02T03:04:00',
          Is2Container: true,
          IsContainerSwap: true,
          SalaryDriverMaster: 1_200_000,
          SalaryTroubleMaster: 50_000,
          PendingTroubleMaster: 7000,
          ListLocation: [
            { ...stop, CutOffTime: '2027-01-03T05:00:00', DateDelivery: '2027-01-03T06:00:00' },
            { ...stop, ID: 2, LocationName: 'Kho giữa' },
            { ...stop, ID: 3, DateLeave: '2027-01-04T07:00:00', CutOffTime: '2027-01-04T08:00:00' },
          ],
        },
      ]),
  })
  await screen.findByText('CŨ')
  // The answer has CŨ first, and the cards must come the other way round. CŨ also has no list of
  // stops, which must not break its card.
  const [newest, oldest] = cards().map(card => card.textContent)
  expect(oldest).toContain('CŨ')
  expect(newest).toMatch(
    /MỚI.*Đơn swap.*Đơn kẹp 2 cont.*Cảng - Giao hàng02\/01\/2027 lúc 03:04.*Giờ Cut-off: 03.*Kho giữa/,
  )
  // The last stop has a DateLeave of its own, which wins over the trip's ETD of 2 January.
  expect(newest).toMatch(/04\/01\/2027 lúc 07:00.*Lương chuyến:1,200,000.*Đã duyệt: 50,000.*Chưa duyệt: 7,000/)
  await user.click(within(cards()[0]).getByRole('button', { name: 'Thu gọn' }))
  const folded = cards()[0].textContent
  // Folding leaves the first and the last of the three stops. The first one loses its cut-off of
  // the 3rd, the last one keeps that of the 4th, and the pay goes as well.
  expect(folded).toMatch(/Hạn lấy container: 03.*Giờ Cut-off: 04/)
  expect(folded).not.toMatch(/Cut-off: 03|Kho giữa|Lương chuyến|Phí/)
})

test('what the tenant hides of the pay shows on neither list; a trip leads to its fees, and back to its tab', async () => {
  const days = [new Date(2020, 0, 1), new Date(2040, 0, 1, 8)] as const
  const DisplayData = [
    { FieldCode: 'StationFee', IsHidden: false },
    { FieldCode: 'StationFee', IsHidden: true },
    { FieldCode: 'DriverFee', IsHidden: true },
  ]
  const { tenant, user } = await openApp('driverSalaryDetail', {
    as: 'everyone',
    prepare: (_, server) => {
      // The second day carries 08:00 on purpose: both requests below must send it as midnight.
      apiService.setTimeFilter(...days)
      server.answer('App_SYSSettingSystem', () => ({ DriverFeeSetup: { DisplayData } }))
    },
  })
  // StationFee stands in the settings once as shown and once as hidden, and its button is still
  // there. DriverFee is only hidden, so the pay line must be missing.
  await screen.findAllByRole('button', { name: /^Phí trạm: / })
  await user.click(await tab('Phân phối'))
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(0))
  expect(screen.queryByText('Lương chuyến:')).toBeNull()
  // The days of the list that was read before, from midnight to midnight.
  const [dtfrom, dtto] = [days[0], new Date(2040, 0, 1)].map(day => day.toISOString())
  // One request per list also proves that changing the tab does not read the first list again.
  expect([tenant.calls('Mobile_Driver_COTOMasterSalary'), tenant.calls('Mobile_Driver_DITOMasterSalary')]).toEqual([
    [{ dtfrom, dtto }],
    [{ dtfrom, dtto }],
  ])

  await user.click(within(cards()[0]).getByRole('button', { name: /^Phí trạm: / }))
  expect(top.value?.state).toBe('distribution_station')
  goBack()
  // Going back must open the delivery tab again, not the one with which the screen began.
  expect((await tab('Phân phối')).ariaSelected).toBe('true')
  await vi.waitFor(() => expect(cards().length).toBeGreaterThan(0))
  await user.click(within(cards()[0]).getByRole('button', { name: /^Phí phát sinh/ }))
  expect(top.value?.state).toMatch(/^distribution_trouble/)
})

// Two screens with different roles run through the same steps, each with its own sign that rows
// have come.
test.each([
  ['driverSalaryDetail', 'everyone', /^Phí trạm: /],
  ['customer_order_list', 'customer', 'CHI TIẾT'],
] as const)('%s: once the line is back, the button below the list loads it', async (state, as, inList) => {
  const { tenant, user } = await openApp(state, {
    as,
    // The settings fail before any list is there, so the button has to load them again too.
    prepare: (_, server) => server.answer('App_SYSSettingSystem', { fault: 'cut' }),
  })
  const tap = tapper(user)
  await tap('OK')
  await screen.findByRole('button', { name: 'Thử lại' })
  tenant.answer('App_SYSSettingSystem', () => ({}))
  await tap('Tải lại')
  await screen.findAllByRole('button', { name: inList })
})
