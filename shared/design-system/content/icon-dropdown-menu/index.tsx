/*
 * Shows the chosen option's icon on a button that opens a menu of all the options. The parent
 * holds the value: a pick only calls onValueChange, and the button changes once the new value
 * comes back in.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  type DropdownMenuContentProps,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { CheckGlyph, ChevronDownGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useEffect } from 'react'

interface IconOption<Value> {
  /**
   * Its text form is the React key of the menu item, so no two options may give the same string.
   */
  readonly value: Value
  readonly label: string
  readonly icon: ReactNode
}

interface IconDropdownMenuProps<Value> {
  options: readonly IconOption<Value>[]
  value: Value
  onValueChange(value: Value): void
  align?: DropdownMenuContentProps['align']
  className?: string
  /** A class that sets the menu's width. */
  menuWidth?: string
}

/** Chooses among options that are shown as icons. */
export function IconDropdownMenu<Value>({
  options,
  value,
  onValueChange,
  align = 'end',
  className,
  menuWidth = 'w-48',
}: IconDropdownMenuProps<Value>) {
  // Matched with ===, so an object must be the very same one. An unknown value falls back to the
  // first option; an empty list gives undefined.
  const chosen = options.find((option) => option.value === value) ?? options[0]
  // Also true when the chosen option has an empty icon.
  const isMissing = !chosen?.icon
  // Without a dependency list it runs after every render, so the warning repeats while nothing can
  // be shown. It must stay above the early return, because React needs the same hooks in each
  // render.
  useEffect(() => {
    if (isMissing) console.warn('IconDropdownMenu: no option to show — pass at least one option.')
  })
  if (isMissing) return null
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button icon={chosen.icon} iconEnd={<ChevronDownGlyph />} aria-label={chosen.label} className={className} />
      </DropdownMenuTrigger>
      <DropdownMenuContent align={align} width="content" className={cn('rounded-xl p-1', menuWidth)}>
        {options.map((option) => {
          // Compared with chosen and not with value, so that the fallback is marked in the menu
          // too.
          const isChosen = option === chosen
          return (
            <DropdownMenuItem
              key={String(option.value)}
              current={isChosen}
              data-selected={flag(isChosen)}
              className={cn(
                'gap-3 px-3 py-2.5 [&_svg]:size-4',
                isChosen ? 'bg-primary/10 font-medium text-primary-ink' : '[&_svg]:text-muted-foreground',
              )}
              onSelect={() => onValueChange(option.value)}
            >
              {option.icon}
              <span className="min-w-0 flex-1">{option.label}</span>
              {isChosen && <CheckGlyph aria-hidden />}
            </DropdownMenuItem>
          )
        })}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
