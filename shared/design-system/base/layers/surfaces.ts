/** The edge, colours and shadow of menus, lists and popovers. */
export const FLOATING_PANEL_CLASS =
  'border border-foreground/10 contrast-more:border-foreground/60 bg-popover text-popover-foreground shadow-(--orvek-shadow-panel) outline-none'

/**
 * The same for dialogs, sheets and drawers. They hold fields and buttons, and so take the page's own colour. In the dark
 * `orvek-window` makes that, and all that stands on it, a step lighter.
 */
export const WINDOW_SURFACE_CLASS =
  'orvek-window border-foreground/10 contrast-more:border-foreground/60 bg-background text-foreground outline-none'

export const TEXTURED_CLASS = 'orvek-textured'
