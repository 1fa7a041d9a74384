import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { useHostHook } from '@quendal/kit/host-hook'
import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { diffText } from '../engine/text-diff'
import type { DiffOptions, TextDiff } from '../engine/types'
import { renderMarkdownDiffLines } from '../markdown/markdown-lines'
import { changeStarts, foldedEntries, stepCursor } from './entries'
import type { FoldStyle } from './fold'
import { InlineRows } from './inline-rows'
import { ReadingView } from './reading-view'
import type { SideColours } from './rows'
import { showRow } from './show-row'
import { SplitRows } from './split-rows'
import type { DiffSyntax } from './syntax'
import { type DiffDensity, DiffToolbar, type DiffViewMode } from './toolbar'

export interface DiffViewProps {
  original: string
  modified: string
  originalLabel?: string
  modifiedLabel?: string
  /** Decides the view; without it the person's choice holds, from `defaultView` on. */
  view?: DiffViewMode | undefined
  defaultView?: DiffViewMode
  onViewChange?(view: DiffViewMode): void
  showToolbar?: boolean
  /** Whether the line numbers show at first. */
  showLineNumbers?: boolean
  /** Decides the word wrap; without it the person does. */
  wrap?: boolean | undefined
  syntax?: DiffSyntax | undefined
  diffOptions?: Omit<DiffOptions, 'maxLcsCells'> | undefined
  /** Stands at the toolbar's end. */
  toolbarSlot?: ReactNode
  ariaLabel?: string
  /** In pixels. The view then grows with its text, and is cut at this height. */
  clampHeight?: number | undefined
  /** Whether folds open at a press, or only say what they hide. */
  foldStyle?: FoldStyle
  /** Sets the text in the font of running text instead of that of code. */
  prose?: boolean
  renderMarkdown?: boolean
  density?: DiffDensity
  className?: string | undefined
}

/** For how long a change stays marked after the person has gone to it. */
const FLASH_MS = 1200

const REVEALED = [
  '[data-diff-added]',
  '[data-diff-removed]',
  '[data-diff-line-type=added]',
  '[data-diff-line-type=removed]',
  '[data-diff-row-type=added]',
  '[data-diff-row-type=removed]',
  '[data-diff-row-type=modified]',
].join()

/** Where the person is in one diff and view. Another diff, or view, begins anew. */
interface Place {
  diff: TextDiff
  view: DiffViewMode
  /** Each fold by its first item. */
  openedFolds: ReadonlySet<number>
  /** The change that the person went to last; -1 for none. */
  cursor: number
  /** An object of its own for each move, so that a second one to the same item counts too. */
  reached?: { item: number } | undefined
  /** The first line of the fold that was opened last. */
  standing?: { item: number } | undefined
}

const useNoLines: DiffSyntax['useLines'] = () => undefined
const NO_FOLDS: ReadonlySet<number> = new Set()

