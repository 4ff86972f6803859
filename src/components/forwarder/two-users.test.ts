/*
 * Lets two users meet on one paper: one has already picked a status when `warn` puts the paper
 * into warning directly in the server's data. Each case gives `testMeetings` the steps before that
 * change, the sending, the message that the user must see and the request that finally goes out.
 * In the first case completion is no longer possible and the user picks another status; in the
 * second the user's own warning is still sent.
 */
import { screen } from '@testing-library/dom'
import { expect } from 'vitest'
import { serviceStatus } from '@/records/service-tasks'
import { papersOf } from '../../../server/data/service-tasks'
import type { Tenant } from '../../../server/tenant'
import type { Hand } from '../../../tests/lost-posts'
import { openApp } from '../../../tests/open-app'
import { testMeetings } from '../../../tests/two-users'

/** A paper that is under way. */
const [taskID, id] = [5204, 52040]
const warned = {
  OrderServiceDocumentStatusID: serviceStatus.warning,
  OrderServiceDocumentStatusName: 'Cảnh báo',
  ReasonNote: 'Thiếu dấu',
}
const warn = (site: Tenant) =>
  Object.assign(
    papersOf(site).find(({ ID }) => ID === id)!,
    warned,
  )
const open = () =>
  openApp('fwd_orderServiceDocumentDetailTask', { as: 'forwarder', params: { id: taskID, taskStatusValue: 2 } })
const choose =
  (from: string, to: string) =>
  async ({ tap, user }: Hand) => {
    await tap(from)
    await user.click(await screen.findByRole('option', { name: to }))
  }
const isChanged = 'Trạng thái chứng từ vừa được thay đổi, vui lòng kiểm tra lại.'

let tries = 0
testMeetings({
  'a paper that a colleague has put into warning offers no completion any more': {
    open,
    begin: choose('Đang thực hiện', 'Hoàn thành'),
    meanwhile: warn,
    async send(hand) {
      // The first sending only meets the message. The next starts from the warning now shown and
      // chooses running instead. `tries` lives outside the case and is never reset, so no other
      // case may share it.
      if (!tries++) return hand.tap('Đồng ý')
      await screen.findByText('Thiếu dấu')
      await choose('Cảnh báo', 'Đang thực hiện')(hand)
      expect(screen.queryByRole('option', { name: 'Hoàn thành' })).toBeNull()
      await hand.tap('Đồng ý')
    },
    told: [isChanged],
    posted: { action: { statusID: serviceStatus.running } },
  },
  'a warning keeps its reason, and goes out once its user has been told of a colleague’s': {
    open,
    async begin(hand) {
      await choose('Đang thực hiện', 'Cảnh báo')(hand)
      await hand.tap('Đồng ý')
      await hand.type(await screen.findByRole('textbox'), 'Sai mã hàng')
    },
    meanwhile: warn,
    send: ['Lưu'],
    told: [/^Chứng từ vừa được thay đổi[^]*Cảnh báo · Thiếu dấu$/],
    posted: { action: { statusID: serviceStatus.warning, ReasonNote: 'Sai mã hàng' } },
  },
})
