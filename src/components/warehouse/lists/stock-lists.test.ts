/*
 * Opens the two warehouse lists and checks what they ask the server for and where they lead. The
 * first test runs once per list, with the operation, version string and target page of each. The
 * second searches for a trip by its code and tells apart the refusals that keep the code from the
 * one that clears it.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../../../tests/open-app'
import { apiService } from '@/services/api/api.service'
import { dates } from '@/services/dates'
import { top } from '@/services/navigation'

test.each([
  ['stock_list_master', 'Stock_List_Master_PageLoadingFull', 'Stock_List_Master_001', 'stock_add_order_into_master'],
  [
    'stock_list_check_master',
    'Stock_List_Check_Master_PageLoadingFull',
    'Stock_List_Check_Master_001',
    'stock_check_master',
  ],
] as const)(
  '%s shows the trips of the days around today, narrowed by firm and vehicle',
  async (state, operation, VersionString, opened) => {
    const { user, tenant } = await openApp(state, { as: 'warehouse' })
    // The filter of the latest request, as narrowing the list sends a new one.
    const asked = () => (tenant.calls(operation).at(-1) as { filter: object }).filter
    await screen.findAllByRole('button', { name: /KHO-/ })
    // Counted from the day of the run, so the expected period moves along with the page's.
    const day = (days: number) => dates.getDate(dates.addDay(new Date(), days)).toISOString()
    // Compared in full: with nothing chosen, both ID lists go out empty and are not left out.
    expect(tenant.calls(operation)[0]).toEqual({
      filter: {
        ...{ DateFrom: day(-15), DateTo: day(5), PageIndex: 1, PageSize: 10, VersionString },
        ...{ ListVendorID: [], ListVehicleID: [] },
      },
    })
    // Opening the list also sets the period that other lists start with.
    expect(apiService.getTimeFilter().startTime?.toISOString()).toBe(day(-15))

    await user.click(screen.getByRole('button', { name: /BỘ LỌC/ }))
    await user.click(await screen.findByRole('button', { name: 'Theo đơn vị (0)' }))
    await user.click(await screen.findByRole('option', { name: 'Vận tải Nam Tiến' }))
    await user.click(screen.getByRole('button', { name: 'Áp dụng' }))
    await waitFor(() => expect(asked()).toMatchObject({ ListVendorID: [82] }))
    await user.click(screen.getByRole('button', { name: /BỘ LỌC/ }))
    await user.click(await screen.findByRole('button', { name: 'Theo xe (0)' }))
    await screen.findByRole('button', { name: 'Không chọn' })
    // The vehicles are asked for once, when their filter is opened, and for the firm chosen just
    // before.
    expect(tenant.calls('App_CUSVehicle_List')).toEqual([{ filter: { ListVendorID: [82] } }])
    // Closes the filter without a choice, so that the rows can be clicked again.
    await user.click(screen.getByRole('button', { name: 'Hủy bỏ' }))

    await user.click((await screen.findAllByRole('button', { name: /51C-/ }))[0])
    expect(top.value?.state).toBe(opened)
  },
)

test('a code that no trip has begins the list afresh; any other refusal leaves the code there', async () => {
  const { user, tenant } = await openApp('stock_list_check_master', { as: 'warehouse' })
  const field = () => screen.findByPlaceholderText<HTMLInputElement>('Nhập mã chuyến')
  tenant.answer('StockCheckMaster_Action', () => ({ ErrorMessage: 'Chuyến <b>đang khóa</b>.', ErrorCode: 'Locked' }))
  await user.type(await field(), 'X-1{Enter}')
  // The match is exact, so the bold part has to be an element of its own.
  await screen.findByText('đang khóa')
  await user.click(screen.getByRole('button', { name: 'Đóng' }))
  // An answer without a trip or an error also keeps the code, although its message resembles the
  // one that clears it.
  tenant.answer('StockCheckMaster_Action', () => ({}))
  // Enter alone is enough, since X-1 is still in the field.
  await user.type(await field(), '{Enter}')
  await screen.findByText('Không tìm thấy chuyến!')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  expect((await field()).value).toBe('X-1')
  // From here the server itself looks for X-1 and doesn't find it, which empties the field.
  tenant.instead.clear()
  await user.type(await field(), '{Enter}')
  await screen.findByText(/^Không tìm thấy chuyến/)
  await waitFor(async () => expect((await field()).value).toBe(''))
  expect(top.value?.state).toBe('stock_list_check_master')
})
