import { plainLetterAddress } from '@quendal/kit/outbound/plain-letter'
import type { App } from '@quendal/window-layer/port'
import { isSafeExternal } from './rules'

export type SystemBrowser = Pick<App, 'openExternal'>

export type OnRefused = (kind: 'scheme' | 'frame', address: string) => void

/** Hands a web or mail address to the system. Any other scheme could start a program, and goes nowhere. */
export function openOutside(browser: SystemBrowser, address: string, onRefused?: OnRefused): void {
  // Nobody can act on a computer without a browser, so that failure is left to the process's error hook.
  if (isSafeExternal(address)) void browser.openExternal(plainLetterAddress(address) ?? address)
  else onRefused?.('scheme', address)
}
