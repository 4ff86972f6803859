/*
 * Tests the change of crew and vehicle on a trip's detail screen, from the tap on a button to the
 * fields that are posted. Every test opens the same trip, picks a row in the list that appears,
 * and then compares the recorded calls of the test tenant with what the choice should have sent.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { goState } from '@/services/navigation'
import { tripID } from '../../../../server/data/trips'
import { postedActions } from '../../../../tests/delivery'
import { openApp } from '../../../../tests/open-app'

const open = () => openApp('distribution_detail', { as: 'tools', params: { masterId: tripID('DIEM-2') } })

test.each([
  ['Phụ lái', 'Ngô Bích Liên', 'DriverID2'],
  ['Bốc xếp', 'Lý Gia Huy', 'DriverID3'],
])('%s can be another one before the start', async (seat, name, field) => {
  const { tenant, user } = await open()
  const choose = async () => {
    await user.click(await screen.findByRole('button', { name: new RegExp(`^${seat}`) }))
    await user.click(await screen.findByRole('option', { name }))
  }
  // Only the first try is refused. The list stays open behind the message, so the same colleague
  // can be tapped again without opening it anew.
  tenant.answer('Distribution_Action', { fault: 'refused', text: 'Tài xế đang nghỉ phép', times: 1 })
  await choose()
  await screen.findByText('Tài xế đang nghỉ phép')
  await user.click(screen.getAllByText('Đóng').at(-1)!)
  await user.click(screen.getByRole('option', { name }))
  await screen.findByRole('button', { name: `${seat} ${name}` })
  // A colleague who is in the crew already is not posted again.
  await choose()
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const posted = postedActions(tenant)
  // The refused try and the accepted one; the third choice added none.
  expect(posted).toHaveLength(2)
  expect(Object.keys(posted[1])).toEqual(['ActionType', 'DITOMasterID', 'Version', 'VersionString', field])
})

test('a loading driver makes way for another one with the same name', async () => {
  const { tenant, user } = await open()
  const trip = tripID('DIEM-2')
  tenant.alter('Distribution_Item', (trip: object) => ({ ...trip, SubDriverName2: 'Nguyễn Văn Hùng' }))
  // Both rows match the trip's name, so neither counts as the present driver. Tapping the second
  // must therefore post ID 2 instead of just closing the list.
  tenant.answer('Mobile_Driver_List', () => [1, 2].map(ID => ({ ID, Name: 'Nguyễn Văn Hùng' })))
  goState('distribution_detail', { masterId: trip })
  await user.click(await screen.findByRole('button', { name: 'Bốc xếp Nguyễn Văn Hùng' }))
  await user.click((await screen.findAllByRole('option', { name: 'Nguyễn Văn Hùng' }))[1])
  await waitFor(() => expect(postedActions(tenant)).toMatchObject([{ ActionType: 'changeDriverEx', DriverID3: 2 }]))
})

test('the vehicle can be another one', async () => {
  const { tenant, user } = await open()
  await user.click(await screen.findByRole('button', { name: /^Số xe/ }))
  await user.type(await screen.findByPlaceholderText('Nhập số xe'), '680')
  // getByRole throws on several matches, so the search must have left a single vehicle.
  await user.click(screen.getByRole('option'))
  await user.click(screen.getByRole('button', { name: 'Áp dụng' }))
  await screen.findByRole('button', { name: /^Số xe 51C-680/ })
  expect(tenant.calls('Distribution_Vehicle_List')).toEqual([{ masterID: tripID('DIEM-2') }])
  expect(tenant.calls('Distribution_Vehicle_Action')).toMatchObject([
    { action: { ActionType: 'changeVehicle', VehicleID: 680 } },
  ])
})
