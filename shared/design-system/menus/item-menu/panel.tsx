/*
 * Draws the menu of a trigger, either as a dropdown hung on that trigger or as a drawer. While the
 * menu is open, the config passes through OpenMenu, which hands it on resolved, and ShownMenu adds
 * what the surrounding table row offers before it picks the form. Both forms run commands and
 * report choices through the same functions. The drawer's code arrives through a deferred loader
 * that can be started early, while the dropdown's is imported directly.
 */
import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import type { DropdownLink } from '@quendal/design-system/dropdown-menu/link'
import { LinkedDropdownMenu } from '@quendal/design-system/dropdown-menu/root'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { announceMenuChoice } from '@quendal/design-system/menu-parts/menu-choice'
import { useRowMenuActions, useTableRowBrivel, useTableRowControls } from '@quendal/design-system/table-contexts'
import { Menu } from 'radix-ui/internal'
import { use } from 'react'
import { brivelEntry } from './brivel'
import { DropdownForm, type DropdownPlace } from './dropdown-form'
import type { ItemMenuConfig } from './entries'
import { ItemMenuHostContext } from './host'
import { OpenMenu, useLoaded } from './open-menu'
import { withRowAdditions } from './row-additions'
import { runMenuCommand, runMenuToggle } from './run-entries'
import type { ItemMenuForm, ItemMenuPanelProps } from './trigger'

// A plain import: the kit's lazy parts wait for the network, and a menu must open offline too.
const drawerModule = createDeferredLoader(() => import('./drawer'))
/**
 * Readiness is asked of the loader at each call, so it turns true once the module has arrived.
 */
const drawerPart = { load: drawerModule.load, ready: () => drawerModule.current() !== null }

/** Only a head start: the opening loads again, and tells of a failure. */
export function preloadForm(form: ItemMenuForm): void {
  // The empty catch keeps a failed early load from surfacing as an unhandled rejection.
  if (form === 'drawer') drawerModule.load().catch(() => {})
}

/** The menu itself, which hangs on its trigger. */
export function ItemMenuPanel({ config, form, link, open, setOpen, place }: ItemMenuPanelProps) {
  const opened = open && (
    <OpenMenu config={config} close={() => setOpen(false)}>
      {(resolved) => <ShownMenu config={resolved} {...{ form, link, setOpen, place }} />}
    </OpenMenu>
  )
  // The drawer takes its open state and its change handler directly in ShownMenu, so it needs
  // neither the dropdown root nor the anchor.
  if (form === 'drawer') return opened
  return (
    <LinkedDropdownMenu link={link} modal={false} open={open} onOpenChange={setOpen}>
      <Menu.Anchor virtualRef={link.trigger} />
      {opened}
    </LinkedDropdownMenu>
  )
}

interface ShownMenuProps {
  config: ItemMenuConfig
  form: ItemMenuForm
  link: DropdownLink
  setOpen(open: boolean): void
  place: DropdownPlace
}

function ShownMenu({ config: given, form, link: { trigger }, setOpen, place }: ShownMenuProps) {
  const toastPromise = use(ItemMenuHostContext)?.toastPromise
  const brivel = useTableRowBrivel()
  // The row's hooks run for both forms and before any return, which keeps their order stable when
  // the form changes. The brivel entry is left out until the row reports it ready.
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
  // A hook can't be skipped, so the dropdown calls it too, with nothing to load.
  useLoaded(form === 'drawer' ? drawerPart : undefined)
  if (form === 'dropdown') return <DropdownForm config={config} actions={actions} {...place} />

  // Until the module is there, current() gives null and nothing is drawn.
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
