import type { MenuItem, MenuRole } from '../../port'
import type { EditCommand } from '../../wire'

/** What the layer carries out itself. */
export type StandardAction = MenuRole | EditCommand

export interface StandardItem extends Omit<MenuItem, 'role' | 'submenu'> {
  readonly role?: StandardAction
  readonly submenu?: readonly (StandardItem | 'separator')[]
}

const EDIT_ROWS: Readonly<Record<EditCommand, StandardItem>> = {
  Undo: { label: 'Undo', shortcut: 'CmdOrCtrl+Z' },
  Redo: { label: 'Redo', shortcut: 'CmdOrCtrl+Shift+Z' },
  Cut: { label: 'Cut', shortcut: 'CmdOrCtrl+X' },
  Copy: { label: 'Copy', shortcut: 'CmdOrCtrl+C' },
  Paste: { label: 'Paste', shortcut: 'CmdOrCtrl+V' },
  Delete: { label: 'Delete' },
  SelectAll: { label: 'Select All', shortcut: 'CmdOrCtrl+A' },
}

export const isEditCommand = (action: string | undefined): action is EditCommand =>
  action !== undefined && Object.hasOwn(EDIT_ROWS, action)

/** Whether a key that is held presses the row again and again. */
export const isRepeatable = (action: string | undefined) =>
  isEditCommand(action) || action === 'zoom-in' || action === 'zoom-out'

/** The system's own words, keys and rows for each role. */
export const standardItems = (appName: string): Readonly<Record<StandardAction, StandardItem>> => ({
  ...EDIT_ROWS,
  'app-menu': { label: appName, submenu: [] },
  'edit-menu': {
    label: 'Edit',
    submenu: [
      { role: 'Undo' },
      { role: 'Redo' },
      'separator',
      { role: 'Cut' },
      { role: 'Copy' },
      { role: 'Paste' },
      { role: 'Delete' },
      'separator',
      { role: 'SelectAll' },
    ],
  },
  'window-menu': { label: 'Window', submenu: [{ role: 'minimize' }, { role: 'close' }] },
  'help-menu': { label: 'Help', submenu: [] },
  about: { label: `About ${appName}` },
  services: { label: 'Services', submenu: [] },
  hide: { label: `Hide ${appName}`, shortcut: 'Cmd+H' },
  'hide-others': { label: 'Hide Others', shortcut: 'Cmd+Alt+H' },
  unhide: { label: 'Show All' },
  close: { label: 'Close', shortcut: 'CmdOrCtrl+W' },
  quit: { label: 'Quit', shortcut: 'CmdOrCtrl+Q' },
  minimize: { label: 'Minimize', shortcut: 'CmdOrCtrl+M' },
  'reset-zoom': { label: 'Actual Size', shortcut: 'CmdOrCtrl+0' },
  'zoom-in': { label: 'Zoom In', shortcut: 'CmdOrCtrl+Plus' },
  'zoom-out': { label: 'Zoom Out', shortcut: 'CmdOrCtrl+-' },
  'full-screen': { label: 'Toggle Full Screen', shortcut: 'F11' },
  'developer-tools': { label: 'Toggle Developer Tools', shortcut: 'CmdOrCtrl+Shift+I' },
})
