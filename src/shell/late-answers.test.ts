/*
 * Checks that an answer which arrives late does not disturb a user who has moved on. Each case
 * starts a request, holds back its answer, goes to the password screen and types there, then lets
 * the answer through. Afterwards the screen, the field and its text must be the same, and no
 * dialog, window or file viewer may have opened.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { downloadTo, viewFile } from '@/device/files'
import { platform } from '@/device/platform'
import { openDocument } from '@/services/files/open-document'
import { openReport } from '@/services/files/report'
import { goState, top } from '@/services/navigation'
import { session } from '@/services/session/session'
import { openApp } from '../../tests/open-app'
import { btnChangeTenant_Click } from './menu/accounts'
import { captionOf, menuGroups, openEntry } from './menu/menu'

// The rest of the module stays real; only the download and the viewer are replaced.
vi.mock('@/device/files', async original => ({
  ...(await original<object>()),
  downloadTo: vi.fn(),
  viewFile: vi.fn(),
}))

const choose = (caption: string) =>
  openEntry(
    menuGroups.flat().find(entry => captionOf(entry) === caption)!,
    session.userInfo,
  )

test.each<[string, () => unknown]>([
  ['the contact', () => choose('Liên hệ')],
  ['the chat', () => choose('Chat')],
  ['the sites', btnChangeTenant_Click],
  ['a report', () => openReport('phieu-giao-hang', 4711)],
  [
    'a paper',
    () => {
      vi.spyOn(platform, 'native').mockReturnValue(true)
      // The download goes through `fetch`, so that it is held back like the requests of the other
      // cases.
      vi.mocked(downloadTo).mockImplementation(async () => (await fetch('/dev/files/sample/a.pdf')).url || 'a.pdf')
      return openDocument('https://files.example/a.pdf', 'a.pdf')
    },
  ],
])('%s, when it comes late, leads nobody away from what he types', async (_, ask) => {
  const { user } = await openApp('KPI', { as: 'driver' })
  await screen.findByText('KPI')
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const server = globalThis.fetch
  let arrive = () => {}
  const late = new Promise<void>(resolve => (arrive = resolve))
  const answered: Promise<Response>[] = []
  // Requests are passed to the test server only once `arrive` is called.
  vi.stubGlobal('fetch', (...request: Parameters<typeof fetch>) => {
    const answer = late.then(() => server(...request))
    answered.push(answer)
    return answer
  })
  void ask()
  // Leaving before a request is out would test nothing, as there would be no late answer.
  await vi.waitFor(() => expect(answered).not.toEqual([]))
  // The next screen's own requests must not be held back.
  vi.stubGlobal('fetch', server)

  goState('change_password')
  const here = top.value
  const field = await screen.findByPlaceholderText<HTMLInputElement>('Nhập mật khẩu mới')
  await user.type(field, 'Xe tải')
  arrive()
  await Promise.all(answered)
  // Gives the code that follows the answers time to act, or the checks below would pass too early.
  await new Promise(resolve => setTimeout(resolve, 50))
  // `isConnected` shows that the field was not replaced by a new one while the screen was drawn
  // again.
  expect([top.value, field.isConnected, field.value]).toEqual([here, true, 'Xe tải'])
  expect(screen.queryByRole('dialog')).toBeNull()
  expect([open, vi.mocked(viewFile)].flatMap(({ mock }) => mock.calls)).toEqual([])
})
