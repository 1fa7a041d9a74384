/*
 * Draws a former value and the viewer's present one as a diff of JSON texts. The former side comes
 * from a document that the context hands over, or else from one built here of a plain value. Its
 * laid-out text goes to the diff surface as the original, and the context's pretty text as the
 * modified one.
 */
import { DiffSurface, type DiffSyntax } from '@quendal/diff/react'
import { useThemeModeOrScope } from '@quendal/rich-content/blocks/app-bindings/theme'
import { useMemo } from 'react'
import { useHighlightedLines } from '../../code/highlight/use-highlighted-lines'
import { JsonSubbar } from '../viewer/bars'
import type { JsonViewContext } from '../viewer/context'
import { useGivenDocument, useLaidOutText } from '../viewer/use-document'
import { JsonViewModes } from '../viewer/view-modes'
import { PaneFrame } from './pane-frames'

/**
 * Declared outside the component so that the hook keeps one identity, and the syntax object below
 * has to follow the mode alone.
 */
const useJsonLines: DiffSyntax['useLines'] = (text) => useHighlightedLines(text, 'json').lines

/** Compares the laid-out texts, since values would lose the digits of long numbers. */
export function JsonComparePane({ ctx }: { ctx: JsonViewContext }) {
  const { compareTo } = ctx
  const { label = 'Before', currentLabel = 'Now' } = compareTo ?? {}
  // Hooks can't be called conditionally, so this one runs on each draw, but gets undefined where a
  // ready document makes its result unneeded.
  const ownDocument = useGivenDocument(undefined, compareTo?.document ? undefined : compareTo?.value)
  const former = compareTo?.document ?? ownDocument
  const formerText = useLaidOutText(former)
  const mode = useThemeModeOrScope()
  const syntax = useMemo((): DiffSyntax => ({ useLines: useJsonLines, mode }), [mode])
  return (
    <>
      <JsonSubbar>
        <span className="px-1">{`${label} → ${currentLabel}`}</span>
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <PaneFrame ctx={ctx}>
        <DiffSurface
          original={formerText}
          modified={ctx.prettyText}
          originalLabel={label}
          modifiedLabel={currentLabel}
          language="json"
          syntax={syntax}
          className="min-h-0 flex-1"
        />
      </PaneFrame>
    </>
  )
}
