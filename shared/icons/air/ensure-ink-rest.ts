import { globalSlot } from '@quendal/kit/global-slot'

/** Installs the air of the set's icons. It always fulfils: an icon without its air is still worth drawing. */
export function ensureInkRest(): Promise<void> {
  const slot = globalSlot<{ promise?: Promise<void> }>('quendal.icons.set-ink-rest', () => ({}))
  if (typeof document === 'undefined') return Promise.resolve()
  slot.promise ??= import('./ink-rest')
    .then(({ installInkRest }) => installInkRest())
    .catch((error: unknown) => {
      console.warn(
        '[icons] the rest of the glyph ink table did not load; lazily named icons keep the full-grid trim until it does',
        error,
      )
      slot.promise = undefined
    })
  return slot.promise
}
