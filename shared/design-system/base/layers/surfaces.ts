/** The edge, colours and shadow of menus, lists and popovers. */
export const FLOATING_PANEL_CLASS =
  'border border-foreground/10 bg-popover text-popover-foreground shadow-(--orvek-shadow-panel) outline-none'

/** The same for dialogs, sheets and drawers, which hold fields and buttons and so take the page's own colour. */
export const WINDOW_SURFACE_CLASS = 'border-foreground/10 bg-background text-foreground outline-none'

export const TEXTURED_CLASS = 'orvek-textured'
