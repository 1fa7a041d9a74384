import { cn } from '@quendal/design-system/cn'
import { type CSSProperties, memo } from 'react'
import { type CodeLine as ColouredLine, FONT_STYLE } from '../highlight/token-lines'
import type { AccentRange } from './json-accents'
import { type DrawnToken, tokensOfLine } from './line-tokens'

export type DiffMark = 'add' | 'remove' | 'hunk'

const DIFF_TINTS: Readonly<Record<DiffMark, string>> = {
  add: 'bg-success/12',
  remove: 'bg-destructive/12',
  hunk: 'bg-info/12',
}

const ACCENT_LOOKS = {
  'kind-key': 'font-semibold text-primary-ink',
  'kind-name': 'font-semibold text-success-ink',
  field: 'text-info-ink',
  type: 'text-warning-ink',
} as const

const VARIABLE_LOOKS: Readonly<Record<string, string>> = {
  unbound: 'bg-primary/10 text-primary-ink',
  section: 'bg-info/12 text-info-ink',
  literal: 'bg-muted text-muted-foreground',
}

interface CodeLineProps {
  text: string
  /** From 1. */
  position: number
  tokens: ColouredLine | undefined
  /** The accents of the line as JSON, so that equal ones compare equal. */
  accents: string | undefined
  mode: 'light' | 'dark'
  withVariables: boolean
  wraps: boolean
  isHighlighted: boolean
  diff: DiffMark | undefined
  /** What the gutter shows; nothing without a gutter. */
  number: number | undefined
}

/** One line. A piece of a streaming text redraws only the lines that it changes. */
export const CodeLine = memo(function CodeLine(props: CodeLineProps) {
  const { text, position, tokens, accents, mode, withVariables, wraps, isHighlighted, diff, number } = props
  const ranges: readonly AccentRange[] = accents ? JSON.parse(accents) : []
  return (
    <span
      data-line={position}
      data-highlighted={isHighlighted ? '' : undefined}
      data-diff={diff}
      className={cn(
        'relative block min-h-[1.5em] px-(--code-side)',
        wraps ? 'whitespace-pre-wrap [overflow-wrap:anywhere]' : 'whitespace-pre',
        number !== undefined && 'pl-[calc(var(--code-side)+var(--code-gutter))]',
        diff && DIFF_TINTS[diff],
        isHighlighted && 'bg-primary/10 shadow-[inset_3px_0_0_var(--color-primary)]',
      )}
    >
      {number !== undefined && (
        <span
          aria-hidden
          className="absolute left-(--code-side) w-[calc(var(--code-gutter)-1rem)] select-none text-right opacity-60"
        >
          {number}
        </span>
      )}
      {tokensOfLine(text, tokens, ranges, withVariables).map((token, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: A token is its place in the line.
        <Token key={index} token={token} mode={diff ? undefined : mode} />
      ))}
    </span>
  )
})

interface TokenProps {
  token: DrawnToken
  /**
   * The theme whose colour the token takes. Missing on a tinted line, where no theme's colours are sure to be readable.
   */
  mode: 'light' | 'dark' | undefined
}

function Token({ token, mode }: TokenProps) {
  const { content, accent, variable, fontStyle = 0 } = token
  const color = mode && token[mode]
  const style: CSSProperties = {
    ...(color && { color }),
    ...(fontStyle & FONT_STYLE.italic && { fontStyle: 'italic' }),
    ...(fontStyle & FONT_STYLE.bold && { fontWeight: 600 }),
    ...(fontStyle & FONT_STYLE.underline && { textDecoration: 'underline' }),
  }
  return (
    <span
      data-accent={accent}
      data-code-variable={variable?.state}
      title={variable?.title}
      style={style}
      className={
        variable ? cn('rounded-control px-0.5', VARIABLE_LOOKS[variable.state]) : accent && ACCENT_LOOKS[accent]
      }
    >
      {content}
    </span>
  )
}
