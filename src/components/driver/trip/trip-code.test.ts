/*
 * Opens the popup with a trip's code for two codes, one plain ASCII and one with Vietnamese
 * letters, and expects the square for both but the line barcode for the first alone.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { mount } from '../../../../tests/open-app'
import { barcodeService } from './barcode.service'

test.each([
  ['DI2612-001', 1],
  ['CHUYẾN-Đ01', 0],
])('the code %s shows as a square, and %i times as lines', async (Code, lines) => {
  mount()
  barcodeService.showBarcodeMaster({ Code })
  await screen.findByAltText('QR code')
  // Drawn lines write the code below them as well.
  await waitFor(() =>
    expect([screen.queryAllByRole('img', { name: 'Barcode' }).length, screen.getAllByText(Code).length]).toEqual([
      lines,
      lines + 1,
    ]),
  )
})
