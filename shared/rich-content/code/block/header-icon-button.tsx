import { Button } from '@quendal/design-system/control-button'
import { DeferredTapTooltip } from '@quendal/tap-target/tooltip'
import type { MouseEvent, ReactNode } from 'react'

interface HeaderIconButtonProps {
  /** Its name, and what its tooltip says. */
  label: string
  icon: ReactNode
  disabled?: boolean
  /** For one that stays on. */
  pressed?: boolean
  /** For one that has a menu: whether that is open. */
  menuOpen?: boolean
  onClick: (event: MouseEvent<HTMLButtonElement>) => void
}

export function HeaderIconButton({ label, icon, disabled, pressed, menuOpen, onClick }: HeaderIconButtonProps) {
  return (
    <DeferredTapTooltip content={label} side="bottom">
      <Button
        variant="quiet"
        icon={icon}
        aria-label={label}
        aria-pressed={pressed}
        aria-haspopup={menuOpen === undefined ? undefined : 'menu'}
        aria-expanded={menuOpen}
        disabled={disabled}
        onClick={(event) => onClick(event)}
      />
    </DeferredTapTooltip>
  )
}
