import { cn } from '@quendal/design-system/cn'
import { type PressAction, useActionClick } from '@quendal/design-system/press'
import type { ComponentProps, ReactNode } from 'react'
import { BUTTON_BASE } from './button'
import { KitPhaseGlyph } from './spinner'
import { DisabledIconButtonReason, KitTip } from './tips'

const SIZES = { sm: 'size-control-sm [&_svg]:size-icon-sm', md: 'size-control [&_svg]:size-icon' } as const

const LOOK =
  'relative text-label-secondary hover:bg-fill-secondary hover:text-label active:bg-fill-tertiary data-active:bg-fill-secondary enabled:data-active:text-label'

export interface KitIconButtonProps extends Omit<ComponentProps<'button'>, 'onClick' | 'children'> {
  icon: ReactNode
  /** Its accessible name and its tooltip. */
  label: string
  shortcut?: string
  active?: boolean
  badge?: number
  busy?: boolean
  size?: keyof typeof SIZES
  onClick?: PressAction<HTMLButtonElement>
}

export function KitIconButton({
  icon,
  label,
  shortcut,
  active,
  badge = 0,
  busy,
  size = 'md',
  type = 'button',
  disabled,
  onClick,
  className,
  ...props
}: KitIconButtonProps) {
  const press = useActionClick(onClick)
  const phase = busy ? 'busy' : press.phase
  const badgeText = badge > 99 ? '99+' : badge > 0 ? String(badge) : undefined
  const off = disabled || busy

  const button = (
    <button
      type={type}
      data-slot="icon-button"
      data-active={active ? '' : undefined}
      data-phase={phase}
      data-touch-exempt=""
      aria-label={badgeText ? `${label}, ${badgeText}` : label}
      aria-pressed={active}
      aria-busy={phase === 'busy' || undefined}
      disabled={off}
      onClick={press.onClick}
      className={cn(BUTTON_BASE, LOOK, SIZES[size], className)}
      {...props}
    >
      {phase ? <KitPhaseGlyph phase={phase} size="sm" /> : icon}
      {badgeText && (
        <span
          data-slot="icon-button-badge"
          aria-hidden
          className="pointer-events-none absolute -top-1 -right-1 grid h-4 min-w-4 place-items-center rounded-full bg-system-red px-1 text-caption-2 text-tint-label tabular-nums"
        >
          {badgeText}
        </span>
      )}
    </button>
  )
  return off ? (
    <DisabledIconButtonReason reason={label} shortcut={shortcut}>
      {button}
    </DisabledIconButtonReason>
  ) : (
    <KitTip text={label} shortcut={shortcut}>
      {button}
    </KitTip>
  )
}
