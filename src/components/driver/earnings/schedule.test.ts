/*
 * Checks the driver's month schedule on screen and, separately, the colours behind its codes. The
 * first test goes from the server's answer through the calendar to the popup of a day and on to
 * another month; the second computes the contrast itself instead of relying on the choice made in
 * the colours.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openApp } from '../../../../tests/open-app'
import { coloursOf } from './schedule-colours'

test('a month is six weeks of coloured codes, asked for again whenever it is shown', async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10), toFake: ['Date'] })
  const ListDetail = [
    ['X', '2026-03-01'],
    ['P', '2026-03-02'],
    ['X', '2026-03-02'],
  ].map(([Code, day]) => ({ Code, Date: `${day}T00:00:00`, TypeName: `Loại ${Code}` }))
  const { tenant, user } = await openApp('schedule', {
    as: 'driver',
    prepare: (_, server) => server.answer('Schedule_Detail_Driver', () => ({ ListDetail })),
  })
  const codes = () =>
    screen.queryAllByRole('button', { name: /^[XP],/ }).map(code => [code.textContent, code.style.background])
  // X appears first and takes the first colour, #0C6F96, which reads back as rgb(12, 111, 150). P
  // takes the second, and the later X keeps its own.
  await waitFor(() =>
    expect(codes()).toEqual([
      ['X', 'rgb(12, 111, 150)'],
      ['P', 'rgb(255, 99, 71)'],
      ['X', 'rgb(12, 111, 150)'],
    ]),
  )
  await user.click(screen.getAllByRole('button', { name: /^X,/ })[0])
  const popup = await screen.findByRole('dialog', { name: '01/03/2026' })
  expect(popup.textContent).toContain('Loại X')
  await user.click(screen.getByRole('button', { name: 'Đóng' }))

  // An answer without ListDetail must give an empty month, with no codes left over from March.
  tenant.answer('Schedule_Detail_Driver', () => ({}))
  await user.click(screen.getByRole('button', { name: 'Tháng trước' }))
  await screen.findByText('Tháng 2 2026')
  expect(codes()).toEqual([])
  // Each dtto lies 42 days after its dtfrom, so the six weeks reach into the next month.
  expect(tenant.calls('Schedule_Detail_Driver')).toEqual([
    { dtfrom: '2026-03-01', dtto: '2026-04-12' },
    { dtfrom: '2026-02-01', dtto: '2026-03-15' },
  ])
})

test('every colour leaves its code readable, and the 51st code has one too', () => {
  // The sum starts at 0.05, the share that the contrast formula adds to both sides. Black text
  // therefore divides by 0.05 alone, and white is 1.05. For #0C6F96 with white this gives about
  // 5.6.
  const light = (colour: string) =>
    [1, 3, 5]
      .map(at => parseInt(colour.slice(at, at + 2), 16) / 255)
      .map(part => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4))
      .reduce((sum, part, i) => sum + part * [0.2126, 0.7152, 0.0722][i], 0.05)
  // The codes must differ, since equal ones share an entry. With 50 colours in the list, the last
  // code gets the grey.
  const colours = [...coloursOf(Array.from({ length: 51 }, (_, i) => `C${i}`)).values()]
  expect(colours).toHaveLength(51)
  for (const { background, color } of colours)
    expect(color === '#000' ? light(background) / 0.05 : 1.05 / light(background)).toBeGreaterThan(4.5)
})
