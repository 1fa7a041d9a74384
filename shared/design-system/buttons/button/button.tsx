import { type DataAttributes, flag, isAriaTrue } from '@quendal/design-system/attributes'
import { joinTextRuns } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { disabledReasonAttributes, inertChild } from '@quendal/design-system/inert'
import { ActionPhaseGlyph, type PressAction, swallowEvent, useActionClick } from '@quendal/design-system/press'
import type { ComponentProps } from 'react'
import { AtRestSlot } from './at-rest-slot'
import { type ButtonLook, buttonVariants, sizeOf } from './button-variants'

export interface ButtonProps extends Omit<ComponentProps<'button'>, 'onClick'>, ButtonLook, DataAttributes {
  /** Lends look and behaviour to the one child, a link for instance. */
  asChild?: boolean
  /** Switches the button off, and says why. */
  disabledReason?: string | null
  /** While a promise that it answers is pending, the button is busy. */
  onClick?: PressAction<HTMLButtonElement>
}

/** The basic button, styled by utility classes. It sets no `type`, so in a form it submits. */
export function Button({
  variant,
  size,
  density,
  inset,
  gap,
  textSize,
  className,
  asChild = false,
  disabled,
  disabledReason,
  onClick: action,
  children,
  ...props
}: ButtonProps) {
  const { phase, onClick } = useActionClick(action)
  const reason = disabledReasonAttributes(disabledReason)
  const off = disabled || reason !== undefined
  const inert = (asChild && off) || isAriaTrue(props['aria-disabled'])
  const { tapFloor } = sizeOf(size)
  const attributes = {
    'data-orvek-button': '',
    'data-tap-floor': flag(tapFloor),
    'data-tap-floor-square': flag(tapFloor === 'square'),
    ...props,
    ...reason,
    className: cn(buttonVariants({ variant, size, density, inset, gap, textSize, className })),
    'data-action': phase ?? props['data-action'],
    'aria-busy': phase === 'busy' || props['aria-busy'],
    onClick: inert ? swallowEvent : onClick,
  }

  if (asChild) {
    return (
      <AtRestSlot {...(attributes as ComponentProps<typeof AtRestSlot>)} {...(off && { 'aria-disabled': true })}>
        {inert ? inertChild(children, off ? -1 : (props.tabIndex ?? 0)) : children}
      </AtRestSlot>
    )
  }
  return (
    <button {...attributes} disabled={off}>
      {phase && <ActionPhaseGlyph phase={phase} className="orvek-button-phase" />}
      {joinTextRuns(children, { className: 'min-w-0 overflow-x-clip text-ellipsis' })}
    </button>
  )
}