/** Shows what differs between two texts: side by side, in one list, or marked in the text as it reads now. */
export function DiffView({
  original,
  modified,
  originalLabel = 'Original',
  modifiedLabel = 'Modified',
  view: givenView,
  defaultView = 'split',
  onViewChange,
  showToolbar = true,
  showLineNumbers = true,
  wrap,
  syntax,
  diffOptions,
  toolbarSlot,
  ariaLabel,
  clampHeight,
  foldStyle = 'expand',
  prose = false,
  renderMarkdown = false,
  density = 'comfortable',
  className,
}: DiffViewProps) {
  const [chosenView, setChosenView] = useState(defaultView)
  const [showsNumbers, setShowsNumbers] = useState(showLineNumbers)
  const [chosenWrap, setChosenWrap] = useState(true)
  const [isFolding, setFolding] = useState(true)
  const [isSwapped, setSwapped] = useState(false)
  const view = givenView ?? chosenView
  const wraps = wrap ?? chosenWrap

  const sides = [
    { text: original, label: originalLabel },
    { text: modified, label: modifiedLabel },
  ] as const
  const [left, right] = isSwapped ? [sides[1], sides[0]] : sides
  const { wordLevel = true, granularity = 'word', ignoreTrailingWhitespace = false } = diffOptions ?? {}
  const diff = useMemo(
    () => diffText(left.text, right.text, { wordLevel, granularity, ignoreTrailingWhitespace }),
    [left.text, right.text, wordLevel, granularity, ignoreTrailingWhitespace],
  )

  const [lastPlace, setPlace] = useState<Place>()
  const place: Place =
    lastPlace?.diff === diff && lastPlace.view === view ? lastPlace : { diff, view, openedFolds: NO_FOLDS, cursor: -1 }
  const { openedFolds, reached, standing } = place

  const changed = useMemo(
    () => (view === 'split' ? diff.rows : diff.inline).map(({ type }) => type !== 'unchanged'),
    [diff, view],
  )
  const starts = useMemo(() => changeStarts(changed), [changed])
  const entries = useMemo(
    () => (isFolding ? foldedEntries(changed, openedFolds) : changed.map((_, item) => ({ item }))),
    [changed, isFolding, openedFolds],
  )

  const body = useRef<HTMLDivElement>(null)
  const rowOf = (item: number) => body.current?.querySelector<HTMLElement>(`[data-diff-item="${item}"]`)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each move is told once.
  useEffect(() => {
    const row = reached && rowOf(reached.item)
    const list = body.current?.firstElementChild
    if (!row || !(list instanceof HTMLElement)) return
    const letGo = showRow(row, list)
    const flash = setTimeout(() => setPlace((now) => now && { ...now, reached: undefined }), FLASH_MS)
    return () => {
      clearTimeout(flash)
      letGo()
    }
  }, [reached])

  // The button that had the keyboard is gone with its fold.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opened fold is told once.
  useLayoutEffect(() => {
    if (standing) rowOf(standing.item)?.focus({ preventScroll: true })
  }, [standing])

  const useLines = useHostHook(() => syntax?.useLines, useNoLines)
  const colours: SideColours = {
    removed: useLines(syntax ? left.text : ''),
    added: useLines(syntax ? right.text : ''),
    mode: syntax?.mode,
    direction: syntax ? 'ltr' : 'auto',
  }
  const rendered = useMemo(
    () => (renderMarkdown && view === 'inline' ? renderMarkdownDiffLines(diff.inline, 'inline') : undefined),
    [diff, view, renderMarkdown],
  )

  const rows = {
    entries,
    foldStyle,
    reached: reached?.item,
    standing: standing?.item,
    showNumbers: showsNumbers,
    wraps,
    colours,
    onOpenFold: (item: number) =>
      setPlace({ ...place, openedFolds: new Set([...openedFolds, item]), standing: { item } }),
  }
  const isClamped = clampHeight !== undefined
  const face = view === 'highlight' ? 'text-sm' : prose || rendered ? 'font-sans text-[0.8125rem]' : 'font-mono text-xs'
  const content = (
    <div
      ref={body}
      data-diff-body=""
      // What scrolls must be in reach of the keyboard.
      {...(!isClamped && { tabIndex: 0 })}
      className={cn(
        face,
        !isClamped &&
          'min-h-0 flex-1 overflow-auto outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset',
      )}
    >
      {view === 'highlight' && <ReadingView diff={diff} renderMarkdown={renderMarkdown} />}
      {view === 'split' && <SplitRows {...rows} rows={diff.rows} leftLabel={left.label} rightLabel={right.label} />}
      {view === 'inline' && <InlineRows {...rows} lines={diff.inline} rendered={rendered} />}
    </div>
  )

  return (
    <section
      aria-label={ariaLabel ?? `Diff of ${left.label} and ${right.label}`}
      data-orvek-diff="text"
      data-kind-source="explicit"
      data-diff-view={view}
      className={cn('flex min-w-0 flex-col', !isClamped && 'h-full min-h-0', className)}
    >
      {showToolbar && (
        <DiffToolbar
          diff={diff}
          density={density}
          view={view}
          onView={(picked) => {
            setChosenView(picked)
            onViewChange?.(picked)
          }}
          leftLabel={left.label}
          rightLabel={right.label}
          swap={{ isOn: isSwapped, toggle: () => setSwapped(!isSwapped) }}
          numbers={{ isOn: showsNumbers, toggle: () => setShowsNumbers(!showsNumbers) }}
          wrap={{ isOn: wraps, isFixed: wrap !== undefined, toggle: () => setChosenWrap(!chosenWrap) }}
          folding={{ isOn: isFolding, toggle: () => setFolding(!isFolding) }}
          changeCount={starts.length}
          onStep={(step) => {
            const cursor = stepCursor(place.cursor, step, starts.length)
            const item = starts[cursor]
            if (item !== undefined) setPlace({ ...place, cursor, reached: { item } })
          }}
          end={toolbarSlot}
        />
      )}
      {isClamped ? (
        <ChatClamp maxHeight={clampHeight} revealSelector={REVEALED}>
          {content}
        </ChatClamp>
      ) : (
        content
      )}
    </section>
  )
}
