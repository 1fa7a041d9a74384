import { knownWord, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { deferredDialog } from '@quendal/design-system/deferred-dialog'
import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react'
import { useSidebar } from './provider'
import { RailPlaceContext } from './rail'

/** On a page that reads from the right both are mirrored, like the row they stand in. */
const SIDES = {
  left: {
    place: 'start-0 border-e',
    away: '-start-(--sidebar-width)',
  },
  right: {
    place: 'end-0 border-s',
    away: '-end-(--sidebar-width)',
  },
}

const VARIANTS = {
  sidebar: { gap: 'w-(--sidebar-width-icon)', column: 'w-(--sidebar-width-icon)' },
  floating: {
    gap: 'w-[calc(var(--sidebar-width-icon)+1rem)]',
    column: 'w-[calc(var(--sidebar-width-icon)+1rem+2px)]',
  },
  inset: {
    gap: 'w-[calc(var(--sidebar-width-icon)+1rem)]',
    column: 'w-[calc(var(--sidebar-width-icon)+1rem+2px)]',
  },
}

const COLLAPSES = { offcanvas: '', icon: '', none: '' }

export interface SidebarProps extends ComponentProps<'div'> {
  side?: Word<keyof typeof SIDES>
  variant?: Word<keyof typeof VARIANTS>
  /** Closed, the column leaves the page, or shrinks to its icons; or it never closes. */
  collapsible?: Word<keyof typeof COLLAPSES>
}

const SURFACE = 'flex h-full flex-col bg-window text-foreground'
const MOTION = 'duration-(--sidebar-duration) ease-(--sidebar-easing) motion-reduce:transition-none'

// Most pages are never seen on a phone.
const PhoneSheet = deferredDialog(
  'SidebarPhoneSheet',
  async () => (await import('./phone-sheet')).SidebarPhoneSheet,
  ({ open }) => open,
)

export function Sidebar(props: SidebarProps) {
  const { side: givenSide, variant, collapsible, className, children, ...rest } = props
  const { isMobile, openMobile, setOpenMobile } = useSidebar()
  const side = knownWord(SIDES, givenSide) ?? 'left'
  const collapse = knownWord(COLLAPSES, collapsible) ?? 'offcanvas'

  if (collapse === 'none') {
    return (
      <div data-slot="sidebar" className={cn(SURFACE, 'w-(--sidebar-width) shrink-0', className)} {...rest}>
        {children}
      </div>
    )
  }
  if (isMobile) {
    return (
      <PhoneSheet open={openMobile} onOpenChange={setOpenMobile} side={side} className={SURFACE}>
        {children}
      </PhoneSheet>
    )
  }
  return (
    <DockedSidebar
      side={side}
      variant={knownWord(VARIANTS, variant) ?? 'sidebar'}
      collapse={collapse}
      {...rest}
      className={className}
    >
      {children}
    </DockedSidebar>
  )
}

interface DockedSidebarProps extends ComponentProps<'div'> {
  side: keyof typeof SIDES
  variant: keyof typeof VARIANTS
  collapse: 'offcanvas' | 'icon'
}

function DockedSidebar({ side, variant, collapse, className, children, ...rest }: DockedSidebarProps) {
  const { state } = useSidebar()
  const isAway = state === 'collapsed' && collapse === 'offcanvas'
  const isNarrow = state === 'collapsed' && collapse === 'icon'
  const isPlain = variant === 'sidebar'
  const column = useRef<HTMLDivElement>(null)
  const [railPlace, setRailPlace] = useState<HTMLElement | null>(null)

  useLayoutEffect(() => {
    const element = column.current
    if (!isAway || !element?.contains(document.activeElement)) return
    // The column leaves with the keyboard in it.
    const triggers = element
      .closest('[data-slot=sidebar-wrapper]')
      ?.querySelectorAll<HTMLElement>('[data-sidebar=trigger]')
    for (const trigger of triggers ?? []) if (!element.contains(trigger)) trigger.focus()
  }, [isAway])

  return (
    <div
      data-slot="sidebar"
      data-state={state}
      data-collapsible={state === 'collapsed' ? collapse : ''}
      data-variant={variant}
      data-side={side}
      className="group peer hidden text-foreground md:block"
    >
      {/* Keeps the column's room in the page. */}
      <div
        data-slot="sidebar-gap"
        className={cn(
          'relative bg-transparent transition-[width]',
          MOTION,
          isAway ? 'w-0' : isNarrow ? VARIANTS[variant].gap : 'w-(--sidebar-width)',
        )}
      />
      <div
        ref={setRailPlace}
        data-slot="sidebar-container"
        className={cn(
          'fixed inset-y-0 z-10 hidden h-svh transition-[left,right,width] md:flex',
          MOTION,
          isNarrow ? VARIANTS[variant].column : 'w-(--sidebar-width)',
          SIDES[side].place,
          isAway && SIDES[side].away,
          !isPlain && 'border-none p-2',
          className,
        )}
        {...rest}
      >
        <div
          ref={column}
          data-sidebar="sidebar"
          data-slot="sidebar-inner"
          inert={isAway}
          className={cn(SURFACE, 'w-full min-w-0', variant === 'floating' && 'rounded-lg border shadow-raised')}
        >
          <RailPlaceContext value={railPlace}>{children}</RailPlaceContext>
        </div>
      </div>
    </div>
  )
}
