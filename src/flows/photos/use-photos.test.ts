/*
 * Opens the photo list of a record through `showPhotos` and follows it through a deletion, a
 * reload and a refusal, counting the list requests that reach the server. The last test needs no
 * app: it calls `ruleOf` directly and compares the rule for several photos with that for a single
 * one.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { photoRequests, ruleOf } from './photo-owner'
import { showPhotos } from './use-photos'

/**
 * The record's number is spelled `masterID` for the list but `MasterID` for the owner.
 */
const trip = photoRequests(
  {
    list: 'Distribution_MasterFileList',
    one: 'Distribution_ActionMasterFile',
    several: 'Distribution_ActionMasterFiles',
  },
  { list: () => ({ masterID: 101030 }), owner: () => ({ MasterID: 101030 }) },
)

test('in a popup a tap on a photo deletes it, and the list is read again: then, and on demand', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  // A function, because the buttons have to be looked up again after each change. It throws while
  // there are none, which `waitFor` answers by trying again.
  const photos = () => screen.getAllByRole('button', { name: 'Xem hình' })
  const tap = async (name: string) => user.click(await screen.findByRole('button', { name }))
  await showPhotos({ ...trip, texts: { removed: 'Thao tác thành công!' } })
  await screen.findByText('Danh sách hình chứng từ')
  await waitFor(() => expect(photos()).toHaveLength(3))
  await user.click(photos()[0])
  await tap('Đồng ý')
  await screen.findByText('Thao tác thành công!')
  expect(photos()).toHaveLength(2)
  // The first request came from opening the popup, the second follows the deletion. The button
  // below adds the third.
  await waitFor(() => expect(tenant.calls('Distribution_MasterFileList')).toHaveLength(2))
  await tap('Làm mới')
  await waitFor(() => expect(tenant.calls('Distribution_MasterFileList')).toHaveLength(3))
  expect(photos()).toHaveLength(2)
})

test('a list that the server refuses says why, and opens nothing', async () => {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  tenant.answer('Distribution_MasterFileList', { fault: 'refused', text: 'Hình đang được khóa.', times: 1 })
  // Not awaited until the message has been closed. The absence of the popup proves something only
  // after the whole call has ended.
  const shown = showPhotos(trip)
  await screen.findByText(/Hình đang được khóa/, undefined, { timeout: 2000 })
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await shown
  expect(screen.queryByText('Danh sách hình chứng từ')).toBeNull()
})

test('several photos follow the general quality without a limit, a single one the rule of its owner', () => {
  const owner = { ...trip, demands: () => ({ QualityImage: 60, MaxImageSize: 2 }), rule: () => ({ quality: 100 }) }
  // The quality of 60 comes from `demands`. Its maximum size of 2 is left out for several photos,
  // and so is the owner's quality of 100.
  expect(ruleOf(owner, 'several')).toEqual({ quality: 60, box: false })
  // For a single photo the owner's rule replaces the general demands entirely: neither the 60 nor
  // the 2 shows up.
  expect(ruleOf(owner, 'camera')).toEqual({ quality: 100 })
  // Where a single photo keeps its size, so do several.
  expect(ruleOf({ ...owner, rule: () => ({ quality: 80, whole: true }) }, 'several')).toMatchObject({ whole: true })
  // Without a rule of its own a single photo falls back on the general demands, and here the size
  // of 2 does become the limit.
  expect(ruleOf({ ...owner, rule: undefined }, 'camera')).toEqual({ quality: 60, box: false, limit: 2 })
})
