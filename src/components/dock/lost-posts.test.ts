/*
 * Describes to testLostPosts how a guard decides about a weight difference at the gate: how to
 * open the screen, write a note, send it or give up, and read back the stored notes.
 */
import { screen } from '@testing-library/dom'
import { turnsOf } from '../../../server/data/dock-turns'
import { testLostPosts } from '../../../tests/lost-posts'
import { openApp, type TestTenant } from '../../../tests/open-app'

const heavy = ({ tenants }: TestTenant) => tenants[0].data(turnsOf)[0]

testLostPosts({
  'a decision about a weight': {
    open: () =>
      openApp('dock-vehicle-gate-out', {
        as: 'guard',
        // The arguments are evaluated before splice empties the array, so `find` still sees every
        // turn. Afterwards the turn with an approval stands alone at index 0.
        prepare(site) {
          const turns = site.data(turnsOf)
          turns.splice(
            0,
            turns.length,
            turns.find(({ approval }) => approval)!,
          )
        },
      }),
    begin: ['Duyệt cấp 1'],
    fill: async ({ type }, value) => type(await screen.findByRole('textbox', { name: /Ghi chú thêm/ }), value),
    send: ['Lưu'],
    giveUp: ['Hủy bỏ'],
    stored: tenant => heavy(tenant).decisions.map(({ ReasonNote }) => ReasonNote),
    colleague: tenant =>
      heavy(tenant).decisions.push({ Level: 1, ActionType: 'Approved', ReasonName: 'Khác', ReasonNote: '5' }),
  },
})
