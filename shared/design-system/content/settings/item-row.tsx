/*
 * Builds a list row from a navigation row with an optional check box before it and a button after
 * it. The check box and the end button are siblings of the navigation row, not children, because a
 * button can't hold other controls. Props that aren't taken here go on to the navigation row,
 * while the class name goes to the outer element.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { XGlyph } from '@quendal/icons/glyphs'
import { PlusIcon15 } from '@quendal/icons/icons-15'
import { type ReactNode, useRef } from 'react'
import { SettingNavRow, type SettingNavRowProps } from './rows'

export interface SettingItemRowProps extends SettingNavRowProps {
  onRemove?: () => unknown
  removeLabel?: string
  removeDisabled?: boolean
  /** With it the row ends in a plus, not in a cross. */
  onAdd?: () => unknown
  addLabel?: string
  addDisabled?: boolean
  /**
   * Read only when there is a change handler; left out, it counts as not ticked.
   */
  selected?: boolean
  /** With it the row has a check box. */
  onSelectedChange?: (selected: boolean) => void
  selectLabel?: string
  tokens?: ReactNode
}

/** One item of a list in the settings: it opens, and can be selected, removed or added. */
export function SettingItemRow({
  onRemove,
  removeLabel = 'Remove',
  removeDisabled,
  onAdd,
  addLabel = 'Add',
  addDisabled,
  selected,
  onSelectedChange,
  selectLabel = 'Select',
  tokens,
  className,
  ...props
}: SettingItemRowProps) {
  const row = useRef<HTMLDivElement>(null)
  // The selector finds rows by the attribute set on the element below, so the two must change
  // together.
  useNextFocus(row, '[data-orvek-setting-item]')
  // Adding wins when both handlers are given. The wrappers keep the click event from the handlers
  // but pass on what they answer. The title also serves as the button's accessible name.
  const end: ButtonProps = onAdd
    ? { icon: <PlusIcon15 />, 'data-add': '', title: addLabel, disabled: addDisabled, onClick: () => onAdd() }
    : { icon: <XGlyph />, removes: true, title: removeLabel, disabled: removeDisabled, onClick: () => onRemove?.() }
  return (
    <div
      ref={row}
      data-orvek-setting-row=""
      data-orvek-setting-item=""
      className={cn('orvek-control-setting-item', className)}
    >
      {onSelectedChange && (
        <Checkbox
          size="sm"
          aria-label={selectLabel}
          checked={selected === true}
          onCheckedChange={(checked) => onSelectedChange(checked === true)}
        />
      )}
      <SettingNavRow {...props} />
      {isGiven(tokens) && <div data-orvek-setting-tokens="">{tokens}</div>}
      <Button variant="quiet" aria-label={end.title} {...end} />
    </div>
  )
}
