import { isGiven, isIconOnly, isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import type { ReactNode } from 'react'

interface TableIconButtonProps {
  label: string
  /** Why it can't be pressed just now. */
  disabledHint?: string
  /** Says at which widths the button shows. */
  visibilityClassName?: string
  disabled?: boolean
  busy?: boolean
  className?: string
  variant?: 'quiet' | 'outline' | 'primary'
  /** It stands for what is shown, as the page that one is on. */
  active?: boolean
  onClick?(): unknown
  children?: ReactNode
}

/**
 * A small button of a table's tools and footer. One that can't be pressed keeps the keyboard, or whoever walks to the
 * last page by Enter would be thrown out of the footer there; so it also says why.
 */
export function TableIconButton(props: TableIconButtonProps) {
  const { label, disabledHint = '', disabled = false, busy, variant = 'quiet', active, onClick, children } = props
  const isIcon = isIconOnly(children) && !isText(children)
  const hint = disabled && disabledHint
  return (
    <Button
      variant={variant}
      data-orvek-table-icon-action=""
      aria-label={hint ? `${label} — ${hint.toLowerCase()}` : label}
      title={hint || label}
      aria-current={active ? 'page' : undefined}
      aria-disabled={disabled || undefined}
      busy={busy}
      icon={isIcon && isGiven(children) ? children : undefined}
      className={cn(!isIcon && 'tabular-nums', props.visibilityClassName, props.className)}
      onClick={onClick && (() => onClick())}
    >
      {isIcon ? undefined : children}
    </Button>
  )
}
