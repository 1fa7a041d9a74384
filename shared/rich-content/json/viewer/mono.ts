/**
 * Font, size and line height for JSON text, as classes.
 */
export const JSON_MONO_CLASS = 'font-mono text-callout leading-[1.55]'
