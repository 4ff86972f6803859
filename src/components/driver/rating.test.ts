/*
 * Checks the rating screen of a finished trip on both kinds of route: giving a rating, including a
 * refused first try, looking at one that was given, and opening the screen when no criterion is
 * the default. The tenant supplies the criteria or the saved ratings, and the requests it records
 * show what was sent.
 */
import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { top } from '@/services/navigation'
import { openApp } from '../../../tests/open-app'

/**
 * The default criterion stands second here on purpose of the order check: the saved list must
 * begin with it, followed by the others as they came.
 */
const criteria = ['Đúng giờ', 'Chung', 'Thái độ'].map((ReasonName, i) => ({
  ReasonID: i + 1,
  ReasonName,
  IsDefault: i === 1,
}))
const lit = () => document.querySelectorAll('.lit').length

test('a refused rating stays; an accepted one leads to the completed trips', async () => {
  const { tenant, user } = await openApp('distribution_rating_trip', {
    as: 'driver',
    params: { ID: 7, Code: 'DI-7', Rating: 4 },
    prepare: (_, server) => server.answer('Mobile_DriverRating_ReasonList', () => criteria),
  })
  await screen.findByText('Tốt!')
  // Each criterion has five radios. Index 6 is the second one of the second criterion shown, "Đúng
  // giờ", which is therefore saved with `Rating: 2`.
  await user.click(screen.getAllByRole('radio')[5 + 1])
  const note = screen.getByPlaceholderText('Để lại đánh giá khác (nếu có)')
  await user.type(note, 'Kho nhanh')
  expect(screen.queryByRole('button', { name: 'Hoàn tất' })).toBeNull()
  // The button is absent while the note is being typed; leaving the field brings it back.
  await user.tab()
  tenant.answer('Mobile_DriverRating_Save', { fault: 'refused', times: 1 })
  await user.click(await screen.findByRole('button', { name: 'Hoàn tất' }))
  await user.click(await screen.findByRole('button', { name: 'OK' }))
  expect((note as HTMLTextAreaElement).value).toBe('Kho nhanh')
  await user.click(screen.getByRole('button', { name: 'Hoàn tất' }))
  await screen.findByText('Đánh giá thành công')
  expect(top.value?.state).toBe('list_ran_di')
  // The last call is the accepted one. The overall rating of 4 comes from the route, and the
  // criterion left untouched is sent with 0.
  expect(tenant.calls('Mobile_DriverRating_Save').at(-1)).toEqual({
    data: {
      TypeID: 1,
      MasterID: 7,
      ListRating: [
        { ...criteria[1], Rating: 4, Note: 'Kho nhanh' },
        { ...criteria[0], Rating: 2, Note: '' },
        { ...criteria[2], Rating: 0, Note: '' },
      ],
    },
  })
})

test('a rating that was given is only shown, and one without an overall criterion is not begun', async () => {
  const saved = criteria.map((criterion, i) => ({ ...criterion, Rating: i, Note: criterion.IsDefault ? 'Tốt' : '' }))
  const { tenant, user } = await openApp('container_rating_trip', {
    as: 'driver',
    params: { ID: 7, Code: 'CO-7', ViewOnly: true },
    prepare: (_, server) => server.answer('Mobile_DriverRating_List', () => saved),
  })
  await waitFor(() => expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('Tốt'))
  // A click on a fifth star would change the number of lit ones if the view took input.
  const before = lit()
  await user.click(screen.getAllByRole('radio')[4])
  expect(lit()).toBe(before)
  expect(screen.queryByRole('button', { name: 'Hoàn tất' })).toBeNull()
  expect(tenant.calls('Mobile_DriverRating_List')).toEqual([{ request: { TypeID: 2, MasterID: 7 } }])

  // Without criteria there is no default one either, so closing the message must lead back to the
  // screen beneath.
  tenant.answer('Mobile_DriverRating_ReasonList', () => [])
  const { goState } = await import('@/services/navigation')
  goState('distribution_rating_trip', { ID: 7, Code: 'DI-7' })
  await screen.findByText('Chưa thiết lập mặc định cho tiêu chí.')
  await user.click(screen.getByRole('button', { name: 'OK' }))
  await waitFor(() => expect(top.value?.state).toBe('container_rating_trip'))
})
