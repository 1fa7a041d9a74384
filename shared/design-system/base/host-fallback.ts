import { globalSlot } from '@quendal/kit/global-slot'

/** The value of the host attribute on a plain fallback, drawn because the page registered no part of its own. */
export const STAND_IN_UNCONFIGURED = 'unconfigured'

/** Tells the developer, once for each page and key, that a fallback was drawn. */
export function warnStandInOnce(key: string, text: string): void {
  const warned = globalSlot('quendal.design-system.stand-in-warnings', () => new Set<string>())
  if (warned.has(key)) return
  warned.add(key)
  console.warn(`[design-system] ${text}`)
}
