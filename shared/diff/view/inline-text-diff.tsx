/*
 * Shows the difference of two texts as a bare list or table, without folds, line numbers or a
 * toolbar. The diff is computed again only when an input changes, and then takes one of three
 * paths: a single text if nothing changed, one list, or a table of two columns. Lines and cells
 * are drawn by the same parts that the full view uses.
 */
import { cn } from '@quendal/design-system/cn'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import { NO_VALUE } from '@quendal/kit/no-value'
import { useMemo } from 'react'
import { diffText } from '../engine/text-diff'
import { InlineText, Sign } from './inline-rows'
import { SafeText } from './marked-text'
import type { SideColours } from './rows'
import { SplitText } from './split-rows'
import { LINE_TINTS } from './tints'

export interface InlineTextDiffProps {
  original: string
  modified: string
  view?: 'split' | 'inline'
  ignoreTrailingWhitespace?: boolean
  className?: string | undefined
}

/**
 * Without lists for either side each token lookup gives undefined, and the direction of each line
 * follows its own text.
 */
const PLAIN: SideColours = { direction: 'auto' }
/**
 * No row can be gone to here, so none has to be singled out.
 */
const noRow = () => false

/** What differs between two texts, without any controls. */
export function InlineTextDiff({
  original,
  modified,
  view = 'split',
  ignoreTrailingWhitespace = false,
  className,
}: InlineTextDiffProps) {
  const diff = useMemo(
    () => diffText(original, modified, { ignoreTrailingWhitespace }),
    [original, modified, ignoreTrailingWhitespace],
  )
  // Only modified is shown, as one block; an empty one gives NO_VALUE instead of a blank space.
  if (!diff.hasChanges) {
    return (
      <div
        dir="auto"
        data-orvek-diff="inline-text"
        data-diff-unchanged="true"
        className={cn('wrap-anywhere whitespace-pre-wrap text-xs', className)}
      >
        {modified === '' ? NO_VALUE : <SafeText text={modified} />}
      </div>
    )
  }
  if (view === 'inline') {
    return (
      <div data-orvek-diff="inline-text" className={cn('font-mono text-xs', className)}>
        <NearRows rows={diff.inline} as="div" rowHeight={16} isWanted={noRow}>
          {(line, index) => (
            <div key={index} data-diff-line-type={line.type} className={cn('flex', LINE_TINTS[line.type])}>
              <Sign type={line.type} />
              <InlineText line={line} colours={PLAIN} wraps />
            </div>
          )}
        </NearRows>
      </div>
    )
  }
  return (
    <table data-orvek-diff="inline-text" className={cn('w-full table-fixed border-collapse text-xs', className)}>
      <NearRows rows={diff.rows} as="tbody" rowHeight={16} isWanted={noRow}>
        {(row, index) => (
          <tr key={index} data-diff-row-type={row.type}>
            <SplitText row={row} side="removed" colours={PLAIN} wraps />
            <SplitText row={row} side="added" colours={PLAIN} wraps />
          </tr>
        )}
      </NearRows>
    </table>
  )
}
