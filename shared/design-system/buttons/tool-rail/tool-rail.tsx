import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { leavingArrow } from '@quendal/design-system/roving-group'
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { isImeKey } from '@quendal/kit/keys'
import { type ComponentType, Fragment, type KeyboardEvent, useRef, useState } from 'react'

export interface ToolRailItem {
  readonly id: string
  readonly label: string
  readonly icon: ComponentType
  /** Only shown. Whoever draws the rail listens to the key. */
  readonly shortcut?: string
  readonly disabled?: boolean
}

export interface ToolRailProps<Item extends ToolRailItem> {
  groups: readonly (readonly Item[])[]
  /** The current tool. */
  value?: string | null
  onValueChange?(value: string | null, item: Item): void
  orientation?: 'vertical' | 'horizontal'
  /** Pressing the current tool puts it down. */
  allowDeselect?: boolean
  className?: string
  'aria-label'?: string
}

const nameOf = ({ label, shortcut }: ToolRailItem) => (shortcut ? `${label} (${shortcut})` : label)

/** How far a key leads among so many tools, from the one at a place. It goes round at both ends. */
function placeByKey(rail: Element, isVertical: boolean, key: string, place: number, count: number): number | undefined {
  if (key === 'Home') return 0
  if (key === 'End') return count - 1
  const keys = ['ArrowLeft', 'ArrowRight']
  const [back, on] = isVertical
    ? ['ArrowUp', 'ArrowDown']
    : leavingArrow(rail) === 'ArrowRight'
      ? keys
      : keys.toReversed()
  if (key === on) return (place + 1) % count
  if (key === back) return (place - 1 + count) % count
  return undefined
}

/** The tools of an editor, of which one is in the hand. */
export function ToolRail<Item extends ToolRailItem>({
  groups,
  value,
  onValueChange,
  orientation = 'vertical',
  allowDeselect = false,
  className,
  'aria-label': name,
}: ToolRailProps<Item>) {
  const buttons = useRef(new Map<string, HTMLButtonElement>())
  const [lastFocused, setLastFocused] = useState<string>()
  const isVertical = orientation === 'vertical'
  const enabled = groups.flat().filter(({ disabled }) => !disabled)
  const isEnabled = (wanted: string | null | undefined) => enabled.some(({ id }) => id === wanted)
  const tabStop = [lastFocused, value].find(isEnabled) ?? enabled[0]?.id

  function handleKey(event: KeyboardEvent<HTMLButtonElement>, tool: string): void {
    if (isImeKey(event) || event.shiftKey || event.altKey || event.ctrlKey || event.metaKey) return
    // A tool can go off while it has the keyboard.
    const stops = groups.flat().filter(({ id, disabled }) => !disabled || id === tool)
    const place = stops.findIndex(({ id }) => id === tool)
    const next = placeByKey(event.currentTarget, isVertical, event.key, place, stops.length)
    const heir = next === undefined ? undefined : stops[next]
    if (!heir) return
    event.preventDefault()
    buttons.current.get(heir.id)?.focus()
  }

  const toolButton = (item: Item) => {
    const { id, icon: Icon, disabled } = item
    const isCurrent = id === value
    return (
      <Tooltip key={id}>
        <TooltipTrigger asChild>
          <Button
            ref={(element) => {
              if (element) buttons.current.set(id, element)
              return () => void buttons.current.delete(id)
            }}
            icon={<Icon />}
            aria-label={nameOf(item)}
            variant={isCurrent ? 'primary' : 'quiet'}
            pressed={isCurrent}
            // Switched off natively, it would drop the keyboard.
            aria-disabled={disabled || undefined}
            data-tool-id={id}
            // The rail moves the keyboard itself, also within a group that would.
            roving={false}
            tabIndex={id === tabStop ? 0 : -1}
            onFocus={() => setLastFocused(id)}
            onKeyDown={(event) => handleKey(event, id)}
            onClick={() => onValueChange?.(isCurrent && allowDeselect ? null : id, item)}
          />
        </TooltipTrigger>
        <TooltipContent side={isVertical ? 'right' : 'bottom'} sideOffset={6}>
          {nameOf(item)}
        </TooltipContent>
      </Tooltip>
    )
  }

  return (
    <div
      role="toolbar"
      aria-label={name}
      aria-orientation={orientation}
      data-orientation={orientation}
      data-orvek-tool-rail=""
      className={cn('flex w-fit items-center gap-1', isVertical && 'flex-col', className)}
    >
      {groups
        .filter((group) => group.length > 0)
        .map((group, index) => (
          <Fragment key={group[0]?.id}>
            {index > 0 && (
              // biome-ignore lint/a11y/useSemanticElements: a rule of the text can't stand upright.
              <div
                role="separator"
                aria-orientation={isVertical ? 'horizontal' : 'vertical'}
                className={cn('shrink-0 bg-border', isVertical ? 'h-px w-5' : 'h-5 w-px')}
              />
            )}
            {group.map(toolButton)}
          </Fragment>
        ))}
    </div>
  )
}
