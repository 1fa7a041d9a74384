/*
 * Shows what an answer wrote as a diff, either as a comparison of two texts or as a code block.
 * The source text is settled first, and `isPatch` then picks the way: a patch goes to the code
 * block as it is, anything else is parsed into a spec. A spec feeds both the header and the
 * comparison, while an error takes the place of the comparison and shows its reason with the
 * source. The choice of view is local state, which the header's button changes.
 */
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { Columns3Glyph, GitCompareArrowsGlyph, Rows3Glyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import { codeEditing, useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import { UnreadableArtifact } from '@quendal/rich-content/artifacts/shell'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { resolveSideBySide, useCanvasPresentation } from '@quendal/rich-content/canvas'
import { CopySourceButton } from '@quendal/rich-content/copy/copy-source-button'
import { Suspense, useMemo, useState } from 'react'
import { type DiffSpec, isPatch, parseDiffSpec } from './diff-spec'

/**
 * Loaded on first use, so a patch or an unreadable text never needs the comparison code.
 */
const DiffCanvas = clientLazy(() => import('./diff-canvas'), { loading: OrvekMiniLoader })

type DiffArtifactProps = Pick<ArtifactProps, 'raw' | 'data' | 'isStreamActive'>

/** What differs between two texts of an answer. A patch is shown as the code that it is. */
export default function DiffArtifact({ raw, data, isStreamActive = false }: DiffArtifactProps) {
  const source = artifactSourceText({ ...(raw !== undefined && { raw }), data, form: 'json' })
  // Called before the early return, since hooks must run in the same order on each render.
  const edit = useBlockEdit()
  if (source === undefined) return null
  if (!isPatch(source)) return <ComparedTexts source={source} isArriving={isStreamActive} />
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      <CodeBlockWithContextAttach
        showSource
        code={source}
        language="diff"
        isStreamActive={isStreamActive}
        {...codeEditing(edit)}
      />
    </Suspense>
  )
}

function ComparedTexts({ source, isArriving }: { source: string; isArriving: boolean }) {
  const { actions, selected } = useBlockActions()
  const presentation = useCanvasPresentation()
  // Stays undefined until the button is pressed, which keeps "not chosen" apart from a chosen
  // false.
  const [chosenSplit, setChosenSplit] = useState<boolean>()
  // Nothing is parsed while the text is still arriving: a half such as `{"old": "a` would give an
  // error that the finished text may not have. The loader shows meanwhile.
  const read = useMemo(() => (isArriving ? undefined : parseDiffSpec(source)), [source, isArriving])
  const spec = read && !('error' in read) ? read : undefined
  // The reader's choice, the answer's wish and the presentation are weighed together. Before there
  // is a spec, the wish counts as split but not given, as it does for a text without `split`.
  const isSplit = resolveSideBySide(chosenSplit, spec?.split ?? true, spec?.isSplitGiven ?? false, presentation)
  return (
    <div className={cn('min-w-0 rounded-lg border border-border', selected && 'ring-2 ring-ring')}>
      <BlockHeaderRowBase
        look="kind"
        icon={<GitCompareArrowsGlyph className="orvek-line-icon" />}
        title={spec?.title}
        typeLabel="Diff"
        streaming={isArriving}
        className="px-3 py-1.5"
        actions={spec && <DiffActions source={source} isSplit={isSplit} onSplit={() => setChosenSplit(!isSplit)} />}
        hostActions={actions}
      />
      <ChatClamp maxHeight={480}>
        {isArriving && <OrvekMiniLoader />}
        {read && 'error' in read && (
          <div className="px-3">
            <UnreadableArtifact canvasType="diff" reason={read.error} source={source} />
          </div>
        )}
        {spec && <ShownDiff spec={spec} isSplit={isSplit} />}
      </ChatClamp>
    </div>
  )
}

const ShownDiff = ({ spec, isSplit }: { spec: DiffSpec; isSplit: boolean }) => (
  <div data-diff-view={isSplit ? 'split' : 'unified'}>
    <DiffCanvas oldValue={spec.old} newValue={spec.new} split={isSplit} />
  </div>
)

/**
 * The button is named after the view that it leads to, not the one on show: while the texts are
 * side by side it says "Unified view".
 */
function DiffActions({ source, isSplit, onSplit }: { source: string; isSplit: boolean; onSplit(): void }) {
  const otherView = isSplit ? 'Unified view' : 'Split view'
  return (
    <>
      <Button
        variant="quiet"
        icon={isSplit ? <Rows3Glyph /> : <Columns3Glyph />}
        aria-label={otherView}
        title={otherView}
        onClick={onSplit}
      />
      <CopySourceButton source={source} notifies />
    </>
  )
}
