/*
 * Turns the lines of a diff into React elements that look like the markdown they hold. The
 * contents are read together first, since an open fence changes what later lines are; after that,
 * each line is drawn by itself. Its block picks the element around it, and its text is cut into
 * spans that carry both style and tint. The mode decides how a removed line shows its change:
 * struck as a whole, or by its changed words.
 */
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'
import { Changed, roomForMark, SafeText } from '../view/marked-text'
import { LINE_TINTS, STRUCK, WORD_TINTS } from '../view/tints'
import { inlineSpans, STYLE } from './inline-spans'
import { type LineBlock, lineBlocks } from './line-blocks'
import { type MarkdownDiffLine, type MarkdownDiffMode, tintedCharacters } from './tinted-characters'

/** Draws each line as the markdown it is, with its changes marked: one block for each line, in order. */
export function renderMarkdownDiffLines(
  lines: readonly MarkdownDiffLine[],
  mode: MarkdownDiffMode = 'highlight',
): ReactNode[] {
  return lineBlocks(lines.map(({ content }) => content)).map((block, index) => {
    // One block comes back for each line, so the same index finds both. As a key, it means that a
    // line put in above shifts the keys of those below.
    const line = lines[index]
    // biome-ignore lint/suspicious/noArrayIndexKey: lines have no other name.
    return line && <MarkdownLine key={index} line={line} block={block} mode={mode} isFirst={index === 0} />
  })
}

interface MarkdownLineProps {
  line: MarkdownDiffLine
  block: LineBlock
  mode: MarkdownDiffMode
  /**
   * A heading at the very top gets no space above it.
   */
  isFirst: boolean
}

function MarkdownLine({ line, block, mode, isFirst }: MarkdownLineProps) {
  const { content, type } = line
  const isHighlight = mode === 'highlight'
  // In highlight, a removed line is struck and tinted as a whole, and `tintedCharacters` marks
  // none of its characters. In inline it is the other way round: no strike, and a tint only on the
  // words that changed.
  const isStruck = isHighlight && type === 'removed'
  // `undefined` leaves a data attribute out, while an empty text sets it. A removed line has its
  // attribute only in highlight, an added one in both modes.
  const shared = {
    dir: 'auto',
    'data-diff-removed': isStruck ? '' : undefined,
    'data-diff-added': type === 'added' ? '' : undefined,
  }
  const struck = isStruck && [STRUCK, LINE_TINTS.removed]
  const wraps = 'whitespace-pre-wrap break-words'

  // The blocks without a `prefix` all return here. After this switch, the type of `block` is
  // narrowed to those that have one, so `block.prefix` can be read.
  switch (block.kind) {
    case 'fence-start':
    case 'fence-end':
      return <div {...shared} data-md-block={block.kind} aria-hidden className={cn('h-1', struck)} />
    // A rule has no text to carry a tint, so in highlight its whole row takes the tint of its
    // type.
    case 'rule':
      return (
        <div {...shared} data-md-block="rule" className={cn(struck, isHighlight && LINE_TINTS[type])}>
          <hr className="my-2 border-border" />
        </div>
      )
    case 'blank':
      return (
        <div {...shared} data-md-block="blank" className={cn('whitespace-pre', struck)}>
          {' '}
        </div>
      )
    case 'code': {
      // Text in a fence isn't read for inline styles, so there are no spans to tint one by one. A
      // single changed character tints the whole line.
      const isTinted = tintedCharacters(line, mode).includes(true)
      const look = cn('bg-muted px-2 font-mono text-xs', wraps, struck, isTinted && wordTint(line, mode))
      return (
        <div {...shared} data-md-block="code" className={look}>
          <WholeLine type={type} mode={mode}>
            {content === '' ? ' ' : <SafeText text={content} />}
          </WholeLine>
        </div>
      )
    }
  }

  const text = (
    <WholeLine type={type} mode={mode}>
      <InlineMarkdown line={line} prefix={block.prefix} mode={mode} />
    </WholeLine>
  )
  switch (block.kind) {
    case 'heading': {
      // From level 3 on, a heading has no size of its own and stands out by its weight;
      // `aria-level` still tells the levels apart.
      const size = block.level === 1 ? 'text-lg' : block.level === 2 ? 'text-base' : ''
      return (
        // biome-ignore lint/a11y/useSemanticElements: the level comes from the text.
        <div
          {...shared}
          role="heading"
          aria-level={block.level}
          data-md-block={`h${block.level}`}
          className={cn('font-semibold', wraps, size, !isFirst && 'mt-3', struck)}
        >
          {text}
        </div>
      )
    }
    // Each whitespace character of indent moves the item by 0.5rem, up to 12 of them: an indent of
    // 2 gives 1rem, one of 20 gives 6rem.
    case 'bullet':
    case 'ordered':
      return (
        <div
          {...shared}
          data-md-block={block.kind === 'bullet' ? 'li' : 'ol'}
          className={cn('flex', struck)}
          style={{ paddingInlineStart: `${Math.min(block.indent, 12) * 0.5}rem` }}
        >
          <span aria-hidden className="min-w-4 shrink-0 select-none pe-1 text-muted-foreground">
            {block.kind === 'bullet' ? '•' : block.marker}
          </span>
          <span className={cn('min-w-0', wraps)}>{text}</span>
        </div>
      )
    case 'quote':
      return (
        <div
          {...shared}
          data-md-block="quote"
          className={cn('border-border border-s-2 ps-3 text-muted-foreground', wraps, struck)}
        >
          {text}
        </div>
      )
    case 'paragraph':
      return (
        <div {...shared} data-md-block="p" className={cn(wraps, struck)}>
          {text}
        </div>
      )
  }
}

