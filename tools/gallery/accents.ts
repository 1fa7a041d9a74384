/*
 * Lists the accent presets' ids and puts one accent on an element, as inline custom properties and
 * a data attribute.
 */
import { ACCENT_PRESETS, accentStyle } from '@quendal/design-system/accents'

export const ACCENT_IDS = ACCENT_PRESETS.map(({ id }) => id)

/** Gives the element the accent, in place of an earlier one. */
export function applyAccent(element: HTMLElement, id: string): void {
  // The names are copied first, since removing a property while walking the live style would skip
  // others.
  for (const name of [...element.style].filter((name) => name.startsWith('--orvek-accent-'))) {
    element.style.removeProperty(name)
  }
  const { 'data-orvek-accent': accent, style = {} } = accentStyle({ id })
  if (accent) element.dataset.orvekAccent = accent
  else delete element.dataset.orvekAccent
  for (const [name, shade] of Object.entries(style)) element.style.setProperty(name, String(shade))
}
