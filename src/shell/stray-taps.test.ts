/*
 * Sends clicks with a chosen `detail`, the browser's count of clicks in quick succession: 1 for a
 * first tap, 2 for the second. A second tap must do nothing on a target other than the first
 * one's. The other test presses a real key, whose click has the count 0, during and after loading.
 */
import { fireEvent, screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { dialogService } from '@/services/dialogs/dialog.service'
import { loadingService, underOverlay } from '@/services/dialogs/loading.service'
import { openApp } from '../../tests/open-app'

/**
 * Gives a wrongly accepted tap time to show its effect before the tests look for it.
 */
const settled = () => new Promise(done => setTimeout(done, 20))

test('the second of two quick taps answers neither what has opened since nor what lay below', async () => {
  await openApp('KPI', { as: 'driver' })
  const asked = dialogService.confirm({ title: 'Thông báo', message: 'Xác nhận vào điểm?' })
  fireEvent.click(await screen.findByText('Đồng ý'), { detail: 1 })
  expect(await asked).toBe(true)
  void dialogService.tell('Kho chưa mở cửa.')
  // The last accepted tap was on another button, so this count of 2 is swallowed; the same button
  // answers a count of 1 below.
  fireEvent.click(await screen.findByText('OK'), { detail: 2 })
  await settled()
  expect(screen.getByText('Kho chưa mở cửa.')).toBeTruthy()
  fireEvent.click(screen.getByText('OK'), { detail: 1 })
  await settled()
  expect(screen.queryByText('Kho chưa mở cửa.')).toBeNull()

  fireEvent.click(screen.getByLabelText('Menu'), { detail: 2 })
  await settled()
  expect(screen.queryByRole('navigation')).toBeNull()

  fireEvent.click(screen.getByLabelText('Menu'), { detail: 1 })
  fireEvent.click(await screen.findByLabelText('Đổi ảnh đại diện'), { detail: 2 })
  await settled()
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('under the overlay a key presses no button of the screen', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  const pressed = vi.fn()
  // Goes inside `main` and outside a search, where keys are held back during loading.
  const button = Object.assign(document.createElement('button'), { onclick: pressed })
  ;(await screen.findByRole('main')).append(button)
  await expect.poll(() => loadingService.isLoading()).toBe(false)
  let answer = () => {}
  const post = underOverlay(new Promise<void>(resolve => (answer = resolve)))
  button.focus()
  await user.keyboard('{Enter}')
  expect(pressed).not.toHaveBeenCalled()
  answer()
  await post
  // The same key works once loading is over, which proves that the overlay had blocked it.
  await user.keyboard('{Enter}')
  expect(pressed).toHaveBeenCalledOnce()
})
