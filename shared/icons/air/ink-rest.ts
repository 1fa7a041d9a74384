// Loaded with the icon set, never before: the table names most of its icons.
import { airSheet } from './air-sheet'
import { AIR_TABLE } from './air-table.generated'

export const INK_REST_SHEET = airSheet(AIR_TABLE)

/** Gives the icons of the set their air, once for each document. */
export function installInkRest(): void {
  if (typeof document === 'undefined' || document.querySelector('style[data-orvek-glyph-ink="rest"]')) return
  const sheet = document.createElement('style')
  sheet.setAttribute('data-orvek-glyph-ink', 'rest')
  sheet.textContent = INK_REST_SHEET
  document.head.append(sheet)
}
