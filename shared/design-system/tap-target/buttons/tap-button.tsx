/*
 * Builds the button that all the looks share: a box that takes the press, a pill with glyph, label
 * and chevron, and a badge beside the pill. The props are first reduced to classes, a tooltip text
 * and a busy state. `boxElement` then makes the link, label or button, and `withTapTooltip` gets
 * the finished element. One reference to the box serves the caller, the shortcut and the guard.
 */
import { flag } from '@quendal/design-system/attributes'
import { DescribedByContext } from '@quendal/design-system/described-by'
import { formatTapShortcut, useTapShortcut } from '@quendal/design-system/input-mode'
import { ActionPhaseGlyph, useActionClick } from '@quendal/design-system/press'
import { useTouchBox } from '@quendal/design-system/touch-box'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { ownValue } from '@quendal/kit/own-value'
import { clsx } from 'clsx'
import { type Ref, use, useCallback, useRef } from 'react'
import { guardedClassNameMisuse, useTapGuardRef } from '../guard-switch'
import { withTapTooltip } from '../tooltip'
import { boxElement } from './box-element'
import { BUSY_RING, CHEVRON_DOWN } from './drawings'
import { Drawing, TapBadge, TapGlyph } from './pill-parts'
import type { TapButtonProps } from './tap-props'

const GLYPH_TONES = {
  default: 'text-foreground',
  muted: 'text-muted-foreground group-hover/tap:text-foreground',
  primary: 'text-primary-ink',
  destructive: 'text-destructive-ink',
  success: 'text-success-ink',
  warning: 'text-warning-ink',
  info: 'text-info-ink',
}

/** The classes by which the members of the family differ. */
interface TapLook {
  readonly pill: string
  readonly glyph: string
  readonly label?: string
  readonly small?: boolean
  /** The glyph keeps its colour when pressed: primary on a primary fill could not be seen. */
  readonly solid?: boolean
}

/**
 * A small inline target gets `orvek-tap-target`, `orvek-tap-target-sm` and
 * `orvek-tap-target-inline-sm`: the form has a small class of its own, which replaces the plain
 * form class.
 */
function sizeClasses(part: 'target' | 'pill', { small }: TapLook, form: 'inline' | 'mobile-icon-only' | undefined) {
  const base = `orvek-tap-${part}`
  return clsx(base, small && `${base}-sm`, form && `${base}-${form}${small ? '-sm' : ''}`)
}

/**
 * Gives the first violation only: a missing text, then a misused class, then a style. The class is
 * judged only while the guard is on.
 */
function violationOf(tooltipText: string | undefined, className: string | undefined, style: unknown) {
  if (!tooltipText) return 'every tap button needs a tooltip — pass ariaLabel'
  return guardedClassNameMisuse(className) ?? (style ? 'style is not supported on a tap button' : undefined)
}

