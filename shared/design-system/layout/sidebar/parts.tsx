/*
 * Supplies the pieces from which a sidebar is put together, from plain boxes to labels, actions
 * and the search input. They are marked with data attributes and follow the sidebar by CSS,
 * through the attributes of an outer group or of an earlier sibling. This makes nesting and order
 * matter: an action or badge has to follow its button inside the same menu item. The input alone
 * reads and changes the sidebar's state in code.
 */
import { cn } from '@quendal/design-system/cn'
import { BasicInput } from '@quendal/design-system/fields'
import { Separator } from '@quendal/design-system/separator'
import { SearchGlyph } from '@quendal/icons/glyphs'
import { Slot } from 'radix-ui'
import { type ComponentProps, createElement } from 'react'
import { useSidebar } from './provider'

/** By these attributes styles and other code find a part. */
export const partMarks = (name: string) => ({ 'data-slot': `sidebar-${name}`, 'data-sidebar': name })

/** A part that is only a box. */
function createBox<Tag extends 'div' | 'ul' | 'li'>(name: string, tag: Tag, look: string) {
  // Call `createBox` at module level, as below. Called during a draw, it would give a new
  // component each time, and React would throw away the content and build it again. The caller's
  // props come after the marks and can replace them, while the class name is merged.
  return ({ className, ...props }: ComponentProps<Tag>) =>
    createElement(tag as string, { ...partMarks(name), className: cn(look, className), ...props })
}

export const SidebarHeader = createBox('header', 'div', 'flex flex-col gap-2 p-2')
export const SidebarFooter = createBox('footer', 'div', 'flex flex-col gap-2 p-2')
/**
 * Without `min-h-0` a flex child does not shrink below its content, and a long menu would stretch
 * the column instead of scrolling.
 */
export const SidebarContent = createBox(
  'content',
  'div',
  'flex min-h-0 flex-1 flex-col gap-2 overflow-auto group-data-[collapsible=icon]:overflow-hidden',
)
export const SidebarGroup = createBox('group', 'div', 'relative flex w-full min-w-0 flex-col p-2')
export const SidebarGroupContent = createBox('group-content', 'div', 'w-full text-sm')
export const SidebarMenu = createBox('menu', 'ul', 'flex w-full min-w-0 flex-col gap-1')
/**
 * The group's name lets the button inside see whether the item also holds an action.
 */
export const SidebarMenuItem = createBox('menu-item', 'li', 'group/menu-item relative')
export const SidebarMenuSub = createBox(
  'menu-sub',
  'ul',
  'mx-3.5 flex min-w-0 flex-col gap-1 border-s px-2.5 py-0.5 group-data-[collapsible=icon]:hidden',
)
export const SidebarMenuSubItem = createBox('menu-sub-item', 'li', 'relative')

/** The page beside the column. */
export function SidebarInset({ className, ...props }: ComponentProps<'main'>) {
  // The `peer` rules reach only later siblings, so the sidebar has to come first. In the inset
  // variant the page has no margin on the sidebar's side while that is open, and gets it back when
  // the sidebar collapses.
  return (
    <main
      data-slot="sidebar-inset"
      className={cn(
        'relative flex min-w-0 flex-1 flex-col bg-background',
        'md:peer-data-[variant=inset]:m-2 md:peer-data-[variant=inset]:ms-0 md:peer-data-[variant=inset]:rounded-xl md:peer-data-[variant=inset]:shadow-raised md:peer-data-[variant=inset]:peer-data-[state=collapsed]:ms-2',
        className,
      )}
      {...props}
    />
  )
}

/** In a column of icons only its magnifier shows, and a press on that opens the column. */
export function SidebarInput({ className, ...props }: ComponentProps<typeof BasicInput>) {
  const { isMobile, setOpen } = useSidebar()
  // The magnifier lies over the input but lets presses through, so the input receives the click.
  // In a column of icons the input stays in place with transparent text.
  return (
    <div className="relative">
      <BasicInput
        {...partMarks('input')}
        className={cn(
          'h-8 w-full shadow-none group-data-[collapsible=icon]:cursor-pointer group-data-[collapsible=icon]:text-transparent group-data-[collapsible=icon]:placeholder:text-transparent',
          className,
        )}
        {...props}
        onClick={(event) => {
          // This handler stands after the spread props and replaces the caller's, so it has to
          // call that one itself. The caller's comes first, before the column opens.
          props.onClick?.(event)
          if (!isMobile) setOpen(true)
        }}
      />
      <SearchGlyph
        aria-hidden
        className="pointer-events-none absolute inset-0 m-auto hidden size-4 text-muted-foreground group-data-[collapsible=icon]:block"
      />
    </div>
  )
}

