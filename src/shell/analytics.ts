import type { BeforeSendFn, PostHog } from 'posthog-js'
import { watch } from 'vue'
import { ahead } from '@/app/ahead'
import { deviceFacts } from '@/device/platform'
import { apiService } from '@/services/api/api.service'
import { top } from '@/services/navigation'
import { session, type UserInfo } from '@/services/session/session'
import { onSession } from '@/services/session/session-events'
import { settingService } from '@/services/session/setting.service'
import { outside } from '@/app/addresses'
import { states, type Params, type StateName } from '@/app/states'
import { versionNumber } from './version'

interface AnalyticsStart {
  apiKey?: string
  /** Absent: the build's own analytics service. */
  host?: string
  appName: string
  appVersion: string
  /** The tenant server's host name. */
  tenant: string
}

let client: PostHog | undefined
/** Sent with every event. */
let facts: Record<string, string> = {}
let screenName = ''

/** Names a screen by its title, where that is the same in every language. */
export function screenNameOf(state: StateName): string {
  const { title } = states[state]
  return (typeof title === 'string' && title.trim()) || state
}

/** Names the screen in an event's address, in place of the part before the "#", which is the same for all screens. */
export const nameAddress: BeforeSendFn = event => {
  const address: unknown = event?.properties.$current_url
  if (event && typeof address === 'string') {
    const route = address.split('#').slice(1).join('#') || '/'
    Object.assign(event.properties, { $pathname: route, $current_url: `${screenName} ${route}`.trim() })
  }
  return event
}

/** Reports how the app is used. Until `init` has started the client, nothing is reported. */
const analyticsService = {
  isEnabled: () => !!client,

  /** Loads the client and starts it, once in the life of the app. */
  async init({ apiKey, host, appName, appVersion, tenant }: AnalyticsStart): Promise<void> {
    if (client) return
    if (!apiKey) return console.log('[analytics] disabled (no api key)')
    // This variant of the client fetches no scripts from its service.
    const [{ posthog }, device] = await Promise.all([
      ahead(import('posthog-js/dist/module.no-external')),
      deviceFacts(),
    ])
    if (client) return
    const address = host || outside.analytics
    client = posthog.init(apiKey, {
      api_host: address,
      autocapture: true,
      // A tap is reported without the text that was tapped: it may be a customer's name, address or number.
      mask_all_text: true,
      mask_all_element_attributes: true,
      capture_pageview: false,
      capture_pageleave: false,
      disable_session_recording: true,
      advanced_disable_flags: true,
      persistence: 'localStorage',
      before_send: nameAddress,
    }) as unknown as PostHog
    facts = {
      app: 'plx-dod-mobile',
      app_name: appName,
      app_version: appVersion,
      tenant,
      platform: device.platform,
      os_version: device.version,
    }
    client.register(facts)
    console.log(`[analytics] started: ${address}, ${tenant}`)
  },

  identify({ UserID, Email, FullName, UserName, EmployeeID }: UserInfo) {
    if (UserID)
      client?.identify(String(UserID), { email: Email, name: FullName, username: UserName, employee_id: EmployeeID })
  },

  setTenant(tenant: string) {
    if (!client || !tenant) return
    facts.tenant = tenant
    client.register({ tenant })
  },

  screen(name: string, params: Params = {}) {
    if (!client || !name) return
    screenName = name
    client.register({ $screen_name: name })
    client.capture('$screen', { $screen_name: name, params })
  },

  track(event: string, properties: Record<string, unknown> = {}) {
    if (event) client?.capture(event, properties)
  },

  /** Forgets the user: further events belong to nobody. */
  reset() {
    client?.reset()
    client?.register(facts)
  },
}

/** Reports users and screens from the first session on whose tenant has analytics switched on, until the app ends. */
export function installAnalytics() {
  onSession('started', () => void reportSession().catch(error => console.error('[analytics]', error)))
  onSession('ended', analyticsService.reset)
  watch(top, visit => visit && analyticsService.screen(screenNameOf(visit.state), { ...visit.params }))
}

async function reportSession() {
  const { IsPostHogEnabled, PostHogApiKey, PostHogHost, AppName } = settingService.data
  const tenant = apiService.getDomainName()
  if (IsPostHogEnabled === true && PostHogApiKey) {
    await analyticsService.init({
      apiKey: PostHogApiKey,
      host: PostHogHost,
      appName: AppName || 'PLX_Mobile',
      appVersion: versionNumber(),
      tenant,
    })
  }
  analyticsService.setTenant(tenant)
  analyticsService.identify(session.userInfo)
}