/** A fixed box that takes the press, around a pill that holds the glyph. */
export function TapButton({
  look,
  ref,
  icon,
  children,
  strokeWidth,
  label,
  mobileIconOnly = false,
  onClick: action,
  ariaLabel,
  tooltip,
  tooltipSide,
  tooltipAlign,
  disabled: switchedOff,
  disabledReason,
  href,
  target,
  rel,
  prefetch,
  linkComponent,
  as,
  htmlFor,
  className,
  touchBox,
  tone,
  badge,
  badgeRoom,
  pressed,
  pressedLook,
  loading,
  shortcut,
  chevron,
  style,
  ...attributes
}: TapButtonProps & { look: TapLook }) {
  const enlarged = useTouchBox(touchBox)
  const describedBy = use(DescribedByContext)
  // A reason alone is enough to switch the button off; an empty one does not count.
  const disabled = Boolean(switchedOff || disabledReason)
  const { phase, onClick } = useActionClick(action)
  // Either source shows the ring and turns the shortcut off, but only `loading` also takes the
  // click handler away.
  const busy = loading || phase === 'busy'
  // The reason comes first, so that a disabled button explains itself. `tooltip={false}` falls
  // through to the name or label, which then serves as the native `title` and keeps the guard from
  // reporting a missing text.
  const tooltipText = disabledReason || tooltip || ariaLabel || label

  const box = useRef<HTMLElement>(null)
  const boxRef = useTapGuardRef(
    useMergedRefs(box, ref as Ref<HTMLElement>),
    violationOf(tooltipText, className, style),
    className,
  )
  // The box is handed over as a function, because the reference is still null during the first
  // render. The empty dependency list keeps that function the same between renders.
  useTapShortcut(
    shortcut,
    useCallback(() => box.current, []),
    !disabled && !busy,
  )

  // An explicit tone wins. `pressed` alone turns the glyph primary, but not over a caller's class
  // or on a solid pill; there the look's own glyph class holds.
  const toneClass = ownValue(GLYPH_TONES, tone ?? (pressed && !className && !look.solid ? 'primary' : undefined))
  const glyphClass = clsx('orvek-tap-icon', toneClass ?? look.glyph)
  const labelClass = toneClass ?? look.label
  const form = label ? (mobileIconOnly ? 'mobile-icon-only' : 'inline') : undefined
  const shortcutHint = shortcut ? ` (${formatTapShortcut(shortcut)})` : ''

  // The order of the cases matters: the ring while busy, then the glyph of any other phase, and
  // the button's own glyph only once there is no phase.
  const content = (
    <>
      <div
        className={clsx(
          sizeClasses('pill', look, form),
          look.pill,
          pressed && pressedLook !== 'glyph' && 'orvek-tap-pressed',
        )}
      >
        {busy ? (
          <Drawing className={glyphClass}>{BUSY_RING}</Drawing>
        ) : phase ? (
          <ActionPhaseGlyph phase={phase} className={glyphClass} />
        ) : (
          <TapGlyph icon={icon} strokeWidth={strokeWidth} className={glyphClass}>
            {children}
          </TapGlyph>
        )}
        {label && (
          <span className={clsx('orvek-tap-label', mobileIconOnly && 'orvek-tap-label-mobile-icon-only', labelClass)}>
            {label}
          </span>
        )}
        {label && chevron && <Drawing className={clsx('orvek-tap-chevron', labelClass)}>{CHEVRON_DOWN}</Drawing>}
      </div>
      <TapBadge badge={badge} />
    </>
  )
  // `pressed={false}` still sets `aria-pressed`, since that is what makes the button a toggle;
  // only `undefined` leaves it off. For the shortcut, "mod+k" becomes "Meta+k".
  const states = {
    'data-touch-box': flag(enlarged),
    'data-badge-room': flag(badgeRoom),
    ...(pressed !== undefined && { 'aria-pressed': pressed }),
    ...(busy && { 'aria-busy': true }),
    ...(shortcut && { 'aria-keyshortcuts': shortcut.replace(/mod/i, 'Meta') }),
  }
  // An inline label is always visible, so it names the button itself and `aria-label` stays away.
  // The mobile form needs it, because its label hides on phones. In the button form the further
  // attributes follow the box's, so a caller's `title` wins, and `states` come last and win over
  // both.
  const element = boxElement(
    { href, target, rel, prefetch, linkComponent, as, htmlFor },
    {
      ref: boxRef,
      'aria-label': form === 'inline' ? undefined : ariaLabel || label,
      'aria-description': disabledReason || undefined,
      // It would take the place of the reason, and an empty one that of a tooltip.
      ...(describedBy && !disabledReason && { 'aria-describedby': describedBy }),
      title: tooltip === false && tooltipText ? tooltipText + shortcutHint : undefined,
      // The plain group serves a caller's colour classes; ours name the box, since a row around it may be a group too.
      className: clsx(sizeClasses('target', look, form), 'group/tap group'),
      children: content,
    },
    { onClick: loading ? undefined : onClick, disabled, ...attributes, ...states },
  )
  return withTapTooltip(element, {
    tooltip: tooltip !== false && tooltipText,
    disabled,
    tooltipSide,
    tooltipAlign,
    shortcut,
  })
}
