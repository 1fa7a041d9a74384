import { flag, type Word } from '@quendal/design-system/attributes'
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
import { useTouchBox } from '@quendal/design-system/touch-box'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps } from 'react'

export interface InputProps extends Omit<ComponentProps<'input'>, 'value' | 'width'> {
  value?: ComponentProps<'input'>['value'] | null
  variant?: Word<'field' | 'bare' | 'underline'>
  mono?: boolean
  /** Keeps room for something that is drawn over that end. */
  adornment?: Word<'start' | 'end' | 'both'>
  align?: Word<'start' | 'center' | 'end'>
  numeric?: boolean
  mark?: Word<'changed' | 'warning' | 'invalid'>
  width?: Word<'xs' | 'sm' | 'md' | 'lg' | 'xl' | 'full'>
  fieldWidth?: WidthExtent
  minWidth?: MinWidthExtent
  maxWidth?: MaxWidthExtent
  touchBox?: boolean
}

/** The one-line text field of the control family. */
export function Input({
  variant = 'field',
  mono,
  adornment,
  align,
  numeric,
  mark,
  width,
  fieldWidth,
  minWidth,
  maxWidth,
  touchBox,
  value,
  className,
  ...props
}: InputProps) {
  const facts = useFieldFacts(props)
  return (
    <input
      data-orvek-control="input"
      data-variant={variant === 'field' ? undefined : variant}
      data-mono={flag(mono)}
      data-adornment={adornment}
      data-align={align ?? (numeric ? 'end' : undefined)}
      data-numeric={flag(numeric)}
      data-mark={mark}
      data-width={width}
      data-field-width={fieldWidth}
      data-min-field-width={minWidth}
      data-touch-box={flag(useTouchBox(touchBox))}
      className={cn(
        'orvek-control orvek-control-field orvek-control-input',
        ownValue(WIDTH_EXTENTS, fieldWidth),
        ownValue(MIN_WIDTH_EXTENTS, minWidth),
        ownValue(MAX_WIDTH_EXTENTS, maxWidth),
        className,
      )}
      value={controlValue(value)}
      {...props}
      {...facts}
    />
  )
}
