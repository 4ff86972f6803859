/*
 * Mounts the text view while the component for markup is still loading, and checks the plain words
 * shown meanwhile.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { markup } from '@/services/dialogs/layers'
import TextView from './TextView.vue'

// This promise never settles, so the component stays unloaded throughout the test.
vi.mock('./CleanMarkup.vue', () => new Promise(() => {}))

test('a server’s words stand there before what shows its markup has been loaded', () => {
  const text = markup('<style>b{}</style>Chuyến <b>DI-1</b> đã hủy.<br><ul><li>Gọi kho</li><li>Về bãi</li></ul>')
  const place = document.createElement('div')
  createApp(TextView, { text }).mount(place)
  expect(place.textContent).toBe('Chuyến DI-1 đã hủy.\nGọi kho\nVề bãi')
})
