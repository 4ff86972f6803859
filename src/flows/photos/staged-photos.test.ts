/*
 * Stages photos for a record, attaches them, and checks what is left in the form's list and in
 * `waiting`, the photos kept on the phone. `open` runs `useStagedPhotos` in an effect scope of its
 * own instead of a component. The `sources` passed to it go to both the form and the record, and
 * they decide whether photos travel one by one or together.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { waiting } from '../../../tests/photo-store'
import { openApp } from '../../../tests/open-app'
import { pickPhotos } from '@/device/camera'
import { photoRequests, type PhotoOwner } from './photo-owner'
import { useStagedPhotos } from './staged-photos'

Object.assign(URL, { createObjectURL: () => `blob:${Math.random()}`, revokeObjectURL: () => {} })

/**
 * Without `several` among the sources, `attachTo` sends one photo per round.
 */
const singly = { library: 'Chọn hình ảnh', camera: 'Chụp hình' }

async function open(sources?: PhotoOwner['sources']) {
  const { tenant, user } = await openApp('KPI', { as: 'driver' })
  // `useStagedPhotos` cleans up when its scope ends, so it needs one. Stopping it has the effect
  // of leaving the form.
  const scope = effectScope()
  const photos = scope.run(() => useStagedPhotos({ sources }))!
  const tap = async (...names: string[]) => {
    for (const name of names) await user.click(await screen.findByRole('button', { name }))
  }
  const add = async (source: string) => {
    // Not awaited yet: `add` goes on only after a source has been tapped in its dialog.
    const added = photos.add()
    await tap(source)
    expect(await added).toBe(true)
  }
  /** A trip stands in the place of the record that has been made. */
  const record: PhotoOwner = {
    sources,
    ...photoRequests(
      {
        list: 'Distribution_MasterFileList',
        one: 'Distribution_ActionMasterFile',
        several: 'Distribution_ActionMasterFiles',
      },
      { list: () => ({ masterID: 101030 }), owner: () => ({ MasterID: 101030 }) },
    ),
  }
  return { tenant, tap, photos, add, record, scope }
}

test('photos wait for their record; one whose attaching failed waits on, and is neither stored nor attached twice', async () => {
  const { tenant, tap, photos, add, record } = await open(singly)
  await add('Chụp hình')
  await add('Chụp hình')
  // Adding only prepares photos and keeps them on the phone. Nothing is uploaded before
  // `attachTo`.
  expect([waiting.length, tenant.calls('App_UploadFile').length]).toEqual([2, 0])

  tenant.answer('Distribution_ActionMasterFile', { fault: 'lost', every: 2, times: 1 })
  const attached = photos.attachTo(record)
  await tap('OK', 'Hủy')
  // The first photo was attached and left both lists. The second failed, which ends the loop with
  // false and keeps that photo in both.
  expect([await attached, photos.list.length, waiting.length]).toEqual([false, 1, 1])

  expect(await photos.attachTo(record)).toBe(true)
  expect([photos.list, waiting]).toEqual([[], []])
  // These counts cover both attempts. The remaining photo already has its `file`, so it isn't
  // uploaded again, and `isSent` tells `attach` that the record may have it already.
  expect(tenant.calls('App_UploadFile')).toHaveLength(2)
  expect(tenant.calls('Distribution_ActionMasterFile')).toMatchObject([{ item: {} }, { item: {} }])
})

test('those that may be picked together go together, and more than fit are not taken without a word', async () => {
  // The fake picker reports that at most 2 fit and returns just two files, as after a choice that
  // was too large.
  vi.mocked(pickPhotos).mockImplementation(async ({ tooMany }) => {
    tooMany?.(2)
    return ['a', 'b'].map(name => new File([name], `${name}.jpg`))
  })
  const { tenant, tap, photos, record } = await open()
  const added = photos.add()
  await tap('Chọn nhiều hình ảnh')
  await screen.findByText('Vui lòng chọn tối đa 2 hình. Chỉ 2 hình đầu tiên được giữ lại.')
  await tap('OK')
  await added
  expect(await photos.attachTo(record)).toBe(true)
  // Both photos have the source `several`, so they share one upload and, below, one attaching
  // request with two files.
  expect(tenant.calls('App_UploadFiles')).toHaveLength(1)
  expect(tenant.calls('Distribution_ActionMasterFiles')).toMatchObject([{ files: [{}, {}] }])
})

test('whoever leaves the form does not want its photos', async () => {
  const { add, scope } = await open(singly)
  await add('Chụp hình')
  scope.stop()
  // The phone's store is emptied asynchronously after the scope has stopped, hence the wait.
  await waitFor(() => expect(waiting).toEqual([]))
})
