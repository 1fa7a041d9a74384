import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'
import { isHostLoaderSettled } from './loader'

/** Put on what a fallback draws in the place of the host's own. */
export const BARE_HOST_ATTRS = { 'data-rich-content-host': 'bare' } as const

export const declinedCapabilities = () =>
  globalSlot('quendal.rich-content.host.declined', (): Record<string, unknown> => ({}))

const announced = () => globalSlot('quendal.rich-content.host.announced', () => new Set<string>())

/**
 * Says once in a page that the host lacks something, and what its reader does instead: in lower case, without a full
 * stop. While the host's loader runs it says nothing, and a later call still may.
 */
export function warnHostMissing(name: string, sentence: string, { loud = false }: { loud?: boolean } = {}): void {
  if (ownValue(declinedCapabilities(), name) || announced().has(name) || !isHostLoaderSettled()) return
  announced().add(name)
  console[loud ? 'error' : 'warn'](`[@quendal/rich-content] The host registered no "${name}", so ${sentence}.`)
}
