import { plainLetterAddress } from '@quendal/kit/outbound/plain-letter'
import type { App, WindowLayer } from '@quendal/window-layer/port'
import { offerToCopy } from './no-mail-program'
import { isSafeExternal } from './rules'

/** What opens an address, and what helps the person where nothing can. */
export interface Outside extends Pick<WindowLayer, 'dialogs' | 'clipboard' | 'windows'> {
  readonly app: Pick<App, 'openExternal'>
}

export type OnRefused = (kind: 'scheme' | 'frame', address: string) => void

/** Hands a web or mail address to the system. Any other scheme could start a program, and goes nowhere. */
export function openOutside(outside: Outside, address: string, onRefused?: OnRefused): void {
  if (!isSafeExternal(address)) {
    onRefused?.('scheme', address)
    return
  }
  const letter = plainLetterAddress(address)
  const opened = outside.app.openExternal(letter ?? address)
  // Nobody can act on a computer without a browser, so that failure is left to the process's error hook.
  if (letter !== null) opened.catch(() => offerToCopy(outside, letter))
}
