import { loadChunk } from '@quendal/kit/chunk-loading'
import { createStore } from '@quendal/kit/listeners'
import { ownValue } from '@quendal/kit/own-value'
import { useEffect, useSyncExternalStore } from 'react'
import type { LANGUAGE_GLYPHS } from './glyph-table'

const table = createStore<typeof LANGUAGE_GLYPHS | undefined>(undefined, '[rich-content] a language mark threw')
let loading: Promise<void> | undefined

/** Loads the marks once. After a failure the next call tries again. */
function loadLanguageGlyphs(): Promise<void> {
  loading ??= loadChunk(() => import('./glyph-table')).then(
    (module) => table.set(module.LANGUAGE_GLYPHS),
    (failure: unknown) => {
      loading = undefined
      throw failure
    },
  )
  return loading
}

interface GlyphSlotProps {
  name: string
  /** In pixels. */
  size?: number
  className?: string
}

/** A mark of the table. Until the table is there, an empty box keeps its place. */
export function GlyphSlot({ name, size = 16, className }: GlyphSlotProps) {
  const glyphs = useSyncExternalStore(table.subscribe, table.get, () => undefined)
  useEffect(() => {
    // Without its mark the label still says the language.
    if (!glyphs) loadLanguageGlyphs().catch(() => {})
  }, [glyphs])

  const Glyph = glyphs && ownValue(glyphs, name)
  if (Glyph) return <Glyph size={size} className={className} aria-hidden />
  return (
    <span
      aria-hidden
      data-glyph-pending={name}
      className="inline-block shrink-0"
      style={{ width: size, height: size }}
    />
  )
}
