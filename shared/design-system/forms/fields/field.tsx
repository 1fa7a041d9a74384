import { type DataAttributes, flag, type Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { controlValue } from '@quendal/design-system/control-value'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { MagnifyingGlassIcon15 } from '@quendal/icons/icons-15'
import type { ComponentProps, ReactNode, Ref } from 'react'

export interface FieldProps extends Omit<ComponentProps<'input'>, 'value' | 'size' | 'width' | 'children'> {
  value?: ComponentProps<'input'>['value'] | null
  icon?: ReactNode
  /** Drawn over the input, for the eye alone. */
  overlay?: ReactNode
  end?: ReactNode
  width?: Word<'xs' | 'sm' | 'md' | 'lg' | 'xl' | 'full'>
  size?: Word<'block' | 'strip'>
  mark?: Word<'changed' | 'warning' | 'invalid'>
  fill?: boolean
  mono?: boolean
  hero?: boolean
  filled?: boolean
  glass?: boolean
  swatch?: boolean
  bare?: boolean
  underline?: boolean
  /** Spaces the characters of a secret. */
  masked?: boolean
  inputClassName?: string
  /** Gets the element around the input. */
  frameRef?: Ref<HTMLLabelElement>
  inputProps?: ComponentProps<'input'> & DataAttributes
}

/** A one-line field of the control family. Its root is a label, so a press anywhere in it reaches the input. */
export function Field({
  icon,
  overlay,
  end,
  width,
  size,
  mark,
  fill,
  mono,
  hero,
  filled,
  glass,
  swatch,
  bare,
  underline,
  masked,
  value,
  style,
  className,
  inputClassName,
  inputProps,
  frameRef,
  ref,
  ...props
}: FieldProps) {
  const facts = useFieldFacts({ ...inputProps, ...props })
  return (
    <label
      ref={frameRef}
      data-orvek-control="field"
      data-glyph={isGiven(icon) ? 'start' : undefined}
      data-width={width}
      data-fill={flag(fill)}
      data-mono={flag(mono)}
      data-hero={flag(hero)}
      data-filled={flag(filled)}
      data-glass={flag(glass)}
      data-overlay={flag(isGiven(overlay))}
      data-end={flag(isGiven(end))}
      data-size={size}
      data-swatch={flag(swatch)}
      data-variant={bare ? 'bare' : underline ? 'underline' : undefined}
      data-mark={mark}
      className={cn('orvek-control orvek-control-field', className)}
      style={style}
    >
      {icon}
      <input
        ref={ref}
        {...inputProps}
        {...props}
        {...facts}
        value={controlValue(value)}
        className={inputClassName}
        style={masked ? { letterSpacing: '0.1em' } : undefined}
      />
      {isGiven(overlay) && (
        <span aria-hidden="true" data-slot="field-overlay">
          {overlay}
        </span>
      )}
      {end}
    </label>
  )
}
Field.displayName = 'Field'

/** Whoever pastes a whole book here by mistake would have the page stand still. A list of hundreds of numbers has room. */
const LONGEST_SEARCH = 10_000

export function SearchField({ placeholder = 'Search', 'aria-label': name = placeholder, ...props }: FieldProps) {
  return (
    <Field
      type="search"
      fill
      icon={<MagnifyingGlassIcon15 />}
      placeholder={placeholder}
      aria-label={name}
      maxLength={LONGEST_SEARCH}
      {...props}
    />
  )
}
SearchField.displayName = 'SearchField'
