import { cn } from '@quendal/design-system/cn'
import { BracesGlyph, GitBranchGlyph, TextCursorInputGlyph } from '@quendal/icons/glyphs'
import type { ComponentProps } from 'react'
import type { VariableTokenState } from './token-state'

export const VARIABLE_GLYPHS = {
  unbound: TextCursorInputGlyph,
  literal: BracesGlyph,
  section: GitBranchGlyph,
} as const

const TONES = {
  unbound: 'bg-primary/10 text-primary-ink',
  literal: 'bg-muted text-muted-foreground ring-1 ring-border ring-inset',
  section: 'bg-[hsl(var(--orvek-chip-violet)/0.12)] text-[hsl(var(--orvek-chip-violet))]',
} as const

export interface VariableChipProps extends ComponentProps<'span'> {
  state: VariableTokenState['state']
  label: string
}

/** A token in double braces as a small pill on the text's line. */
export function VariableChip({ state, label, className, ...props }: VariableChipProps) {
  const Glyph = VARIABLE_GLYPHS[state]
  return (
    <span
      data-variable-chip={state}
      className={cn(
        'inline-flex max-w-full cursor-pointer items-baseline gap-[0.25em] whitespace-nowrap rounded-full px-[0.5em] align-baseline font-medium [line-height:inherit]',
        'outline-none transition-[translate,box-shadow] duration-100 hover:-translate-y-px hover:shadow-sm motion-reduce:transition-none motion-reduce:hover:translate-y-0',
        'focus-visible:ring-2 focus-visible:ring-ring',
        TONES[state],
        className,
      )}
      {...props}
    >
      <Glyph aria-hidden strokeWidth={2.5} className="size-[0.85em] shrink-0 self-center" />
      {/* All of it: whoever copies the text takes the whole name along. */}
      <span className="wrap-anywhere min-w-0 whitespace-normal">{label}</span>
    </span>
  )
}
VariableChip.displayName = 'VariableChip'
