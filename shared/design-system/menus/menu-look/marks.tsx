import { flag } from '@quendal/design-system/attributes'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import { swallowEvent } from '@quendal/kit/swallow-event'
import type { MouseEvent } from 'react'
import { MENU_LOOK_CLASSES } from './classes'

interface MenuBoxProps {
  checked: boolean | undefined
  /** Makes the box a control of its own, which does not choose the row around it. */
  onToggle?(checked: boolean): void
  label?: string
  /** The row around it takes the keys and says the state, and so it is no control of its own. */
  spokenByRow?: boolean
}

export function MenuBox({ checked = false, onToggle, label, spokenByRow }: MenuBoxProps) {
  const box = {
    'data-menu-box': '',
    'data-checked': flag(checked),
    className: MENU_LOOK_CLASSES.box,
    children: checked && <CheckIcon15 aria-hidden />,
  }
  if (!onToggle) return <span aria-hidden {...box} />
  const presses = {
    onPointerDown: swallowEvent,
    onPointerUp: swallowEvent,
    onClick(event: MouseEvent) {
      swallowEvent(event)
      onToggle(!checked)
    },
  }
  if (spokenByRow) return <span aria-hidden {...presses} {...box} />
  return (
    // biome-ignore lint/a11y/useSemanticElements: an input could not hold the check mark.
    <button
      type="button"
      role="checkbox"
      aria-checked={checked}
      aria-label={label}
      onKeyDown={(event) => event.key === 'Escape' || event.key === 'Tab' || event.stopPropagation()}
      {...presses}
      {...box}
    />
  )
}

export function MenuSwitch({ checked, disabled }: { checked: boolean | undefined; disabled?: boolean }) {
  return (
    <span
      aria-hidden
      data-menu-switch=""
      data-state={checked ? 'checked' : 'unchecked'}
      data-disabled={flag(disabled)}
    />
  )
}
