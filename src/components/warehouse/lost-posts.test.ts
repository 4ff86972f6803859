/*
 * Hands the warehouse's hand-over dialog to the shared tests for posts that get lost, telling them
 * how to fill, correct, send and give it up.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect } from 'vitest'
import type { StockLine } from '@/records/warehouse'
import { tripID } from '../../../server/data/trips'
import { driversTrips } from '../../../tests/delivery'
import { testLostPosts } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'

const masterID = tripID('KHO-40')
/**
 * Read from the tenant's data, not from the page, so it shows what was really stored.
 */
const linesOf = ({ tenants }: TestTenant): StockLine[] =>
  driversTrips(
    tenants.find(({ id }) => id === 'mekong')!,
    'loading',
  ).find(({ record }) => record.ID === masterID)!.record.ListGroupProduct

testLostPosts({
  'goods that may leave': {
    open: () => openApp('stock_check_master', { as: 'warehouse', params: { masterID } }),
    async fill({ tap, type, user }, value) {
      // An earlier dialog must be gone first, or its fields could be taken for those of the new
      // one.
      await waitFor(() => expect(screen.queryByRole('dialog', { name: 'Xác nhận xuất hàng' })).toBeNull())
      await tap('Xuất hàng')
      await user.click((await screen.findAllByRole('checkbox'))[1])
      await type(screen.getAllByLabelText('Vị trí hàng')[0], value)
    },
    correct: ({ type }, value) => type(screen.getAllByLabelText('Vị trí hàng')[0], value),
    send: ['Xác nhận', 'Đồng ý'],
    giveUp: ['Hủy bỏ'],
    // Unconfirmed lines are left out, while a confirmed line without a location still counts, as
    // ''.
    stored: tenant =>
      linesOf(tenant).flatMap(({ DeliveryConfirmedStatusID, ProductLocation }) =>
        DeliveryConfirmedStatusID ? (ProductLocation ?? '') : [],
      ),
  },
})
