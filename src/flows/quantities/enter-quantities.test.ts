/*
 * Plays a user's part in the popup for quantities. `open` mounts a popup host, starts
 * `enterQuantities` on the two lines and hands back helpers; each test types and taps through
 * them, then awaits `saved`, which settles once the popup has closed. The spies `save` and `ask`
 * record what would be sent and whether a reason was wanted.
 */
import { screen, waitFor } from '@testing-library/dom'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import PopupHost from '@/shell/PopupHost.vue'
import { enterQuantities } from './enter-quantities'
import type { Shortage } from './shortage'

/** A delivery to a customer. The vehicle brings less of the second line than was planned. */
const lines = [
  { ID: 1, ProductCode: 'SDX180', Volume: 10, VolumeTranfer: 10, VolumeBBGN: 10, VolumeReturn: 0 },
  { ID: 2, ProductCode: 'GST5', Volume: 10, VolumeTranfer: 8, VolumeBBGN: 8, VolumeReturn: 0 },
]
type Line = (typeof lines)[0]

/**
 * `saved` is returned inside an object: an async function that returned the promise itself would
 * wait for the popup to close, before a test could tap anything.
 */
async function open(rows?: boolean) {
  createApp(PopupHost).mount(document.body.appendChild(document.createElement('div')))
  const user = userEvent.setup()
  const save = vi.fn(async (_: Line[]) => true)
  // Gives a reason at once, without a dialog. The lines carry it as `ReasonDeliveryID` and
  // `ReasonDeliveryNote`.
  const ask = vi.fn<Shortage<Line>['ask']>(save => save({ ReasonID: 5, ReasonNote: 'Vỡ' }))
  const saved = enterQuantities(lines, {
    title: 'Xác nhận sản lượng nhận',
    view: {
      rows,
      columns: [
        { caption: 'Hàng hóa', text: ({ ProductCode }) => ProductCode },
        { caption: 'Sản lượng thực nhận', edit: 'VolumeBBGN' },
        {
          caption: 'Sản lượng trả về',
          edit: 'VolumeReturn',
          // With 10 on the vehicle and 10 received, `most` is 0, so an entry of 999 becomes 0.
          limit(line) {
            const most = line.VolumeTranfer - line.VolumeBBGN
            if (line.VolumeReturn <= most) return
            line.VolumeReturn = most
            return `Sản lượng trả về không được lớn hơn ${most}`
          },
        },
      ],
    },
    shortage: {
      // The second line was loaded with 8, so it is not short itself. `concerns` still picks it,
      // as 8 is below the planned 10, once the first line has dropped to 7.
      isShort: (line, loaded) => line.VolumeBBGN < loaded.VolumeBBGN,
      concerns: line => line.VolumeBBGN < line.Volume,
      ask,
    },
    save: lines => save(lines),
  })
  const field = (name: string, place = 0) => screen.getAllByRole<HTMLInputElement>('textbox', { name })[place]
  await screen.findByText('Xác nhận sản lượng nhận')
  return {
    save,
    ask,
    saved,
    field,
    tap: async (name: string) => user.click(screen.getAllByRole('button', { name }).at(-1)!),
    async fill(name: string, text: string) {
      await user.clear(field(name))
      await user.type(field(name), text)
    },
  }
}

test('a line is short once it is below what it was loaded with; the reason goes to all that are below the plan', async () => {
  const { save, saved, fill, tap } = await open()
  await fill('Sản lượng thực nhận', '7')
  await tap('Lưu')
  expect(await saved).toBe(true)
  const reason = { ReasonDeliveryID: 5, ReasonDeliveryNote: 'Vỡ' }
  expect(save).toHaveBeenCalledExactlyOnceWith([
    { ...lines[0], VolumeBBGN: 7, ...reason },
    { ...lines[1], ...reason },
  ])
})

test('nothing has been lowered: nobody is asked why, though a line came below its plan', async () => {
  const { save, saved, ask, tap } = await open(true)
  await tap('Lưu')
  expect(await saved).toBe(true)
  expect(save).toHaveBeenCalledExactlyOnceWith(lines)
  expect(ask).not.toHaveBeenCalled()
})

test('a limit waits until its field is left, and what it has changed is not saved by the same tap', async () => {
  const { save, saved, fill, field, tap } = await open(true)
  await fill('Sản lượng thực nhận', '10')
  await fill('Sản lượng trả về', '999')
  expect(field('Sản lượng trả về').value).toBe('999')
  // This tap first takes the focus from the field, so the limit corrects 999 to 0 before the
  // button's handler runs, and that handler declines to save. The next press, here on "OK", lifts
  // the block.
  await tap('Lưu')
  await screen.findByText('Sản lượng trả về không được lớn hơn 0')
  expect(field('Sản lượng trả về').value).toBe('0')
  expect(save).not.toHaveBeenCalled()
  await tap('OK')
  await waitFor(() => expect(screen.queryByRole('button', { name: 'OK' })).toBeNull())
  await tap('Lưu')
  expect(await saved).toBe(true)
})
