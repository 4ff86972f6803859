/*
 * Checks the rules for photos of delivery papers: their quality, when the camera opens without
 * asking for a source, and when a photo may be deleted. The quality cases run on settings alone.
 * The others open the app first, because a refusal is judged by the message it puts on the screen.
 */
import { screen } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { openApp } from '../../../../../../tests/open-app'
import { takePhoto } from '@/device/camera'
import { choosePhotos } from '@/flows/photos/add-photos'
import { ruleOf } from '@/flows/photos/photo-owner'
import { session } from '@/services/session/session'
import { settingService } from '@/services/session/setting.service'
import { documentPhoto, mayRemovePaper, type PaperRules } from './document-photos'

// A set quality wins over the small default: with `Is7pk`, 50 stays 50 while 0 falls back to 20.
// The value 1 is kept out of that default, and gives 100 with `box`.
test.each([
  [1, true, { quality: 100, box: true }],
  [0, true, { quality: 20 }],
  [50, true, { quality: 50 }],
  [0, false, { quality: 100 }],
])('quality %s on a tenant of small photos (%s)', (QualityImage, Is7pk, rule) => {
  settingService.data.Is7pk = Is7pk
  expect(ruleOf(documentPhoto({ QualityImage }), 'camera')).toMatchObject(rule)
})

test('a paper that must show the trip’s code is photographed at once, if the phone knows where it is', async () => {
  const { user } = await openApp('KPI', { as: 'driver' })
  expect(await choosePhotos(documentPhoto({}, { IsCodeConfirm: true }))).toMatchObject({ source: 'camera' })
  session.sysSetting = { IsMobileActionConstraintGPSRunning: true }
  expect(await choosePhotos(documentPhoto({}, { IsCodeConfirm: true }))).toBeUndefined()
  await screen.findByText('Vui lòng bật GPS điện thoại để thao tác chức năng này.')
  await user.click(screen.getByText('OK'))
  session.sysSetting = {}
  // Not awaited: it settles after a source is picked, which the next line does.
  void choosePhotos(documentPhoto({}))
  await user.click(await screen.findByText('Chụp hình chứng từ'))
  // Two calls, from the first and the last choice. The refused one in between never reached the
  // camera.
  expect(takePhoto).toHaveBeenCalledTimes(2)
})

const [locked, keepsLeft, keepsOne] = [
  { IsMobileConstraintPODImageLockedMaster: true },
  { IsMobileTruckNotAllowToDeletePODLocationLeave: true },
  { IsMobileTruckNotAllowToDeleteAllPODLocationCome: true },
]
// The first two rows fix the order: position before lock, lock before the stop's status. The
// one-photo rule holds between 222 and 225, both excluded: at 223 the last photo stays, at 222 it
// may go. At 225 the rule for a stop left behind answers first, without a message.
test.each<[PaperRules, number, number | undefined, string | boolean]>([
  [{ IsMobileActionConstraintGPSRunning: true, ...locked }, 2, 223, 'Vui lòng bật GPS'],
  [{ ...locked, ...keepsLeft }, 2, 225, 'Chuyến đã khóa'],
  [{ ...keepsLeft, ...keepsOne }, 1, 225, false],
  [keepsLeft, 1, 224, true],
  [keepsOne, 1, 223, 'Vui lòng cần có ít nhất 1 hình ảnh'],
  [keepsOne, 2, 224, true],
  [keepsOne, 1, 222, true],
  [{ ...keepsLeft, ...keepsOne }, 1, undefined, true],
])('with %o, of %s photos at a stop at %s one goes: %s', async (trip, photos, DITOLocationStatusID, answer) => {
  await openApp('KPI', { as: 'driver' })
  // A text as the answer stands for false plus that message; a plain false must leave no dialog.
  expect(mayRemovePaper(trip, photos, DITOLocationStatusID ? { DITOLocationStatusID } : undefined)).toBe(
    answer === true,
  )
  if (typeof answer === 'string') await screen.findByText(new RegExp(`^${answer}`))
  else expect(screen.queryByRole('dialog')).toBeNull()
})
