import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

/** On the field, for the room that the floated label takes above it. */
export const FLOATING_LABEL_MARGIN_CLASS = 'mt-2'

const RESTS = { line: 'top-1/2 -translate-y-1/2', text: 'top-[7px]' }

/** The field's own colour interrupts its border, and ends there: above it the label stands on the page. */
const ON_THE_EDGE_CLASS = 'bg-linear-to-t from-50% to-transparent to-50%'

export interface FloatingLabelProps {
  /** The id of the field's element. */
  htmlFor: string
  /** The field has the keyboard or a value. */
  floated: boolean
  /** Where it rests: in the middle of one line, on the first line of a text, or as classes say. */
  rest?: Word<keyof typeof RESTS>
  afterGlyph?: boolean
  invalid?: boolean
  focused?: boolean
  disabled?: boolean
  children: ReactNode
}

function inkOf({ disabled, invalid, focused }: FloatingLabelProps): string {
  if (disabled) return 'text-disabled-foreground'
  if (invalid) return 'text-destructive-ink'
  return focused ? 'text-primary-ink' : 'text-muted-foreground'
}

/** Rests in an empty field like a placeholder, and floats onto the field's upper edge. */
export function FloatingLabel(props: FloatingLabelProps) {
  const { htmlFor, floated, rest = 'line', afterGlyph, disabled, children } = props
  return (
    <label
      htmlFor={htmlFor}
      data-orvek-floating-label={floated ? 'floated' : 'rest'}
      className={cn(
        'pointer-events-none absolute z-1 max-w-[calc(100%-1.5rem)] truncate px-1 font-medium',
        'transition-all duration-200 ease-in-out motion-reduce:transition-none',
        'peer-disabled:cursor-not-allowed peer-disabled:text-disabled-foreground',
        floated
          ? ['start-3 -top-2 text-xs leading-4', ON_THE_EDGE_CLASS, disabled ? 'from-muted' : 'from-card']
          : ['text-sm', afterGlyph ? 'start-7' : 'start-3', Object.hasOwn(RESTS, rest) ? RESTS[rest as 'line'] : rest],
        inkOf(props),
      )}
    >
      {children}
    </label>
  )
}
