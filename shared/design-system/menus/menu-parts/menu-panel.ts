/** The panel of a Radix menu, whatever its role. */
export const MENU_PANEL = '[data-radix-menu-content]'

/**
 * The role of a panel that holds fields or buttons beside its rows. A menu may hold rows alone, so this is a dialog,
 * and its rows stand in a menu of their own inside.
 */
export const DIALOG_AROUND_MENU = { role: 'dialog', 'aria-orientation': undefined } as const
