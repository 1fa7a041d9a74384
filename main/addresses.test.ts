import { settings } from '@quendal/settings'
import { expect, test } from 'vitest'
import { platformAddresses } from './addresses'

test('the environment replaces single settings, and only the origin of an address counts', () => {
  const env = {
    COMPANY_APP_PLATFORM: 'https://Web.example:8443/path?q#f',
    COMPANY_APP_DATABASE: '',
    COMPANY_APP_CHAT: 'https://chat.example/',
    COMPANY_APP_PUBLISHABLE_KEY: 'key',
  }
  expect(platformAddresses(env)).toEqual({
    web: 'https://web.example:8443',
    database: settings.database,
    chat: 'https://chat.example',
    publishableKey: 'key',
  })
})

test.for(['db.example', 'db.example:8443'])('%s gives no origin', (address) => {
  expect(() => platformAddresses({ COMPANY_APP_DATABASE: address })).toThrow('COMPANY_APP_DATABASE is not')
})
