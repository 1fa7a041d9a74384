import { flag, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { CopyGlyph, MaximizeGlyph, XGlyph } from '@quendal/icons/glyphs'
import { MinusIcon15 } from '@quendal/icons/icons-15'
import { ownValue } from '@quendal/kit/own-value'
import type { ComponentProps, ReactNode } from 'react'

const KINDS = {
  close: { glyph: <XGlyph />, restoring: <XGlyph /> },
  minimize: { glyph: <MinusIcon15 />, restoring: <MaximizeGlyph /> },
  maximize: { glyph: <MaximizeGlyph />, restoring: <CopyGlyph /> },
}

interface LightLook {
  kind: WordOf<typeof KINDS>
  /** The window is maximized or minimized, and the light brings it back. */
  restores?: boolean
}

export interface WindowLightsProps extends ComponentProps<'div'> {
  /** Another window is the active one. */
  inactive?: boolean
  touch?: boolean
}

/** The buttons of a window whose frame the page draws. */
export function WindowLights({
  inactive,
  touch,
  role = 'group',
  'aria-label': name = 'Window controls',
  className,
  ...props
}: WindowLightsProps) {
  return (
    <div
      {...{ role, 'aria-label': name }}
      data-orvek-window-lights=""
      data-inactive={flag(inactive)}
      data-touch={flag(touch)}
      className={cn('orvek-window-lights', className)}
      {...props}
    />
  )
}

function glyphOf({ kind, restores }: LightLook): ReactNode {
  const glyphs = ownValue(KINDS, kind)
  return restores ? glyphs?.restoring : glyphs?.glyph
}

export type WindowLightProps = ComponentProps<'button'> & LightLook

export function WindowLight({ kind, restores = false, className, ...props }: WindowLightProps) {
  return (
    <button
      type="button"
      data-orvek-window-light={kind}
      data-restores={flag(restores)}
      className={cn('orvek-window-light', className)}
      {...props}
    >
      {glyphOf({ kind, restores })}
    </button>
  )
}

/** A light that can't be pressed. */
export function WindowLightMark({ kind, className, ...props }: ComponentProps<'span'> & Pick<LightLook, 'kind'>) {
  return (
    <span aria-hidden data-orvek-window-light={kind} className={cn('orvek-window-light', className)} {...props}>
      {glyphOf({ kind })}
    </span>
  )
}

export interface WindowChromeButtonProps extends ComponentProps<'button'> {
  icon: ReactNode
  /** It opens something that only administrators see. */
  adminDoor?: boolean
}

/** Another button in the frame of a window. */
export function WindowChromeButton({ icon, adminDoor, title, className, ...props }: WindowChromeButtonProps) {
  return (
    <button
      type="button"
      data-orvek-window-chrome-button=""
      data-orvek-admin-door={flag(adminDoor)}
      title={title ?? props['aria-label']}
      className={cn('orvek-window-chrome-button', className)}
      {...props}
    >
      {icon}
    </button>
  )
}