/** In the unified list, the row already says what became of its line. */
function WholeLine({
  type,
  mode,
  children,
}: Pick<MarkdownDiffLine, 'type'> & Pick<MarkdownLineProps, 'mode'> & { children: ReactNode }) {
  // The single `Changed` goes round the whole line. No character of such a line is tinted, so
  // `InlineMarkdown` puts no second one inside it.
  return mode === 'highlight' && type === 'removed' ? <Changed type="removed">{children}</Changed> : children
}

/**
 * In highlight, an added line without segments is new as a whole and takes the tint of a line;
 * with segments, only some words are new and take the tint of words.
 */
function wordTint({ type, segments }: MarkdownDiffLine, mode: MarkdownDiffMode): string {
  if (type === 'removed') return WORD_TINTS.removed
  return type === 'added' && !segments && mode === 'highlight' ? LINE_TINTS.added : WORD_TINTS.added
}

/**
 * A style can have several bits, and each bit that is set adds its classes: bold italic is 3,
 * which matches the first two rows.
 */
const STYLE_LOOKS: readonly (readonly [bit: number, look: string])[] = [
  [STYLE.bold, 'font-semibold'],
  [STYLE.italic, 'italic'],
  [STYLE.strike, 'line-through'],
  [STYLE.link, 'text-primary-ink underline underline-offset-2'],
  [STYLE.code, 'rounded bg-muted px-1 font-mono text-[0.9em]'],
]

function InlineMarkdown({ line, prefix, mode }: { line: MarkdownDiffLine; prefix: number; mode: MarkdownDiffMode }) {
  const tinted = tintedCharacters(line, mode)
  // The marker isn't drawn, so the text shows that it changed.
  const isPrefixTinted = tinted.slice(0, prefix).includes(true)
  const tint = wordTint(line, mode)
  // `tintedCharacters` makes a new array at each call, so it can be filled in place. If `- a`
  // became `* a`, only the hidden star is tinted at first, and filling tints the `a` as well.
  return inlineSpans(line.content, prefix, isPrefixTinted ? tinted.fill(true) : tinted).map((span) => {
    const { start, text, style, isTinted } = span
    const look = STYLE_LOOKS.filter(([bit]) => style & bit).map(([, classes]) => classes)
    if (!isTinted) {
      return (
        <span key={start} className={cn(look)}>
          <SafeText text={text} />
        </span>
      )
    }
    return (
      <Changed
        key={start}
        type={line.type === 'removed' ? 'removed' : 'added'}
        data-diff-tint=""
        // On the tint, the accent of a link can be too pale to read.
        className={cn('rounded-sm', look, tint, style & STYLE.link && 'text-foreground', roomForMark(text))}
      >
        <SafeText text={text} />
      </Changed>
    )
  })
}
