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
