/*
 * Follows a printed paper from the registration with the report service to the address that is
 * opened, with window.open replaced so that no tab appears. The failing cases replace
 * apiService.post, and check that a refusal, an empty reply or a missing token ends in an error
 * that the caller can read.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../../tests/open-app'
import { apiService } from '../api/api.service'
import { getContMasterOrderFileList, getReportToken, openReport } from './report'
import { mgr } from '../session/sign-in-client'

test('a paper opens with the token of the registered user', async () => {
  const { tenant } = await openApp('KPI', { as: 'driver' })
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  await openReport('phieu-giao-hang', 4711)
  const [address] = open.mock.calls[0]
  // The parts are layout, report token, user name and record. The token differs from run to run,
  // so only its form is checked.
  expect(address).toMatch(/\/dev\/report#\/phieu-giao-hang\/[\w-]+\/driver\/4711$/)
  // The second word of HeaderKey is what registration sends as PlxToken.
  expect(tenant.sessions.has(mgr.getUser()!.HeaderKey.split(' ')[1])).toBe(true)
})

test('a paper that took too long waits for a tap', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  // Inherits everything from the real navigator except userActivation, which now says that no
  // recent tap allows a new tab.
  vi.stubGlobal('navigator', Object.create(navigator, { userActivation: { value: { isActive: false } } }))
  // Not awaited, since it ends only after the question has been answered.
  void openReport('phieu-giao-hang', 4711)
  const agree = await screen.findByRole('button', { name: 'Đồng ý' })
  expect(open).not.toHaveBeenCalled()
  await user.click(agree)
  expect(open).toHaveBeenCalledOnce()
})

test.each([
  ["the service's message", { Message: 'Hết hạn' }, 'Hết hạn'],
  ['a text of its own', undefined, 'Unexpected error'],
])('a failed registration rejects with %s', async (_, failure, reason) => {
  await openApp('KPI', { as: 'driver' })
  vi.spyOn(apiService, 'post').mockRejectedValue(failure)
  await expect(getReportToken()).rejects.toThrow(reason)
  // Takes the place of the error popup, and receives the same failure with which getReportToken
  // rejects.
  const instead = vi.fn()
  await openReport('phieu-giao-hang', 4711, instead)
  expect(instead).toHaveBeenCalledWith(expect.objectContaining({ message: reason }))
})

test('a reply without a token is a failure, an empty list of papers is none', async () => {
  const { tenant } = await openApp('KPI', { as: 'container' })
  vi.spyOn(apiService, 'post').mockResolvedValue({ ReportToken: '', ErrorMessage: 'Không có quyền' })
  // The failure carries the fields of the reply, so the service's own reason is not lost.
  await expect(getReportToken()).rejects.toMatchObject({ ReportToken: '', ErrorMessage: 'Không có quyền' })
  tenant.answer('Container_MasterOrderFileList_New', () => undefined)
  expect(await getContMasterOrderFileList(7)).toEqual([])
  expect(tenant.calls('Container_MasterOrderFileList_New')).toEqual([{ masterID: 7 }])
})
