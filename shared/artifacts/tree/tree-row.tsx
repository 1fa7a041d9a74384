/*
 * Draws one line of a tree: the coloured rails and connectors, then the label in its parts, and
 * for a wrapped line the rails that go on beside it. The measures come ready from lineShape;
 * prefixRuns and labelParts cut the text into the pieces that are mapped to elements here. A line
 * with a fold also acts as a button and reports its index to the owner, which holds the folded
 * state. Since the row is memoised, its props should keep their identity between renders.
 */
import { cn } from '@quendal/design-system/cn'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { isSecondHalf } from '@quendal/kit/presses/double-press'
import { type HTMLAttributes, type MouseEvent, memo } from 'react'
import { type LabelPart, labelParts } from './label'
import type { LineShape } from './line-shape'
import { type PrefixRun, prefixRuns } from './prefix'
import type { Fold, Tree, TreeLine } from './tree-lines'

/** Beside a text that wraps into more lines than this, the rails end early. */
const LINES_OF_RAIL = 64

/**
 * Ranks beyond the last tone start over, so rank 7 gets 7 % 6 = 1, which is emerald.
 */
const RAIL_TONES = ['blue', 'emerald', 'amber', 'violet', 'cyan', 'rose']
const TONE_CLASS = 'text-[hsl(var(--orvek-tone-ink))]'

/**
 * Turns columns into a length by the character width that the tree's body sets as a CSS variable.
 * A wrapped row uses it twice: padding of `hang` columns moves all its lines in, and an indent of
 * minus `hang` pulls the first back to column 0, where the prefix begins.
 */
const columnsWide = (columns: number) => `calc(var(--tree-character) * ${columns})`

interface TreeRowProps extends LineShape, Pick<Tree, 'rankOf'> {
  /**
   * The line's place in the whole text, not among the visible lines. Folds are kept by this
   * number.
   */
  index: number
  line: TreeLine
  wraps: boolean
  fold: Fold | undefined
  isFolded: boolean
  toggle(index: number): void
}

/** A line of a tree. With something below it, a press folds it. */
export const TreeRow = memo(function TreeRow(props: TreeRowProps) {
  const { index, line, start, wrappedLabel, hang, gutter, wraps, rankOf, fold, isFolded, toggle } = props
  // The wrapped label may have a narrower gap before its second column, so it is used only when
  // lines wrap. The count is passed on only while the line is folded, as labelParts adds it
  // whenever it gets a number.
  const parts = labelParts(wraps ? wrappedLabel : line.label, isFolded ? fold?.itemCount : undefined)
  return (
    <div
      {...(fold && foldProps(isFolded, () => toggle(index)))}
      className={cn(
        'relative min-h-5',
        wraps ? 'whitespace-pre-wrap [overflow-wrap:anywhere]' : 'w-max min-w-full whitespace-pre',
        start === 0 && 'font-semibold',
        fold && 'focus-ring group/fold cursor-pointer rounded-sm',
      )}
      style={wraps ? { paddingLeft: columnsWide(hang), textIndent: columnsWide(-hang) } : undefined}
    >
      {fold && <Chevron anchor={line.anchor ?? -1} isFolded={isFolded} />}
      <span aria-hidden className="select-none">
        {prefixRuns(line.text.slice(0, start), rankOf).map((run, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the runs of a line keep their order.
          <Rail key={place} {...run} />
        ))}
      </span>
      <bdi>
        {parts.map((part, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: as above.
          <Part key={place} {...part} />
        ))}
      </bdi>
      {wraps && gutter.trim() !== '' && <WrappedRails gutter={gutter} rankOf={rankOf} />}
    </div>
  )
})

/**
 * A div with the role of a button gets no keyboard behaviour from the browser, so focus and keys
 * are supplied here along with the state for screen readers.
 */
function foldProps(isFolded: boolean, toggle: () => void): HTMLAttributes<HTMLDivElement> & Record<string, unknown> {
  return {
    role: 'button',
    tabIndex: 0,
    'aria-expanded': !isFolded,
    'data-tree-fold': isFolded ? 'folded' : 'open',
    onClick(event: MouseEvent<HTMLElement>) {
      // Without the first check a double press would toggle twice and end where it began. The
      // second keeps a line from folding when somebody has just selected text in it.
      if (!isSecondHalf(event) && !isSelectedIn(event.currentTarget)) toggle()
    },
    onKeyDown(event) {
      // A key that is held down repeats, and each repeat would flip the branch again.
      if ((event.key !== 'Enter' && event.key !== ' ') || event.repeat) return
      // Keeps the space bar from scrolling the page as well.
      event.preventDefault()
      toggle()
    },
  }
}

/** The end of a selection that is being drawn is a click, too. */
function isSelectedIn(element: Element): boolean {
  // A collapsed selection is a mere caret and doesn't count. The `true` makes a partly selected
  // row count, while a selection elsewhere leaves this row foldable.
  const selection = getSelection()
  return selection !== null && !selection.isCollapsed && selection.containsNode(element, true)
}

/**
 * Stands two columns left of the connector: for anchor 4 that is column 2. Anchors below 2, and
 * roots with -1, have no room there, so it moves into the body's left padding. An open branch
 * shows it faintly or on hover and focus, a folded one at all times.
 */
function Chevron({ anchor, isFolded }: { anchor: number; isFolded: boolean }) {
  return (
    <ChevronRightGlyph
      aria-hidden
      className={cn(
        'absolute top-1 size-3 text-muted-foreground',
        !isFolded &&
          'rotate-90 opacity-0 group-hover/fold:opacity-100 group-focus-visible/fold:opacity-100 [@media(hover:none)]:opacity-60',
      )}
      style={{ left: anchor >= 2 ? columnsWide(anchor - 2) : '-0.875rem' }}
    />
  )
}

const toneOf = (rank: number | undefined) => (rank === undefined ? undefined : RAIL_TONES[rank % RAIL_TONES.length])

/**
 * A piece without a rank stays bare text and takes the colour of the row.
 */
const Rail = ({ text, rank }: PrefixRun) =>
  rank === undefined ? (
    text
  ) : (
    <span data-tree-depth={rank} data-tone={toneOf(rank)} className={TONE_CLASS}>
      {text}
    </span>
  )

const PART_LOOKS = {
  plain: undefined,
  arrow: 'text-muted-foreground',
  highlight: 'rounded-sm bg-primary/10 font-semibold text-primary-ink',
  count: 'rounded-sm bg-muted font-normal text-muted-foreground',
}

/**
 * Plain parts get no element of their own, which is why their entry in PART_LOOKS is undefined.
 */
const Part = ({ text, face }: LabelPart) => (face === 'plain' ? text : <span className={PART_LOOKS[face]}>{text}</span>)

/** Leads the rails on beside the second and all further lines of a wrapped text. */
const WrappedRails = ({ gutter, rankOf }: Pick<TreeRowProps, 'gutter' | 'rankOf'>) => (
  <span
    aria-hidden
    className="pointer-events-none absolute top-5 bottom-0 left-0 select-none overflow-hidden whitespace-pre font-normal"
    style={{ width: columnsWide(gutter.length), textIndent: 0 }}
  >
    {gutter.split('').map(
      (rail, column) =>
        rail !== ' ' && (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: the column is what it is.
            key={column}
            data-tone={toneOf(rankOf(column))}
            className={cn('absolute top-0', TONE_CLASS)}
            style={{ left: columnsWide(column) }}
          >
            {`${rail}\n`.repeat(LINES_OF_RAIL)}
          </span>
        ),
    )}
  </span>
)
