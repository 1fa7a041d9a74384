/*
 * Draws the class-styled text input, and three variations that pass their remaining props to it.
 * `Input` looks up words such as `density` in tables of classes; an unknown word adds nothing, or
 * the default where there is one. Attributes from a surrounding field are laid over the control's
 * own, and the caller's `className` comes last in the list.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { controlValue } from '@quendal/design-system/control-value'
import {
  MAX_WIDTH_EXTENTS,
  type MaxWidthExtent,
  MIN_WIDTH_EXTENTS,
  type MinWidthExtent,
  WIDTH_EXTENTS,
  type WidthExtent,
} from '@quendal/design-system/extents'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { isImeKey } from '@quendal/kit/keys'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps, ReactNode } from 'react'
import { FIELD_INVALID_CLASS, FIELD_STATE_CLASS, FIELD_SURFACE_CLASS } from './surface'

/**
 * `panel` is 44 pixels high with 16-pixel text on narrow screens, and 32 with 12 from `sm` up, at
 * a root size of 16. `Input` lists its width words after these classes, so that they can replace
 * `w-full`.
 */
export const INPUT_DENSITIES = {
  default: 'h-10 w-full rounded-md px-3 text-sm shadow-input',
  compact: 'h-7 w-full rounded-md px-2 text-xs shadow-input',
  cell: 'h-6 w-auto rounded-sm px-1.5 text-xs',
  'cell-touch': 'h-8 w-auto rounded-sm px-2 text-base',
  code: 'h-14 w-full rounded-md px-3 text-center font-mono text-2xl tracking-widest shadow-input',
  panel: 'h-11 w-full rounded-md px-2.5 text-base shadow-input sm:h-8 sm:text-xs',
} as const

const VARIANTS = {
  default: '',
  destructive: 'bg-destructive text-destructive-foreground placeholder:text-destructive-foreground/90',
  outline: 'border-2',
  secondary: 'bg-secondary text-secondary-foreground',
  ghost: 'border-transparent bg-transparent shadow-none',
  link: 'border-transparent bg-transparent underline-offset-4 shadow-none hover:underline',
  primary: 'bg-primary text-primary-foreground placeholder:text-primary-foreground/90',
}

const BASE = [
  'orvek-input min-w-0 max-w-full transition-[border-color,box-shadow] duration-400 motion-reduce:transition-none',
  'file:h-full file:border-0 file:bg-transparent file:pe-2 file:font-medium file:text-sm',
  FIELD_SURFACE_CLASS,
  FIELD_STATE_CLASS,
]

interface BasicInputProps extends Omit<ComponentProps<'input'>, 'value'> {
  value?: ComponentProps<'input'>['value'] | null
  variant?: WordOf<typeof VARIANTS>
  fieldWidth?: WidthExtent
  minWidth?: MinWidthExtent
  maxWidth?: MaxWidthExtent
}

export interface InputProps extends BasicInputProps {
  density?: WordOf<typeof INPUT_DENSITIES>
  /** Keeps room for buttons laid over the input's end. */
  endInset?: 'actions'
  mono?: boolean
  /**
   * Colours the border and sets `aria-invalid`. An invalid field around the input sets only the
   * attribute, not these colours.
   */
  invalid?: boolean
}

export function Input({
  variant,
  density,
  endInset,
  fieldWidth,
  minWidth,
  maxWidth,
  mono,
  invalid,
  value,
  className,
  ...props
}: InputProps) {
  // `false` becomes `undefined` here, since `useFieldFacts` fills only a missing `aria-invalid`: a
  // plain `false` would silence a surrounding field that is invalid.
  const own = { ...props, 'aria-invalid': props['aria-invalid'] ?? (invalid || undefined) }
  // Takes the control's own attributes because it joins them with the field's: own `hint` and the
  // field's `error` give `hint error` in `aria-describedby`. Hence the result is spread after
  // `own`.
  const facts = useFieldFacts(own)
  return (
    <input
      {...own}
      {...facts}
      value={controlValue(value)}
      className={cn(
        BASE,
        ownValue(INPUT_DENSITIES, density) ?? INPUT_DENSITIES.default,
        ownValue(VARIANTS, variant),
        endInset === 'actions' && 'pe-24 sm:pe-16',
        ownValue(WIDTH_EXTENTS, fieldWidth),
        ownValue(MIN_WIDTH_EXTENTS, minWidth),
        ownValue(MAX_WIDTH_EXTENTS, maxWidth),
        mono && 'font-mono',
        invalid && FIELD_INVALID_CLASS,
        className,
      )}
    />
  )
}
Input.displayName = 'Input'

/**
 * `variant` is taken out and dropped, so passing one changes nothing. The height is 36 pixels
 * instead of the default 40.
 */
export function BasicInput({ variant: _ignored, className, ...props }: BasicInputProps) {
  return <Input className={cn('h-9 shadow-xs', className)} {...props} />
}
BasicInput.displayName = 'BasicInput'

export function EnterInput({ onEnter, onKeyDown, ...props }: InputProps & { onEnter?: () => void }) {
  return (
    <Input
      {...props}
      onKeyDown={(event) => {
        // The Enter that ends a composition belongs to the input method. Without `onEnter`, Enter
        // keeps its default and may submit the form.
        if (onEnter && event.key === 'Enter' && !isImeKey(event)) {
          event.preventDefault()
          onEnter()
        }
        // Runs for each key, after `onEnter`, and so can see that the default was prevented.
        onKeyDown?.(event)
      }}
    />
  )
}
EnterInput.displayName = 'EnterInput'

/**
 * The `prefix` attribute of HTML is a string, so it has to go before a node can take its name.
 */
export interface InputWithPrefixProps extends Omit<InputProps, 'prefix'> {
  prefix?: ReactNode
  prefixInset?: 'default' | 'edge'
  wrapperClassName?: string
}

export function InputWithPrefix({
  prefix,
  prefixInset = 'default',
  wrapperClassName,
  className,
  ...props
}: InputWithPrefixProps) {
  // Inset and padding belong together: a 16-pixel glyph at 12 pixels ends at 28 and the text
  // starts at 40; at the edge it ends at 24 and the text starts at 32.
  const atEdge = prefixInset === 'edge'
  return (
    <div className={cn('relative', wrapperClassName)}>
      {isGiven(prefix) && (
        <div
          data-prefix-inset={prefixInset}
          className={cn(
            'pointer-events-none absolute inset-y-0 flex items-center text-muted-foreground [:where(&)_svg]:size-4',
            atEdge ? 'start-2' : 'start-3',
          )}
        >
          {prefix}
        </div>
      )}
      <Input className={cn(isGiven(prefix) && (atEdge ? 'ps-8' : 'ps-10'), className)} {...props} />
    </div>
  )
}
InputWithPrefix.displayName = 'InputWithPrefix'
