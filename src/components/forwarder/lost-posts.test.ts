/*
 * Describes two saves of the forwarder, an extra cost and the reason of a warning, as cases for
 * the shared tests in `testLostPosts`. A case tells how to open the screen, fill in or correct a
 * value, send it or give up, and which values the server then holds. Both work on paper 52040,
 * whose stored data `paperOf` looks up anew at each call.
 */
import { screen } from '@testing-library/dom'
import { mgr } from '@/services/session/sign-in-client'
import { papersOf } from '../../../server/data/service-tasks'
import { testLostPosts } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'

/** A paper that is under way. */
const [taskID, id] = [5204, 52040]
const paperOf = ({ tenants }: TestTenant) =>
  papersOf(tenants.find(site => site.id === mgr.getTenantID())!).find(({ ID }) => ID === id)!

testLostPosts({
  'an extra cost of a paper': {
    open: () =>
      openApp('fwd_orderServiceDocumentDetailTaskTrouble', {
        as: 'forwarder',
        params: { id, taskID, orderServiceDocumentStatusID: 2 },
      }),
    begin: ['Thêm phí phát sinh'],
    async fill({ choose, type }, value) {
      await choose(/^Loại phí/, 'Phí nâng hạ')
      await type(screen.getByPlaceholderText('Nhấn vào để nhập'), value)
    },
    correct: ({ type }, value) => type(screen.getByPlaceholderText('Nhấn vào để nhập'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    stored: tenant => paperOf(tenant).costs.map(({ Cost }) => Cost),
    amends: true,
    // Of the same kind as the cost filled in above, so the kind alone can't tell the two apart.
    colleague: tenant =>
      paperOf(tenant).costs.push({
        ID: 7,
        GroupOfTroubleID: 2,
        GroupOfTroubleName: 'Phí nâng hạ',
        Cost: 8,
        Description: '',
        photos: [],
      }),
  },
  'the reason of a warning': {
    open: () =>
      openApp('fwd_orderServiceDocumentDetailTask', {
        as: 'forwarder',
        params: { id: taskID, taskStatusValue: 2 },
      }),
    begin: [/^(Đang thực hiện|Cảnh báo)$/],
    async fill({ tap, type, user }, value) {
      await user.click(await screen.findByRole('option', { name: 'Cảnh báo' }))
      await tap('Đồng ý')
      await type(await screen.findByRole('textbox'), value)
    },
    correct: ({ type }, value) => type(screen.getByRole('textbox'), value),
    send: ['Lưu'],
    giveUp: ['Hủy Bỏ'],
    // A paper holds a single reason, so a new one replaces the old; an empty or absent one counts
    // as nothing stored.
    stored: tenant => [paperOf(tenant).ReasonNote].filter(Boolean),
    replaces: true,
    amends: true,
  },
})
