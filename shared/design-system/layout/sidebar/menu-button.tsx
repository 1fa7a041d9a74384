/*
 * Draws the rows of a sidebar menu: the main button, the smaller link of a nested list, and a
 * placeholder while text loads. Their looks adapt by CSS to data attributes on elements around
 * them, so shrinking to a column of icons takes no code here. The sidebar's state is read for the
 * tooltip alone. The size is also written out as a data attribute, by which what stands beside a
 * button finds its place.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { Tooltip, TooltipContent, type TooltipContentProps, TooltipTrigger } from '@quendal/design-system/tooltip'
import { ownValue } from '@quendal/kit/own-value'
import { Slot } from 'radix-ui'
import { type ComponentProps, type CSSProperties, useState } from 'react'
import { type AsChild, partMarks } from './parts'
import { useSidebar } from './provider'

/**
 * The outline is a shadow and not a border, so it takes no room and the row keeps its measures.
 */
const VARIANTS = {
  default: '',
  outline: 'bg-background shadow-[0_0_0_1px_hsl(var(--border))] hover:shadow-[0_0_0_1px_hsl(var(--accent))]',
}

const SIZES = {
  default: 'h-8 text-sm',
  sm: 'h-7 text-xs',
  lg: 'h-12 text-sm group-data-[collapsible=icon]:p-0!',
}

/**
 * The text of a row belongs in a span that is the last child, for that one is cut with an ellipsis
 * when room runs out. Icons must be direct children to get their size of 16px.
 */
const ROW_CLASS =
  'focus-ring flex min-w-0 items-center gap-2 overflow-hidden rounded-md text-start transition-colors duration-100 hover:bg-accent active:bg-fill-tertiary disabled:pointer-events-none disabled:text-disabled-foreground aria-disabled:pointer-events-none aria-disabled:text-disabled-foreground data-[active=true]:bg-accent motion-reduce:transition-none [&>span:last-child]:truncate [&>svg]:size-4 [&>svg]:shrink-0'

interface SidebarMenuButtonLook {
  variant?: WordOf<typeof VARIANTS> | null
  size?: WordOf<typeof SIZES> | null
  className?: string
}

/**
 * Usable without the component, to give another element the look of a row. The name
 * `peer/menu-button` is what actions and badges refer to. The padding of 32px at the end appears
 * when the surrounding menu item holds an action, and keeps the text from running under it. An
 * unknown variant adds nothing, while an unknown size falls back to the default, as a row needs a
 * height.
 */
export function sidebarMenuButtonVariants({ variant, size, className }: SidebarMenuButtonLook = {}): string {
  return cn(
    ROW_CLASS,
    'peer/menu-button w-full p-2 data-[active=true]:font-medium data-[state=open]:bg-accent',
    'group-has-data-[sidebar=menu-action]/menu-item:pe-8 group-data-[collapsible=icon]:size-8! group-data-[collapsible=icon]:p-2!',
    ownValue(VARIANTS, variant),
    ownValue(SIZES, size) ?? SIZES.default,
    className,
  )
}

export interface SidebarMenuButtonProps extends AsChild<'button'>, SidebarMenuButtonLook {
  isActive?: boolean
  /** Names the row while only its icon shows. */
  tooltip?: string | TooltipContentProps
}

export function SidebarMenuButton(props: SidebarMenuButtonProps) {
  const { asChild, isActive = false, variant, size = 'default', tooltip, className, ...rest } = props
  const { state, isMobile } = useSidebar()
  // With `asChild` the props go onto the caller's own element. That may be a link, so no button
  // type is set on it.
  const Row = asChild ? Slot.Root : 'button'
  const button = (
    <Row
      {...partMarks('menu-button')}
      data-size={size}
      data-active={isActive}
      type={asChild ? undefined : 'button'}
      className={sidebarMenuButtonVariants({ variant, size, className })}
      {...rest}
    />
  )
  if (!tooltip) return button
  // False keeps the tooltip shut, and undefined leaves opening to the tooltip itself. So it can
  // appear in a collapsed sidebar on a wide screen, but not in an expanded one or on a phone,
  // where the row shows its text.
  return (
    <Tooltip open={state === 'collapsed' && !isMobile ? undefined : false}>
      <TooltipTrigger asChild>{button}</TooltipTrigger>
      <TooltipContent
        side="right"
        align="center"
        {...(typeof tooltip === 'string' ? { children: tooltip } : tooltip)}
      />
    </Tooltip>
  )
}

const SUB_SIZES = { sm: 'text-xs', md: 'text-sm' }

/**
 * Hidden altogether in a column of icons, unlike the main button, which shrinks to its icon.
 */
export function SidebarMenuSubButton(props: AsChild<'a'> & { size?: WordOf<typeof SUB_SIZES>; isActive?: boolean }) {
  const { asChild, size = 'md', isActive = false, className, ...rest } = props
  const Row = asChild ? Slot.Root : 'a'
  return (
    <Row
      {...partMarks('menu-sub-button')}
      data-size={size}
      data-active={isActive}
      className={cn(
        ROW_CLASS,
        'h-7 px-2 group-data-[collapsible=icon]:hidden',
        ownValue(SUB_SIZES, size) ?? SUB_SIZES.md,
        className,
      )}
      {...rest}
    />
  )
}

/** A row whose text is still loading. */
export function SidebarMenuSkeleton({ showIcon, className, ...props }: ComponentProps<'div'> & { showIcon?: boolean }) {
  // Rows of one length would look like a table.
  const [width] = useState(() => `${50 + Math.floor(Math.random() * 40)}%`)
  // The width is drawn by lot when the row mounts and then kept, since the state's initial
  // function does not run again. It lies between 50% and 89%: a random 0.5 gives 50 + 20 = 70%.
  // The custom property carries it into the class.
  return (
    <div
      {...partMarks('menu-skeleton')}
      className={cn('flex h-8 items-center gap-2 rounded-md px-2', className)}
      {...props}
    >
      {showIcon && <Skeleton data-sidebar="menu-skeleton-icon" className="size-4 rounded-md" />}
      <Skeleton
        data-sidebar="menu-skeleton-text"
        className="h-4 max-w-(--skeleton-width) flex-1"
        style={{ '--skeleton-width': width } as CSSProperties}
      />
    </div>
  )
}
