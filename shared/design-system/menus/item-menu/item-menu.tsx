import type { Word } from '@quendal/design-system/attributes'
import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { type DropdownLink, LinkedDropdownMenu, useDropdownLink } from '@quendal/design-system/dropdown-menu/root'
import { triggerMarks, useTriggerHandlers } from '@quendal/design-system/dropdown-menu/use-trigger-handlers'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { useOpenState } from '@quendal/design-system/layers/use-open-state'
import { announceMenuChoice } from '@quendal/design-system/menu-parts/menu-choice'
import { useRowMenuActions, useTableRowBrivel, useTableRowControls } from '@quendal/design-system/table-contexts'
import { useIsMobile } from '@quendal/kit/media-query'
import { Slot } from 'radix-ui'
import { Menu } from 'radix-ui/internal'
import { type ReactElement, type SyntheticEvent, use, useCallback, useEffect, useRef, useState } from 'react'
import { brivelEntry } from './brivel'
import { DropdownForm, type DropdownPlace } from './dropdown-form'
import type { ItemMenuConfig, Thunk } from './entries'
import { ItemMenuHostContext } from './host'
import { OpenMenu, useLoaded } from './open-menu'
import { withRowAdditions } from './row-additions'
import { runMenuCommand, runMenuToggle } from './run-entries'

const ARM_DELAY_MS = 150

type Form = 'dropdown' | 'drawer'

// A plain import: the kit's lazy parts wait for the network, and a menu must open offline too.
const drawerModule = createDeferredLoader(() => import('./drawer'))
const drawerPart = { load: drawerModule.load, ready: () => drawerModule.current() !== null }

export interface ItemMenuProps extends DropdownPlace {
  /** A function is called only while the menu is open. */
  config: Thunk<ItemMenuConfig>
  /** The trigger. It is the same element from idle to open. */
  children: ReactElement
  open?: boolean
  onOpenChange?(open: boolean): void
  /** "auto" is the drawer on narrow viewports. */
  presentation?: Word<'auto' | Form>
  /** "focus" also gives the trigger the keyboard, when nothing has it. */
  startArmed?: boolean | 'focus'
}

function refuseWhenOff(event: SyntheticEvent): void {
  if (event.currentTarget.matches(':disabled, [aria-disabled="true"]')) event.preventDefault()
}

/** The menu of actions behind any item. Until its trigger is approached, nothing of the menu is mounted. */
export function ItemMenu({
  config,
  children,
  presentation,
  startArmed,
  open: given,
  onOpenChange,
  ...place
}: ItemMenuProps) {
  const [open, setOpen] = useOpenState({ open: given, onOpenChange })
  const [armed, setArmed] = useState(Boolean(startArmed))
  if (open && !armed) setArmed(true)
  const isMobile = useIsMobile()
  const formNow: Form = presentation === 'drawer' || (isMobile && presentation !== 'dropdown') ? 'drawer' : 'dropdown'
  const formAtOpening = useChosenAtOpening(open, formNow)
  const form = open ? formAtOpening : formNow
  const link = useDropdownLink()
  const armTimer = useRef<number>(undefined)
  const cancelArming = useCallback(() => window.clearTimeout(armTimer.current), [])

  useRowMenuActions()
  const brivel = useTableRowBrivel()
  useEffect(() => void brivel?.activate(), [brivel])
  useEffect(() => cancelArming, [cancelArming])
  useEffect(() => {
    if (startArmed === 'focus' && !focusedElement()) focusInPlace(link.trigger.current)
  }, [startArmed, link])
  useEffect(() => {
    // Only a head start: the opening loads again, and tells of a failure.
    if (form === 'drawer') drawerModule.load().catch(() => {})
  }, [form])

  const handlers = useTriggerHandlers<HTMLElement>(
    { open, setOpen, onClickAlone: form === 'drawer' },
    {
      onPointerDown: refuseWhenOff,
      onKeyDown: refuseWhenOff,
      onClick(event) {
        refuseWhenOff(event)
        // Not for the row behind.
        event.stopPropagation()
        // The drawer gives the keyboard back to what had it.
        if (form === 'drawer') focusInPlace(event.currentTarget)
      },
    },
  )

  const opened = open && (
    <OpenMenu config={config} close={() => setOpen(false)}>
      {(resolved) => <ShownMenu config={resolved} {...{ form, link, setOpen, place }} />}
    </OpenMenu>
  )
  return (
    <>
      <Slot.Root
        ref={link.trigger}
        id={link.triggerId}
        data-item-menu-trigger={armed ? (form === 'drawer' ? form : undefined) : 'idle'}
        {...triggerMarks(open, form === 'dropdown' ? link.contentId : undefined)}
        {...handlers}
        onFocus={() => setArmed(true)}
        onPointerLeave={cancelArming}
        onPointerEnter={({ pointerType }) => {
          cancelArming()
          if (!armed && pointerType !== 'touch')
            armTimer.current = window.setTimeout(() => setArmed(true), ARM_DELAY_MS)
        }}
      >
        {children}
      </Slot.Root>
      {armed && form === 'dropdown' && (
        <LinkedDropdownMenu link={link} modal={false} open={open} onOpenChange={setOpen}>
          <Menu.Anchor virtualRef={link.trigger} />
          {opened}
        </LinkedDropdownMenu>
      )}
      {form === 'drawer' && opened}
    </>
  )
}

/** Read by the code that runs stored pages. */
ItemMenu.routeHeaderMenu = true
ItemMenu.lazyDataProps = ['config']

interface ShownMenuProps {
  config: ItemMenuConfig
  form: Form
  link: DropdownLink
  setOpen(open: boolean): void
  place: DropdownPlace
}

function ShownMenu({ config: given, form, link: { trigger }, setOpen, place }: ShownMenuProps) {
  const toastPromise = use(ItemMenuHostContext)?.toastPromise
  const brivel = useTableRowBrivel()
  const config = withRowAdditions(given, {
    controls: useTableRowControls(),
    actions: useRowMenuActions(false),
    brivel: brivel?.ready ? brivelEntry(brivel, () => focusInPlace(trigger.current)) : undefined,
  })
  const actions = {
    close: () => setOpen(false),
    reportChoice: () => announceMenuChoice(trigger.current),
    runCommand: (entry: Parameters<typeof runMenuCommand>[0]) => runMenuCommand(entry, toastPromise),
  }
  useLoaded(form === 'drawer' ? drawerPart : undefined)
  if (form === 'dropdown') return <DropdownForm config={config} actions={actions} {...place} />

  const Drawer = drawerModule.current()?.ItemMenuDrawer
  return (
    Drawer && (
      <Drawer
        open
        onOpenChange={setOpen}
        config={config}
        onCommand={actions.runCommand}
        onToggle={runMenuToggle}
        onChoose={actions.reportChoice}
        onCloseAutoFocus={place.onCloseAutoFocus}
      />
    )
  )
}
