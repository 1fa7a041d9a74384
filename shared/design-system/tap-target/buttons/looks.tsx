/*
 * Gives the tap button its looks: the components here pick classes and leave all behaviour to
 * `TapButton`. The unfilled looks take the caller's `className` as the ink, with a default where
 * it is empty. The solid look leaves `className` out and gets fill and ink from `solidColors`.
 * `look` stands after the spread props, so nothing among them can replace it.
 */
import { ownValue } from '@quendal/kit/own-value'
import { clsx } from 'clsx'
import { TapButton } from './tap-button'
import type { TapButtonProps, TapSolidColors, TapSolidTone } from './tap-props'

const DARKENS = 'group-active/tap:brightness-90'

const SOLID_TONES = {
  primary: { fill: 'bg-primary group-hover/tap:bg-primary/85', ink: 'text-primary-foreground' },
  destructive: { fill: 'bg-danger-fill group-hover/tap:bg-danger-fill/85', ink: 'text-danger-fill-foreground' },
  success: { fill: 'bg-success-fill group-hover/tap:bg-success-fill/85', ink: 'text-success-fill-foreground' },
  warning: { fill: 'bg-warning group-hover/tap:bg-warning/85', ink: 'text-warning-foreground' },
  neutral: { fill: 'bg-foreground group-hover/tap:bg-foreground/85', ink: 'text-background' },
}

export interface TapSolidProps extends Omit<TapButtonProps, 'tone'>, TapSolidColors {
  tone?: TapSolidTone
}

/** Glass: for buttons that float over moving content. */
export function TapTargetButton(props: TapButtonProps) {
  return (
    <TapButton {...props} look={{ pill: 'orvek-glass-thin-border', glyph: props.className || 'text-foreground' }} />
  )
}

export function TapTargetButtonTransparent(props: TapButtonProps) {
  // A wash and not the muted colour itself, which in the dark would be a hole in a raised card.
  const pill = 'group-hover/tap:bg-fill group-active/tap:bg-muted-foreground/15'
  return <TapButton {...props} look={{ pill, glyph: props.className || 'text-foreground' }} />
}

export function TapTargetButtonOutline(props: TapButtonProps) {
  const pill = 'border border-border group-hover/tap:border-primary/60 group-active/tap:bg-fill'
  // `||` and not `??`, so that an empty class falls back too. The label gets the same ink as the
  // glyph, so both change together on hover.
  const ink = props.className || 'text-muted-foreground group-hover/tap:text-foreground'
  return <TapButton {...props} look={{ pill, glyph: ink, label: ink }} />
}

export function TapTargetButtonForGroup(props: TapButtonProps) {
  const ink = props.className || 'text-foreground'
  return <TapButton {...props} look={{ pill: 'orvek-glass-interactive', glyph: ink, label: ink, small: true }} />
}

function solidColors(
  tone: TapSolidTone | undefined,
  { bgColor, iconColor, hoverBgColor, activeBgColor }: TapSolidColors,
) {
  // A tone wins over the four colours, and with neither a tone nor a colour the pill is primary. A
  // tone that the table does not hold also ends as primary.
  if (tone || !(bgColor || iconColor || hoverBgColor || activeBgColor)) {
    const { fill, ink } = ownValue(SOLID_TONES, tone) ?? SOLID_TONES.primary
    return { fill: clsx(fill, DARKENS), ink }
  }
  // Each missing colour is filled in by itself: with `iconColor` alone, the fill is `bg-primary`
  // with its own hover and the darkening on press.
  return {
    fill: clsx(bgColor ?? 'bg-primary', hoverBgColor ?? 'group-hover/tap:bg-primary/80', activeBgColor ?? DARKENS),
    ink: iconColor ?? SOLID_TONES.primary.ink,
  }
}

/**
 * `tone` stays here as well: passed on, it would colour the glyph from the table for unfilled
 * looks and override the ink that suits the fill.
 */
export function TapTargetButtonSolid({
  tone,
  bgColor,
  iconColor,
  hoverBgColor,
  activeBgColor,
  className: _notApplied,
  ...props
}: TapSolidProps) {
  const { fill, ink } = solidColors(tone, { bgColor, iconColor, hoverBgColor, activeBgColor })
  return <TapButton {...props} look={{ pill: clsx('orvek-tap-solid', fill), glyph: ink, label: ink, solid: true }} />
}

/**
 * The default tone stands in only for `undefined`. Since it reaches `solidColors` as a tone, the
 * colour props change nothing here.
 */
export function TapTargetButtonDestructive({ tone = 'destructive', ...props }: TapSolidProps) {
  return <TapTargetButtonSolid {...props} tone={tone} />
}
