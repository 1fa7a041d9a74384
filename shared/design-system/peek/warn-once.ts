import { globalSlot } from '@quendal/kit/global-slot'

/** Tells the developer of a mistake, once for each page and text. It is an error line, so that it is not overlooked. */
export function warnOnce(message: string): void {
  const warned = globalSlot('quendal.design-system.peek-warnings', () => new Set<string>())
  if (warned.has(message)) return
  warned.add(message)
  console.error(message)
}
