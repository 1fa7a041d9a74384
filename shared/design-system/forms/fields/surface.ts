/** The surface of every text field and select trigger. */
export const FIELD_SURFACE_CLASS = 'border border-border bg-card'

/** How a class-styled field looks with its placeholder, with the keyboard, and switched off. */
export const FIELD_STATE_CLASS =
  'text-foreground outline-none placeholder:text-muted-foreground focus-visible:border-primary focus-visible:ring-3 focus-visible:ring-primary/15 disabled:cursor-not-allowed disabled:bg-muted disabled:text-disabled-foreground'

export const FIELD_INVALID_CLASS =
  'border-destructive focus-visible:border-destructive focus-visible:ring-destructive/15'
