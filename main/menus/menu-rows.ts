// The menus as data. What a press does is found by the row's id.
import type { MenuItem } from '@quendal/window-layer/port'
import type { AppForm } from '../pointer'

export const APP_ROW = 'app:'
export const KEEP_IN_DOCK_ROW = 'keep-in-dock:'

/** The rows that do the same whatever is open. */
export type MenuAction =
  | 'home'
  | 'sign-in'
  | 'sign-out'
  | 'switch-form'
  | 'remove-app'
  | 'view:reload'
  | 'view:force-reload'
  | 'chat'
  | 'open-app'
  | 'dock-icons'
  | 'help'
  | 'check-for-updates'

/** A row of the system needs no id, and one that only opens a menu no press. */
type OwnRow =
  | 'separator'
  | (Omit<MenuItem, 'id' | 'submenu'> & {
      readonly id?: MenuAction | `${typeof APP_ROW | typeof KEEP_IN_DOCK_ROW}${string}`
      readonly submenu?: readonly OwnRow[]
    })

interface MenuApp extends Pick<MenuItem, 'icon'> {
  readonly key: string
  readonly name: string
}

interface DockChoice {
  readonly id: string
  readonly name: string
  readonly docked: boolean
}

export interface MenuFacts {
  readonly mac: boolean
  readonly packaged: boolean
  /** A general build, in which the person signs in once for all apps. */
  readonly accountWide: boolean
  readonly signedIn: boolean
  /** The app in front, with the form that it can be switched to. */
  readonly front: { readonly key: string; readonly chatOn: boolean; readonly otherForm: AppForm | null } | null
  readonly apps: readonly MenuApp[]
  /** Null in a copy without launchers. */
  readonly dock: { readonly icons: boolean; readonly choices: readonly DockChoice[] } | null
  readonly update: { readonly label: string; readonly enabled: boolean }
}

const when = (shown: unknown, ...rows: OwnRow[]) => (shown ? rows : [])

export function buildMenu(facts: MenuFacts): OwnRow[] {
  const { mac, packaged, front, apps, dock } = facts
  const update: OwnRow = { id: 'check-for-updates', label: facts.update.label, enabled: facts.update.enabled }
  const chat: OwnRow = { id: 'chat', label: 'Chat', shortcut: 'CmdOrCtrl+J' }
  return [
    ...when(mac, { role: 'app-menu', submenu: applicationRows(update, dock) }),
    { label: 'File', submenu: fileRows(facts) },
    { role: 'edit-menu' },
    { label: 'View', submenu: viewRows(packaged) },
    // The macOS menu bar holds only menus.
    ...when(front?.chatOn, mac ? { label: 'Chat', submenu: [chat] } : chat),
    {
      label: 'Apps',
      submenu: [...appRows(apps, front?.key ?? null, 'CmdOrCtrl+O'), ...keepInDockRows(dock?.choices ?? [])],
    },
    { role: 'window-menu' },
    { role: 'help-menu', submenu: [{ id: 'help', label: 'Quendal Help' }, ...when(!mac, update)] },
  ]
}

export function buildDockMenu(apps: readonly MenuApp[], focused: string | null): OwnRow[] {
  return appRows(apps, focused)
}

function applicationRows(update: OwnRow, dock: MenuFacts['dock']): OwnRow[] {
  return [
    { role: 'about' },
    update,
    'separator',
    ...when(dock, { id: 'dock-icons', label: 'Dock Icons', checked: dock?.icons }, 'separator'),
    { role: 'services' },
    'separator',
    { role: 'hide' },
    { role: 'hide-others' },
    { role: 'unhide' },
    'separator',
    { role: 'quit' },
  ]
}

function fileRows({ mac, accountWide, signedIn, front }: MenuFacts): OwnRow[] {
  const otherForm = front?.otherForm === 'built' ? 'Open Compiled Version' : 'Open Quick Version'
  const actions = [
    ...when(accountWide ? !signedIn : front, { id: 'sign-in', label: 'Sign In…' }),
    ...when(signedIn, { id: 'sign-out', label: 'Sign Out…' }),
    ...when(front?.otherForm, { id: 'switch-form', label: otherForm }),
    ...when(front, { id: 'remove-app', label: 'Remove App…' }),
  ]
  return [
    ...when(accountWide, { id: 'home', label: 'Home', shortcut: 'CmdOrCtrl+Shift+H' }, 'separator'),
    ...when(actions.length > 0, ...actions, 'separator'),
    { role: mac ? 'close' : 'quit' },
  ]
}

/** Reload is ours: the standard one would reload an app window's own page, which is empty. */
function viewRows(packaged: boolean): OwnRow[] {
  return [
    { id: 'view:reload', label: 'Reload', shortcut: 'CommandOrControl+R' },
    { id: 'view:force-reload', label: 'Force Reload', shortcut: 'Shift+CommandOrControl+R', visible: false },
    ...when(!packaged, { role: 'developer-tools' }),
    'separator',
    { role: 'reset-zoom' },
    { role: 'zoom-in' },
    { role: 'zoom-out' },
    'separator',
    { role: 'full-screen' },
  ]
}

function appRows(apps: readonly MenuApp[], ticked: string | null, shortcut?: string): OwnRow[] {
  return [
    ...apps.map(({ key, name, icon }) => ({
      id: `${APP_ROW}${key}` as const,
      label: name,
      checked: key === ticked,
      ...(icon && { icon }),
    })),
    ...when(apps.length > 0, 'separator'),
    { id: 'open-app', label: 'Add App…', ...(shortcut && { shortcut }) },
  ]
}

function keepInDockRows(choices: readonly DockChoice[]): OwnRow[] {
  const submenu = choices
    .toSorted((one, other) => one.name.localeCompare(other.name))
    .map(({ id, name, docked }) => ({ id: `${KEEP_IN_DOCK_ROW}${id}` as const, label: name, checked: docked }))
  return when(submenu.length > 0, 'separator', { label: 'Keep in Dock', submenu })
}
