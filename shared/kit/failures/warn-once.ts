import { globalSlot } from '../values/global-slot'

/** Tells the developer of a mistake, once for each page and text. `loud` makes it an error, which is not overlooked. */
export function warnOnce(message: string, { loud = false }: { readonly loud?: boolean } = {}): void {
  const told = globalSlot('quendal.kit.warnings', () => new Set<string>())
  if (told.has(message)) return
  told.add(message)
  console[loud ? 'error' : 'warn'](message)
}
