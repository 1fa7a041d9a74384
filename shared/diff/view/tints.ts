/** The grounds of whole lines, and of the words and characters in them that changed. */
export const LINE_TINTS = { removed: 'bg-destructive/10', added: 'bg-success/10', unchanged: '' } as const
export const WORD_TINTS = { removed: 'bg-destructive/25', added: 'bg-success/25' } as const
export const SIGN_INKS = { removed: 'text-destructive-ink', added: 'text-success-ink', unchanged: 'invisible' } as const
export const REACHED_TINT = 'bg-primary/20'

/** A removed line in a text that is read, not compared. */
export const STRUCK = 'line-through opacity-75'