export function SidebarSeparator({ className, ...props }: ComponentProps<typeof Separator>) {
  // At full width the margins would push the line out of the column, hence `w-auto`.
  return <Separator {...partMarks('separator')} className={cn('mx-2 w-auto', className)} {...props} />
}

export type AsChild<Tag extends 'div' | 'button' | 'a'> = ComponentProps<Tag> & {
  /** Lends look and behaviour to the one child. */
  asChild?: boolean
}

/**
 * In a column of icons the label moves up by its own height, 32px, and fades. That closes the gap
 * above the icons and can be animated, which removing the label could not.
 */
export function SidebarGroupLabel({ asChild, className, ...props }: AsChild<'div'>) {
  const Label = asChild ? Slot.Root : 'div'
  return (
    <Label
      {...partMarks('group-label')}
      className={cn(
        'focus-ring flex h-8 shrink-0 items-center truncate rounded-md px-2 font-medium text-foreground/70 text-xs transition-[margin,opacity] duration-(--sidebar-duration) ease-(--sidebar-easing) motion-reduce:transition-none',
        'group-data-[collapsible=icon]:-mt-8 group-data-[collapsible=icon]:opacity-0',
        className,
      )}
      {...props}
    />
  )
}

/** Its hit area grows where fingers are likely. */
const ACTION_CLASS =
  'focus-ring absolute flex aspect-square w-5 items-center justify-center rounded-md p-0 text-muted-foreground transition-colors duration-100 after:absolute after:-inset-2 hover:bg-accent hover:text-foreground group-data-[collapsible=icon]:hidden motion-reduce:transition-none md:after:hidden [&>svg]:size-4 [&>svg]:shrink-0'

export function SidebarGroupAction({ asChild, className, ...props }: AsChild<'button'>) {
  const Action = asChild ? Slot.Root : 'button'
  // A button inside a form submits it unless its type says otherwise. Below the `md` width the hit
  // area reaches 8px beyond each side: 20 + 16 = 36px.
  return (
    <Action
      {...partMarks('group-action')}
      type={asChild ? undefined : 'button'}
      className={cn(ACTION_CLASS, 'end-3 top-3.5', className)}
      {...props}
    />
  )
}

/** What stands at the end of a row follows the height of the row's button. */
const BESIDE_BUTTON = 'end-1 top-1.5 peer-data-[size=lg]/menu-button:top-2.5 peer-data-[size=sm]/menu-button:top-1'

/**
 * The offset centres the action of 20px on its button: (32 - 20) / 2 = 6px at the default size,
 * and (28 - 20) / 2 = 4px at `sm`. With `showOnHover` it is made transparent and not removed, so
 * Tab still reaches it, and focus within the item shows it. It also stays in sight while what it
 * opened is open. The rule looks for an `li` as direct parent.
 */
export function SidebarMenuAction(props: AsChild<'button'> & { showOnHover?: boolean }) {
  const { asChild, showOnHover, className, ...rest } = props
  const Action = asChild ? Slot.Root : 'button'
  return (
    <Action
      {...partMarks('menu-action')}
      type={asChild ? undefined : 'button'}
      className={cn(
        ACTION_CLASS,
        BESIDE_BUTTON,
        // Where nothing hovers it is always there.
        showOnHover && 'md:[@media(hover:hover)]:[li:not(:hover,:focus-within)>&:not([data-state=open])]:opacity-0',
        className,
      )}
      {...rest}
    />
  )
}

/** A count at the end of a row. */
export function SidebarMenuBadge({ className, ...props }: ComponentProps<'div'>) {
  // Presses pass through the badge to the row beneath. It is as high as an action, so both can
  // share the same offsets.
  return (
    <div
      {...partMarks('menu-badge')}
      className={cn(
        'pointer-events-none absolute flex h-5 min-w-5 select-none items-center justify-center rounded-md px-1 font-medium text-xs tabular-nums group-data-[collapsible=icon]:hidden',
        BESIDE_BUTTON,
        className,
      )}
      {...props}
    />
  )
}
