import { Button } from '@quendal/design-system/control-button'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { Spinner } from '@quendal/design-system/spinner'
import { ownValue } from '@quendal/kit/own-value'
import { type ComponentType, type ReactNode, useRef } from 'react'

export interface ToolbarAction {
  readonly id: string
  readonly label: string
  readonly icon?: ComponentType<{ className?: string }>
  readonly onSelect?: () => unknown
  /** Makes it a link. */
  readonly href?: string
  readonly target?: string
  readonly disabled?: boolean
  /** Left out of row and menu. */
  readonly hidden?: boolean
  readonly hideLabel?: boolean
  readonly running?: boolean
  readonly runningLabel?: string
  readonly tone?: 'default' | 'primary' | 'destructive'
  /** Folds only after all others. */
  readonly stay?: boolean
  /** Measured in place of the action's button. */
  readonly measure?: ReactNode
  /** Drawn in place of the action's button. */
  readonly control?: ReactNode
}

const TONES = {
  default: { variant: 'outline' },
  primary: { variant: 'primary' },
  destructive: { variant: 'outline', tone: 'destructive' },
} as const

export function ActionButton({ action }: { action: ToolbarAction }) {
  const { label, icon: Icon, running, runningLabel, target, disabled } = action
  const text = running && runningLabel ? runningLabel : action.hideLabel ? undefined : label
  const look = {
    placement: 'toolbar',
    ...(ownValue(TONES, action.tone) ?? TONES.default),
    icon: running ? <Spinner /> : Icon && <Icon />,
    'aria-label': label,
  }
  const href = disabled ? undefined : safeHref(action.href)
  if (href === undefined)
    return (
      <Button {...look} disabled={disabled} onClick={action.onSelect}>
        {text}
      </Button>
    )
  return (
    <Button {...look} asChild>
      <a href={href} target={target} rel={target === '_blank' ? 'noopener noreferrer' : undefined}>
        {text}
      </a>
    </Button>
  )
}

/** An action's place in the visible row. One that folds while it has the keyboard hands it to its neighbour. */
export function ActionPlace({ children }: { children: ReactNode }) {
  const place = useRef<HTMLSpanElement>(null)
  useNextFocus(place, '[data-toolbar-place]')
  return (
    <span ref={place} data-toolbar-place="" className="inline-flex shrink-0">
      {children}
    </span>
  )
}
