import { type DataAttributes, flag, isAriaTrue } from '@quendal/design-system/attributes'
import { isGiven, joinTextRuns, plainTextOf } from '@quendal/design-system/children'
import { disabledReasonAttributes, inertChild } from '@quendal/design-system/inert'
import { ActionPhaseGlyph, type PressAction, swallowEvent, useActionClick } from '@quendal/design-system/press'
import { useTouchBox } from '@quendal/design-system/touch-box'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { clsx } from 'clsx'
import { Slot } from 'radix-ui'
import { Children, type ComponentProps, isValidElement, type MouseEvent, type ReactNode, useRef } from 'react'
import { badgeText } from './badge'
import { glyphPlacement, useGlyphPlacement } from './glyph-placement'
import { type ControlButtonLook, lookAttributes } from './look'
import { useRovingItem } from './roving-item'

export interface ButtonProps extends Omit<ComponentProps<'button'>, 'onClick'>, ControlButtonLook, DataAttributes {
  icon?: ReactNode
  iconEnd?: ReactNode
  /** A quiet word after the label, such as a shortcut. */
  meta?: ReactNode
  /** Folds to the icon when the surrounding controls container is narrow. */
  collapse?: 'container' | 'container-narrow' | 'container-card'
  /** A count, or true for a dot. It is only drawn: say it in the button's name too. */
  badge?: number | boolean | null
  /** Keeps a badge's room while there is none. */
  badgeRoom?: boolean
  touchBox?: boolean
  /** Whether the arrow keys of a roving group reach it. By default they reach a button that is only an icon. */
  roving?: boolean
  /** Only holds the button's place. */
  reserve?: boolean
  /** Lends look and behaviour to the one child, a link for instance. */
  asChild?: boolean
  /** Switches the button off, and says why. */
  disabledReason?: string | null
  /** While a promise that it answers is pending, the button is busy. */
  onClick?: PressAction<HTMLButtonElement>
  /** Its owner is working; the button looks as while its own press runs. */
  busy?: boolean
  onInertPress?: () => void
  takesEveryPress?: boolean
}

/** The control button, of toolbars, rows, cells, sheets and forms. It tells its look through `data-*` attributes. */
export function Button({
  icon,
  iconEnd,
  meta,
  collapse,
  badge,
  badgeRoom,
  touchBox,
  roving,
  reserve,
  asChild,
  disabled,
  disabledReason,
  onClick: action,
  busy,
  onInertPress,
  takesEveryPress,
  type = 'button',
  className,
  children,
  ref,
  ...props
}: ButtonProps) {
  const press = useActionClick(action, { takesEveryPress })
  const phase = busy ? 'busy' : press.phase
  const element = useRef<HTMLButtonElement>(null)
  const bothRefs = useMergedRefs(element, ref)

  const label = asChild && isValidElement<{ children?: ReactNode }>(children) ? children.props.children : children
  const labelled = Children.toArray(label).some(isGiven)
  const glyph = useGlyphPlacement(element, glyphPlacement(Boolean(icon), Boolean(iconEnd), labelled))
  const folds = Boolean(collapse && icon && labelled)
  const phaseSlot = phase && (icon ? 'start' : iconEnd ? 'end' : 'over')
  const phaseGlyph = phase && <ActionPhaseGlyph phase={phase} />

  const count = badgeText(badge)
  const holdsRoom = Boolean(badgeRoom) && count === undefined && labelled

  const reason = disabledReasonAttributes(disabledReason)
  const off = disabled || reason !== undefined
  const unreachable = reserve || (asChild && off)
  const inert = unreachable || isAriaTrue(props['aria-disabled'])
  const rovingItem = useRovingItem((roving ?? (Boolean(icon) && !labelled)) && !unreachable)
  const tabIndex = unreachable ? -1 : (props.tabIndex ?? rovingItem?.tabIndex)

  function refusePress(event: MouseEvent): void {
    swallowEvent(event)
    onInertPress?.()
  }

  const Root = asChild ? Slot.Root : 'button'
  return (
    <Root
      ref={bothRefs}
      // Not through the class merger: it knows none of our classes, and a page may draw hundreds of buttons.
      className={clsx('orvek-control orvek-control-button orvek-glyph-trim', className)}
      data-glyph={glyph}
      data-collapse={folds ? collapse : undefined}
      data-badge={count === undefined ? undefined : count ? 'count' : 'dot'}
      data-badge-place={(count && labelled) || holdsRoom ? 'inline' : undefined}
      data-touch-box={flag(useTouchBox(touchBox))}
      data-reserve={flag(reserve)}
      {...rovingItem}
      {...lookAttributes(props)}
      title={props.title ?? (folds ? plainTextOf(label) : undefined)}
      {...reason}
      {...(asChild ? off && { 'aria-disabled': true } : { type, disabled: off })}
      {...(reserve && { 'aria-hidden': true })}
      tabIndex={tabIndex}
      data-action={phase ?? props['data-action']}
      data-action-slot={phaseSlot}
      aria-busy={phase === 'busy' || props['aria-busy']}
      onClick={inert ? refusePress : press.onClick}
    >
      {phaseSlot === 'start' ? phaseGlyph : icon || null}
      {asChild ? (
        <Slot.Slottable>{inert ? inertChild(children, tabIndex ?? 0) : children}</Slot.Slottable>
      ) : (
        joinTextRuns(children, { className: 'orvek-control-button-label' })
      )}
      {meta != null && meta !== false && <span className="orvek-control-button-meta">{meta}</span>}
      {phaseSlot === 'end' ? phaseGlyph : iconEnd || null}
      {phaseSlot === 'over' && (
        <span className="orvek-control-button-phase" aria-hidden>
          {phaseGlyph}
        </span>
      )}
      {(count !== undefined || holdsRoom) && (
        <span className="orvek-control-button-badge" data-badge-hold={flag(holdsRoom)} aria-hidden>
          {count}
        </span>
      )}
    </Root>
  )
}
