/*
 * Draws the changed text as one running text in which additions are tinted and removed lines are
 * struck through. Each row of the diff is first reduced to one line, and the lines then go either
 * through the markdown renderer or to PlainLine. The drawn nodes are kept until the diff or the
 * markdown choice changes, and NearRows receives them finished.
 */
import { cn } from '@quendal/design-system/cn'
import { NearRows } from '@quendal/design-system/rows/near-rows'
import { type ReactNode, useMemo } from 'react'
import type { InlineDiffLine, TextDiff } from '../engine/types'
import { renderMarkdownDiffLines } from '../markdown/markdown-lines'
import { Changed, roomForMark, SafeText } from './marked-text'
import { LINE_TINTS, STRUCK, WORD_TINTS } from './tints'

type ReadLine = Pick<InlineDiffLine, 'type' | 'content' | 'segments'>

/** The changed text as it reads. Of a modified pair only the new line is left. */
function linesToRead({ rows }: Pick<TextDiff, 'rows'>): ReadLine[] {
  return rows.map(({ type, left, right }) => {
    // A removed row has its text at the left; the other kinds are read from the right.
    const { content, segments } = type === 'removed' ? left : right
    // A modified row becomes an added line but keeps its segments, by which PlainLine later tells
    // the changed words from the rest.
    return { type: type === 'modified' ? 'added' : type, content: content ?? '', ...(segments && { segments }) }
  })
}

/** The new text with its changes marked in place. */
export function ReadingView({ diff, renderMarkdown }: { diff: TextDiff; renderMarkdown: boolean }) {
  const drawn = useMemo((): ReactNode[] => {
    const lines = linesToRead(diff)
    if (renderMarkdown) return renderMarkdownDiffLines(lines)
    // biome-ignore lint/suspicious/noArrayIndexKey: lines have no other name.
    return lines.map((line, index) => <PlainLine key={index} line={line} />)
  }, [diff, renderMarkdown])
  return (
    <div data-diff-rendered={renderMarkdown ? 'markdown' : undefined} className="px-3 py-2">
      <NearRows rows={drawn} as="div" rowHeight={20} isWanted={() => false}>
        {(line) => line}
      </NearRows>
    </div>
  )
}

const NO_BREAK_SPACE = '\u00a0'

function PlainLine({ line: { type, content, segments } }: { line: ReadLine }) {
  const look = 'wrap-anywhere whitespace-pre-wrap'
  // An empty line would collapse to no height, so it gets a character that takes up space.
  const text = content === '' ? NO_BREAK_SPACE : <SafeText text={content} />
  if (type === 'unchanged') {
    return (
      <div dir="auto" className={look}>
        {text}
      </div>
    )
  }
  if (type === 'removed') {
    return (
      <div dir="auto" data-diff-removed="" className={cn(look, STRUCK, LINE_TINTS.removed)}>
        <Changed type="removed" className="line-through">
          {text}
        </Changed>
      </div>
    )
  }
  // Without segments there are no single words to mark, so the whole line is tinted.
  if (!segments) {
    return (
      <div dir="auto" data-diff-added="" className={cn(look, LINE_TINTS.added)}>
        <Changed type="added">{text}</Changed>
      </div>
    )
  }
  // Only added segments are marked, and removed ones draw nothing: unchanged "a ", removed "b" and
  // added "c" read as "a c".
  return (
    <div dir="auto" className={look}>
      {segments.map(({ type: segmentType, value }, index) =>
        segmentType === 'added' ? (
          <Changed
            // biome-ignore lint/suspicious/noArrayIndexKey: the segments of a line have no other name.
            key={index}
            type="added"
            data-diff-added=""
            className={cn('rounded-sm', WORD_TINTS.added, roomForMark(value))}
          >
            <SafeText text={value} />
          </Changed>
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: as above.
          segmentType === 'unchanged' && <SafeText key={index} text={value} />
        ),
      )}
    </div>
  )
}
