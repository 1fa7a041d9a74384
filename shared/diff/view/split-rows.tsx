/*
 * Draws a diff as a table of four columns, a number and a text for each side, under a head that
 * stays in place while the rows scroll. Each entry becomes either one fold across the whole width
 * or one row, whose tint comes from splitTint unless the person has just gone to it. SplitText is
 * exported and also fills a table without number columns.
 */
import { cn } from '@quendal/design-system/cn'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import type { DiffCell, SplitDiffRow } from '../engine/types'
import { Fold } from './fold'
import { LineText } from './line-text'
import { Changed } from './marked-text'
import { isWantedEntry, itemAttributes, type RowsProps, type SideColours } from './rows'
import { LINE_TINTS, REACHED_TINT } from './tints'

interface SplitRowsProps extends RowsProps {
  rows: readonly SplitDiffRow[]
  leftLabel: string
  rightLabel: string
}

/** Both texts side by side. */
export function SplitRows(props: SplitRowsProps) {
  const { rows, leftLabel, rightLabel, entries, foldStyle, onOpenFold, reached, showNumbers, wraps, colours } = props
  // The number columns shrink to nothing but stay in the table, so that colSpan 2 in the head and
  // 4 in the folds still fit.
  const numbers = showNumbers ? 'w-10' : 'w-0'
  const head = 'sticky top-0 z-1 border-border border-b bg-card px-2 py-1 text-start font-medium font-sans text-xs'
  return (
    <table className={cn('w-full border-collapse', wraps && 'table-fixed')}>
      <colgroup>
        <col className={numbers} />
        <col className={cn(!wraps && 'w-1/2')} />
        <col className={numbers} />
        <col className={cn(!wraps && 'w-1/2')} />
      </colgroup>
      <thead>
        <tr>
          <th colSpan={2} scope="colgroup" className={head}>
            {leftLabel}
          </th>
          <th colSpan={2} scope="colgroup" className={head}>
            {rightLabel}
          </th>
        </tr>
      </thead>
      <NearRows rows={entries} as="tbody" rowHeight={18} isWanted={isWantedEntry(props)}>
        {(entry) => {
          if ('foldedFrom' in entry) {
            return (
              <tr key={`fold ${entry.foldedFrom}`}>
                <td colSpan={4}>
                  <Fold count={entry.count} style={foldStyle} onOpen={() => onOpenFold(entry.foldedFrom)} />
                </td>
              </tr>
            )
          }
          const row = rows[entry.item]
          if (!row) return null
          // The mark covers all four cells of the row, and it replaces the tint of the change
          // instead of lying over it.
          const isReached = entry.item === reached
          // With the numbers off the cell is still drawn, without its padding or content, so that
          // the texts stay in their columns.
          const number = (side: 'removed' | 'added', { lineNumber }: DiffCell) => (
            <td
              className={cn(
                'select-none truncate text-end align-top text-muted-foreground tabular-nums',
                showNumbers && 'px-1.5',
                isReached ? REACHED_TINT : splitTint(row, side),
              )}
            >
              {showNumbers && lineNumber}
            </td>
          )
          return (
            <tr
              key={entry.item}
              {...itemAttributes(entry.item)}
              data-diff-row-type={row.type}
              className="outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset"
            >
              {number('removed', row.left)}
              <SplitText row={row} side="removed" colours={colours} wraps={wraps} isReached={isReached} />
              {number('added', row.right)}
              <SplitText row={row} side="added" colours={colours} wraps={wraps} isReached={isReached} />
            </tr>
          )
        }}
      </NearRows>
    </table>
  )
}

interface SplitTextProps {
  row: SplitDiffRow
  side: 'removed' | 'added'
  colours: SideColours
  wraps: boolean
  isReached?: boolean
}

export function SplitText({ row, side, colours, wraps, isReached = false }: SplitTextProps) {
  const { content, lineNumber, segments } = side === 'removed' ? row.left : row.right
  const look = cn(
    'px-2 align-top',
    wraps ? 'wrap-anywhere whitespace-pre-wrap' : 'whitespace-pre',
    isReached ? REACHED_TINT : splitTint(row, side),
  )
  // A side that has no line still needs its cell, or the cells after it would move one column
  // over.
  if (content === null || lineNumber === null) return <td className={look} />
  const tokens = colours[side]?.[lineNumber - 1]
  const text = <LineText content={content} segments={segments} side={side} tokens={tokens} mode={colours.mode} />
  return (
    <td dir={colours.direction} className={look}>
      {row.type === 'unchanged' ? text : <Changed type={side}>{text}</Changed>}
    </td>
  )
}

/**
 * The check for null comes before the type: an added row with null at the left gets bg-muted there
 * and LINE_TINTS.added at the right. A modified row with text on both sides gets the removed tint
 * at the left and the added one at the right.
 */
function splitTint(row: SplitDiffRow, side: 'removed' | 'added'): string {
  const { content } = side === 'removed' ? row.left : row.right
  if (content === null) return 'bg-muted'
  return row.type === 'unchanged' ? '' : LINE_TINTS[side]
}
