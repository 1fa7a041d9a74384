// Colours that all files share with the pages of the application.
import type { CalloutType } from '@quendal/rich-content/syntax/callouts'

/** Of the bar beside a callout. */
export const CALLOUT_COLORS: Readonly<Record<CalloutType, string>> = {
  note: '#3b82f6',
  tip: '#10b981',
  important: '#8b5cf6',
  warning: '#f59e0b',
  caution: '#ef4444',
  info: '#0ea5e9',
  success: '#22c55e',
  question: '#6366f1',
  quote: '#71717a',
}

/** Behind marked words. */
export const HIGHLIGHT_COLOR = '#fef3b5'

/** For the web page and the book. */
export const OWN_SYNTAX_CSS = [
  `.doc-highlight { background: ${HIGHLIGHT_COLOR} }`,
  '.doc-callout { color: inherit }',
  // The tick of a done task: two sides of a small box that stands on its corner.
  '.doc-task-box.is-checked::after { content: ""; display: block; width: 0.2em; height: 0.42em; margin: 0.06em auto 0; border: solid #fff; border-width: 0 0.12em 0.12em 0; transform: rotate(45deg) }',
  ...Object.entries(CALLOUT_COLORS).map(([type, color]) => `.doc-callout-${type} { border-color: ${color} }`),
].join('\n')
