/*
 * Checks the contact page and the page that joins contact and terms, once with an answer from the
 * tenant's server and once with a failure.
 */
import { screen } from '@testing-library/dom'
import { expect, test, vi } from 'vitest'
import { openUrlSafely } from '@/device/links'
import { openApp } from '../../../../tests/open-app'

// Replaces the one function that would open a link and keeps the rest of the module. Vitest moves
// this call above the imports, so the app gets the mock as well.
vi.mock('@/device/links', async load => ({ ...(await load<object>()), openUrlSafely: vi.fn() }))

test('contact and terms show what the tenant publishes; its text is no markup', async () => {
  const { user } = await openApp('contact_terms', {
    as: 'driver',
    prepare: (_, server) =>
      server.answer('SYSTermCondition_ContactContentAndTermsConditions', () => ({
        ContactContent: '<b>028</b>',
        FileName: 'Điều khoản.pdf',
        FilePath: 'https://mekong.example/terms.pdf',
      })),
  })
  // The tags must be found as visible text; inserted as markup, they would leave just 028.
  await screen.findByText('<b>028</b>')
  await user.click(screen.getByRole('tab', { name: 'Điều khoản và Điều kiện' }))
  await user.click(await screen.findByRole('button', { name: 'Điều khoản.pdf' }))
  expect(openUrlSafely).toHaveBeenCalledWith('https://mekong.example/terms.pdf')
})

test('where the server does not answer the page stays empty', async () => {
  const { tenant } = await openApp('contact', {
    as: 'driver',
    prepare: (_, server) =>
      server.answer('SYSTermCondition_ContactContentAndTermsConditions', { fault: 500, seconds: 0 }),
  })
  await vi.waitFor(() => expect(tenant.calls('SYSTermCondition_ContactContentAndTermsConditions')).toHaveLength(1))
  // Waits for the request first and then for the end of loading, as the page would also be empty
  // before either.
  await vi.waitFor(() => expect(screen.queryByRole('status')).toBeNull())
  expect([screen.queryByRole('dialog'), document.querySelector('main')!.textContent]).toEqual([null, ''])
})
