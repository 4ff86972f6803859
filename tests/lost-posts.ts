import { screen, waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { isWrite } from '../server/line'
import { tapTimer } from '@/services/tap-timer'
import type { openApp, TestTenant } from './open-app'

export type Opened = Awaited<ReturnType<typeof openApp>>
export type Button = string | RegExp

export interface Hand {
  user: Opened['user']
  /** Taps buttons one after the other: of those with the same name, the last. */
  tap(...names: Button[]): Promise<void>
  type(field: HTMLElement, text: string): Promise<void>
  /** Opens a choice and picks a row. */
  choose(field: Button, row: Button): Promise<void>
}

export function handOf({ user }: Pick<Opened, 'user'>): Hand {
  async function tap(...names: Button[]) {
    for (const name of names) {
      // Nobody here is in the hurry that the timer is for.
      tapTimer.isTapped = false
      await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
    }
  }
  return {
    user,
    tap,
    async type(field, text) {
      await user.clear(field)
      await user.type(field, text)
    },
    async choose(field, row) {
      await tap(field)
      await user.click(await screen.findByRole('option', { name: row }))
    },
  }
}

/** A form that adds something on the server, or changes it. */
export interface LostPost {
  open: () => Promise<Opened>
  /** Opens the form: the buttons that do it, or a function. */
  begin?: Button[] | ((hand: Hand) => unknown)
  /** Enters a value: "5", "6" or "7". */
  fill: (hand: Hand, value: string) => unknown
  /** Changes the value in the open form, where that is not done as it was entered. */
  correct?: (hand: Hand, value: string) => unknown
  send: Button[]
  /** The buttons that close the form without sending. */
  giveUp: Button[]
  /** The values that the server has stored, oldest first. */
  stored: (tenant: TestTenant) => unknown[]
  /** A later entry takes the place of an earlier one, since there is only one record. */
  replaces?: boolean
  /**
   * What follows a correction after a lost answer. By default the user is told that his first version stands, and the
   * form closes.
   */
  amends?: boolean
  /** Somebody else changes the same record in the way that comes closest to this post. */
  colleague?: (tenant: TestTenant) => unknown
}

const isStored = /^Nội dung gửi lần trước đã được lưu/
const isUnclear = /^Không rõ nội dung gửi lần trước/

/** A post on its way to the server, over a bad line. */
class Try {
  hand: Hand
  tenant: TestTenant
  constructor(
    readonly post: LostPost,
    opened: Opened,
  ) {
    this.hand = handOf(opened)
    this.tenant = opened.tenant
  }
  async begin(value: string) {
    const { begin = [] } = this.post
    await (typeof begin === 'function' ? begin(this.hand) : this.hand.tap(...begin))
    await this.post.fill(this.hand, value)
  }
  correct = async (value: string) => (this.post.correct ?? this.post.fill)(this.hand, value)
  /** The user reads a message, and closes it. */
  async reads(text: RegExp) {
    await screen.findByText(text)
    await this.hand.tap('OK')
  }
  async lose(fault: 'lost' | 'cut') {
    this.tenant.answer('writes', { fault, times: 1 })
    await this.hand.tap(...this.post.send)
    await this.reads(/Mất kết nối/)
  }
  /** Sends, and waits until the form has closed, or is empty again. If nobody can tell what became of it, once more. */
  async send() {
    await this.hand.tap(...this.post.send)
    const isOver = () => {
      const button = screen.queryAllByRole('button', { name: this.post.send.at(-1) }).at(-1)
      return !button || !this.post.begin
    }
    await waitFor(() => expect(!!screen.queryByText(isUnclear) || isOver()).toBe(true))
    if (!screen.queryByText(isUnclear)) return
    await this.reads(isUnclear)
    await this.send()
  }
  stored = () => this.post.stored(this.tenant).map(String)
}

/** What the user does, and what the server has stored then. */
const ways: Record<string, (of: Try) => Promise<string[]>> = {
  async 'sent again after a lost answer is stored once'(of) {
    await of.lose('lost')
    await of.send()
    return ['5']
  },
  async 'sent again after a cut request is stored once'(of) {
    await of.lose('cut')
    await of.send()
    return ['5']
  },
  async 'corrected after a lost answer is stored so, or the user learns what stands'(of) {
    await of.lose('lost')
    await of.correct('6')
    if (of.post.amends) {
      await of.send()
      return ['6']
    }
    await of.hand.tap(...of.post.send)
    await of.reads(isStored)
    return ['5']
  },
  async 'corrected after a cut request is stored so'(of) {
    await of.lose('cut')
    await of.correct('6')
    await of.send()
    return ['6']
  },
  async 'given up after a lost answer does not keep the next one back'(of) {
    await of.lose('lost')
    await of.hand.tap(...of.post.giveUp)
    await of.reads(isStored)
    await of.begin('6')
    await of.send()
    return of.post.replaces ? ['6'] : ['5', '6']
  },
  async 'after an accepted one goes out again if its request was cut'(of) {
    await of.send()
    await of.begin('6')
    await of.lose('cut')
    await of.send()
    return of.post.replaces ? ['6'] : ['5', '6']
  },
  async 'is not taken for what somebody else has changed meanwhile'(of) {
    await of.lose('cut')
    of.post.colleague!(of.tenant)
    const others = of.stored()
    await of.send()
    return of.post.replaces ? ['5'] : [...others, '5']
  },
}

/** Loses the answers and the requests of posts, and lets the user go on in every way that he has. */
export const testLostPosts = (posts: Record<string, LostPost>) =>
  test.each(
    Object.entries(posts).flatMap(([name, post]) =>
      Object.keys(ways)
        .filter(way => post.colleague || !/somebody else/.test(way))
        .map(way => [name, way] as const),
    ),
  )('%s %s', async (name, way) => {
    const of = new Try(posts[name], await posts[name].open())
    await of.begin('5')
    const expected = await ways[way](of)
    await waitFor(() => expect(of.stored()).toEqual(expected))
  })

/** A step has nothing to fill in: what the screen shows after a loss decides whether it goes out again. */
export interface LostStep {
  open: () => Promise<Opened>
  /** The buttons that take the step. The first is gone once it is taken. */
  taps: Button[]
  /** The buttons of the second try, if a question stays open. */
  again?: Button[]
  posted: object
}

export const testLostSteps = (steps: Record<string, LostStep>) =>
  test.each(Object.keys(steps).flatMap(name => (['lost', 'cut'] as const).map(fault => [name, fault] as const)))(
    '%s goes out again only if it has not arrived (%s)',
    async (name, fault) => {
      const { open, taps, again = taps, posted } = steps[name]
      const opened = await open()
      const { tap } = handOf(opened)
      const offered = () => screen.queryAllByRole('button', { name: taps[0] }).length
      opened.tenant.answer('writes', { fault, times: 1 })
      const before = (await screen.findAllByRole('button', { name: taps[0] })).length
      await tap(...taps, 'OK')
      if (fault === 'cut' || again !== taps) await tap(...again)
      await waitFor(() => expect(offered()).toBeLessThan(before))
      const writes = opened.tenant.tenants
        .flatMap(({ log }) => log)
        .flatMap(({ operation, body }) => (isWrite(operation, body as object) ? [body] : []))
      expect(writes).toMatchObject(Array(fault === 'cut' ? 2 : 1).fill(posted))
    },
  )
