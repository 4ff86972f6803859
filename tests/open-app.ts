import { screen } from '@testing-library/dom'
import userEvent, { type UserEvent } from '@testing-library/user-event'
import { createApp, type App as VueApp } from 'vue'
import { vi } from 'vitest'
import App from '@/shell/App.vue'
import { keepToken } from '@/shell/messages/push-token'
import type { ParamsOf, StateName } from '@/app/states'
import { language } from '@/app/texts'
import type { Operation } from '@/app/endpoints'
import type { RightsReply } from '@/records/user'
import { apiService } from '@/services/api/api.service'
import { forgetPosts } from '@/services/api/once'
import { closeLayers } from '@/services/dialogs/layers'
import { loginService } from '@/services/session/login.service'
import { clearHistory, goInRole } from '@/services/navigation'
import { takeUpWork } from '@/services/parked-work'
import { resetGPS } from '@/services/position/position-loop'
import { emptySession } from '@/services/session/session'
import { tellSession } from '@/services/session/session-events'
import { settingService } from '@/services/session/setting.service'
import { mgr } from '@/services/session/sign-in-client'
import { forgetWaiting } from '@/services/session/signed-in-again'
import { loading } from '@/services/dialogs/toast'
import { openVault } from '@/services/storage/vault'
import { createServer } from '../server/index'
import { operations } from '../server/operations/index'
import type { Fault, Reach } from '../server/line'
import type { Answer, Tenant } from '../server/tenant'

/** An `XMLHttpRequest` that sends through `fetch`. It reports once that half of the upload is done. */
class LocalRequest {
  status = 0
  responseText = ''
  upload: { onprogress?: (event: object) => void } = {}
  onloadend = () => {}
  private readonly headers = new Headers()
  private address = ''
  open(_method: string, address: string) {
    this.address = address
  }
  setRequestHeader(name: string, value: string) {
    this.headers.set(name, value)
  }
  async send(body: FormData) {
    await null
    this.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 2 })
    try {
      const reply = await fetch(this.address, { method: 'POST', headers: this.headers, body })
      this.responseText = await reply.text()
      this.status = reply.status
    } catch {
      // No answer: the status stays 0.
    }
    this.onloadend()
  }
}

/** How many tests have closed their app. An answer that comes after its test would reach the next one's screens. */
let closed = 0

/** The development server in the test's own process; the app's requests reach it without a network. */
export function startServer() {
  const server = createServer()
  const own = closed
  vi.stubGlobal('fetch', async (address: string, { signal: _, ...init }: RequestInit = {}) => {
    const answer = await server.fetch(new Request(new URL(address, location.origin), init))
    return own === closed ? answer : new Promise<Response>(() => {})
  })
  vi.stubGlobal('XMLHttpRequest', LocalRequest)
  return {
    ...server,
    /** What the app has asked of an operation, oldest first. */
    calls: (operation: Operation) =>
      server.tenants.flatMap(({ log }) => log.filter(entry => entry.operation === operation).map(({ body }) => body)),
    /** Answers an operation in its own way from now on, or spoils its answers: `{ fault: 'lost', times: 1 }`. */
    answer: (operation: Reach, answer: Answer | Fault) => void server.instead.set(operation, answer),
    /** Changes the usual answers of an operation: another company's server may send fewer fields, or in another order. */
    alter<Reply>(operation: Operation, change: (reply: Reply) => unknown) {
      server.instead.set(operation, async request =>
        change(structuredClone(await operations[operation]!(request)) as Reply),
      )
    },
  }
}

export type TestTenant = ReturnType<typeof startServer>

export interface OpenOptions<Name extends StateName> {
  /** A sample account, signed in before the screen opens. */
  as: string
  params?: ParamsOf<Name>
  /** Changes the tenant's data before the screen asks for it. */
  prepare?: (tenant: Tenant, server: TestTenant) => void
}

/** Opens the real app at a state. */
export async function openApp<Name extends StateName>(state: Name, { as, params, prepare }: OpenOptions<Name>) {
  const tenant = startServer()
  await openVault()
  await mgr.auth4.login(as, 'demo')
  await settingService.init()
  loginService.setInfo(await apiService.call<RightsReply>({ url: apiService.url.DOD.App_GetAuthorization }))
  prepare?.(
    tenant.tenants.find(({ id }) => id === mgr.getTenantID())!,
    tenant,
  )
  goInRole(state, params)
  return { tenant, user: mount() }
}

/** Draws the app with the open state. */
export function mount() {
  const root = document.body.appendChild(document.createElement('div'))
  createApp(App).mount(root)
  return userEvent.setup({ advanceTimers: milliseconds => vi.isFakeTimers() && vi.advanceTimersByTime(milliseconds) })
}

/** Taps buttons one after the other. Of several with the same name it takes the last one, which lies on top. */
export const tapper =
  (user: UserEvent) =>
  async (...names: (string | RegExp)[]) => {
    for (const name of names) await user.click((await screen.findAllByRole('button', { name })).at(-1)!)
  }

/** The real clock, for tests that use a fake one. */
const { setTimeout: wait } = globalThis

export async function closeApp() {
  // Code that still loads would take the next test's app for its own, and so would a step back that is under way.
  await vi.dynamicImportSettled()
  for (let i = 0; i < 2; i++) await new Promise<void>(resolve => wait(resolve))
  tellSession('ended')
  keepToken('')
  closeLayers()
  loading.hide()
  // An app that stays mounted would go on drawing the next test's popups, and asking for their lists.
  for (const root of [...document.body.children]) (root as { __vue_app__?: VueApp }).__vue_app__?.unmount()
  document.body.replaceChildren()
  clearHistory()
  emptySession()
  forgetPosts()
  resetGPS()
  // Work that waits behind the sign-in would show up beside the next test's screen.
  takeUpWork()
  await mgr.signoutRedirect().catch(() => {})
  closed++
  // Answers that wait for their user would reach him in a later test.
  forgetWaiting()
  localStorage.clear()
  language.value = 'vn'
  vi.unstubAllGlobals()
  vi.useRealTimers()
  vi.restoreAllMocks()
}
