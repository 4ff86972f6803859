/*
 * Tells which platform the app runs on, and reads facts about the device through a plug-in that is
 * loaded only when they are asked for.
 */
import { Capacitor } from '@capacitor/core'

export type Platform = 'android' | 'ios' | 'web'

export const platform = {
  // A phone's browser counts as 'web' here.
  name: () => Capacitor.getPlatform() as Platform,
  /** False in a browser, also in that of a phone. */
  native: () => Capacitor.isNativePlatform(),
}

interface DeviceFacts {
  platform: string
  version: string
  model: string
  maker: string
}

export async function deviceFacts(): Promise<DeviceFacts> {
  const { Device } = await import('@capacitor/device')
  const facts = await Device.getInfo()
  return { platform: facts.platform, version: facts.osVersion, model: facts.model, maker: facts.manufacturer }
}
