import { cn } from '@quendal/design-system/cn'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { isModalLayerOpen } from '@quendal/design-system/layers/layer-counts'
import { useOpenState } from '@quendal/design-system/layers/use-open-state'
import { TooltipProvider } from '@quendal/design-system/tooltip/provider'
import { isImeKey } from '@quendal/kit/keys'
import { useIsMobile } from '@quendal/kit/media-query'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentProps, type CSSProperties, type SetStateAction, use, useEffect, useMemo, useState } from 'react'

export interface SidebarState {
  readonly state: 'expanded' | 'collapsed'
  readonly open: boolean
  setOpen(open: SetStateAction<boolean>): void
  /** A phone shows the sidebar as a sheet, which opens by itself. */
  readonly isMobile: boolean
  readonly openMobile: boolean
  setOpenMobile(open: boolean): void
  toggleSidebar(): void
}

const SidebarContext = sharedContext<SidebarState | null>('@quendal/design-system/sidebar', null)

export function useSidebar(): SidebarState {
  const sidebar = use(SidebarContext)
  if (!sidebar) throw new Error('useSidebar must be used within a SidebarProvider.')
  return sidebar
}

const PHONE_SHEET = '[data-slot=sidebar][data-mobile]'

/** Whether the key means something else where it is pressed. */
function isMeantElsewhere(event: KeyboardEvent): boolean {
  if (event.defaultPrevented || event.repeat || isImeKey(event)) return true
  const { target } = event
  if (!(target instanceof HTMLElement)) return isModalLayerOpen()
  return target.isContentEditable || (isModalLayerOpen() && !target.closest(PHONE_SHEET))
}

const PANEL_STYLE = {
  '--sidebar-width': '16rem',
  '--sidebar-width-icon': '3rem',
  '--sidebar-duration': 'var(--orvek-motion-duration-panel)',
  '--sidebar-easing': 'var(--orvek-motion-ease-panel)',
} as CSSProperties

export interface SidebarProviderProps extends ComponentProps<'div'> {
  defaultOpen?: boolean
  open?: boolean
  onOpenChange?: (open: boolean) => void
  /** Toggles the sidebar together with Control or Command. An empty one switches that off. */
  keyboardShortcut?: string | false | null
}

/** The frame of a page with a sidebar. */
export function SidebarProvider(props: SidebarProviderProps) {
  const { defaultOpen = true, open: given, onOpenChange, keyboardShortcut = 'b', className, style, ...rest } = props
  const [open, changeOpen] = useOpenState({ open: given, defaultOpen, onOpenChange })
  const [openMobile, setOpenMobile] = useState(false)
  const isMobile = useIsMobile()

  const sidebar = useMemo<SidebarState>(() => {
    const setOpen: SidebarState['setOpen'] = (next) => changeOpen(typeof next === 'function' ? next(open) : next)
    return {
      state: open ? 'expanded' : 'collapsed',
      open,
      setOpen,
      isMobile,
      openMobile,
      setOpenMobile,
      toggleSidebar: () => (isMobile ? setOpenMobile((now) => !now) : setOpen(!open)),
    }
  }, [open, changeOpen, isMobile, openMobile])

  const latest = useLatestRef(sidebar)
  useEffect(() => {
    if (!keyboardShortcut) return
    function hearShortcut(event: KeyboardEvent) {
      if (event.key !== keyboardShortcut || !(event.metaKey || event.ctrlKey) || isMeantElsewhere(event)) return
      event.preventDefault()
      latest.current.toggleSidebar()
    }
    window.addEventListener('keydown', hearShortcut)
    return () => window.removeEventListener('keydown', hearShortcut)
  }, [keyboardShortcut, latest])

  return (
    <SidebarContext value={sidebar}>
      <TooltipProvider delayDuration={0}>
        <div
          data-slot="sidebar-wrapper"
          className={cn('group/sidebar-wrapper flex min-h-svh w-full has-data-[variant=inset]:bg-window', className)}
          style={{ ...PANEL_STYLE, ...style }}
          {...rest}
        />
      </TooltipProvider>
    </SidebarContext>
  )
}
