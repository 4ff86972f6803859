import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { isWrite } from '../server/line'
import type { Tenant } from '../server/tenant'
import { answersHeard } from './delivery'
import { handOf, type Button, type Hand, type Opened } from './lost-posts'
import type { TestTenant } from './open-app'

/** One user has a record on his screen, and somebody else changes it before his next tap. */
export interface Meeting {
  open: () => Promise<Pick<Opened, 'tenant' | 'user'>>
  /** What he does before that: he opens a form, or fills it in. */
  begin?: (hand: Hand, tenant: TestTenant) => unknown
  /** What somebody else does, on the records of the site. */
  meanwhile: (site: Tenant) => unknown
  /** How he goes on. Once he has read a message, he does it again, or taps the last of these buttons. */
  send: Button[] | ((hand: Hand) => unknown)
  /** What he is told, message after message. Nothing is written before he has read them all. */
  told: (string | RegExp)[]
  /** What goes out then. If absent, nothing does. */
  posted?: object
}

/** What the user does at first, and what after each message. */
export function inTurn(...steps: ((hand: Hand) => unknown)[]) {
  let next = 0
  return (hand: Hand) => steps[next++](hand)
}

export const testMeetings = (meetings: Record<string, Meeting>) =>
  test.each(Object.entries(meetings))('%s', async (_, { open, begin, meanwhile, send, told, posted }) => {
    const opened = await open()
    const hand = handOf(opened)
    const site = opened.tenant.tenants.find(({ log }) => log.length)!
    await begin?.(hand, opened.tenant)
    const before = site.log.length
    const written = () =>
      site.log.flatMap(({ operation, body }, i) => (i >= before && isWrite(operation, body as object) ? [body] : []))
    const goOn = async (buttons = send) => (typeof buttons === 'function' ? buttons(hand) : hand.tap(...buttons))
    meanwhile(site)
    await goOn()
    for (const [place, text] of told.entries()) {
      await screen.findByText(text)
      expect(written()).toEqual([])
      await hand.tap('OK')
      if (posted || place < told.length - 1) await goOn(typeof send === 'function' ? send : send.slice(-1))
    }
    if (!posted) return
    await waitFor(() => expect(written()).toMatchObject([posted]))
    // Whatever the app does next, it writes nothing more.
    for (let i = 0; i < 3; i++) await answersHeard()
    expect(written()).toMatchObject([posted])
  })
