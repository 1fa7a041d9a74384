/*
 * Shows a tree text under a header with buttons for wrapping and copying, and lets its branches be
 * folded. The text is parsed once per change; the folded set then decides which line numbers are
 * visible, and NearRows gets those to draw. For each drawn line the shape is worked out from the
 * measured columns and the next visible line, and goes to TreeRow as plain values. Folds are kept
 * by line number, so they hold only as long as new text continues the old.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import { CopyGlyph, WrapTextGlyph } from '@quendal/icons/glyphs'
import { notifyCopyResult, useClipboard } from '@quendal/kit/clipboard'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { isVerticalPresentation, useCanvasPresentation } from '@quendal/rich-content/canvas'
import { type CSSProperties, useCallback, useMemo, useRef, useState } from 'react'
import { lineShape } from './line-shape'
import { readTree, type Tree, type TreeLine, visibleLines } from './tree-lines'
import { TreeRow } from './tree-row'
import { PROBE, useCharacterGrid } from './use-character-grid'

/**
 * Matches the `leading-5` of the body at the usual root font size. Wrapped lines are taller than
 * this and blank ones lower.
 */
const LINE_PX = 20
/**
 * One shared set, so that an unfolded tree gives the same dependency on each render. It must not
 * be changed; `toggle` works on a copy.
 */
const NONE: ReadonlySet<number> = new Set()

/** The folded lines by their place in the text. They stay folded while more text arrives at its end. */
function useFolded(text: string) {
  const [folds, setFolds] = useState({ text, folded: NONE })
  // Line numbers keep their meaning only if the old text is the beginning of the new. "src"
  // growing to "src\n├── app" keeps the folds; a changed first line or a shorter text drops them.
  const isSameTree = text.startsWith(folds.text)
  const folded = isSameTree ? folds.folded : NONE
  // Sets state while rendering, so React renders again at once with the new text. The condition
  // ends this, as both texts are equal the next time.
  if (folds.text !== text) setFolds({ text, folded })
  // Has no dependencies because it reads the state inside the updater. The function stays the same
  // and doesn't make memoised rows draw again.
  const toggle = useCallback((line: number) => {
    setFolds(({ text, folded }) => {
      const next = new Set(folded)
      // `delete` returns false when the line wasn't folded, and then it is added.
      if (!next.delete(line)) next.add(line)
      return { text, folded: next }
    })
  }, [])
  return { folded, toggle }
}

export function TreeView({ text }: { text: string }) {
  const { actions, selected } = useBlockActions()
  const isUpright = isVerticalPresentation(useCanvasPresentation())
  const [chosenWrap, setChosenWrap] = useState<boolean>()
  // Follows the canvas until somebody presses the button. A choice of false counts as well, so
  // `??` is needed here and `||` would lose it.
  const wraps = chosenWrap ?? isUpright
  const { copyText } = useClipboard({ notify: notifyCopyResult })
  const { copied, copies, flash } = useCopyFlash(2000)
  return (
    <div className={cn('my-3 min-w-0 rounded-lg', selected && 'ring-1 ring-primary')}>
      <BlockHeaderRowBase
        look="kind"
        typeLabel="Tree"
        actions={
          <>
            <Button
              variant="quiet"
              icon={<WrapTextGlyph />}
              pressed={wraps}
              aria-label="Wrap lines"
              title={wraps ? "Don't wrap lines" : 'Wrap lines'}
              onClick={() => setChosenWrap(!wraps)}
            />
            <Button
              variant="quiet"
              icon={copied ? <CopiedCheck copies={copies} className="text-success-ink" /> : <CopyGlyph />}
              aria-label="Copy"
              title="Copy"
              onClick={async () => {
                // Copies the source text, including lines that are folded away, and shows the
                // check mark only if that succeeded.
                if (await copyText(text)) flash()
              }}
            />
          </>
        }
        hostActions={actions}
        fullScreen={<KindFullScreenButton />}
      />
      <TreeBody text={text} wraps={wraps} />
    </div>
  )
}

function TreeBody({ text, wraps }: { text: string; wraps: boolean }) {
  // Besides saving work, this keeps `rankOf` and the line objects the same between renders, which
  // the memoised rows compare.
  const tree = useMemo(() => readTree(text), [text])
  const { folded, toggle } = useFolded(text)
  const visible = useMemo(() => visibleLines(tree, folded), [tree, folded])
  const body = useRef<HTMLDivElement>(null)
  const probe = useRef<HTMLSpanElement>(null)
  // The probe is inside the body and so inherits its font. What comes back sets the width of a
  // column for the styles and the number of columns for lineShape.
  const { character, columns } = useCharacterGrid(body, probe)
  return (
    <div
      ref={body}
      data-tree-wrap={wraps ? 'wrap' : 'scroll'}
      // Connectors lead from left to right, whatever the language around.
      dir="ltr"
      className={cn('relative py-2 pr-2 pl-5 font-mono text-code leading-5', !wraps && 'overflow-x-auto')}
      style={{ '--tree-character': character } as CSSProperties}
    >
      <span
        ref={probe}
        aria-hidden
        className="pointer-events-none invisible absolute top-0 left-0 h-0 overflow-hidden whitespace-pre"
      >
        {PROBE}
      </span>
      <NearRows rows={visible} as="div" rowHeight={LINE_PX} isWanted={() => false}>
        {(index, place) => {
          // `index` is the line's place in the text and `place` its position among the visible
          // ones; after a fold the two drift apart. A blank line becomes a low gap and skips
          // TreeRow.
          const line = tree.lines[index]
          if (!line || line.isBlank) return <div key={index} className="h-2" />
          return (
            <TreeRow
              key={index}
              {...{ index, line, wraps, toggle }}
              {...lineShape(line, lineBelow(tree, visible, place), columns)}
              rankOf={tree.rankOf}
              fold={tree.folds[index]}
              isFolded={folded.has(index)}
            />
          )
        }}
      </NearRows>
    </div>
  )
}

/** The next visible line that isn't blank. */
function lineBelow({ lines }: Tree, visible: readonly number[], place: number): TreeLine | undefined {
  for (let next = place + 1; next < visible.length; next++) {
    const line = lines[visible[next] ?? -1]
    if (line && !line.isBlank) return line
  }
  // Nothing follows, so lineShape adds no rail leading down from the label.
  return undefined
}
