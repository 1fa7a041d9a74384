/*
 * Draws a diff as one list in which each entry is either a fold or a line with its sign, its text
 * and, if wanted, its numbers. The entries carry only indexes, which are looked up in lines and,
 * for markdown, in rendered, so these two arrays must keep the same order. Sign and InlineText are
 * exported and also serve a list without folds or numbers.
 */
import { cn } from '@quendal/design-system/cn'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import type { ReactNode } from 'react'
import type { InlineDiffLine } from '../engine/types'
import { Fold } from './fold'
import { LineText } from './line-text'
import { Changed } from './marked-text'
import { isWantedEntry, itemAttributes, type RowsProps, type SideColours } from './rows'
import { LINE_TINTS, REACHED_TINT, SIGN_INKS } from './tints'

interface InlineRowsProps extends RowsProps {
  lines: readonly InlineDiffLine[]
  /** What stands for the texts of the lines when they are drawn as markdown. */
  rendered: readonly ReactNode[] | undefined
}

/** Both texts in one list, with a sign before each changed line. */
export function InlineRows(props: InlineRowsProps) {
  const { lines, rendered, entries, foldStyle, onOpenFold, reached, showNumbers, wraps, colours } = props
  return (
    <div className={cn(!wraps && 'w-max min-w-full')} data-diff-rendered={rendered && 'markdown'}>
      <NearRows rows={entries} as="div" rowHeight={18} isWanted={isWantedEntry(props)}>
        {(entry) => {
          // The key has a prefix because a fold and an item can bear the same number: fold 13,
          // once opened, gives way to item 13.
          if ('foldedFrom' in entry) {
            const { foldedFrom, count } = entry
            return (
              <Fold key={`fold ${foldedFrom}`} count={count} style={foldStyle} onOpen={() => onOpenFold(foldedFrom)} />
            )
          }
          const line = lines[entry.item]
          if (!line) return null
          return (
            <div
              key={entry.item}
              {...itemAttributes(entry.item)}
              data-diff-line-type={line.type}
              className={cn(
                'flex outline-none focus-visible:ring-2 focus-visible:ring-ring focus-visible:ring-inset',
                entry.item === reached ? REACHED_TINT : LINE_TINTS[line.type],
              )}
            >
              {showNumbers && (
                <>
                  <LineNumber value={line.oldLineNumber} />
                  <LineNumber value={line.newLineNumber} />
                </>
              )}
              <Sign type={line.type} />
              <InlineText line={line} rendered={rendered?.[entry.item]} colours={colours} wraps={wraps} />
            </div>
          )
        }}
      </NearRows>
    </div>
  )
}

/**
 * A null number leaves the box empty but just as wide, so the texts stay aligned.
 */
const LineNumber = ({ value }: { value: number | null }) => (
  <span className="w-10 shrink-0 select-none px-1.5 text-end text-muted-foreground tabular-nums">{value}</span>
)

const SIGNS = { removed: '-', added: '+', unchanged: ' ' } as const

/**
 * Hidden from screen readers, since the del or ins around the text already carries the kind of
 * change.
 */
export const Sign = ({ type }: Pick<InlineDiffLine, 'type'>) => (
  <span aria-hidden className={cn('w-4 shrink-0 select-none text-center font-mono', SIGN_INKS[type])}>
    {SIGNS[type]}
  </span>
)

interface InlineTextProps {
  line: InlineDiffLine
  rendered?: ReactNode
  colours: SideColours
  wraps: boolean
}

export function InlineText({ line, rendered, colours, wraps }: InlineTextProps) {
  const { type, content, segments, oldLineNumber, newLineNumber } = line
  // An unchanged line stands in both texts but is coloured from the removed side, so it must go
  // with the old line number. Line numbers begin at 1 and the lists at 0: an unchanged line with
  // old number 5 and new number 7 takes colours.removed[4].
  const side = type === 'added' ? 'added' : 'removed'
  const lineNumber = type === 'added' ? newLineNumber : oldLineNumber
  const tokens = lineNumber === null ? undefined : colours[side]?.[lineNumber - 1]
  // Rendered markdown takes the place of the text, so neither tokens nor segments are used for it
  // here.
  const text = rendered ?? (
    <LineText content={content} segments={segments} side={side} tokens={tokens} mode={colours.mode} />
  )
  return (
    <div
      dir={colours.direction}
      className={cn('min-w-0 flex-1 pe-2', wraps ? 'wrap-anywhere whitespace-pre-wrap' : 'whitespace-pre')}
    >
      {type === 'unchanged' ? (
        text
      ) : (
        <Changed type={type} className={cn(rendered && 'block')}>
          {text}
        </Changed>
      )}
    </div>
  )
}
