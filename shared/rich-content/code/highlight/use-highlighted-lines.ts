import { browserOnlyLoader, loadChunk } from '@quendal/kit/chunk-loading'
import { useEffect, useRef, useState } from 'react'
import { useCodeTheme } from '../code-options'
import type { CodeHighlight, Highlight } from './code-highlight'

const loadHighlight =
  typeof window === 'undefined'
    ? browserOnlyLoader('code-highlight')
    : () => loadChunk(() => import('./code-highlight'))

const NOTHING: Highlight = { lines: [], source: '' }

/** Told once for each language: without a network, every piece of a streaming text would fail anew. */
const warnedOf = new Set<string>()

function warnPlain(language: string, failure: unknown): void {
  if (warnedOf.has(language)) return
  warnedOf.add(language)
  console.warn(`[CodeBlock] syntax highlighting unavailable for "${language}" — showing plain text.`, failure)
}

/** The text's coloured lines, as far as they are known. */
export function useHighlightedLines(code: string, language?: string): Highlight {
  const theme = useCodeTheme()
  const [highlight, setHighlight] = useState(NOTHING)
  const view = useRef<{ generation: number; passes: Promise<void>; work?: CodeHighlight }>({
    generation: 0,
    passes: Promise.resolve(),
  })

  useEffect(() => {
    const { current } = view
    const generation = ++current.generation
    const isOutdated = () => generation !== current.generation

    async function pass() {
      // Of the texts that came while another was worked on, only the newest is left to do.
      if (isOutdated()) return
      try {
        const { CodeHighlight } = await loadHighlight()
        if (isOutdated()) return
        current.work ??= new CodeHighlight()
        await current.work.run({ code, language, theme }, isOutdated, setHighlight)
      } catch (failure) {
        warnPlain(language || 'text', failure)
      }
    }
    current.passes = current.passes.then(pass)
  }, [code, language, theme])

  useEffect(
    () => () => {
      // Ends what still runs for a view that is gone.
      view.current.generation++
    },
    [],
  )
  return highlight
}
